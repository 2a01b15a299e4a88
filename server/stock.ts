import { Refusal, state, type Call } from './frame'
import { findGoods } from './goods'
import { raiseLevel } from './members'
import { DONE, INTO_STOCK, moveOrder, PAID, SENT, whenOrderMoves } from './orders'
import { seededOrders } from './content/orderSeeds'
import { part } from './world'

// What resellers keep with the house: they have paid for it, and sell it on from there.

interface StockLine {
  user_id: number
  goods_id: number
  goods_sku_id: number
  num: number
}

function put(all: StockLine[], { num, ...line }: StockLine) {
  const { user_id, goods_id, goods_sku_id } = line
  const known = all.find(one => one.user_id === user_id && one.goods_sku_id === goods_sku_id)
  if (known) known.num += num
  else all.push({ user_id, goods_id, goods_sku_id, num })
}

/** How orders of each kind change it: bought for it, picked up from it, exchanged against it. */
const WAYS: Record<number, number | undefined> = { [INTO_STOCK]: 1, 3: -1, 9: -1 }

export const stocks = part('stocks', began => {
  const all: StockLine[] = []
  for (const { user_id, type, goods } of seededOrders(began)) {
    const way = WAYS[type]
    if (way) for (const line of goods) put(all, { ...line, user_id, num: way * line.num })
  }
  return all
})

/** How many of some goods somebody has there. */
export const stockOf = (c: Call, user_id: number, goods_sku_id: number) =>
  state(c, stocks).find(one => one.user_id === user_id && one.goods_sku_id === goods_sku_id)?.num ?? 0

/** The only place where it changes. Nobody gives away what he doesn't have. */
export function moveStock(c: Call, line: StockLine) {
  if (stockOf(c, line.user_id, line.goods_sku_id) + line.num < 0) {
    throw new Refusal(`${findGoods(c, line.goods_id).name}库存不足，请先补货`)
  }
  put(state(c, stocks), line)
}

const BOUGHT_UP = '<p>您购买的直升装已经付款，进货按新级别的价格计算。货品已经记入您的库存。</p>'

whenOrderMoves('stock', (c, order) => {
  if (order.type !== INTO_STOCK || order.status !== PAID) return
  const { user_id, goods, upgrade_level } = order
  for (const line of goods) moveStock(c, { ...line, user_id })
  if (upgrade_level) raiseLevel(c, user_id, upgrade_level, BOUGHT_UP)
  // It has no way to go.
  moveOrder(c, order, SENT)
  moveOrder(c, order, DONE, { express_time: Date.now() })
})
