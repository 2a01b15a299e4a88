import type { OrderCounts } from '../src/api/personalCentre'
import { body, flag, mine, ok, okList, own, pagedRows, Refusal, state, subject, user, type Call } from './frame'
import {
  AT_POINT,
  CANCELLED,
  currentOrders,
  DONE,
  mainOrders,
  moveOrder,
  PAID,
  partsOf,
  SENT,
  shownOrder,
  TO_POINT,
  UNPAID,
} from './orders'
import { latestStep, orderView } from './orderViews'
import { benefitOf, earnsWith, promotedOrders } from './promotedOrders'

// Orders as their buyers, and those who sell, look at them.

export const orderSubject = subject()

/** Some filters of the buyer's list hold more than one state. */
const FILTERS: Record<number, number[] | undefined> = {
  2: [SENT, TO_POINT, AT_POINT],
  3: [3, 8, 10],
  5: [5, 7],
}

/** What others have bought in one's small shop. */
const soldBy = (c: Call) => {
  const { id } = user(c)
  return currentOrders(c).filter(({ shop_user_id }) => shop_user_id === id)
}

const soldOrder = (c: Call, sold = soldBy(c)) => sold.find(({ id }) => id === Number(c.req.param('id')))

/** The shop's keeper asks for one state exactly, or for what he has earned with or will. */
function shopOrders(c: Call) {
  const { id } = user(c)
  const { status, allot_type, order_sn = '' } = c.req.query()
  return soldBy(c)
    .filter(order => order.order_sn.includes(order_sn.trim()))
    .filter(order => {
      if (allot_type) return earnsWith(c, id, order) && benefitOf(order).status === Number(allot_type)
      if (status === '4') return order.is_aftersales === 1
      return !status || order.status === Number(status)
    })
    .sort((one, other) => other.created_at - one.created_at)
}

orderSubject.get('/api/shop/orders', c => {
  const { status, type, is_shop } = c.req.query()
  if (Number(is_shop)) {
    return c.json(okList(pagedRows(c, shopOrders(c), order => orderView(c, order))))
  }
  const kinds = status === undefined ? undefined : (FILTERS[Number(status)] ?? [Number(status)])
  const list = mine(c, currentOrders(c))
    .filter(order => order.type === (Number(type) || 0) && (!kinds || kinds.includes(order.status)))
    .sort((one, other) => other.created_at - one.created_at || other.id - one.id)
  return c.json(okList(pagedRows(c, list, order => shownOrder(c, order))))
})

orderSubject.get('/api/shop/orders/statistical/data', c => {
  const list = mine(c, currentOrders(c)).filter(({ type }) => !type)
  const count = (...states: number[]) => list.filter(({ status }) => states.includes(status)).length
  return c.json(
    ok<OrderCounts>({
      waiting_for_payment: count(UNPAID),
      waiting_for_delivery: count(PAID),
      waiting_for_receive: count(SENT, TO_POINT, AT_POINT),
      waiting_for_evaluation: count(DONE),
      after_sales: list.filter(({ is_aftersales }) => is_aftersales).length,
    }),
  )
})

const ownOrder = (c: Call) => own(c, currentOrders(c))

/** An order, or the first one of a main order, with all that was bought at once. */
orderSubject.get('/api/shop/master/orders', c => {
  const { order_id, main_order_id } = c.req.query()
  const order = main_order_id
    ? partsOf(c, own(c, state(c, mainOrders), main_order_id))[0]!
    : own(c, currentOrders(c), order_id)
  const parts = order.main_order_id ? partsOf(c, { id: order.main_order_id }) : [order]
  return c.json({ ...ok(shownOrder(c, order)), list: parts.map(part => shownOrder(c, part)) })
})

orderSubject.get('/api/shop/orders/:id', c => {
  const sold = soldOrder(c)
  if (sold) return c.json(ok({ ...orderView(c, sold), express: latestStep(sold) }))
  // Who has brought its buyer follows its parcel, too.
  return c.json(ok(shownOrder(c, soldOrder(c, promotedOrders(c)) ?? ownOrder(c))))
})

/** What those have bought whom one has brought. */
orderSubject.get('/api/agency/orders/:id', c => {
  const order = soldOrder(c, promotedOrders(c))
  if (!order) throw new Refusal('没有找到这条记录')
  return c.json(ok(shownOrder(c, order)))
})

/** A phone whose clock says that the time to pay is over changes nothing: the server's own has closed the order, or not. */
async function cancel(c: Call) {
  const { is_pay_timeout } = await body<{ is_pay_timeout: number }>(c)
  if (!flag(is_pay_timeout)) {
    const order = ownOrder(c)
    if (order.paid_deposit) throw new Refusal('预付款已支付，不能取消订单')
    moveOrder(c, order, CANCELLED)
    return c.json(ok())
  }
  // Whoever has sold it, or has brought its buyer, may say so, too.
  const order = soldOrder(c) ?? soldOrder(c, promotedOrders(c)) ?? ownOrder(c)
  if (order.status === UNPAID) throw new Refusal('订单还没有超时')
  return c.json(ok())
}
orderSubject.put('/api/shop/order/cancels/:id', cancel)
orderSubject.put('/api/shop/cancel/orders/:id', cancel)

orderSubject.put('/api/shop/order/receipts/:id', c => {
  moveOrder(c, ownOrder(c), DONE, { express_time: Date.now() })
  return c.json(ok())
})
