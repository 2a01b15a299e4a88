import { getNewestOrders, type CreatedOrder, type ShopOrder } from '@/api/orders'
import { canPay, countedGoods, isClosed, type GoodsCount } from '@/rules/orders'

export interface FoundOrder extends CreatedOrder {
  /** Each seller has an order of his own: no pay page is for all of them, but their list is. */
  isPaidInList?: boolean
}

/** Finds what was ordered beside what was there before, also after a restart of the app. */
export interface OrderFinder {
  /** Tells what there is by now. */
  read: () => Promise<number[]>
  /** The order of these goods that has come since; nothing where there is none. */
  find: (before: number[], goods: GoodsCount[]) => Promise<FoundOrder | undefined>
}

const bought = ({ goods }: ShopOrder) => goods.filter(({ is_gift }) => !is_gift)

/** Finds it in the order list. */
export const orderFinder = (type?: number): OrderFinder => ({
  read: async () => (await getNewestOrders(type)).map(({ id }) => id),
  async find(before, goods) {
    const made = (await getNewestOrders(type)).filter(order => !before.includes(order.id) && !isClosed(order))
    const hold = (orders: ShopOrder[]) => countedGoods(orders.flatMap(bought)) === countedGoods(goods)
    const order = made.find(one => hold([one]))
    if (order) return { order_id: order.id, need_pay: canPay(order) }
    const [first] = made
    return first && hold(made) ? { order_id: first.id, need_pay: false, isPaidInList: made.some(canPay) } : undefined
  },
})
