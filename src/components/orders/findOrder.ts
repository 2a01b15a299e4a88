import { getNewestOrders, type CreatedOrder, type ShopOrder } from '@/api/orders'
import { canPay, countedGoods, isClosed, type GoodsCount } from '@/rules/orders'

export interface FoundOrder extends CreatedOrder {
  /** Each seller has an order of his own: no pay page is for all of them, but their list is. */
  isPaidInList?: boolean
}

/** The order of these goods among those that weren't there before; nothing where there is none. */
export type FindOrder = (goods: GoodsCount[]) => Promise<FoundOrder | undefined>

/** Remembers what a list holds. What it gives reads the list again, for what has come since. */
export async function newcomers<Listed extends { id: number }>(read: () => Promise<Listed[]>) {
  const known = new Set((await read()).map(({ id }) => id))
  return async () => (await read()).filter(({ id }) => !known.has(id))
}

const bought = ({ goods }: ShopOrder) => goods.filter(({ is_gift }) => !is_gift)

/** Remembers the order list, to find there what is ordered from now on. */
export async function orderFinder(type?: number): Promise<FindOrder> {
  const getNew = await newcomers(() => getNewestOrders(type))
  return async goods => {
    const made = (await getNew()).filter(order => !isClosed(order))
    const hold = (orders: ShopOrder[]) => countedGoods(orders.flatMap(bought)) === countedGoods(goods)
    const order = made.find(one => hold([one]))
    if (order) return { order_id: order.id, need_pay: canPay(order) }
    const [first] = made
    return first && hold(made) ? { order_id: first.id, need_pay: false, isPaidInList: made.some(canPay) } : undefined
  }
}
