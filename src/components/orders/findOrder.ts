import { getNewestOrders, type CreatedOrder } from '@/api/orders'
import { canPay, countedGoods, isClosed, type GoodsCount } from '@/rules/orders'
import { toDate } from '@/rules/time'

/** The server's clock is known to the second. */
const CLOCKS = 2000

export const isSince = (moment: number, { created_at }: { created_at: number }) =>
  toDate(created_at).getTime() >= moment - CLOCKS

/** The order of just these goods that the buyer has made since a moment. */
export async function findOrder(goods: GoodsCount[], moment: number, type?: number): Promise<CreatedOrder | undefined> {
  const recent = (await getNewestOrders(type)).filter(order => isSince(moment, order) && !isClosed(order))
  for (const { id, main_order_id } of recent) {
    // Each seller has a part of his own.
    const parts = recent.filter(one => one.id === id || (main_order_id && one.main_order_id === main_order_id))
    if (countedGoods(parts.flatMap(({ order_goods }) => order_goods)) !== countedGoods(goods)) continue
    return { main_order_id, order_id: id, need_pay: parts.some(canPay) }
  }
  return undefined
}
