import type { FullGift, OrderGoods, Parcel, ShopOrder } from '../src/api/orders'
import type { CartLine } from './cart'
import { codes } from './exchangeCodes'
import { heldCoupons } from './coupons'
import { DAY, HOUR, Refusal, state, type Call, serialNumber, visitor } from './frame'
import { changeStock, purchases, storedGoods } from './goods'
import { KINDS, move, returnPoints } from './ledger'
import { seededOrders } from './content/orderSeeds'
import { payable, payableId, type Payment } from './payments'
import { maskPhone, people } from './people'
import { shownPoint } from './pickUpPoints'
import { shopOwner } from './shopVisits'
import { part } from './world'

/** The kind of orders that are tickets for an event. */
export const TICKETS = 99

export const UNPAID = 0
export const PAID = 1
export const SENT = 2
export const DONE = 3
export const CLOSED = 5
/** Everything went back. */
export const RETURNED = 6
export const CANCELLED = 7
/** Screenshots of a transfer wait for somebody to look at them. */
export const EXAMINED = 9
export const REVIEWED = 10
/** At the pick-up point, and before that on the way there. */
export const AT_POINT = 11
export const TO_POINT = 13

/** The kind of order whose goods their buyer keeps with the house, to sell them on. */
export const INTO_STOCK = 4

/** The kind of order that is paid with points, and perhaps some money. */
export const FOR_POINTS = 10

export interface OrderLine extends OrderGoods {
  goods_sku_id: number
  /** How many are being given back or were, and what was paid for those. */
  claimed?: number
  claimed_price?: number
  /** How many have come back for their money. */
  returned?: number
  is_reviewed?: boolean
}

/** What one seller sends to one buyer. Prices in fen, points in hundredths, times in ms. */
export interface StoredOrder {
  id: number
  main_order_id: number
  user_id: number
  order_sn: string
  status: number
  type: number
  provider_template_id: number
  goods_price: number
  express_price: number
  tax_price: number
  coupon_price: number
  full_reduction_price: number
  /** Some of the points may have paid a part of the price. */
  integral_deduction: number
  use_integral_reduce_price?: number
  actual_price: number
  created_at: number
  valid_time: number
  pay_method?: number
  pay_time?: number
  out_trade_no?: string
  deliver_time?: number
  express_time?: number
  expresses: Parcel[]
  desc: string
  fail_reason: string
  address?: ShopOrder['address']
  close_time?: number
  /** Tells a repeated request from another purchase, where no main order does. */
  request?: string
  /** The page that it was made on, as that calls itself. */
  request_no?: string
  /** The phone that codes are sent to, where that is all that is delivered. */
  phone?: string
  /** The point where it is fetched, in place of an address. */
  self_mention_id?: number
  goods: OrderLine[]
  full_gift_activity_info: FullGift[]
  /** What it was made of, as it lay in the cart or in a group's basket. */
  chosen_lines?: (CartLine & { group_booking_id?: number })[]
  is_aftersales: number
  aftersales_id: number
  /** Whose small shop it was bought in. */
  shop_user_id?: number
  /** What has been paid back for goods that came back. */
  refunded?: number
  /** Who earns with it for having brought its buyer: the one who has, where nothing is set; 0 nobody. */
  promoter_id?: number
  /** What he should have given back of it, but had spent. */
  promoter_owes?: number
  /** The flash sale that it was bought in. */
  seckill_id?: number
  /** With a group: its deposit, what of it has been paid, and 2 once the group has closed and the rest is due. */
  group_booking_id?: number
  group_booking?: { title: string }
  group_booking_price?: number
  group_ends_at?: number
  total_deposit?: number
  paid_deposit?: number
  group_status?: number
  /** Bought with friends, and not sent as long as some of them are missing. */
  group_buy_info_id?: number
  lacks_team?: boolean
  /** So much of the rest is paid next, in fen; what has been paid in parts is its deposit. */
  pay_part?: number
  /** Pictures of a transfer, and why it was refused. */
  bank_transfer?: string[]
  bank_transfer_reject_msg?: string
  /** The level that it raises its buyer to. */
  upgrade_level?: number
  /** The level whose price it has. */
  price_level?: number
}

/** What was bought at once, from however many sellers. */
export interface MainOrder {
  id: number
  user_id: number
  created_at: number
  /** Tells a repeated request from another purchase. */
  request: string
  /** The held coupon that was used; 0 none. */
  coupon_id: number
  exchange_code: string
  /** What was bought, and where it goes; older ones don't say so. */
  goods?: string
  place?: string
}

