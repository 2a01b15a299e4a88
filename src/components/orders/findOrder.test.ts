/*
 * Puts a changing order list behind the finder: the ids are read first, new orders are then laid
 * in front, and `find` has to tell which of them, if any, is the purchase.
 */
import { expect, test, vi } from 'vitest'
import type { ShopOrder } from '@/api/orders'
import { orderFinder } from './findOrder'

let orders: ShopOrder[]
// The list is looked up at each call, so `find` sees what was assigned after `read`.
vi.mock('@/api/orders', () => ({ getNewestOrders: async () => orders }))

const order = (id: number, goods: Partial<ShopOrder['goods'][number]>[], status = 0) =>
  ({ id, status, goods }) as ShopOrder

const TEA = { goods_name: '茶', num: 2 }
const RICE = { goods_name: '米', num: 1 }
const GIFT = { goods_name: '杯', num: 1, is_gift: 1 }

test.each([
  ['one order, whose gifts nobody has ordered', [order(2, [TEA, RICE, GIFT])], { order_id: 2, need_pay: true }],
  ['one order that is paid', [order(2, [TEA, RICE], 1)], { order_id: 2, need_pay: false }],
  ['one for each seller', [order(2, [TEA]), order(3, [RICE])], { order_id: 2, need_pay: false, isPaidInList: true }],
  ['a part of them', [order(2, [TEA])], undefined],
  ['an order that was cancelled', [order(2, [TEA, RICE], 7)], undefined],
  ['nothing', [], undefined],
])('of what was ordered there is now: %s', async (_what, made, expected) => {
  // Order 1 holds the same goods and is open; only its id in `before` rules it out.
  orders = [order(1, [TEA, RICE])]
  const { read, find } = orderFinder()
  const before = await read()
  orders = [...made, ...orders]
  expect(await find(before, [RICE, TEA])).toEqual(expected)
})
