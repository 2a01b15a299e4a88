import type { GoodsCard, GoodsPage } from '@/api/goods'

/** They never run out. */
export const RETAIL = 1
export const OWN = 2
export const FROM_ABROAD = 3
const TYPES: Record<number, string | undefined> = { [RETAIL]: '普通商品', [OWN]: '自营商品', [FROM_ABROAD]: '海外购' }

export const goodsType2txt = (type?: number) => TYPES[type ?? 0]

/** What its tags say; some come without a text. */
export const tagTexts = ({ tag_name = [] }: Pick<GoodsCard, 'tag_name'>) =>
  tag_name.flatMap(tag => (tag.tag_name as { tag_name?: string } | undefined)?.tag_name ?? [])

const asList = (goods?: GoodsCard | GoodsCard[]) => (Array.isArray(goods) ? goods : goods ? [goods] : [])

/** Packages are shown like goods: with their picture and price in the places of a goods card. */
const likeGoods = (goods?: GoodsCard | GoodsCard[]) =>
  Array.isArray(goods)
    ? goods.map(item => ({ ...item, sale_price: item.cost_price, main_image: item.cover }))
    : asList(goods)

/** First-order goods stand ahead of packages, and both ahead of the rest. */
export const shopHomeGoods = ({ list, data = {} }: GoodsPage, earlier: GoodsCard[]) => [
  ...likeGoods(data.first_order_goods),
  ...likeGoods(data.combination_package),
  ...earlier,
  ...list.data,
]

/** Two columns that keep the order: even places left, odd ones right. */
export const twoColumns = <T>(list: T[]) => [
  list.filter((_, position) => position % 2 === 0),
  list.filter((_, position) => position % 2 === 1),
]

/** Where the card of some goods leads. In a small shop the record's own id counts. */
export function goodsRoute(goods: GoodsCard, inSmallShop: boolean) {
  if (goods.is_first_order_discount_goods) return '/shop/discount_goods?is_first=1'
  if (goods.is_combination_package) return `/shop/discount_goods?is_comb=${goods.id}`
  return `/shop/goods?id=${inSmallShop ? goods.id : goods.goods_id || goods.id}`
}