export const orders = part('orders', seededOrders, 2)
export const mainOrders = part('mainOrders', (): MainOrder[] => [])

// Moves

/** Where an order may go from each state. */
const WAYS: Record<number, number[] | undefined> = {
  [UNPAID]: [PAID, EXAMINED, CLOSED, CANCELLED],
  [EXAMINED]: [PAID, CLOSED],
  [PAID]: [SENT, TO_POINT, CLOSED, RETURNED],
  [SENT]: [DONE, RETURNED],
  [TO_POINT]: [AT_POINT, RETURNED],
  [AT_POINT]: [DONE, RETURNED],
  [DONE]: [REVIEWED, RETURNED],
  [REVIEWED]: [RETURNED],
}

export const isOver = ({ status }: StoredOrder) => status === CLOSED || status === CANCELLED

/** The lines that somebody has paid for: no gifts. */
export const bought = ({ goods }: Pick<StoredOrder, 'goods'>) => goods.filter(({ is_gift }) => !is_gift)

/**
 * Whether something can be wrong with what has arrived. What lies in the house's own store has not been anywhere, a
 * ticket neither, and a code that somebody has read can't be sent back.
 */
export const hasArrived = ({ status, type, phone }: Pick<StoredOrder, 'status' | 'type' | 'phone'>) =>
  [SENT, DONE, REVIEWED].includes(status) && type !== INTO_STOCK && type !== TICKETS && !phone

/** How many of a line can still be given back. */
export const leftOf = ({ num, claimed = 0 }: OrderLine) => num - claimed

/** Some goods lie on the shelf again and don't count for their buyer's limit. */
export function takeBack(c: Call, order: StoredOrder, { goods_id, goods_sku_id }: OrderLine, num: number) {
  const goods = state(c, storedGoods).find(({ id }) => id === goods_id)
  if (!goods) return
  if (goods.type !== 1) changeStock(goods, goods_sku_id, num)
  let rest = num
  for (const counted of state(c, purchases)) {
    if (counted.user_id !== order.user_id || counted.goods_id !== goods_id) continue
    const taken = Math.min(rest, counted.num)
    counted.num -= taken
    rest -= taken
  }
}

/** What was taken for an order that came to nothing comes back. */
function giveBack(c: Call, order: StoredOrder) {
  for (const line of order.goods) takeBack(c, order, line, line.num)
  returnPoints(c, order.user_id, order.integral_deduction, '订单取消退回', order)
}

/** A coupon or a code comes back with the last order that it served. */
function giveBackVoucher(c: Call, { main_order_id }: StoredOrder) {
  const main = state(c, mainOrders).find(({ id }) => id === main_order_id)
  const parts = state(c, orders).filter(one => one.main_order_id === main_order_id)
  if (!main || !parts.every(one => isOver(one) || one.status === RETURNED)) return
  const coupon = state(c, heldCoupons).find(({ id }) => id === main.coupon_id)
  if (coupon) coupon.is_use = 0
  const code = state(c, codes).find(({ code }) => code === main.exchange_code)
  if (code) code.used = false
}

type Follower = (c: Call, order: StoredOrder, from: number) => void
const followers = new Map<string, Follower>()

/** Whoever has something to do when an order has moved on says so here, under a name of its own. */
export const whenOrderMoves = (name: string, follow: Follower) => void followers.set(name, follow)

/** The only place where an order changes its state. */
export function moveOrder(c: Call, order: StoredOrder, status: number, more: Partial<StoredOrder> = {}) {
  const mustWait = order.lacks_team && (status === SENT || status === TO_POINT)
  if (mustWait || !WAYS[order.status]?.includes(status)) throw new Refusal('订单状态已变化，请刷新后再试')
  const paid = order.status === PAID ? order.actual_price : (order.paid_deposit ?? 0)
  const wasNeverSent = order.status === PAID && status === RETURNED
  if (status === CLOSED || status === CANCELLED || wasNeverSent) {
    move(c, order.user_id, 'balance', paid, KINDS.refund, order)
    giveBack(c, order)
  }
  const from = order.status
  Object.assign(order, more, { status })
  if (isOver(order) || status === RETURNED) giveBackVoucher(c, order)
  for (const follow of followers.values()) follow(c, order, from)
}

/** How long an order waits for its money. */
export const PATIENCE = 2 * HOUR

