/*
 * Handles what a buyer asks for after a sale, from the claim to the money. claimBy checks a form
 * and books the pieces on the order's lines, so that they can't be claimed twice; the desk then
 * offers the actions that fit type and status, and moveRequest sets the new status and brings the
 * order up to date. A return is on its way once the buyer gives a waybill number, and payBack then
 * returns money, points and goods. An order that is still only paid is ended as a whole instead.
 * Amounts are in fen.
 */
import type {
  AfterSaleRecord,
  AfterSaleRequest,
  AfterSaleType,
  ClaimableGoods,
  RefundCause,
} from '../src/api/afterSale'
import { storedAddresses, writtenAddress } from './addresses'
import { seededAfterSales } from './content/afterSaleSeeds'
import { desk } from './desks'
import { RETURN_RULES } from './content/documents'
import {
  body,
  entries,
  mine,
  minuteOf,
  nextId,
  ok,
  okList,
  own,
  pagedRows,
  Refusal,
  state,
  subject,
  text,
  visitor,
  whole,
  type Call,
  type Sent,
} from './frame'
import { changeStock, findGoods } from './goods'
import { KINDS, move, nameOf, returnPoints } from './ledger'
import { levelAfter, lowerLevel } from './members'
import {
  bought,
  CLOSED,
  currentOrders,
  FOR_POINTS,
  hasArrived,
  leftOf,
  mainOrders,
  moveOrder,
  PAID,
  RETURNED,
  takeBack,
  TICKETS,
  whenOrderMoves,
  type OrderLine,
  type StoredOrder,
} from './orders'
import { people } from './people'
import { endPlan } from './planProgress'
import { sendPointsGoods } from './pointsGoods'
import { share } from './pricing'
import { refund } from './promotedOrders'
import { tell, toOrder } from './shopMessages'
import { sendText } from './sms'
import { returnSupplied } from './supplies'
import { uploadedAddress } from './uploads'
import { part } from './world'

// Money back, goods back, others in their place, or what was missing: asked for by the buyer, decided at a desk.

const REFUND = 0
const RETURN = 1
const EXCHANGE = 2
const REISSUE = 3

/**
 * A request starts at WAITS. From there it is refused, granted at once, or accepted and, with a
 * waybill number, on its way until it is granted. The numbers are also places in STATES, where 4
 * has a text but no constant.
 */
const WAITS = 0
const GRANTED = 1
const ACCEPTED = 2
const REFUSED = 3
const ON_ITS_WAY = 5

/** An order that has more than one request names none of them: the app then lists them. */
const SEVERAL = -1

export interface StoredAfterSale {
  id: number
  user_id: number
  order_id: number
  sn: string
  type: AfterSaleType
  status: number
  /** Lines of the order with what was paid for the pieces. */
  goods: { id: number; num: number; price: number }[]
  /**
   * The most that can be paid back, and below it what has been, which stays 0 until money goes
   * back. keepBack lowers both by the same amount.
   */
  allow_refund_price: number
  refund_price: number
  /** What was kept back of it, since the buyer had saved that with a level that went back. */
  kept_back?: number
  cause: string
  cause_many: string
  created_at: number
  refund_time?: number
  /** The parcel that the shop has sent, and when. */
  sent?: { sn: string; time: number }
  proofs: string[]
  reject_cause?: string
  express_sn?: string
  /** Where others, or what was missing, are sent. */
  address?: StoredOrder['address']
}

const afterSales = part('afterSales', seededAfterSales)

const isRunning = ({ status }: StoredAfterSale) => [WAITS, ACCEPTED, ON_ITS_WAY].includes(status)

const orderOf = (c: Call, { order_id }: StoredAfterSale) => currentOrders(c).find(({ id }) => id === order_id)!

const lineOf = (order: StoredOrder, id: number) => order.goods.find(line => line.id === id)!

// Claims

/** What was paid for a line, without its way to the buyer. */
function paidFor(order: StoredOrder, line: OrderLine) {
  // The money less the delivery is split by price times number: 9000 paid for lines of 6000 and
  // 4000 becomes 5400 and 3600, so a reduction is spread over the lines. The line has to be one of
  // the objects that bought returns, as indexOf compares identity.
  const lines = bought(order)
  const shares = share(
    Math.max(0, order.actual_price - order.express_price),
    lines.map(({ sale_price, num }) => sale_price * num),
  )
  return shares[lines.indexOf(line)]!
}

