import { randomInt } from 'node:crypto'
import { body, minuteOf, ok, okList, Refusal, subject, visitor } from './frame'
import { CLOSED, currentOrders, moveOrder, PAID, SENT, UNPAID, type StoredOrder } from './orders'

// The seller, as the panel beside the phone plays it.

const CARRIER = '邮政快递'

const track = (entries: [context: string, time: number][]) =>
  JSON.stringify({
    lastResult: { data: entries.map(([context, time]) => ({ context, time: `${minuteOf(time)}:00` })) },
  })

function send(order: StoredOrder): Partial<StoredOrder> {
  const now = Date.now()
  return {
    deliver_time: now,
    expresses: [
      {
        goods_cover: order.goods[0]!.goods_cover,
        goods_num: order.goods.reduce((sum, { num }) => sum + num, 0),
        sign_status: 1,
        express_name: CARRIER,
        express_num: `98${randomInt(1e10, 1e11)}`,
        data_content: track([['【杭州市】快递员已揽收，正送往分拣中心', now]]),
      },
    ],
  }
}

function deliver(order: StoredOrder) {
  const now = Date.now()
  for (const parcel of order.expresses) {
    const { data } = JSON.parse(parcel.data_content).lastResult
    const place = order.address ? `【${order.address.city}】` : ''
    data.unshift(
      { context: `${place}已签收，感谢使用${CARRIER}`, time: `${minuteOf(now)}:00` },
      { context: `${place}快递员正在派送`, time: `${minuteOf(now - 3_600_000)}:00` },
    )
    Object.assign(parcel, { sign_status: 3, data_content: JSON.stringify({ lastResult: { data } }) })
  }
}

export const orderSeller = subject()

orderSeller.get('/simulator/orders', c => {
  c.set('token', c.req.query('token') ?? '')
  const id = visitor(c)?.id
  const list = currentOrders(c)
    .filter(({ user_id, status }) => user_id === id && [UNPAID, PAID, SENT].includes(status))
    .sort((one, other) => other.created_at - one.created_at)
  return c.json(
    okList(
      list.map(({ id, status, goods, expresses }) => ({
        id,
        status,
        name: goods[0]!.goods_name,
        isDelivered: expresses.some(({ sign_status }) => sign_status === 3),
      })),
    ),
  )
})

orderSeller.post('/simulator/orders/:id', async c => {
  const order = currentOrders(c).find(({ id }) => id === Number(c.req.param('id')))
  if (!order) throw new Refusal('没有找到这笔订单')
  const { action } = await body<{ action: 'send' | 'deliver' | 'refuse' | 'lapse' }>(c)
  if (action === 'send') moveOrder(c, order, SENT, send(order))
  if (action === 'deliver') deliver(order)
  if (action === 'refuse') moveOrder(c, order, CLOSED, { fail_reason: '商家缺货，货款已退回余额' })
  if (action === 'lapse') order.valid_time = Date.now()
  return c.json(ok())
})