/** Adds an order that waits for its money. What isn't named is nothing; what it costs is the sum of its parts. */
export function addOrder(c: Call, named: Pick<StoredOrder, 'user_id' | 'goods'> & Partial<StoredOrder>) {
  const now = Date.now()
  const parts = {
    goods_price: named.goods.reduce((sum, { sale_price, num }) => sum + sale_price * num, 0),
    express_price: 0,
    tax_price: 0,
    coupon_price: 0,
    full_reduction_price: 0,
    ...named,
  }
  const reduced = Math.max(0, parts.goods_price - parts.full_reduction_price - parts.coupon_price)
  const shop = named.type ? undefined : shopOwner(c)
  const order: StoredOrder = {
    id: payableId(c),
    ...(shop && { shop_user_id: shop.id }),
    main_order_id: 0,
    order_sn: serialNumber(now),
    status: UNPAID,
    type: 0,
    provider_template_id: 2,
    integral_deduction: 0,
    actual_price: reduced + parts.express_price + parts.tax_price,
    created_at: now,
    valid_time: now + PATIENCE,
    expresses: [],
    desc: '',
    fail_reason: '',
    full_gift_activity_info: [],
    is_aftersales: 0,
    aftersales_id: 0,
    ...parts,
  }
  state(c, orders).push(order)
  return order
}

/** How long the rest of a booking may wait once its group has closed. */
export const REST = 2 * DAY

/** Whose deposit is paid, or who has none to pay: nothing is due until the group has closed. */
export const isWaiting = ({ status, group_status, paid_deposit, total_deposit }: StoredOrder) =>
  status === UNPAID && group_status === 1 && paid_deposit === total_deposit

/** Phones count whole seconds, and ask again when theirs are over. */
const isOpen = ({ status, valid_time }: StoredOrder) =>
  status === UNPAID && Math.floor(valid_time / 1000) > Date.now() / 1000

type Passing = (c: Call, all: StoredOrder[]) => void
const passings = new Map<string, Passing>()

/** Whoever moves orders at a certain time says so here, under a name of his own: it is done before anybody sees them. */
export const whenTimePasses = (name: string, pass: Passing) => void passings.set(name, pass)

/** The second for which a call has done that: a list looks at the orders for each of its rows. */
const passed = new WeakMap<Call, number>()

/** Says of an order that is closed what had been paid for it; the ledger gives it back. */
export const depositBack = (fen: number) => `已付的￥${(fen / 100).toFixed(2)}已退回余额`

/** All orders, as they are by now: those closed that nobody has paid in time. */
export function currentOrders(c: Call) {
  const all = state(c, orders)
  const second = Math.floor(Date.now() / 1000)
  if (passed.get(c) === second) return all
  passed.set(c, second)
  for (const pass of passings.values()) pass(c, all)
  for (const order of all) {
    if (order.status === UNPAID && !isOpen(order)) {
      const fail_reason = `超时未付款，${order.paid_deposit ? depositBack(order.paid_deposit) : '订单已关闭'}`
      moveOrder(c, order, CLOSED, { fail_reason })
    }
  }
  return all
}

/** Whether an order has brought certain goods that its buyer still has, or will get. */
export const brings = (order: StoredOrder, goods_id: number) =>
  Boolean(order.pay_time) &&
  !isOver(order) &&
  order.status !== RETURNED &&
  order.goods.some(line => line.goods_id === goods_id && (line.returned ?? 0) < line.num)

/** The orders with certain goods that somebody has paid. */
export const ordersWith = (c: Call, user_id: number, goods_id: number) =>
  currentOrders(c).filter(order => order.user_id === user_id && brings(order, goods_id))

// Paying

const subjectOf = ([first, ...others]: StoredOrder[]) =>
  `${first!.goods[0]!.goods_name}${others.length || first!.goods.length > 1 ? ' 等' : ''}`

const hasLapsed = ({ status, pay_time }: StoredOrder) => status === CLOSED && !pay_time

/** Of a booking first its deposit, then nothing until its group has closed. */
export function dueOf({
  actual_price,
  group_booking_id,
  total_deposit = 0,
  paid_deposit = 0,
  group_status,
  pay_part = Infinity,
}: StoredOrder) {
  if (!group_booking_id) return Math.min(pay_part, actual_price - paid_deposit)
  if (group_status === 2) return actual_price - paid_deposit
  return total_deposit - paid_deposit
}