/** What `num` more pieces of a line are worth. The last ones take the rest, so that the sum is what was paid. */
const worth = (order: StoredOrder, line: OrderLine, num: number) =>
  Math.floor(((paidFor(order, line) - (line.claimed_price ?? 0)) * num) / leftOf(line))

const claimable = (order: StoredOrder) => bought(order).filter(line => leftOf(line) > 0)

/**
 * worth reads both figures, so they move together, up with 1 and down with -1. For two pieces that
 * cost 1001 the first is worth 500; once it is booked, 501 remain for one piece, and the second is
 * worth all of that.
 */
function claim(order: StoredOrder, goods: StoredAfterSale['goods'], way: 1 | -1) {
  for (const { id, num, price } of goods) {
    const line = lineOf(order, id)
    line.claimed = (line.claimed ?? 0) + way * num
    line.claimed_price = (line.claimed_price ?? 0) + way * price
  }
}

/** Every change of a request goes through here: its order says whether one is running. */
function moveRequest(c: Call, request: StoredAfterSale, status: number, more: Partial<StoredAfterSale> = {}) {
  Object.assign(request, more, { status })
  const order = orderOf(c, request)
  // What the buyer keeps, or has got anew, he can claim again.
  const keepsGoods = status === REFUSED || (status === GRANTED && [EXCHANGE, REISSUE].includes(request.type))
  // A refused request frees its pieces together with their price. So do an exchange and a reissue
  // when granted, whereas pieces returned for money stay claimed.
  if (keepsGoods) claim(order, request.goods, -1)
  // Counted over all requests of the order, after the status is set: one that ends leaves the mark
  // at 1 while another still runs.
  order.is_aftersales = Number(state(c, afterSales).some(one => one.order_id === order.id && isRunning(one)))
}

/** The points that some pieces have cost, and their part of those that paid for the whole order. */
function pointsFor(order: StoredOrder, goods: StoredAfterSale['goods'], paid: number) {
  const { integral_deduction, use_integral_reduce_price = 0, actual_price, express_price, refunded = 0 } = order
  if (!integral_deduction) return 0
  // Rounding the running total, not each part, makes the parts add up. With a reduction of 500
  // over 10000, returns of 3333, 3333 and 3334 give 166, 167 and 167, times 100 points. The 1
  // stands in where nothing was paid beyond the delivery, to avoid dividing by 0.
  const upTo = (amount: number) =>
    Math.floor((use_integral_reduce_price * amount) / (actual_price - express_price || 1))
  const each = goods.reduce((sum, { id, num }) => sum + lineOf(order, id).integral_deduction * num, 0)
  return each + (upTo(refunded + paid) - upTo(refunded)) * 100
}

/** What somebody has saved with levels that he gives back with some pieces, less what was kept back for that before. */
function owedAfter(c: Call, order: StoredOrder, goods: StoredAfterSale['goods']) {
  // With 800 saved and 300 kept back earlier, 500 are owed if the level gets lower and 0 if it
  // doesn't. With 0 saved the result is -300: that much goes out to the buyer again.
  const { isLower, saved } = levelAfter(c, order, goods)
  const all = state(c, afterSales).filter(({ user_id }) => user_id === order.user_id)
  const owed = saved - all.reduce((sum, { kept_back = 0 }) => sum + kept_back, 0)
  return isLower ? owed : Math.min(0, owed)
}

/**
 * A negative amount reverses it all: -300 puts 300 on the balance, lowers kept_back and raises
 * both prices of the request.
 */
function keepBack(c: Call, request: StoredAfterSale, amount: number) {
  move(c, request.user_id, 'balance', -amount, amount > 0 ? '扣回级别优惠' : '退还级别优惠', orderOf(c, request))
  request.kept_back = (request.kept_back ?? 0) + amount
  request.refund_price -= amount
  request.allow_refund_price -= amount
}

function payBack(c: Call, request: StoredAfterSale) {
  // Worked out before returnAll, which lowers the level and books the pieces as returned. The
  // deduction is capped by what this request has just paid, so the buyer doesn't pay on top.
  let owed = owedAfter(c, orderOf(c, request), request.goods)
  returnAll(c, request)
  if (owed > 0) return keepBack(c, request, Math.min(owed, request.refund_price))
  // What was kept back for cheap goods goes out once they have come back, too.
  for (const earlier of state(c, afterSales).filter(one => one.user_id === request.user_id && one.kept_back)) {
    // owed is 0 or less here. With -500 and earlier requests that kept 300 and 400, the first
    // releases 300 and the second 200, and then nothing is left.
    const released = Math.max(owed, -earlier.kept_back!)
    if (released) keepBack(c, earlier, released)
    owed -= released
  }
}

