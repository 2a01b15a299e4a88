/*
 * Plays the seller's side by hand: it registers a desk that lists the visitor's own orders still
 * needing a step and carries out the step picked for one of them. An order's state decides which
 * steps are offered, and most of them end in moveOrder, which gets the new state with the fields
 * that belong to it. Delivery instead rewrites the parcels in place, and a lapse touches only the
 * deadline.
 */
import { randomInt } from 'node:crypto'
import { desk } from './desks'
import { HOUR, minuteOf, Refusal, visitor } from './frame'
import {
  CLOSED,
  currentOrders,
  isWaiting,
  moveOrder,
  PAID,
  SENT,
  TICKETS,
  TO_POINT,
  UNPAID,
  type StoredOrder,
} from './orders'

// The seller, as the panel beside the phone plays it.

const CARRIER = '邮政快递'

/**
 * Entries must come newest first, since latestStep takes the first one as the current step.
 */
const track = (entries: [context: string, time: number][]) =>
  JSON.stringify({
    lastResult: { data: entries.map(([context, time]) => ({ context, time: `${minuteOf(time)}:00` })) },
  })

/**
 * Changes nothing itself: it returns the fields that go to moveOrder with the new state. All goods
 * share one parcel, so lines of 2 and 3 pieces give goods_num 5.
 */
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

/**
 * The order stays in SENT, since only the buyer's receipt makes it DONE. The courier's step is
 * dated an hour back, but never before sending: sent ten minutes ago, it gets the sending time.
 */
function deliver(order: StoredOrder) {
  const now = Date.now()
  // Whoever plays the seller may send and deliver within a minute.
  const onTheRoad = Math.max(order.deliver_time ?? 0, now - HOUR)
  for (const parcel of order.expresses) {
    const { data } = JSON.parse(parcel.data_content).lastResult
    const place = order.address ? `【${order.address.city}】` : ''
    data.unshift(
      { context: `${place}已签收，感谢使用${CARRIER}`, time: `${minuteOf(now)}:00` },
      { context: `${place}快递员正在派送，电话 13900139000`, time: `${minuteOf(onTheRoad)}:00` },
    )
    Object.assign(parcel, { sign_status: 3, data_content: JSON.stringify({ lastResult: { data } }) })
  }
}

/**
 * Also the filter of the job list: an order whose state has no entry here, such as TO_POINT, is
 * not listed.
 */
const STATES: Record<number, string> = { [UNPAID]: '待付款', [PAID]: '待发货', [SENT]: '运输中' }

/**
 * An unpaid order that isWaiting can only be refused, any other unpaid one only lapse. A paid
 * order that lacks its team cannot be sent yet.
 */
function actionsFor(order: StoredOrder, isDelivered: boolean): [name: string, action: string][] {
  const { status, self_mention_id, lacks_team } = order
  const refuse: [string, string] = ['缺货退款', 'refuse']
  if (status === UNPAID) return [isWaiting(order) ? refuse : ['付款超时', 'lapse']]
  if (status === PAID) {
    if (lacks_team) return [refuse]
    return [self_mention_id ? ['送往自提点', 'sendToPoint'] : ['发货', 'send'], refuse]
  }
  return isDelivered ? [] : [['送到', 'deliver']]
}

desk('orders', {
  title: '商家',
  jobs(c) {
    const id = visitor(c)?.id
    return (
      currentOrders(c)
        .filter(({ user_id, status }) => user_id === id && status in STATES)
        // Of a ticket nothing is sent.
        .filter(({ type, status }) => type !== TICKETS || status === UNPAID)
        .sort((one, other) => other.created_at - one.created_at)
        .map(order => {
          const isDelivered = order.expresses.some(({ sign_status }) => sign_status === 3)
          return {
            id: order.id,
            name: order.goods[0]!.goods_name,
            state: isDelivered ? '已送到，等买家收货' : order.lacks_team ? '等待成团' : STATES[order.status],
            actions: actionsFor(order, isDelivered),
          }
        })
    )
  },
  act(c, id, action) {
    const order = currentOrders(c).find(one => one.id === id)
    if (!order) throw new Refusal('没有找到这笔订单')
    // Each ticket is paid back on its own.
    if (order.type === TICKETS && order.status !== UNPAID) throw new Refusal('门票请在“门票退款”里处理')
    if (action === 'send') moveOrder(c, order, SENT, send(order))
    if (action === 'sendToPoint') moveOrder(c, order, TO_POINT, { deliver_time: Date.now() })
    if (action === 'deliver') deliver(order)
    if (action === 'refuse') moveOrder(c, order, CLOSED, { fail_reason: '商家缺货，货款已退回余额' })
    if (action === 'lapse') order.valid_time = Date.now()
  },
})
