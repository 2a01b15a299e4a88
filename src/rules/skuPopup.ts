import type { Goods, GoodsProperty, Sku } from '@/api/goods'
import { saysNo } from './answers'
import type { Choice } from './skus'

/** A property as group buys write it. */
interface GroupProperty {
  name?: string
  property: { property_id: number; name: string }
  property_value: { property_value_id: number; name: string }[]
}

type PopupSku = Partial<Sku> & {
  id: number
  comb?: { goods_sku_property_value_id: number }[]
  group_stock?: number
  /** The most and the fewest of one purchase. */
  max_buy_num?: number
  min_buy_num?: number
  /** 0: not sold to groups. */
  is_join_group?: number
}

/** Goods as the pages that open the choice have them; the servers' two shapes of properties both serve. */
export interface PopupGoods extends Omit<Partial<Goods>, 'sku' | 'cover' | 'property'> {
  id: number
  sku?: PopupSku[]
  skus?: PopupSku[]
  property?: GoodsProperty[]
  sku_property_comb?: GroupProperty[]
  cover?: string
  images?: { path: string }[]
  /** 1: fetched at a shop; the choice is only handed back. */
  none?: number
  /** 0: no longer for sale. */
  is_bracket?: number
  stock?: number
  /** Of the goods as a whole, in fen. */
  min_sale_price?: number
  max_sale_price?: number
  min_buy_num?: number
  max_buy_num?: number
  /** How many the user has in his own stock. */
  self_stock?: number
  group_info?: { group_buy_id: number }
  seckill_info?: { seckill_id: number; seckills: { status: number; is_limit_num?: number; limit_num?: number }[] }[]
}

export interface SkuParam {
  info: PopupGoods
  /** What the choice is for. */
  type?: number
  /** Values that are chosen from the start, or what was chosen earlier. */
  ids?: number[]
  selectProperty?: { goods_sku_property_value_id?: number; sku_property_value_id?: number }[]
  sku_id?: number
  num?: number
  limit?: { min_len: number; max_len: number; num: number }
  max_buy_num?: number
  cart_id?: number
}

/** The modes of the choice. */
export const EDITS_CART = 2
export const CHOOSES_TO_BUY = 4
export const EXCHANGES = 6
export const ONLY_CHOOSES = 10
export const JOINS_GROUP = 11

type Choosable = Pick<Goods, 'is_sku' | 'property'> & { sku: (PopupSku & Sku)[] }

/** Brings both shapes into the one that all choices of the shop read. */
export function choosable(info: PopupGoods): Choosable {
  const property = (info.sku_property_comb ?? []).map(({ property, property_value }): GoodsProperty => ({
    sku_property_id: property.property_id,
    sku_property_name: property.name,
    sku_property_value: property_value.map(({ property_value_id, name }) => ({
      sku_property_value_id: property_value_id,
      sku_property_id: property.property_id,
      sku_property_value_name: name,
    })),
  }))
  const sku = (info.sku ?? info.skus ?? []).map(one => ({
    ...one,
    stock: one.stock || 0,
    value_id_array: one.comb?.map(value => value.goods_sku_property_value_id) ?? one.value_id_array ?? [],
  })) as Choosable['sku']
  return { is_sku: info.is_sku ?? 0, property: property.length ? property : (info.property ?? []), sku }
}

/** What is chosen when the popup opens: what the page names, else what is bought most. */
export function firstChoice({ property, sku }: Choosable, { ids = [], selectProperty, sku_id }: SkuParam): Choice {
  const earlier = selectProperty?.map(one => one.goods_sku_property_value_id ?? one.sku_property_value_id)
  const inStock = sku.filter(one => one.stock > 0)
  const usual = sku_id
    ? sku.find(one => one.id === sku_id && (one.stock > 0 || (one.group_stock ?? 0) > 0))
    : (inStock.find(one => one.is_default === 1) ?? inStock[0])
  const wanted = [earlier ?? ids, usual?.value_id_array ?? []].find(list => list.length)?.map(Number) ?? []
  return Object.fromEntries(
    property.flatMap(({ sku_property_id, sku_property_value }) => {
      const value = sku_property_value.findLast(one => wanted.includes(one.sku_property_value_id))
      return value ? [[sku_property_id, value.sku_property_value_id]] : []
    }),
  )
}

export type PopupAct = 'sure' | 'redeem' | 'edit' | 'group' | 'tell' | 'cart' | 'buy'

export interface PopupButton {
  text: string
  /** Without one it only says how things are. */
  act?: PopupAct
}

interface ButtonState {
  type?: number
  info: Pick<PopupGoods, 'is_bracket' | 'none' | 'seckill_info'>
  stock: number
  isComplete: boolean
  isExchange: boolean
  /** The picker of the user's own stock. */
  isCloud: boolean
  offersCart: boolean
  skuType?: number
}

/** What one can do with the choice; the first that applies. */
export function popupButtons(state: ButtonState): PopupButton[] {
  const { type, info, isCloud } = state
  const isPickUp = info.none === 1
  const both = (cart: PopupAct, buy: PopupAct, offersCart = true): PopupButton[] => [
    ...(offersCart ? [{ text: '加入购物车', act: cart }] : []),
    { text: '立即购买', act: buy },
  ]
  if (type === ONLY_CHOOSES && !isCloud) return [{ text: '确定', act: 'sure' }]
  if (saysNo(info.is_bracket)) return [{ text: '商品已下架' }]
  if (state.stock <= 0) return [{ text: '商品已售罄' }]
  if (state.isExchange) return [{ text: '立即兑换', act: 'redeem' }]
  if (type === EDITS_CART) return [{ text: '确认修改', act: 'edit' }]
  if (type === JOINS_GROUP && !isCloud) return [{ text: '立即购买', act: 'group' }]
  if (isCloud && info.seckill_info?.length) return [{ text: '立即购买', act: 'buy' }]
  if (!state.isComplete && (isCloud || !isPickUp)) return both('tell', 'tell', isCloud || state.offersCart)
  if (isPickUp) return [{ text: '确定', act: 'sure' }]
  if (isCloud) return both('cart', 'buy', state.skuType === 0)
  if (type === CHOOSES_TO_BUY) return [{ text: '确认选择', act: 'buy' }]
  return both('cart', 'buy', state.offersCart && type !== EXCHANGES)
}

/** How many can be bought: as the page that opens the choice says, else as many as there are. */
export function purchaseAmounts({ info, type, limit, max_buy_num }: SkuParam, sku?: PopupSku) {
  if (limit) return { min: limit.min_len, max: limit.max_len, tips: '商品数量已达上限' }
  const sale = info.seckill_info?.[0]?.seckills[0]
  const min = (type === CHOOSES_TO_BUY || type === 5) && info.min_buy_num ? info.min_buy_num : 1
  const most = Math.max(min, max_buy_num ?? sku?.stock ?? 1)
  if (sale?.is_limit_num === 1 && sale.limit_num && sale.limit_num < most) {
    return { min, max: sale.limit_num, tips: '商品购买数量已达上限' }
  }
  return { min, max: most, tips: '' }
}
