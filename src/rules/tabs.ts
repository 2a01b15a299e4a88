import type { FooterItem } from '@/api/templates'

/**
 * The tab of the entry page that an address or another screen asks for by name. A name that the bottom bar lacks
 * leads to its first entry; a position tells two entries of one name apart.
 */
export function requestedTab(entries: FooterItem[], name: string, position = 0) {
  const named = entries.findIndex(({ link }) => link.navIndex === name)
  const { link } = entries[Math.max(0, named)]!
  const navIndex = link.navIndex ?? 'index'
  return {
    navIndex,
    navTitle: link.navTitle ?? '',
    tabIndex:
      position ||
      Math.max(
        0,
        entries.findIndex(entry => entry.link.navIndex === navIndex),
      ),
  }
}
