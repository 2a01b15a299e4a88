import type { StockGoods } from '@/api/stock'

const PRICES = ['会员价', 'VIP价', '区域代理价', '代理价', '特约价']

/** How a level's price is called. */
export const priceName = (level: number) => PRICES[level - 1] ?? ''

/** From this level on one buys for one's stock, to sell it on. */
const FIRST_RESELLER = 3
export const isReseller = (level: number) => level >= FIRST_RESELLER

/** The kind of order whose goods a reseller keeps with the house. */
export const INTO_STOCK = 4

/** How many were chosen, by the ids of the goods. */
export type Chosen = Record<number, number | undefined>

export const priceOf = (goods: StockGoods[], chosen: Chosen) =>
  goods.reduce((sum, { id, sale_price = 0 }) => sum + (chosen[id] ?? 0) * sale_price, 0)

export const linesOf = (goods: StockGoods[], chosen: Chosen) =>
  goods.flatMap(({ id, sku }) => {
    const num = chosen[id]
    return num ? [{ id, sku_id: sku[0]!.id, num }] : []
  })