/** The money, the points and the goods go back to where they came from. */
function returnAll(c: Call, request: StoredAfterSale) {
  const order = orderOf(c, request)
  const refunded = { refund_price: request.allow_refund_price, refund_time: Date.now() }
  // Nothing has left the house: this ends the whole order, which gives everything back, and the request with it.
  if (order.status === PAID) return moveOrder(c, order, RETURNED)
  move(c, order.user_id, 'balance', request.allow_refund_price, KINDS.refund, order)
  const paid = request.goods.reduce((sum, { price }) => sum + price, 0)
  // pointsFor needs the order's refunded amount without this request, so the points are worked out
  // before refund is called with it.
  returnPoints(c, order.user_id, pointsFor(order, request.goods, paid), '售后退回', order)
  for (const { id, num } of request.goods) {
    const line = lineOf(order, id)
    line.returned = (line.returned ?? 0) + num
    takeBack(c, order, line, num)
  }
  refund(c, order, paid)
  lowerLevel(c, order)
  endPlan(c, order)
  returnSupplied(
    c,
    order,
    request.goods.map(({ id, num }) => ({ ...lineOf(order, id), num })),
  )
  // moveRequest comes first because it renews is_aftersales. The order ends only when no other
  // request runs and no piece is left to claim; until then it keeps its status.
  moveRequest(c, request, GRANTED, refunded)
  if (!order.is_aftersales && !claimable(order).length) moveOrder(c, order, RETURNED)
}

// This also catches an order that its own desk refuses while a request waits: the request is
// granted with the full sum. No money is moved here, and an order that had already gone beyond
// paid is passed over.
whenOrderMoves('afterSale', (c, order, from) => {
  if (from !== PAID || ![CLOSED, RETURNED].includes(order.status)) return
  for (const request of state(c, afterSales).filter(one => one.order_id === order.id && isRunning(one))) {
    moveRequest(c, request, GRANTED, { refund_price: request.allow_refund_price, refund_time: Date.now() })
  }
})

// The desk

const TYPES = ['仅退款', '退货', '换货', '补发商品']
const STATES = ['处理中', '售后成功', '审核成功，等待填写运单号', '售后被驳回', '已取消', '等待商品寄回']

const waybill = () => ({ sn: `98${String(Date.now()).slice(-11)}`, time: Date.now() })

/** It comes off the shelf that the rest came from. */
function sendMissing(c: Call, { type }: StoredOrder, { goods_id, goods_sku_id }: OrderLine, num: number) {
  if (type === FOR_POINTS) return sendPointsGoods(c, goods_sku_id, num)
  const goods = findGoods(c, goods_id)
  if (goods.type !== 1) changeStock(goods, goods_sku_id, -num)
}

/**
 * The keys are the action names that actionsFor hands out. act looks one up only after finding it
 * there, so an unknown name doesn't get this far.
 */
const ACTIONS: Record<string, (c: Call, request: StoredAfterSale) => void> = {
  accept: (c, request) => moveRequest(c, request, ACCEPTED),
  refuse: (c, request) =>
    moveRequest(c, request, REFUSED, {
      reject_cause:
        request.type === REFUND
          ? '商品已经出库，没能拦下。收到后不满意，可以申请退货。'
          : '凭证看不出商品的问题，请拍清楚后重新申请。',
    }),
  payBack,
  send(c, request) {
    const order = orderOf(c, request)
    // An exchange loops over nothing: only a reissue takes pieces off the shelf.
    for (const { id, num } of request.type === REISSUE ? request.goods : [])
      sendMissing(c, order, lineOf(order, id), num)
    moveRequest(c, request, GRANTED, { sent: waybill() })
  },
}

/**
 * An accepted request has no action: it's the buyer's turn to send the goods and enter the waybill
 * number, which moves it on. A refund and a reissue are settled in one step, since no goods have
 * to come back first.
 */
