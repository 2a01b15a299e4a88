import { mine, Refusal, type Call } from './frame'
import { canCancel, CANCELLED, currentOrders, moveOrder, type StoredOrder } from './orders'

// An order that waits for its money holds what its buyer may want again: a coupon, points, pieces, his share of a sale.

const without = <Answer>(c: Call, orders: StoredOrder[], ask: () => Answer) =>
  c.var.world.asIf(() => {
    for (const order of orders) moveOrder(c, order, CANCELLED)
    return ask()
  })

/** Gives nothing where it is refused. */
function tried<Answer>(ask: () => Answer) {
  try {
    return { answer: ask() }
  } catch (refusal) {
    if (refusal instanceof Refusal) return undefined
    throw refusal
  }
}

/** A refusal names both ways out where another order of the same buyer is what stands in the way. */
export function orTellWhy<Answer>(c: Call, ask: () => Answer, list = '订单列表'): Answer {
  try {
    return ask()
  } catch (refusal) {
    if (!(refusal instanceof Refusal)) throw refusal
    const waiting = mine(c, currentOrders(c)).filter(canCancel)
    if (!waiting.length || !tried(() => without(c, waiting, ask))) throw refusal
    throw new Refusal(`${refusal.message}。你有订单还没有付款，请到${list}付款或取消`)
  }
}

/** Asks for a price. What the same order holds, where there is one, counts as free: the same costs the same. */
export const priceAgain = <Answer>(c: Call, same: StoredOrder[], ask: () => Answer, list?: string): Answer =>
  ((same.length && tried(() => without(c, same, ask))) || { answer: orTellWhy(c, ask, list) }).answer