/** What is due for some orders bought at once; where time has run out for all of them, what was due. */
function payableOf(id: number, own: StoredOrder[], user_id: number) {
  const open = own.filter(({ status }) => status === UNPAID)
  const unpaid = open.length ? open : own.filter(hasLapsed)
  // Some are closed before their time, such as those for a team that others have filled.
  const latest = open.length ? Infinity : Date.now()
  return {
    id,
    user_id,
    due: unpaid.reduce((sum, order) => sum + dueOf(order), 0),
    valid_time: Math.min(latest, ...unpaid.map(({ valid_time }) => valid_time)),
    subject: unpaid.length ? subjectOf(unpaid) : '',
    isFromAbroad: unpaid.some(({ provider_template_id }) => provider_template_id === 3),
  }
}

const markPaid = (c: Call, unpaid: StoredOrder[], { pay_method, out_trade_no }: Payment) => {
  for (const order of unpaid) {
    const paid = (order.paid_deposit ?? 0) + (order.pay_part ?? Infinity)
    if (paid < order.actual_price) Object.assign(order, { paid_deposit: paid, pay_part: undefined })
    else if (order.group_status === 1) {
      Object.assign(order, { paid_deposit: order.total_deposit, valid_time: order.group_ends_at! + REST })
    } else moveOrder(c, order, PAID, { pay_method, out_trade_no, pay_time: Date.now() })
  }
}

export const partsOf = (c: Call, { id }: Pick<MainOrder, 'id'>) =>
  currentOrders(c).filter(({ main_order_id }) => main_order_id === id)

payable('mainOrder', {
  find(c, id) {
    const main = state(c, mainOrders).find(one => one.id === id)
    return main && payableOf(id, partsOf(c, main), main.user_id)
  },
  paid: (c, id, payment) =>
    markPaid(
      c,
      partsOf(c, { id }).filter(({ status }) => status === UNPAID),
      payment,
    ),
})

payable('order', {
  find(c, id) {
    const order = currentOrders(c).find(one => one.id === id)
    return order && payableOf(id, [order], order.user_id)
  },
  paid: (c, id, payment) =>
    markPaid(
      c,
      currentOrders(c).filter(one => one.id === id),
      payment,
    ),
})

/** A paid deposit holds its buyer to what he has ordered with others. */
export const canCancel = ({ status, paid_deposit }: Pick<StoredOrder, 'status' | 'paid_deposit'>) =>
  status === UNPAID && !paid_deposit

// What the app asks for

/** Where a buyer lives is for himself and for who hands him his goods. Who earns with them knows him by his username. */
function knowsBuyer(c: Call, { user_id, self_mention_id }: StoredOrder) {
  const person = visitor(c)
  return person?.id === user_id || Boolean(self_mention_id && person?.point_id === self_mention_id)
}

export const phoneFor = (c: Call, order: StoredOrder, phone: string) =>
  knowsBuyer(c, order) ? phone : maskPhone(phone)

const usernameOf = (c: Call, { user_id }: StoredOrder) =>
  state(c, people).find(({ id }) => id === user_id)?.username ?? ''

export function shownOrder(c: Call, stored: StoredOrder): ShopOrder {
  const { user_id: _user, promoter_id: _promoter, promoter_owes: _owes, chosen_lines: _lines, ...order } = stored
  const { status, expresses, self_mention_id, address, phone } = order
  const canClaim = hasArrived(order) && bought(order).some(line => leftOf(line) > 0)
  return {
    ...order,
    ...(phone && { phone: phoneFor(c, stored, phone) }),
    ...(address && {
      address: knowsBuyer(c, stored)
        ? address
        : { ...address, consignee: usernameOf(c, stored), phone: maskPhone(address.phone), address: '' },
    }),
    valid_time: Math.floor(order.valid_time / 1000),
    send_express_type: self_mention_id ? 2 : 1,
    ...(self_mention_id && { self_mention: shownPoint(c, self_mention_id) }),
    paid_price: order.pay_time ? order.actual_price : (order.paid_deposit ?? 0),
    express_status: expresses.length ? 2 : 0,
    can_cancel: Number(canCancel(order)),
    can_receipt: Number(status === SENT || status === AT_POINT),
    is_allow_aftersales: Number(!canClaim),
    order_goods: bought(order).map(line => ({
      ...line,
      goods_sku_name: line.goods_model_name,
      goods_price: line.sale_price,
    })),
  }
}
