/*
 * Gathers a buyer's shop messages from two sources. Payment, dispatch and delivery are worked out
 * from the current orders at each reading and stored nowhere, while arrivals at a pick-up point,
 * closings and whatever else goes through tell are stored when they happen. messagesOf merges
 * both, newest first, for the message list as well as for shopNews, which gives each message a
 * key. Orders for points are left out of both sources.
 */
import type { ShopMessage } from '../src/api/messages'
import { nextId, okList, paged, state, subject, user, type Call } from './frame'
import { nameOf } from './ledger'
import {
  AT_POINT,
  CLOSED,
  currentOrders,
  FOR_POINTS,
  INTO_STOCK,
  TICKETS,
  UNPAID,
  whenOrderMoves,
  type StoredOrder,
} from './orders'
import type { Person } from './people'
import { newsOf } from './readMarks'
import { part } from './world'

interface ToldMessage {
  id: number
  user_id: number
  title: string
  content: string
  at: number
  jump?: Jump
}

type Jump = Pick<ShopMessage, 'order_id' | 'jump_type' | 'jump_param'>

export const toOrder = (id: number): Jump => ({ order_id: id, jump_type: 1, jump_param: { id } })
export const toCamp = (id: number): Jump => ({ jump_type: 2, jump_param: { id } })

const told = part('toldMessages', (): ToldMessage[] => [])

/** Puts something among somebody's shop messages. What is told of an order's way stands there by itself. */
export function tell(c: Call, user_id: number, title: string, content: string, jump?: Jump) {
  const all = state(c, told)
  all.push({ id: nextId(all), user_id, title, content, at: Date.now(), jump })
}

// Runs on a move of an order, with the status it came from. Arrival and closing are stored here
// because newsOfOrder derives no step for them.
whenOrderMoves('shopMessages', (c, order, from) => {
  if (order.type === FOR_POINTS) return
  const say = (title: string, content: string) => tell(c, order.user_id, title, content, toOrder(order.id))
  if (order.status === AT_POINT) say('商品已到自提点', `${nameOf(order)}到了，有空来取吧`)
  // Whoever has paid nothing yet, and owes nothing, has lost nothing.
  const counts = from !== UNPAID || order.paid_deposit || order.group_status === 2
  if (order.status === CLOSED && counts) say('订单已关闭', `${nameOf(order)}：${order.fail_reason}`)
})

/** When an order's parcels were signed for: the newest step of their way, which is told by the minute. */
function signedAt({ expresses, deliver_time = 0 }: StoredOrder) {
  const signed = expresses.filter(({ sign_status }) => sign_status === 3)
  // Delivery is told once all parcels are signed for. The check for an empty list is needed as
  // well: without it an order with no parcels would pass as delivered.
  if (!expresses.length || signed.length < expresses.length) return undefined
  const times = signed.map(({ data_content }) => JSON.parse(data_content).lastResult.data[0].time as string)
  // The carrier's time names no zone, so "2024-05-01 10:20" is read as 10:20+08:00, which is 02:20
  // UTC. The latest parcel decides. Seconds are lost in such a time: goods sent at 10:20:30 and
  // signed for at 10:20 would seem to arrive before they left, so delivery is put at least one
  // millisecond after deliver_time.
  return Math.max(deliver_time + 1, ...times.map(time => Date.parse(`${time.replace(' ', 'T')}+08:00`)))
}

/** What comes after the payment. */
function promiseOf({ type, lacks_team, self_mention_id, address }: StoredOrder) {
  // The first match wins, so an order still lacking its team hears about the team even if it goes
  // to a pick-up point.
  if (type === TICKETS) return '入场时出示“我的门票”里的二维码'
  if (type === INTO_STOCK) return '货品已经记入您的库存'
  if (lacks_team) return '成团后发货'
  if (self_mention_id) return '商家会尽快送往自提点'
  return address ? '商家会尽快发货' : '商家会尽快为您安排'
}

/** What an order itself says of its way to the buyer. */
function newsOfOrder(order: StoredOrder): ShopMessage[] {
  const { id, type, pay_time, deliver_time, expresses, self_mention_id } = order
  const name = nameOf(order)
  const carrier = self_mention_id ? '正送往自提点' : `由${expresses[0]?.express_name ?? '商家'}送来`
  const steps: [at: number | undefined, title: string, content: string][] = [
    [pay_time, '付款成功', `${name}已付款，${promiseOf(order)}`],
    [type === INTO_STOCK ? undefined : deliver_time, '商品已发货', `${name}已发货，${carrier}`],
    [signedAt(order), '商品已送达', `${name}已签收，打开看看吧`],
  ]
  // A step without a time hasn't happened and yields no message. Goods going into stock have their
  // dispatch time blanked above for the same effect.
  return steps.flatMap(([created_at, title, content]) =>
    created_at ? { title, content, created_at, is_jump: 1, ...toOrder(id) } : [],
  )
}

function messagesOf(c: Call, person: Person): ShopMessage[] {
  const isHis = ({ user_id }: { user_id: number }) => user_id === person.id
  const others = state(c, told).filter(isHis)
  return [
    ...currentOrders(c)
      .filter(order => isHis(order) && order.type !== FOR_POINTS)
      .flatMap(newsOfOrder),
    ...others.map(({ title, content, at, jump }) => ({
      title,
      content,
      created_at: at,
      is_jump: Number(Boolean(jump)),
      ...jump,
    })),
  ].sort((one, other) => other.created_at - one.created_at)
}

export const shopNews = newsOf('shop', (c, person) => {
  const told = new Map<string, number>()
  return messagesOf(c, person)
    .reverse()
    .map(({ created_at, order_id = created_at, title, content }) => {
      // Messages are numbered from the oldest on, hence the two reversals. A second closing of
      // order 7 gets "7 订单已关闭 2" while the first keeps its key; counted from the newest, the keys
      // would swap owners with each new message. A message without an order uses its time in place
      // of the id.
      const name = `${order_id} ${title}`
      // Of an order the same may be told again.
      const times = (told.get(name) ?? 0) + 1
      told.set(name, times)
      return { key: times > 1 ? `${name} ${times}` : name, at: created_at, text: content }
    })
    .reverse()
})

export const shopMessages = subject()

shopMessages.get('/api/messages', c => {
  const person = user(c)
  shopNews.read(c, person)
  return c.json(okList(paged(c, messagesOf(c, person))))
})
