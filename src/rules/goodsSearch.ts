export interface GoodsSort {
  key: string
  order?: 'asc' | 'desc'
}

export const SORTS = [
  { key: 'comprehensive', title: '综合' },
  { key: 'new', title: '新品' },
  { key: 'sale', title: '销量', both: true },
  { key: 'price', title: '价格', both: true },
]

/** How the search page names an order to the server. */
export const orderName = ({ key, order }: GoodsSort) => (order ? `${key}_${order}` : key)

/** The category page sends a field of its own for each. */
export function orderField({ key, order }: GoodsSort): Record<string, number> {
  if (key === 'new') return { is_new: 1 }
  if (!order) return {}
  return { [key === 'sale' ? 'sale_num' : 'sale_price']: order === 'desc' ? 1 : 0 }
}

/** Typed yuan as fen; what is less than a fen is cut. Nothing readable is 0. */
export const yuanToFen = (text: string) => Math.floor(Number((Number(text) * 100).toFixed(4))) || 0

const HIGHEST = 99_999_999

/** "lowest,highest" in fen; an end that was left open leaves out nothing. */
export function priceBounds(low: string, high: string) {
  const [from, to] = [yuanToFen(low), yuanToFen(high)]
  return from || to ? `${from || 1},${to || HIGHEST}` : ''
}

export interface SearchedWord {
  title: string
}

const MOST_WORDS = 20

/** The newest word stands first, and each only once. */
export const rememberWord = (history: SearchedWord[], title: string) =>
  title ? [{ title }, ...history.filter(one => one.title !== title)].slice(0, MOST_WORDS) : history