function actionsFor({ type, status }: StoredAfterSale): [name: string, action: string][] {
  if (status === ON_ITS_WAY) return [type === RETURN ? ['收到退货，退款', 'payBack'] : ['收到退货，寄出新品', 'send']]
  if (status !== WAITS) return []
  const grant: Record<AfterSaleType, [string, string]> = {
    [REFUND]: ['退款', 'payBack'],
    [RETURN]: ['同意', 'accept'],
    [EXCHANGE]: ['同意', 'accept'],
    [REISSUE]: ['补发', 'send'],
  }
  return [grant[type], ['驳回', 'refuse']]
}

desk('afterSale', {
  title: '售后',
  jobs(c) {
    const id = visitor(c)?.id
    return state(c, afterSales)
      .filter(request => request.user_id === id && isRunning(request))
      .map(request => ({
        id: request.id,
        name: lineOf(orderOf(c, request), request.goods[0]!.id).goods_name,
        state: `${TYPES[request.type]}，${STATES[request.status]}`,
        actions: actionsFor(request),
      }))
      .reverse()
  },
  act(c, id, action) {
    const request = state(c, afterSales).find(one => one.id === id)
    // Checked against the status of the moment, so a second press of the same button is refused
    // and pays nothing again.
    if (!request || !actionsFor(request).some(([, name]) => name === action)) throw new Refusal('这个申请已经处理过了')
    ACTIONS[action]!(c, request)
    tellDecision(c, request)
  },
})

// What the app asks for

const CAUSES: Record<number, string[] | undefined> = {
  1: ['商品破损', '商品与描述不符', '收到的商品不对', '质量问题', '七天无理由退货'],
  2: ['不想要了', '地址或电话填错了', '规格选错了', '发货太慢', '其他平台更便宜'],
  3: ['少发了商品', '少发了赠品', '包裹里有空盒'],
  4: ['规格选错了', '商品破损', '收到的商品不对', '质量问题'],
}

const WAREHOUSE = {
  province: '浙江省',
  city: '杭州市',
  district: '余杭区',
  address: '良渚街道古墩路3315号2号仓',
  consignee: '陈立秋',
  phone: '13757162048',
}

const yuan = (fen: number) => `￥${(fen / 100).toFixed(2)}`

function explained({ type, status, refund_price, kept_back }: StoredAfterSale) {
  if (status === WAITS) return '售后专员正在审核，结果会显示在这里'
  if (status === ACCEPTED) return `请寄到下面的地址，签收后${type === RETURN ? '退款' : '寄出新的商品'}`
  if (status === ON_ITS_WAY) return `仓库签收后${type === RETURN ? '退款' : '寄出新的商品'}`
  if (status !== GRANTED) return ''
  if (type === EXCHANGE || type === REISSUE) return '商品已寄出，请留意快递'
  const kept = kept_back ? `，用级别省下的${yuan(kept_back)}已扣除` : ''
  return `${refund_price ? '退款已到您的余额' : '商品已退回'}${kept}`
}

const TITLES: Record<number, string | undefined> = { [ACCEPTED]: '售后申请已通过', [REFUSED]: '售后申请被驳回' }

/** The buyer hears of what was decided, and by text message where his parcel goes. */
function tellDecision(c: Call, request: StoredAfterSale) {
  const { user_id, order_id, status, reject_cause, goods } = request
  const order = orderOf(c, request)
  const name = nameOf({ goods: goods.map(({ id }) => lineOf(order, id)) })
  const words = { [ACCEPTED]: '请寄回商品，地址在售后详情里', [REFUSED]: reject_cause }[status] ?? explained(request)
  tell(
    c,
    user_id,
    TITLES[status] ?? '售后已完成',
    `${name}：${words}`,
    order.type === FOR_POINTS ? undefined : toOrder(order_id),
  )
  // The phone on the account comes first, then that of the order's address. Without either, the
  // message in the app is all he gets.
  const phone = state(c, people).find(({ id }) => id === user_id)?.phone || order.address?.phone
  if (status !== ACCEPTED || !phone) return
  const { province, city, district, address, consignee, phone: call } = WAREHOUSE
  sendText(c, phone, '退货地址', `${province}${city}${district}${address} ${consignee} ${call}`)
}

const shownLine = (line: OrderLine, num: number): ClaimableGoods => ({
  id: line.id,
  goods_cover: line.goods_cover,
  goods_name: line.goods_name,
  goods_model_name: line.goods_model_name,
  num,
  total_actual_price: line.sale_price,
})

