import type { NewVersion } from '@/api/app'

/** What the update page is opened with. */
export interface UpdateNotice {
  describe: string
  edition_url: string
  /** The user can't put it off. */
  edition_force: number
  /** 0 for the server's 1, 1 for every other. */
  package_type: 0 | 1
  edition_name: string
  bgColor?: string
}

/** The address of the update page for a version that the server offers. */
export function updatePage(version: NewVersion, accent?: string) {
  const notice: UpdateNotice = {
    describe: version.update_content,
    edition_url: version.download_url,
    edition_force: version.is_coerce,
    package_type: version.package_type === 1 ? 0 : 1,
    edition_name: version.version,
    bgColor: accent,
  }
  return `/app-update?obj=${encodeURIComponent(JSON.stringify(notice))}`
}

/** A package that could be changed on its way must never be installed. */
export const isSafePackage = (address: string) => /^https:\/\/[^/]/i.test(address)
