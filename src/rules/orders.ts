import type { OrderGoods, Parcel, ShopOrder } from '@/api/orders'
import { saysNo } from './answers'

const STATES: Record<number, string | undefined> = {
  0: '待付款',
  1: '待发货',
  2: '待收货',
  3: '交易成功',
  4: '售后中',
  5: '已关闭',
  6: '售后完成',
  7: '已取消',
  8: '交易成功',
  9: '待审核',
  10: '交易成功',
  11: '待自提',
  12: '待确认',
  13: '配送中',
}

/** An order's state as the order cards call it. */
export const orderStatus = (status?: unknown) => (typeof status === 'number' ? STATES[status] : undefined)

type State = Pick<ShopOrder, 'status' | 'is_aftersales'>

/** What an order's own screens call its state: while goods are being given back, that alone counts. */
export const orderState = ({ status, is_aftersales }: State) => (is_aftersales ? '售后中' : (orderStatus(status) ?? ''))

export const WAITS_FOR_PAYMENT = 0
export const PAID = 1
export const ON_ITS_WAY = 2
export const DONE = 3
const REVIEWED = 10
const TO_BE_FETCHED = 11
const LAPSED = 5
const CANCELLED = 7

/** Whether nothing comes of it any more. */
export const isClosed = ({ status }: Pick<ShopOrder, 'status'>) => status === LAPSED || status === CANCELLED

export type GoodsCount = Pick<OrderGoods, 'goods_name' | 'num'>

/** Tells the same goods in the same numbers from others. Ids may be those of an offer or a package; names are the same. */
export function countedGoods(lines: GoodsCount[]) {
  const numbers = new Map<string, number>()
  for (const { goods_name, num } of lines) if (num) numbers.set(goods_name, (numbers.get(goods_name) ?? 0) + num)
  return [...numbers]
    .map(([name, num]) => `${name} ×${num}`)
    .sort()
    .join('\n')
}

/** A ticket for an event: nobody sends it. */
const TICKETS = 99

type Booking = Pick<ShopOrder, 'status' | 'group_booking_id' | 'total_deposit' | 'paid_deposit' | 'group_status'>

/** A booking is paid twice: its deposit at once where there is one, the rest when the group has closed. */
export const canPay = ({ status, group_booking_id, total_deposit, paid_deposit, group_status }: Booking) =>
  status === WAITS_FOR_PAYMENT && (!group_booking_id || (total_deposit !== 0 && !paid_deposit) || group_status === 2)

/** What is to be paid next, and in which words. */
export function amountDue(order: Pick<ShopOrder, 'status' | 'actual_price' | 'pay_time'> & Booking) {
  const { status, actual_price, pay_time, group_booking_id, paid_deposit = 0, total_deposit = 0 } = order
  // What was paid before it lapsed has come back.
  if (isClosed(order) && !pay_time && paid_deposit) return { words: '已退款：', fen: paid_deposit }
  if (isClosed(order) && !pay_time && group_booking_id) return { words: '团购价：', fen: actual_price }
  if (!group_booking_id || status !== WAITS_FOR_PAYMENT) return { words: '实付：', fen: actual_price }
  if (!paid_deposit && total_deposit) return { words: '预付款：', fen: total_deposit }
  if (!paid_deposit) return { words: '需付款：', fen: actual_price }
  return { words: '已付预付款，需付款：', fen: actual_price - paid_deposit }
}

export type OrderAction =
  'cancel' | 'pay' | 'refund' | 'parcels' | 'receive' | 'afterSale' | 'afterSaleDetail' | 'review'

export const ACTION_NAMES: Record<OrderAction, string> = {
  cancel: '取消订单',
  refund: '申请退款',
  afterSale: '申请售后',
  afterSaleDetail: '售后详情',
  parcels: '查看物流',
  review: '晒单评价',
  receive: '确认收货',
  pay: '立即支付',
}

/** What most people are there for. */
export const isMain = (action: OrderAction) => action === 'pay' || action === 'receive'

/** Its `express_status`, not its state. */
const PARCELS_SENT = 2

/**
 * What the buyer can do with an order, the main thing last. Where the record doesn't say whether he may, his list offers
 * nothing; on the order's own page `byState` goes by how it stands.
 */