function shownRequest(c: Call, request: StoredAfterSale): AfterSaleRecord {
  const { user_id: _user, goods, proofs, sent, address: _address, ...record } = request
  const order = orderOf(c, request)
  const { type, status, allow_refund_price } = request
  const isSentBack = [RETURN, EXCHANGE].includes(type) && [ACCEPTED, ON_ITS_WAY, GRANTED].includes(status)
  const [proof_one, proof_two, proof_three] = proofs
  // A running request already shows what would be held back now. Once it is granted, keepBack has
  // taken that off allow_refund_price, and subtracting again would count it twice.
  const owed = isRunning(request) ? Math.max(0, owedAfter(c, order, goods)) : 0
  return {
    ...record,
    allow_refund_price: Math.max(0, allow_refund_price - owed),
    type_text: TYPES[type]!,
    status_text: STATES[status]!,
    status_desc: explained(request),
    aftersales_goods: goods.map(({ id, num }) => ({ order_goods: shownLine(lineOf(order, id), num) })),
    order_split: { user_express_price: order.express_price },
    aftersales_actual_price: goods.reduce((sum, { price }) => sum + price, 0),
    ...(sent && type === EXCHANGE && { exchange_express_sn: sent.sn, exchange_express_time: sent.time }),
    ...(sent && type === REISSUE && { replenish_express_sn: sent.sn, replenish_express_time: sent.time }),
    proof_one,
    proof_two,
    proof_three,
    is_allow_return: Number(isSentBack),
    ...(isSentBack && { return_address: WAREHOUSE }),
  }
}

export const afterSaleSubject = subject()

afterSaleSubject.get('/api/get/refund/cause', c => {
  const type = Number(c.req.query('type'))
  // Type 2 and place 2 give the id 202. These types are the keys of CAUSES, numbered apart from
  // the request types, where 2 is an exchange.
  return c.json(okList((CAUSES[type] ?? []).map((value, place): RefundCause => ({ id: type * 100 + place, value }))))
})

/** What a buyer should know before he gives something back: where he gets less than he may expect. */
function noticeFor(c: Call, order: StoredOrder) {
  const goods = claimable(order).map(line => {
    const num = leftOf(line)
    return { id: line.id, num, price: worth(order, line, num) }
  })
  // Before sending, the whole price comes back, delivery included; afterwards just the worth of
  // the pieces that are left.
  const paid = order.status === PAID ? order.actual_price : goods.reduce((sum, { price }) => sum + price, 0)
  const owed = Math.max(0, owedAfter(c, order, goods))
  const hasCode = state(c, mainOrders).some(({ id, exchange_code }) => id === order.main_order_id && exchange_code)
  if (!owed && !hasCode) return ''
  return [
    ...(hasCode ? ['兑换码付的部分不退现金。商品全部退回后，兑换码会还给您，可以再用。'] : []),
    ...(owed ? [`退回后您的级别会降低，用它省下的${yuan(owed)}会从退款里扣除。`] : []),
    `全部退回时，退款${yuan(Math.max(0, paid - owed))}。`,
  ].join('\n')
}

afterSaleSubject.get('/api/get/wait/refund/goodses', c => {
  const order = own(c, currentOrders(c), c.req.query('order_id'))
  const list = claimable(order).map(line => shownLine(line, leftOf(line)))
  return c.json({ ...okList(list), data: { refund_notice: noticeFor(c, order) } })
})

/** The pieces that somebody claims: never more than he bought less what he has claimed. */
function claimedGoods(order: StoredOrder, sent: unknown): StoredAfterSale['goods'] {
  const wanted = entries<{ id: number; num: number }>(sent)
  if (!wanted.length) throw new Refusal('请选择商品')
  // Each entry is held against leftOf by itself, so two entries of 2 pieces for a line that has 2
  // left would both pass.
  if (new Set(wanted.map(({ id }) => Number(id))).size < wanted.length) throw new Refusal('商品重复了，请重新选择')
  return wanted.map(one => {
    const line = claimable(order).find(({ id }) => id === Number(one.id))
    if (!line) throw new Refusal('这件商品已经申请过售后')
    const num = whole(one.num, 1, leftOf(line), `最多可申请${leftOf(line)}件`)
    return { id: line.id, num, price: worth(order, line, num) }
  })
}

function proofsOf(c: Call, form: Sent<AfterSaleRequest>) {
  const sent = [form.proof_one, form.proof_two, form.proof_three].filter(Boolean)
  return sent.map(id => {
    const address = uploadedAddress(c, id, 'proof')
    if (!address) throw new Refusal('凭证没有上传成功，请重新添加')
    return address
  })
}

