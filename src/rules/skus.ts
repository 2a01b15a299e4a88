import type { Goods, Sku } from '@/api/goods'
import { FROM_ABROAD, OWN, RETAIL } from './goods'

/** What was chosen so far: the id of a value for each property that has one. */
export type Choice = Readonly<Record<number, number>>

export type Choosable = Pick<Goods, 'is_sku' | 'property' | 'sku' | 'type'>

const holds = ({ value_id_array }: Sku, ids: number[]) => ids.every(id => value_id_array.includes(id))

/** What is chosen before anybody has chosen. */
export const presetChoice = ({ is_sku, property }: Pick<Goods, 'is_sku' | 'property'>): Choice =>
  Object.fromEntries(
    (is_sku ? property : []).flatMap(({ sku_property_id, default: value }) =>
      value ? [[sku_property_id, value.id]] : [],
    ),
  )

const chosenIds = (choice: Choice) => Object.values(choice)

/** The one that is bought with this choice; none as long as a property is open. */
export function chosenSku({ is_sku, property, sku }: Choosable, choice: Choice) {
  if (!is_sku) return sku[0]
  const ids = chosenIds(choice)
  return ids.length === property.length ? sku.find(one => holds(one, ids)) : undefined
}

/** What is still to be chosen, in words. */
export const askFor = (properties: string[]) => (properties.length ? `请选择    ${properties.join(',')}` : '')

/** The names of the chosen values, in the order of the properties. */
export const chosenNames = ({ property }: Pick<Goods, 'property'>, choice: Choice) =>
  property.flatMap(({ sku_property_id, sku_property_value }) => {
    const value = sku_property_value.find(one => one.sku_property_value_id === choice[sku_property_id])
    return value ? [value.sku_property_value_name] : []
  })

/**
 * Whether something that can be had holds this value together with what was chosen above it. What was chosen below
 * doesn't count: it gives way. Retail goods can be had whatever their stock says.
 */
export function canChoose({ type, property, sku }: Choosable, choice: Choice, propertyId: number, value: number) {
  const above = property.slice(
    0,
    property.findIndex(one => one.sku_property_id === propertyId),
  )
  const ids = above.flatMap(({ sku_property_id }) => choice[sku_property_id] ?? [])
  return sku.some(one => (type === RETAIL || one.stock > 0) && holds(one, [...ids, value]))
}

/** The properties as one chooses of them: what can't be had is marked. */
export const propertyRows = (goods: Choosable, choice: Choice) =>
  (goods.is_sku ? goods.property : []).map(({ sku_property_id: id, sku_property_name: name, sku_property_value }) => ({
    id,
    name,
    options: sku_property_value.map(({ sku_property_value_id: value, sku_property_value_name }) => ({
      id: value,
      name: sku_property_value_name,
      disabled: !canChoose(goods, choice, id, value),
    })),
  }))

/** Chooses a value, and lets go of those below it that can't be had with it. */
export function choose(goods: Choosable, choice: Choice, propertyId: number, value: number): Choice {
  let next: Choice = { ...choice, [propertyId]: value }
  for (const { sku_property_id } of goods.property) {
    const chosen = next[sku_property_id]
    if (chosen === undefined || canChoose(goods, next, sku_property_id, chosen)) continue
    const { [sku_property_id]: _gone, ...rest } = next
    next = rest
  }
  return next
}

/** The prices, in fen, of what can still be meant; of what is in stock where anything is. */
export function priceRange({ sku }: Pick<Goods, 'sku'>, choice: Choice) {
  const meant = sku.filter(one => holds(one, chosenIds(choice)))
  const inStock = meant.filter(({ stock }) => stock > 0)
  const prices = (inStock.length ? inStock : meant).map(({ sale_price }) => sale_price)
  return prices.length ? { lowest: Math.min(...prices), highest: Math.max(...prices) } : { lowest: 0, highest: 0 }
}

const RUNS = 1

/** What a piece costs in a flash sale that runs: at any other time that of its SKU holds. */
export const flashPrice = ({ seckill }: Pick<Goods, 'seckill'>) =>
  seckill?.seckill.status === RUNS ? seckill.seckill_sku[0]?.price?.member_price : undefined

export const piecesOf = (skus: Sku[]) => skus.reduce((sum, { stock }) => sum + Math.max(0, stock || 0), 0)

/** What somebody wants of some goods, as far as he has chosen. */
export interface Selection {
  num: number
  /** 0 for goods without models. */
  modelId: number
  /** What is bought; absent as long as something is open. */
  skuId?: number
  /** The chosen values in words. */
  name: string
  /** What keeps it from being bought, in words. */
  trouble: string
}

// How many somebody may buy

const MADE_TO_ORDER = 1
export const WITHOUT_LIMIT = Number.MAX_SAFE_INTEGER

export interface PurchaseLimits {
  min: number
  max: number
  /** What to say to whoever wants more; empty where no rule but the stock limits him. */
  tips: string
}

type Limited = Pick<Goods, 'type' | 'sku' | 'can_buy_num' | 'minimum_purchase' | 'seckill'>

/** Without a chosen SKU the largest stock counts. A running flash sale has limits of its own. */
export function purchaseLimits({ type, sku, can_buy_num = -1, minimum_purchase, seckill }: Limited, chosen?: Sku) {
  const min = minimum_purchase || 1
  const limits = (max: number, tips = ''): PurchaseLimits => ({ min, max, tips })
  if (seckill?.seckill.status === RUNS) {
    const { limit_num } = seckill.seckill
    return limit_num ? limits(limit_num, `秒杀商品限购${limit_num}件`) : limits(WITHOUT_LIMIT)
  }
  if (type === FROM_ABROAD) return limits(1, '每单仅限一件，如需购买更多请再次下单')
  const stock = type === RETAIL ? WITHOUT_LIMIT : (chosen?.stock ?? Math.max(0, ...sku.map(one => one.stock ?? 0)))
  if (can_buy_num === -1) return limits(stock)
  return limits(Math.min(stock, can_buy_num), `商品限购，当前还可购买${can_buy_num}件`)
}

/** Goods that are announced, or of which nothing is left. */
export const isOutOfStock = ({ is_presell, type, sku }: Pick<Goods, 'is_presell' | 'type' | 'sku'>) =>
  Boolean(is_presell) || (type === OWN && !piecesOf(sku))

/** Why it can't be bought, in words; empty when it can. Without a selection only what no choice would change. */
export const purchaseTrouble = (
  { is_over, can_buy_num = 0 }: Pick<Goods, 'is_over' | 'can_buy_num'>,
  select?: Selection,
) => (is_over ? `商品限购，当前还可购买${can_buy_num}件` : (select?.trouble ?? ''))

/** Goods that are made to order never run out, whatever their records say. */
export function withoutStockLimit<T extends Goods>(goods: T): T {
  if (goods.source !== MADE_TO_ORDER) return goods
  return { ...goods, type: RETAIL, sku: goods.sku.map(sku => ({ ...sku, stock: WITHOUT_LIMIT })) }
}
