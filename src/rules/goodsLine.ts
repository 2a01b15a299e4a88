import { PACK } from './packages'

/** A line of goods as the different kinds of orders name its fields. Prices in fen. */
export interface GoodsLine {
  id?: number
  goods_id?: number
  cover?: string
  goods_cover?: string
  product_cover?: string
  image?: string
  goods_name?: string
  product_name?: string
  title?: string
  goods_model_name?: string
  goods_sku_name?: string
  num?: number
  comb_num?: number
  subtotal_num?: number
  total_actual_price?: number
  goods_price?: number
  /** In hundredths. */
  integral_deduction?: number
  /** Whole points, beside them a price in money. */
  integral_price?: number
  sale_integral?: number
  unit_price?: number
  minimum_purchase?: number
  goods_models?: { id: number; name: string; num: number }[]
  /** What a package holds. */
  items?: GoodsLine[]
}

export const POINTS_SHOP = 4
export const POINTS_ORDER = 5
export const PACKAGE = 6

export const coverOf = ({ image, cover, goods_cover, product_cover }: GoodsLine) =>
  image || cover || goods_cover || product_cover

/** What a line shows, by its type: 1 bought, 2 delivered, 3 reviewed, 4 and 5 for points, 6 a package. */
export function shownLine(data: GoodsLine, type: number, { showsNumber = false, hidesPrice = false } = {}) {
  const { goods_name, product_name, title, num, comb_num, items = [] } = data
  const name = goods_name || (type === POINTS_ORDER ? product_name : type === PACKAGE ? title : '') || ''
  const line = { cover: coverOf(data), name, chosen: '', count: num, fen: 0, points: 0 }
  if (type === POINTS_SHOP || type === POINTS_ORDER) {
    const points = type === POINTS_SHOP ? data.integral_price : data.sale_integral
    return { ...line, chosen: data.goods_sku_name ?? '', points: (points ?? 0) * 100, fen: data.unit_price ?? 0 }
  }
  const fen = data.total_actual_price || (data.integral_deduction ? 0 : data.goods_price) || 0
  if (type === PACKAGE) return { ...line, fen, chosen: `内含${items.length}件商品`, count: comb_num || num }
  if (type === 3) return { ...line, fen, count: undefined }
  return {
    ...line,
    chosen: data.goods_model_name ?? '',
    count: type === 2 || showsNumber ? num : undefined,
    fen: type === 1 && hidesPrice ? 0 : fen,
    points: type === 1 && !hidesPrice ? (data.integral_deduction ?? 0) : 0,
  }
}

/** How many of a pack's models may still be chosen, those that are chosen included. */
export const mostOfModel = (models: { id: number; num: number }[], id: number) =>
  PACK - models.reduce((sum, model) => sum + (model.id === id ? 0 : model.num), 0)