function addressFor(c: Call, { address_id }: Sent<AfterSaleRequest>) {
  const address = mine(c, state(c, storedAddresses)).find(({ id }) => id === Number(address_id))
  if (!address) throw new Refusal('请选择收货地址')
  return writtenAddress(address)
}

/** What somebody asks for now; its goods can't be asked for again. */
function claimBy(c: Call, form: Sent<AfterSaleRequest>): StoredAfterSale {
  // Nothing is awaited in here, and the order isn't changed before the call to claim below: a
  // refused form leaves it as it was, and of two requests for the same piece the second finds it
  // taken.
  const order = own(c, currentOrders(c), text(form.order_id))
  // Each ticket has a state of its own, and its money goes back once.
  if (order.type === TICKETS) throw new Refusal('门票请在“我的门票”里申请退款')
  const type = Number(form.type) as AfterSaleType
  const cause = text(form.cause)
  if (!TYPES[type]) throw new Refusal('请选择售后类型')
  if (!cause) throw new Refusal('请选择原因')
  const isRefund = type === REFUND
  if (isRefund && order.status !== PAID) throw new Refusal('订单已经发货，请在收到后申请售后')
  if (!isRefund && !hasArrived(order)) throw new Refusal('这笔订单现在不能申请售后')
  // A refund covers the order: it takes each claimable line in full and ignores the goods in the
  // form. With such a request already running no line is claimable, and the new one is refused.
  const lines = isRefund ? claimable(order).map(({ id }) => ({ id, num: lineOf(order, id).num })) : form.order_goods_ids
  const goods = claimedGoods(order, lines)
  const more = {
    proofs: proofsOf(c, form),
    ...([EXCHANGE, REISSUE].includes(type) && { address: addressFor(c, form) }),
  }

  const id = nextId(state(c, afterSales))
  const now = Date.now()
  const paid = goods.reduce((sum, { price }) => sum + price, 0)
  claim(order, goods, 1)
  // The first request leaves its id, say 7; a later one turns it into -1, which then stays, being
  // truthy like the id.
  Object.assign(order, { is_aftersales: 1, aftersales_id: order.aftersales_id ? SEVERAL : id })
  return {
    id,
    user_id: order.user_id,
    order_id: order.id,
    sn: `SH${minuteOf(now).replace(/\D/g, '')}${String(id).padStart(4, '0')}`,
    type,
    status: WAITS,
    goods,
    // Nothing has been on its way yet.
    allow_refund_price: isRefund ? order.actual_price : type === RETURN ? paid : 0,
    refund_price: 0,
    cause,
    cause_many: text(form.cause_many, 300).trim(),
    created_at: now,
    ...more,
  }
}

afterSaleSubject.post('/api/shop/order/refund', async c => {
  const form = await body<AfterSaleRequest>(c)
  state(c, afterSales).push(claimBy(c, form))
  return c.json(ok())
})

afterSaleSubject.get('/api/shop/order/refund', c => {
  const order = Number(c.req.query('order_split_id'))
  const list = mine(c, state(c, afterSales)).filter(({ order_id }) => !order || order_id === order)
  list.sort((one, other) => other.created_at - one.created_at)
  return c.json(okList(pagedRows(c, list, request => shownRequest(c, request))))
})

afterSaleSubject.get('/api/shop/order/refund/:id', c => c.json(ok(shownRequest(c, own(c, state(c, afterSales))))))

const WAYBILL = /^[A-Za-z0-9]{8,30}$/

afterSaleSubject.put('/api/shop/orders/aftersales/user/return/:id', async c => {
  const request = own(c, state(c, afterSales))
  const express_sn = text((await body<{ express_sn: string }>(c)).express_sn).trim()
  // Comes before the check of the status, so the same number sent again is answered with ok
  // although the request is on its way by then. Another number is refused at that point.
  if (request.express_sn === express_sn) return c.json(ok())
  if (request.status !== ACCEPTED) throw new Refusal('现在不需要填写物流单号')
  if (!WAYBILL.test(express_sn)) throw new Refusal('物流单号由 8 到 30 位字母和数字组成，请核对')
  moveRequest(c, request, ON_ITS_WAY, { express_sn })
  return c.json(ok())
})

afterSaleSubject.get('/api/shop/return/desc', c => c.json(ok({ value: RETURN_RULES })))
