import type { PromotedOrder } from '../src/api/orderViews'
import { incomeOf } from './benefits'
import { ok, okList, pagedRows, Refusal, state, subject, user, type Call } from './frame'
import { balanceOf, earnings, KINDS, move } from './ledger'
import {
  AT_POINT,
  currentOrders,
  DONE,
  isOver,
  orders,
  RETURNED,
  REVIEWED,
  SENT,
  TO_POINT,
  whenOrderMoves,
  type StoredOrder,
} from './orders'
import { latestStep, orderView } from './orderViews'
import { people } from './people'

// Who has brought somebody here earns with what that person buys in the shop.

const isCredited = ({ status }: StoredOrder) => status === DONE || status === REVIEWED

/** Income whose buyer doesn't have his goods yet. */
export const EXPECTED = 0

export const benefitOf = (order: StoredOrder): PromotedOrder['benefit'] => ({
  income_price: incomeOf(order),
  status: isOver(order) || order.status === RETURNED ? 2 : Number(isCredited(order)),
})

/** Whoever had brought its buyer when it was placed. */
const promoterOf = (c: Call, { user_id, promoter_id }: StoredOrder) =>
  promoter_id ?? state(c, people).find(({ id }) => id === user_id)?.parent_user_id ?? 0

/** Whether somebody earns with an order, now or once its buyer has his goods. */
export const earnsWith = (c: Call, user_id: number, order: StoredOrder) =>
  promoterOf(c, order) === user_id && incomeOf(order) > 0

/** Takes what a promoter owes, as far as he has it. */
function settle(c: Call, order: StoredOrder) {
  const [promoter, owes = 0] = [promoterOf(c, order), order.promoter_owes]
  const returned = Math.min(owes, balanceOf(c, promoter, 'balance'))
  move(c, promoter, 'balance', -returned, `${KINDS.income}退回`, order)
  order.promoter_owes = owes - returned
}

/** It is his when the buyer has his goods. */
whenOrderMoves('benefit', (c, order) => {
  if (order.type || order.status !== DONE) return
  const promoter = promoterOf(c, order)
  if (!promoter) return
  move(c, promoter, 'balance', incomeOf(order), KINDS.income, order)
  for (const earlier of state(c, orders)) {
    if (earlier.promoter_owes && promoterOf(c, earlier) === promoter) settle(c, earlier)
  }
})

/** Of what the buyer gets back the promoter keeps nothing. */
export function refund(c: Call, order: StoredOrder, paid: number) {
  const before = incomeOf(order)
  order.refunded = (order.refunded ?? 0) + paid
  const promoter = order.type ? 0 : promoterOf(c, order)
  if (!promoter || !isCredited(order)) return
  const owes = order.promoter_owes ?? 0
  const got = earnings(c, promoter, order.order_sn) - owes
  order.promoter_owes = owes + Math.min(before - incomeOf(order), got)
  settle(c, order)
}

/** What those have bought whom the person who asks has brought here. */
export function promotedOrders(c: Call) {
  const { id } = user(c)
  return currentOrders(c)
    .filter(order => !order.type && promoterOf(c, order) === id)
    .sort((one, other) => other.created_at - one.created_at)
}

function shown(c: Call, order: StoredOrder): PromotedOrder {
  const { user, self_mention: _point, ...view } = orderView(c, order)
  return { ...view, user: { username: user?.username ?? '' }, benefit: benefitOf(order), express: latestStep(order) }
}

export const promotion = subject()

/** Reviewed orders are done, too: what waits for its review is asked for by the other number. */
const FILTERS: Record<number, number[] | undefined> = {
  2: [SENT, TO_POINT, AT_POINT],
  10: [DONE],
  3: [REVIEWED],
}

promotion.get('/api/get/extend/orders', c => {
  const { status } = c.req.query()
  const wanted = status ? (FILTERS[Number(status)] ?? [Number(status)]) : undefined
  const list = promotedOrders(c).filter(order => !wanted || wanted.includes(order.status))
  return c.json(okList(pagedRows(c, list, order => shown(c, order))))
})

promotion.get('/api/get/extend/orders/:id', c => {
  const order = promotedOrders(c).find(({ id }) => id === Number(c.req.param('id')))
  if (!order) throw new Refusal('没有找到这条记录')
  return c.json(ok(shown(c, order)))
})