export function orderActions(order: ShopOrder, byState = false): OrderAction[] {
  const { status, is_aftersales, aftersales_id, is_allow_aftersales } = order
  const {
    can_cancel = byState && status === WAITS_FOR_PAYMENT,
    can_receipt = byState && status === ON_ITS_WAY,
    express_status = byState ? PARCELS_SENT : 0,
  } = order
  const isSent = [ON_ITS_WAY, DONE, REVIEWED].includes(status)
  const actions: [OrderAction, boolean][] = [
    ['cancel', Boolean(can_cancel)],
    ['refund', status === PAID && !is_aftersales],
    ['afterSale', isSent && saysNo(is_allow_aftersales)],
    ['afterSaleDetail', Boolean(is_aftersales || aftersales_id)],
    ['parcels', status === ON_ITS_WAY && express_status === PARCELS_SENT],
    ['review', status === DONE && order.type !== TICKETS],
    ['receive', [ON_ITS_WAY, TO_BE_FETCHED].includes(status) && Boolean(can_receipt)],
    ['pay', canPay(order)],
  ]
  return actions.filter(([, isOffered]) => isOffered).map(([action]) => action)
}

/** How an order reaches its buyer: he fetches it at a point. */
export const PICKED_UP = 2

const EXCHANGE = 9
const RECEIVED = 2

/** Of an exchange the list shows only what one gets, where the order says which that is. */
export function shownGoods({ goods }: Pick<ShopOrder, 'goods'>, kind?: string): OrderGoods[] {
  const received = goods.filter(({ exchange_type }) => exchange_type === RECEIVED)
  return Number(kind) === EXCHANGE && received.length ? received : goods
}

const TABS: [status: number, name: string][] = [
  [-1, '全部'],
  [0, '待付款'],
  [1, '待发货'],
  [2, '待收货'],
  [3, '已完成'],
  [5, '已取消'],
]

/** Window title and filters of each kind of order. */
const KINDS: Record<string, { title: string; states: number[] } | undefined> = {
  3: { title: '提货订单列表', states: [-1, 0, 1, 2, 3, 5] },
  4: { title: '进货订单列表', states: [-1, 0, 3, 5] },
  9: { title: '置换订单列表', states: [-1, 0, 3] },
}

export const orderTabs = (kind = '') => TABS.filter(([id]) => (KINDS[kind]?.states ?? [-1, 0, 1, 2, 3]).includes(id))

/** Where the tab of a state stands; for any other state the first. */
export const tabOf = (tabs: [status: number, name: string][], status: unknown) =>
  Math.max(
    0,
    tabs.findIndex(([one]) => one === Number(status)),
  )

/** Empty for the orders of the shop. */
export const listTitle = (kind = '') => KINDS[kind]?.title ?? ''

const SIGNED = 3
const WAYS = ['在途中', '已揽收', '疑难', '已签收', '退签', '同城派送中', '退回', '转单']

/** Where a parcel is: in words, or with kind 2 as the mark of its newest step. */
export const signStatus2text = (status: number, kind = 1) =>
  kind === 2 ? (status === SIGNED ? '签' : '运') : (WAYS[status] ?? '')

export interface TrackStep {
  context: string
  time: string
}

/** The way of a parcel, the newest step first. Carriers send whatever they like. */
export function trackOf({ data_content }: Pick<Parcel, 'data_content'>): TrackStep[] {
  try {
    const { data } = JSON.parse(data_content).lastResult
    return Array.isArray(data) ? data.filter(Boolean) : []
  } catch {
    return []
  }
}

const GIFTS: Record<string, string | undefined> = {
  first_up_a_gift: '首次升级特约',
  pay_gift_scale: '首单',
  take_of_special_user: '首单',
  take_of_snz: '首单',
  take_temp_activity202209: '首单',
}

/** Why there is a gift, by its kind; empty for a kind that says nothing. */
export const giftReason = (code = '') => GIFTS[code] ?? ''

/** What was written, split around the first mobile number in it: its middle part is the number. */
export const aroundPhone = (text: string) => /^(|[^]*?\D)(1\d{10})(?!\d)([^]*)$/.exec(text)?.slice(1) ?? [text]
