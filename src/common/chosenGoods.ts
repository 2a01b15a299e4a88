import type { ClaimableGoods } from '@/api/afterSale'
import { cache } from './cache'

const KEY = 'selectGoods'

/** How many are meant in `num`, how many could be in `select_num`. */
type ChosenGoods = ClaimableGoods & { select_num: number; order_id: string }

/** The goods of an order that were chosen to be claimed, on their way to the form that asks for it. */
export const chosenGoods = {
  get(order_id: string): ChosenGoods[] {
    try {
      const chosen: ChosenGoods[] = JSON.parse(cache.get(KEY))
      return chosen.filter(line => line.order_id === order_id)
    } catch {
      return []
    }
  },
  set: (order_id: string, goods: Omit<ChosenGoods, 'order_id'>[]) =>
    cache.set(KEY, JSON.stringify(goods.map(line => ({ ...line, order_id })))),
  drop: () => cache.del(KEY),
}
