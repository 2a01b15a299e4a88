/*
 * Turns an order's record into what its screens print: a head with its state and one line, and
 * lists of named rows. Rows are written as pairs of a condition and a row, and rowsOf keeps those
 * whose condition is truthy, in the order they were written. That order is what the reader sees,
 * so sums and refunds stand last among the payments. Amounts stay in fen within the rows; the head
 * alone puts them into words here. The buyer's lists and those for others share the refusal row
 * and the way times are written.
 */
import type { OrderView, SoldOrder } from '@/api/orderViews'
import type { ShopOrder } from '@/api/orders'
import { isClosed, orderState } from './orders'
import { date } from './time'

/** A name with what stands behind it. */
export interface OrderRow {
  name: string
  value?: string | number
  /**
   * Hundredths of a yuan; a coupon or points that lower the price come as a negative amount.
   */
  fen?: number
  points?: number
  /**
   * Set on the rows that close a payment list: paid, still due or given back.
   */
  isSum?: boolean
  pictures?: string[]
}

/** Those of the rows that have something to say. */
export const rowsOf = (rows: [isShown: unknown, row: OrderRow][]) =>
  rows.filter(([isShown]) => isShown).map(([, row]) => row)

type Money = Pick<OrderView, 'status' | 'is_master_pay_many' | 'is_pay_many' | 'paid_price' | 'lack_price'>

/**
 * is_master_pay_many counts only while the order waits for payment, is_pay_many in whatever state
 * it is. Boolean is needed because the first may be the number 0.
 */
const isPartlyPaid = ({ status, is_master_pay_many, is_pay_many }: Money) =>
  Boolean((status === 0 && is_master_pay_many) || is_pay_many)

/**
 * 3980 becomes ￥39.80, and a missing amount ￥0.00.
 */
const yuan = (fen = 0) => `￥${(fen / 100).toFixed(2)}`

/**
 * A state without an entry falls through to orderHead's next choice: the record's own status_desc
 * for 11 and 13, otherwise no text.
 */
const WORDS: Record<number, string | undefined> = {
  1: '您的订单正在光速备货中',
  2: '请留意您的物流信息',
  3: '感谢您的支持',
}

type Head = Money &
  Pick<ShopOrder, 'is_aftersales' | 'valid_time'> &
  Partial<Pick<OrderView, 'status_desc' | 'group_booking_cancel_time'>>

/** An order's state with a line about it, or with the time that is left and what happens then. */
export function orderHead(order: Head): { state: string; text?: string; until?: number; ends?: string } {
  const { status, group_booking_cancel_time: closes } = order
  const isPartly = isPartlyPaid(order)
  // Goods being given back take precedence in the name of the state, though the line below it
  // still tells how much has been paid.
  const state = isPartly && !order.is_aftersales ? '部分支付' : orderState(order)
  // Has to come before the look at status: a partly paid order may still have status 0 and would
  // otherwise show a deadline in place of its amounts.
  if (isPartly) return { state, text: `已支付${yuan(order.paid_price)}, 待支付${yuan(order.lack_price)}` }
  // Whatever passes this line is unpaid, so the deadlines below never appear on an order that has
  // moved on.
  if (status !== 0) return { state, text: WORDS[status] ?? ([11, 13].includes(status) ? order.status_desc : undefined) }
  // The group's end goes before the order's own deadline; a time of 0 counts as none and leaves
  // valid_time to decide.
  if (closes) return { state, until: closes, ends: '截团' }
  return { state, until: order.valid_time, ends: '自动关闭' }
}

/**
 * Rows are built before they are filtered, so this also runs for moments that haven't come, such
 * as the delivery of an unsent order. Hence the moment may be undefined.
 */
const time = (moment?: number) => date('Y-m-d H:i:s', moment)

