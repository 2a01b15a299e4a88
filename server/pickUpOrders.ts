import { desk } from './desks'
import { ok, okList, own, pagedRows, Refusal, subject, user, visitor, type Call } from './frame'
import { AT_POINT, currentOrders, DONE, moveOrder, REVIEWED, TO_POINT, type StoredOrder } from './orders'
import { orderView } from './orderViews'

// Orders that are fetched at a point: what its keeper does with them, in the app or on his desk behind it.

const arrive = (c: Call, order: StoredOrder) => moveOrder(c, order, AT_POINT)

const handOver = (c: Call, order: StoredOrder) => moveOrder(c, order, DONE, { express_time: Date.now() })

/** What the seller still has is no concern of the keeper. */
const FROM_SENT_ON = [TO_POINT, AT_POINT, DONE, REVIEWED]
const FILTERS: Record<number, number[] | undefined> = { 13: [TO_POINT], 11: [AT_POINT], 3: [DONE, REVIEWED] }

/** The orders at the point of the person who asks. */
export function ordersAtPoint(c: Call) {
  const { point_id } = user(c)
  return currentOrders(c).filter(({ self_mention_id }) => self_mention_id && self_mention_id === point_id)
}

export function orderAtPoint(c: Call) {
  const order = ordersAtPoint(c).find(({ id }) => id === Number(c.req.param('id')))
  if (!order) throw new Refusal('没有找到这条记录')
  return order
}

export const pickUpOrders = subject()

pickUpOrders.get('/api/shop/pick/up/order/list', c => {
  const status = Number(c.req.query('status'))
  const list = ordersAtPoint(c)
    .filter(order => (FILTERS[status] ?? FROM_SENT_ON).includes(order.status))
    .sort((one, other) => other.created_at - one.created_at)
  return c.json(okList(pagedRows(c, list, order => orderView(c, order))))
})

/** Of a booking the rows name what was paid and what is missing: above them stands until when. */
const detailOf = (c: Call, order: StoredOrder) => ok({ ...orderView(c, order), is_pay_many: false })

pickUpOrders.get('/api/shop/pick/up/order/user/detail/:id', c => c.json(detailOf(c, own(c, currentOrders(c)))))

pickUpOrders.get('/api/shop/pick/up/order/detail/:id', c => c.json(detailOf(c, orderAtPoint(c))))

pickUpOrders.put('/api/shop/pick/up/order/arrived/:id', c => {
  arrive(c, orderAtPoint(c))
  return c.json(ok())
})

/** The buyer says that he has it, or the keeper that he has handed it over. */
pickUpOrders.put('/api/shop/finish/order/:id', c => {
  const { id } = user(c)
  const bought = currentOrders(c).find(order => order.id === Number(c.req.param('id')) && order.user_id === id)
  handOver(c, bought ?? orderAtPoint(c))
  return c.json(ok())
})

desk('pickUpPoint', {
  title: '自提点',
  jobs: c =>
    currentOrders(c)
      .filter(({ user_id, status }) => user_id === visitor(c)?.id && (status === TO_POINT || status === AT_POINT))
      .map(({ id, status, goods }) => ({
        id,
        name: goods[0]!.goods_name,
        state: status === TO_POINT ? '送往自提点' : '等买家来取',
        actions: [status === TO_POINT ? ['已到货', 'arrive'] : ['交给买家', 'handOver']],
      })),
  act(c, id, action) {
    const order = currentOrders(c).find(one => one.id === id)
    if (!order) throw new Refusal('没有找到这笔订单')
    if (action === 'arrive') arrive(c, order)
    if (action === 'handOver') handOver(c, order)
  },
})
