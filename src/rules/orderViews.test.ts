/*
 * Checks what a buyer reads at the head of an order and in the rows of one that he fetches. The
 * cases spread a paid or an unpaid base and change a few fields, so each shows which field turns
 * the outcome.
 */
import { expect, test } from 'vitest'
import type { OrderView } from '@/api/orderViews'
import { orderHead, pickUpRows } from './orderViews'

const PAID = { status: 1, is_aftersales: 0, is_master_pay_many: 0, is_pay_many: false, paid_price: 5980, lack_price: 0 }
const UNPAID = { ...PAID, status: 0, paid_price: 0, lack_price: 5980 }
const LATER = 1_800_000_000
/**
 * Together 5980, the whole price of the two bases.
 */
const partly = { paid_price: 2000, lack_price: 3980 }

test.each([
  [UNPAID, { state: '待付款', until: LATER, ends: '自动关闭' }],
  [
    { ...UNPAID, group_booking_cancel_time: 5 },
    { state: '待付款', until: 5, ends: '截团' },
  ],
  [
    { ...UNPAID, ...partly, is_master_pay_many: 1 },
    { state: '部分支付', text: '已支付￥20.00, 待支付￥39.80' },
  ],
  [PAID, { state: '待发货', text: '您的订单正在光速备货中' }],
  // The group's time says nothing about goods that are on their way.
  [
    { ...PAID, status: 13, status_desc: '正在送', group_booking_cancel_time: 5 },
    { state: '配送中', text: '正在送' },
  ],
  [
    { ...PAID, status: 3, is_aftersales: 1 },
    { state: '售后中', text: '感谢您的支持' },
  ],
])('the head of %o', (order, head) => {
  // The deadline is given to paid orders too, which must not show it. toEqual passes over keys
  // that are undefined, so a head may carry an undefined text.
  expect(orderHead({ ...order, valid_time: LATER })).toEqual(head)
})

test('a group’s order that has lapsed says why, and that its deposit has come back', () => {
  const last = (more: object) => {
    const { payment, others } = pickUpRows({ ...UNPAID, ...partly, group_booking_id: 1, ...more } as OrderView)
    return [payment.at(-1), others.at(-1)]
  }
  // Still unpaid, the booking ends with what is due; the refund row is hidden because the order
  // isn't closed.
  expect(last({})).toEqual([
    { name: '待付款', fen: 3980, isSum: true },
    { name: '买家留言', value: '-' },
  ])
  // Closed and without a pay_time, the same 2000 counts as given back.
  expect(last({ status: 5, fail_reason: '超时未付款' })).toEqual([
    { name: '已退款', fen: 2000, isSum: true },
    { name: '关闭原因', value: '超时未付款' },
  ])
})
