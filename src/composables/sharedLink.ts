import { replaceParamVals } from '@/common/jumps'
import { getCurrentPageTitle, knownUser } from '@/mixin/methods'

/** Where a shared link leads from, as the server counts its visits. */
export const SHARED = { nothing: 0, article: 1, goods: 3, comparedRecords: 5, comparedPhotos: 6, record: 7, quiz: 8 }

/** The address of something that is shared: it says by whom, and from which page. */
export function sharedLink(path: string, source: number) {
  const { id } = knownUser()
  const sharer = id ? { iv_code: id, share_from_link: getCurrentPageTitle() } : {}
  return replaceParamVals({ ...sharer, share_source: source }, path)
}
