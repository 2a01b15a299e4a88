export interface Found {
  route: string
  title: string
}

/** Splits what was typed at its first "?": the rest is the query that the page gets. */
export function readSearch(text: string) {
  const [words = '', ...query] = text.trim().split('?')
  return { words: words.trim().replace(/^\//, '').toLowerCase(), query: query.join('?').trim() }
}

/** Pages whose title or path holds the words, the best fit first. */
export function findPages<Page extends Found>(pages: Page[], words: string) {
  if (!words) return pages
  const fit = ({ route, title }: Page) => {
    const names = [title.toLowerCase(), route.toLowerCase()]
    if (names.includes(words)) return 0
    if (names.some(name => name.startsWith(words))) return 1
    return names.some(name => name.includes(words)) ? 2 : 3
  }
  return [0, 1, 2].flatMap(level => pages.filter(page => fit(page) === level))
}
