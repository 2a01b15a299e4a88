/*
 * Turns a stored order into the fuller view that people other than its buyer get, such as the
 * keeper of a small shop. The view starts from shownOrder and adds what has been paid and what is
 * lacking, the state in words, and the buyer. The newest step of the parcel is read separately,
 * from the JSON text stored with it.
 */
import type { OrderView, SoldOrder } from '../src/api/orderViews'
import { state, type Call } from './frame'
import {
  AT_POINT,
  DONE,
  dueOf,
  isOver,
  isWaiting,
  PAID,
  partsOf,
  phoneFor,
  RETURNED,
  REVIEWED,
  SENT,
  shownOrder,
  TO_POINT,
  UNPAID,
  type StoredOrder,
} from './orders'
import { people } from './people'

const sum = (numbers: number[]) => numbers.reduce((all, one) => all + one, 0)

/** Of what was bought from several sellers, some may be paid already. */
function payments(c: Call, order: StoredOrder) {
  const parts = order.main_order_id ? partsOf(c, { id: order.main_order_id }) : [order]
  // A part that was paid but is over no longer counts as paid.
  const paid = parts.filter(one => one.pay_time && !isOver(one))
  // Here the order stands alone. With a deposit of 2000 on a price of 10000, paid_price is 2000
  // and lack_price 8000; once pay_time is set, the lack is 0.
  if (order.status !== UNPAID || !paid.length) {
    const { paid_deposit = 0, group_status } = order
    const is_pay_many = order.status === UNPAID && paid_deposit > 0 && group_status === 2
    const paid_price = order.pay_time ? order.actual_price : paid_deposit
    return { is_master_pay_many: 0, is_pay_many, paid_price, lack_price: order.actual_price - paid_price }
  }
  // Here the sums cover the whole main order: the paid parts at their full price, the unpaid ones
  // at what dueOf still asks.
  return {
    is_master_pay_many: 1,
    is_pay_many: false,
    paid_price: sum(paid.map(({ actual_price }) => actual_price)),
    lack_price: sum(parts.filter(({ status }) => status === UNPAID).map(dueOf)),
  }
}

/**
 * States without an entry are shown as closed by orderView.
 */
const WORDS: Record<number, string | undefined> = {
  [UNPAID]: '待付款',
  [PAID]: '商家备货中',
  [SENT]: '待收货',
  [TO_POINT]: '正在送往自提点',
  [AT_POINT]: '已到自提点',
  [DONE]: '已取货',
  [REVIEWED]: '已取货',
  [RETURNED]: '已退货',
}

/** An order for whoever has to do with it beside its buyer's own list. */
export function orderView(c: Call, order: StoredOrder): OrderView {
  // Later fields win over the ones spread from here, so the order of the spreads matters.
  const shown = shownOrder(c, order)
  const buyer = state(c, people).find(({ id }) => id === order.user_id)
  return {
    ...shown,
    ...payments(c, order),
    order_id: order.main_order_id,
    status_desc: WORDS[order.status] ?? '已关闭',
    ...(isWaiting(order) && { group_booking_cancel_time: order.group_ends_at }),
    group_booking_name: order.group_booking?.title,
    total_price: order.goods_price,
    user_coupon_reduce_price: order.coupon_price,
    use_integral_reduce_price: order.use_integral_reduce_price ?? 0,
    transaction_id: order.out_trade_no,
    single_actual_price: order.actual_price,
    num: sum(order.goods.map(({ num }) => num)),
    goodses: order.goods.map(({ goods_cover, goods_name, goods_model_name, num, sale_price }) => ({
      goods_cover,
      goods_name,
      goods_sku_name: goods_model_name,
      num,
      single_actual_price: sale_price,
    })),
    user: buyer && { username: buyer.username, phone: phoneFor(c, order, buyer.phone) },
  }
}

/** The newest step of an order's parcel. */
export function latestStep({ expresses: [parcel] }: StoredOrder): SoldOrder['express'] {
  // Without a parcel there is nothing to parse, and the answer is an empty array, as it is for a
  // parcel without steps.
  const [step] = parcel ? JSON.parse(parcel.data_content).lastResult.data : []
  return step ?? []
}