/** What was paid before an order lapsed has come back. */
export const refund = (
  order: Pick<ShopOrder, 'status' | 'pay_time' | 'paid_price'>,
): [isShown: unknown, row: OrderRow] => [
  isClosed(order) && !order.pay_time && order.paid_price,
  { name: '已退款', fen: order.paid_price, isSum: true },
]

/** The three lists of an order that is fetched. */
export const pickUpRows = (order: OrderView) => ({
  payment: rowsOf([
    [true, { name: '商品金额', fen: order.total_price }],
    [order.group_booking_id, { name: '团购价', fen: order.group_booking_price ?? 0 }],
    [order.group_booking_id, { name: '已付预付款', fen: order.paid_deposit ?? 0 }],
    [true, { name: '运费', fen: order.express_price }],
    [order.user_coupon_reduce_price > 0, { name: '优惠券', fen: -order.user_coupon_reduce_price }],
    [order.use_integral_reduce_price > 0, { name: '积分抵扣', fen: -order.use_integral_reduce_price }],
    [order.transaction_id !== '', { name: '现金交易流水', value: order.transaction_id ?? '-' }],
    [order.pay_time, { name: '付款时间', value: time(order.pay_time) }],
    [order.bank_transfer?.length, { name: '转账截图', pictures: order.bank_transfer }],
    // Of a booking its deposit may be all that has been paid.
    [!order.group_booking_id || order.pay_time, { name: '实付款', fen: order.actual_price, isSum: true }],
    [order.group_booking_id && order.status === 0, { name: '待付款', fen: order.lack_price, isSum: true }],
    refund(order),
  ]),
  order: rowsOf([
    [order.deliver_time, { name: '发货时间', value: time(order.deliver_time) }],
    [order.express_time, { name: '收货时间', value: time(order.express_time) }],
    [true, { name: '下单时间', value: time(order.created_at) }],
    [order.group_booking_name, { name: '拼团活动', value: order.group_booking_name }],
    [true, { name: '订单编号', value: order.order_sn || '-' }],
  ]),
  others: rowsOf([
    [true, { name: '买家留言', value: order.desc || '-' }],
    order.bank_transfer_reject_msg
      ? refusal(order)
      : [order.fail_reason, { name: '关闭原因', value: order.fail_reason }],
  ]),
})

/**
 * Shown only for a closed order (5) with a reason. Where a reject message exists, pickUpRows puts
 * this in the place of the general closing reason, so the two never stand together. Being a const,
 * it can be used further up only because those functions run after the module has loaded.
 */
const refusal = ({
  status,
  bank_transfer_reject_msg: reason,
}: Pick<OrderView, 'status' | 'bank_transfer_reject_msg'>): [unknown, OrderRow] => [
  status === 5 && reason,
  { name: '拒绝理由', value: reason },
]

/** What others than the buyer read about an order. */
export const paymentRows = (order: SoldOrder) =>
  rowsOf([
    [true, { name: '商品金额', fen: order.total_price ?? order.actual_price }],
    [true, { name: '运费', fen: order.express_price }],
    [order.user_coupon_reduce_price, { name: '优惠券', fen: -order.user_coupon_reduce_price }],
    [true, { name: '订单编号', value: order.order_sn || '-' }],
    [order.express_price > 0, { name: '现金交易流水', value: order.transaction_id || '-' }],
    [true, { name: '下单时间', value: time(order.created_at) }],
    [order.pay_time, { name: '付款时间', value: time(order.pay_time) }],
    [order.deliver_time, { name: '发货时间', value: time(order.deliver_time) }],
    [order.express_time, { name: '收货时间', value: time(order.express_time) }],
    [order.bank_transfer?.length, { name: '转账截图', pictures: order.bank_transfer }],
    [true, { name: '买家留言', value: order.desc || '-' }],
    refusal(order),
  ])

/**
 * The status is the index, 0 to 2; anything beyond gives an empty string.
 */
export const benefitWords = (status: number) => ['预计到账', '收益到账', '已失效'][status] ?? ''
