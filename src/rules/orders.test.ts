/*
 * Pins down which actions an order offers, what it calls its state and its amount due, and how a
 * parcel's track is read. Orders are partial records cast to the full type, so a case names just
 * the fields that matter to it.
 */
import { expect, test } from 'vitest'
import type { ShopOrder } from '@/api/orders'
import { amountDue, orderActions, orderState, trackOf } from './orders'

/**
 * These two values offer nothing by themselves: no cancelling, and no afterSale, which appears
 * when is_allow_aftersales says no.
 */
const order = (more: Partial<ShopOrder>) => ({ can_cancel: 0, is_allow_aftersales: 1, ...more }) as ShopOrder

// The words stand in the order in which orderActions lists them, so a changed order there fails
// here even if the same actions are offered.
test.each<[Partial<ShopOrder>, string]>([
  [{ status: 0, can_cancel: 1 }, 'cancel pay'],
  [{ status: 1 }, 'refund'],
  [{ status: 1, is_aftersales: 1 }, 'afterSaleDetail'],
  [{ status: 2, express_status: 2, can_receipt: 1, is_allow_aftersales: 0 }, 'afterSale parcels receive'],
  [{ status: 2, express_status: 0, can_receipt: 1 }, 'receive'],
  [{ status: 3, is_allow_aftersales: 0 }, 'afterSale review'],
  [{ status: 10, aftersales_id: 4 }, 'afterSaleDetail'],
  [{ status: 3, type: 99 }, ''],
  [{ status: 7 }, ''],
  // A booking waits for its end between deposit and rest.
  [{ status: 0, group_booking_id: 1 }, 'pay'],
  [{ status: 0, group_booking_id: 1, paid_deposit: 500 }, ''],
  [{ status: 0, group_booking_id: 1, paid_deposit: 500, group_status: 2 }, 'pay'],
])('the buyer of %j can: %s', (more, expected) => {
  expect(orderActions(order(more)).join(' ')).toBe(expected)
})

test('what a record says nothing of is offered by its state on its own page, and not in the list', () => {
  // Leaves out the defaults of the helper above, since fields that are absent are the very point.
  const actions = (order: Partial<ShopOrder>, byState: boolean) => orderActions(order as ShopOrder, byState).join(' ')
  expect(actions({ status: 0 }, true)).toBe('cancel pay')
  expect(actions({ status: 2 }, true)).toBe('parcels receive')
  // A 0 in the record is an answer and wins over byState, which fills in only what is undefined.
  expect(actions({ status: 2, express_status: 0, can_receipt: 0 }, true)).toBe('')
  // Paying depends on the status and the booking, not on byState, so it stays in the list while
  // cancelling goes.
  expect(actions({ status: 0 }, false)).toBe('pay')
  expect(actions({ status: 2 }, false)).toBe('')
})

test('an order says its state and what is due', () => {
  expect(orderState(order({ status: 2, is_aftersales: 1 }))).toBe('售后中')
  expect(orderState(order({ status: 13 }))).toBe('配送中')
  // Of 10000 the deposit takes 3000, which leaves 7000 once it is paid.
  const booking = order({ status: 0, actual_price: 10_000, group_booking_id: 1, total_deposit: 3000 })
  expect(amountDue(booking)).toEqual({ words: '预付款：', fen: 3000 })
  expect(amountDue({ ...booking, paid_deposit: 3000 })).toEqual({ words: '已付预付款，需付款：', fen: 7000 })
  expect(amountDue({ ...booking, paid_deposit: 3000, status: 1 })).toEqual({ words: '实付：', fen: 10_000 })
  // Closed without a pay_time: the deposit is shown as given back, or the group's price if there
  // was none. A pay_time turns it into an order that was paid in full.
  const lapsed = { ...booking, status: 5 }
  expect(amountDue(lapsed)).toEqual({ words: '团购价：', fen: 10_000 })
  expect(amountDue({ ...lapsed, paid_deposit: 3000 })).toEqual({ words: '已退款：', fen: 3000 })
  expect(amountDue({ ...lapsed, paid_deposit: 3000, pay_time: 1 })).toEqual({ words: '实付：', fen: 10_000 })
  // Text that isn't JSON gives an empty track instead of an error.
  expect(trackOf({ data_content: '<html>' })).toEqual([])
  const step = { context: '已揽收', time: '2026-12-01 10:00:00' }
  // The null among the steps is dropped, so whoever draws the track needn't guard against it.
  expect(trackOf({ data_content: JSON.stringify({ lastResult: { data: [null, step] } }) })).toEqual([step])
})
