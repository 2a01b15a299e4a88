import { createHash, randomInt } from 'node:crypto'
import type { Address } from '../src/api/addresses'
import type { CreatedOrder, FullGift, OrderGoods, Parcel, PricedOrder, ShopOrder } from '../src/api/orders'
import type { OrderCounts } from '../src/api/personalCentre'
import { findByPhone } from './account'
import { storedAddresses } from './addresses'
import { cartLines } from './cart'
import { heldCoupons } from './coupons'
import { codeFor, codes } from './exchangeCodes'
import {
  body,
  DAY,
  mine,
  minuteOf,
  ok,
  okList,
  own,
  paged,
  Refusal,
  state,
  subject,
  text,
  user,
  visitor,
  type Call,
} from './frame'
import { findGoods, purchases } from './goods'
import { bookedLines, bookedPrice, bookingNamed, confirmBooking, emptyBasket, PICK_UP_POINTS } from './groupBookings'
import { seededOrders } from './orderSeeds'
import { payable, payableId, type Payment } from './payments'
import { people } from './people'
import {
  confirmed,
  giftsFor,
  isParcel,
  noteFor,
  price,
  sumOf,
  type Line,
  type OrderForm,
  type PricedGroup,
} from './pricing'
import { uploadedAddress } from './uploads'
import { walletOf } from './wallet'
import { part } from './world'

export const UNPAID = 0
export const PAID = 1
export const SENT = 2
export const DONE = 3
export const CLOSED = 5
export const CANCELLED = 7
const REVIEWED = 10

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
  integral_deduction: number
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
  goods: (OrderGoods & { goods_sku_id: number })[]
  full_gift_activity_info: FullGift[]
  is_aftersales: number
  aftersales_id: number
  /** With a group: its deposit, what of it has been paid, and 2 once the group has closed and the rest is due. */
  group_booking_id?: number
  group_booking?: { title: string }
  group_booking_price?: number
  group_ends_at?: number
  total_deposit?: number
  paid_deposit?: number
  group_status?: number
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
}

export const orders = part('orders', seededOrders)
const mainOrders = part('mainOrders', (): MainOrder[] => [])

// Moves

/** Where an order may go from each state. */
const WAYS: Record<number, number[] | undefined> = {
  [UNPAID]: [PAID, CLOSED, CANCELLED],
  [PAID]: [SENT, CLOSED],
  [SENT]: [DONE],
  [DONE]: [REVIEWED],
}

const isOver = ({ status }: StoredOrder) => status === CLOSED || status === CANCELLED

/** Everything that was taken for an order comes back; a coupon or a code only with the last order that it served. */
function giveBack(c: Call, order: StoredOrder) {
  for (const line of order.goods) {
    if (line.is_gift) continue
    const goods = findGoods(c, line.goods_id)
    if (goods.type !== 1) changeStock(goods, line.goods_sku_id, line.num)
    const counted = state(c, purchases)
    const bought = counted.find(
      one => one.user_id === order.user_id && one.goods_id === line.goods_id && one.num >= line.num,
    )
    if (bought) bought.num -= line.num
  }
  const buyer = state(c, people).find(({ id }) => id === order.user_id)
  if (buyer) buyer.integral += order.integral_deduction
  const main = state(c, mainOrders).find(({ id }) => id === order.main_order_id)
  const others = state(c, orders).filter(one => one.main_order_id === order.main_order_id && one !== order)
  if (!main || !others.every(isOver)) return
  const coupon = state(c, heldCoupons).find(({ id }) => id === main.coupon_id)
  if (coupon) coupon.is_use = 0
  const code = state(c, codes).find(({ code }) => code === main.exchange_code)
  if (code) code.used = false
}

/** The only place where an order changes its state. */
export function moveOrder(c: Call, order: StoredOrder, status: number, more: Partial<StoredOrder> = {}) {
  if (!WAYS[order.status]?.includes(status)) throw new Refusal('订单状态已变化，请刷新后再试')
  const paid = order.status === PAID ? order.actual_price : (order.paid_deposit ?? 0)
  if (status === CLOSED || status === CANCELLED) {
    walletOf(c, { id: order.user_id }).balance += paid
    giveBack(c, order)
  }
  Object.assign(order, more, { status })
}

/** How long the rest of a booking may wait once its group has closed. */
const REST = 2 * DAY

const isWaiting = ({ group_status, paid_deposit, total_deposit }: StoredOrder) =>
  group_status === 1 && (paid_deposit === total_deposit || !total_deposit)

const isOpen = ({ status, valid_time }: StoredOrder) => status === UNPAID && valid_time > Date.now()

/** All orders, those closed that nobody has paid in time. */
export function currentOrders(c: Call) {
  const all = state(c, orders)
  for (const order of all) {
    if (order.status === UNPAID && isWaiting(order) && order.group_ends_at! <= Date.now()) {
      Object.assign(order, { group_status: 2, valid_time: order.group_ends_at! + REST })
    }
    if (order.status === UNPAID && !isOpen(order))
      moveOrder(c, order, CLOSED, { fail_reason: '超时未付款，订单已关闭' })
  }
  return all
}

/** The orders with certain goods that somebody has paid. */
export const ordersWith = (c: Call, user_id: number, goods_id: number) =>
  currentOrders(c).filter(
    order =>
      order.user_id === user_id &&
      order.pay_time &&
      !isOver(order) &&
      order.goods.some(line => line.goods_id === goods_id),
  )

// Paying

const subjectOf = ([first, ...others]: StoredOrder[]) =>
  `${first!.goods[0]!.goods_name}${others.length || first!.goods.length > 1 ? ' 等' : ''}`

const hasLapsed = ({ status, pay_time }: StoredOrder) => status === CLOSED && !pay_time

/** Of a booking first its deposit, then nothing until its group has closed. */
function dueOf({ actual_price, group_booking_id, total_deposit = 0, paid_deposit = 0, group_status }: StoredOrder) {
  if (!group_booking_id) return actual_price
  if (group_status === 2) return actual_price - paid_deposit
  return total_deposit - paid_deposit
}

/** What is due for some orders bought at once; where time has run out for all of them, what was due. */
function payableOf(id: number, own: StoredOrder[], user_id: number) {
  const open = own.filter(({ status }) => status === UNPAID)
  const unpaid = open.length ? open : own.filter(hasLapsed)
  return {
    id,
    user_id,
    due: unpaid.reduce((sum, order) => sum + dueOf(order), 0),
    valid_time: Math.min(...unpaid.map(({ valid_time }) => valid_time)),
    subject: unpaid.length ? subjectOf(unpaid) : '',
    isFromAbroad: unpaid.some(({ provider_template_id }) => provider_template_id === 3),
  }
}

const markPaid = (c: Call, unpaid: StoredOrder[], { pay_method, out_trade_no }: Payment) => {
  for (const order of unpaid) {
    if (order.group_status === 1) {
      Object.assign(order, { paid_deposit: order.total_deposit, valid_time: order.group_ends_at! + REST })
    } else moveOrder(c, order, PAID, { pay_method, out_trade_no, pay_time: Date.now() })
  }
}

const partsOf = (c: Call, { id }: Pick<MainOrder, 'id'>) =>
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

// Confirming and creating

const isFirst = (c: Call) => mine(c, currentOrders(c)).every(isOver)

interface Photos {
  user_id: number
  photo_front: string
  photo_back: string
}

const identityPhotos = part('identityPhotos', (): Photos[] => [])

function identityOf(c: Call): PricedOrder['real_name'] {
  const { order_name } = user(c)
  const photos = mine(c, state(c, identityPhotos))[0]
  return order_name && photos && { ...order_name, photo_front: photos.photo_front, photo_back: photos.photo_back }
}

const ID_CARD = /^[1-9]\d{5}[1-9]\d{3}(0\d|1[0-2])([0-2]\d|3[01])\d{3}[\dXx]$/

/** Customs asks who gets what comes from abroad. */
function keepIdentity(c: Call, form: OrderForm) {
  const person = user(c)
  const known = identityOf(c)
  const name = text(form.name, 50).replace(/\s/g, '')
  const idcard = text(form.idcard, 18).replace(/\s/g, '')
  if (!name || !idcard) throw new Refusal('当前商品为跨境商品，请填写姓名和身份证')
  if (!ID_CARD.test(idcard)) throw new Refusal('身份证无效')
  const photoOf = (side: 'photo_front' | 'photo_back') => {
    const sent = text(form[side], 500)
    return uploadedAddress(c, sent, 'identity_card') ?? (sent && sent === known?.[side] ? sent : undefined)
  }
  const [photo_front, photo_back] = [photoOf('photo_front'), photoOf('photo_back')]
  if (!photo_front) throw new Refusal('请上传身份证正面照')
  if (!photo_back) throw new Refusal('请上传身份证反面照')
  person.order_name = { name, idcard }
  const all = state(c, identityPhotos)
  const old = all.findIndex(({ user_id }) => user_id === person.id)
  all.splice(old < 0 ? all.length : old, 1, { user_id: person.id, photo_front, photo_back })
}

function changeStock(goods: ReturnType<typeof findGoods>, sku_id: number, by: number) {
  // Read from a file, the default SKU is a record of its own.
  for (const sku of new Set([...goods.sku, goods.default_sku])) {
    if (sku.id !== sku_id) continue
    sku.stock += by
    sku.real_stock = sku.stock
  }
}

function take(c: Call, user_id: number, lines: Line[]) {
  const all = state(c, cartLines)
  for (const { goods, sku, num, cart_id } of lines) {
    if (goods.type !== 1) changeStock(goods, sku.id, -num)
    if (goods.most) state(c, purchases).push({ user_id, goods_id: goods.id, num })
    const place = all.findIndex(({ id }) => id === cart_id)
    if (place >= 0) all.splice(place, 1)
  }
}

/** How long an order waits for its money. */
const PATIENCE = 2 * 3_600_000
/** Within that the same request is the same purchase: somebody tapped twice, or the answer got lost. */
const TWICE = 10_000

const orderNumber = (now: number) => `${minuteOf(now).replace(/\D/g, '')}${String(randomInt(1e8)).padStart(8, '0')}`

function goodsOf(group: PricedGroup, gifts: ReturnType<typeof giftsFor>['gifts']): StoredOrder['goods'] {
  const bought = group.lines.map((line, place) => ({
    id: place + 1,
    goods_id: line.goods.id,
    goods_sku_id: line.sku.id,
    goods_name: line.goods.name,
    goods_cover: line.sku.image,
    goods_model_name: line.goods_model_name,
    num: line.num,
    sale_price: line.price,
    integral_deduction: line.goods.integral_deduction ?? 0,
  }))
  const given = gifts.map((gift, place) => ({
    id: bought.length + place + 1,
    goods_id: 0,
    goods_sku_id: 0,
    goods_name: gift.gift_name,
    goods_cover: gift.gift_cover,
    goods_model_name: '',
    num: gift.gift_num,
    sale_price: 0,
    integral_deduction: 0,
    is_gift: 1,
    gift_name: gift.gift_title,
    gift_code: gift.gift_code,
  }))
  return [...bought, ...given]
}

/** Makes the consignee's phone the one that its owner logs in with, unless somebody has it already. */
function bindPhone(c: Call, form: OrderForm, phone?: string) {
  const person = user(c)
  if (phone && Number(form.is_bind_address_phone) === 1 && !person.phone && !findByPhone(c, phone)) person.phone = phone
}

/** As it was when the order was made: the book may change. */
const writtenAddress = ({ consignee, phone, province, city, district, town, address }: Address) => ({
  consignee,
  phone,
  province,
  city,
  district,
  ...(town && { town }),
  address,
})

const MOBILE = /^1\d{10}$/

function recommender(c: Call, value: unknown) {
  const phone = text(value)
  if (!phone) return undefined
  const found = MOBILE.test(phone) ? findByPhone(c, phone) : undefined
  if (!found || found.id === user(c).id) throw new Refusal('没有找到这位体脂督导，请核对手机号')
  return found
}

/** Everything is checked before anything changes: an order comes into being wholly or not at all. */
function create(c: Call, form: OrderForm): CreatedOrder {
  const person = user(c)
  const now = Date.now()
  const request = createHash('sha256').update(JSON.stringify(form)).digest('hex')
  const again = mine(c, state(c, mainOrders)).find(
    one => one.request === request && now - one.created_at < TWICE && !partsOf(c, one).every(isOver),
  )
  if (again) return createdOrder(c, again)

  const wasFirst = isFirst(c)
  const { address, lines, groups, coupon } = price(c, form, false)
  if (!address && isParcel(lines)) throw new Refusal('请选择地址')
  const points = sumOf(groups, 'integral_deduction')
  if (points > person.integral) throw new Refusal('积分不足')
  const supervisor = person.parent_user_id ? undefined : recommender(c, form.bind_phone)
  const code = form.exchange_code ? codeFor(c, form.exchange_code, lines[0]!.goods.id) : undefined
  if (lines.some(({ goods }) => goods.type === 3)) keepIdentity(c, form)

  if (supervisor) person.parent_user_id = supervisor.id
  bindPhone(c, form, address?.phone)
  take(c, person.id, lines)
  person.integral -= points
  if (code) code.used = true
  const held = state(c, heldCoupons).find(({ id }) => id === coupon?.id)
  if (held) held.is_use = 1

  const main: MainOrder = {
    id: payableId(c),
    user_id: person.id,
    created_at: now,
    request,
    coupon_id: held?.id ?? 0,
    exchange_code: code?.code ?? '',
  }
  state(c, mainOrders).push(main)
  const { gifts, more } = giftsFor(wasFirst, lines)
  groups.forEach((group, place) => {
    const { lines: _lines, ...prices } = group
    const withGifts = group.provider_template_id === 2
    const order: StoredOrder = {
      id: payableId(c),
      main_order_id: main.id,
      user_id: person.id,
      order_sn: orderNumber(now + place),
      status: UNPAID,
      type: 0,
      ...prices,
      created_at: now,
      valid_time: now + PATIENCE,
      expresses: [],
      desc: noteFor(form, group.provider_template_id),
      fail_reason: '',
      ...(address && { address: writtenAddress(address) }),
      goods: goodsOf(group, withGifts ? gifts : []),
      full_gift_activity_info: withGifts ? more : [],
      is_aftersales: 0,
      aftersales_id: 0,
    }
    state(c, orders).push(order)
    if (!order.actual_price) moveOrder(c, order, PAID, { pay_time: now })
  })
  return createdOrder(c, main)
}

/** An order with a group. Two taps make one: the first has emptied the basket. */
function book(c: Call, form: OrderForm): CreatedOrder {
  const person = user(c)
  const booking = bookingNamed(c, form.group_booking_id)
  const lines = bookedLines(c, booking)
  const isPickedUp = booking.express_type === 1
  const point = PICK_UP_POINTS.find(({ id }) => id === Number(form.pick_up_address_id))
  const addressId = Number(form.address_id ?? form.adderss_id)
  const address = mine(c, state(c, storedAddresses)).find(({ id }) => id === addressId)
  if (isPickedUp && !point) throw new Refusal('请选择自提点')
  if (!isPickedUp && !address) throw new Refusal('请选择地址')
  const { goods_price, express_price, total_deposit } = bookedPrice(booking, lines)
  take(c, person.id, lines)
  emptyBasket(c, booking)
  const now = Date.now()
  const group = { provider_template_id: 2, lines } as PricedGroup
  const order: StoredOrder = {
    id: payableId(c),
    main_order_id: 0,
    user_id: person.id,
    order_sn: orderNumber(now),
    status: UNPAID,
    type: 0,
    provider_template_id: 2,
    goods_price,
    express_price,
    tax_price: 0,
    coupon_price: 0,
    full_reduction_price: 0,
    integral_deduction: 0,
    actual_price: goods_price + express_price,
    created_at: now,
    valid_time: total_deposit ? now + PATIENCE : booking.ends_at + REST,
    expresses: [],
    desc: noteFor(form, 2),
    fail_reason: '',
    address: isPickedUp
      ? {
          consignee: point!.name,
          phone: person.phone,
          province: '',
          city: '',
          district: '',
          address: point!.detail_address,
        }
      : writtenAddress(address!),
    goods: goodsOf(group, []),
    full_gift_activity_info: [],
    is_aftersales: 0,
    aftersales_id: 0,
    group_booking_id: booking.id,
    group_booking: { title: booking.title },
    group_booking_price: goods_price,
    group_ends_at: booking.ends_at,
    total_deposit,
    paid_deposit: 0,
    group_status: 1,
  }
  state(c, orders).push(order)
  return { order_id: order.id, order_sn: order.order_sn, need_pay: total_deposit > 0 }
}

function createdOrder(c: Call, main: MainOrder): CreatedOrder {
  const own = partsOf(c, main)
  const need_pay = own.some(({ status }) => status === UNPAID)
  return { main_order_id: main.id, order_id: own[0]!.id, order_sn: own[0]!.order_sn, need_pay }
}

// What the app asks for

export function shownOrder({ user_id: _user, ...order }: StoredOrder): ShopOrder {
  const { status, is_aftersales, expresses } = order
  return {
    ...order,
    valid_time: Math.floor(order.valid_time / 1000),
    send_express_type: 1,
    paid_price: order.pay_time ? order.actual_price : (order.paid_deposit ?? 0),
    express_status: expresses.length ? 2 : 0,
    can_cancel: Number(status === UNPAID && !order.paid_deposit),
    can_receipt: Number(status === SENT),
    is_allow_aftersales: Number(![PAID, SENT, DONE, REVIEWED].includes(status) || is_aftersales > 0),
  }
}

export const orderSubject = subject()

orderSubject.post('/api/shop/order/confirm', async c => {
  const form = await body<OrderForm>(c)
  const real_name = identityOf(c)
  return c.json(ok(confirmed(c, form, { isFirst: isFirst(c), real_name })))
})

/** Buyers of a flash sale wait in a line. */
const queue = part('orderQueue', (): { order_sn: string; user_id: number; order_id: number; from: number }[] => [])
const QUEUED_FOR = 3000

orderSubject.post('/api/shop/orders', async c => {
  const form = await body<OrderForm>(c)
  if (form.group_booking_id) return c.json(ok(book(c, form)))
  if (!form.seckill_id) return c.json(ok(create(c, form)))
  const now = Date.now()
  const order_sn = orderNumber(now)
  let order_id = -1
  try {
    order_id = create(c, form).order_id
  } catch (error) {
    if (!(error instanceof Refusal) || error.message !== '商品库存不足') throw error
  }
  state(c, queue).push({ order_sn, user_id: user(c).id, order_id, from: now + QUEUED_FOR })
  return c.json(ok({ order_sn }))
})

orderSubject.post('/api/group/booking/goods/order/confirms', async c => {
  const { group_booking_id } = await body<OrderForm>(c)
  return c.json(ok(confirmBooking(c, bookingNamed(c, group_booking_id))))
})

orderSubject.post('/api/group/booking/goods/orders', async c => c.json(ok(book(c, await body<OrderForm>(c)))))

orderSubject.get('/api/group/booking/pick/up/addresses', c => {
  bookingNamed(c, c.req.query('group_booking_id'))
  return c.json(okList(paged(c, PICK_UP_POINTS)))
})

orderSubject.get('/api/shop/seckill/pollings', c => {
  const place = mine(c, state(c, queue)).find(({ order_sn }) => order_sn === c.req.query('order_sn'))
  if (!place) throw new Refusal('没有找到这笔订单')
  return c.json(ok({ order_id: place.from > Date.now() ? null : place.order_id }))
})

orderSubject.get('/api/get/user/integral/deduction', c => c.json(ok({ integral_deduction: user(c).integral })))

/** Some filters of the buyer's list hold more than one state. */
const FILTERS: Record<number, number[] | undefined> = { 3: [3, 8, 10], 5: [5, 7] }

orderSubject.get('/api/shop/orders', c => {
  const { status, type } = c.req.query()
  const kinds = status === undefined ? undefined : (FILTERS[Number(status)] ?? [Number(status)])
  const list = mine(c, currentOrders(c))
    .filter(order => order.type === (Number(type) || 0) && (!kinds || kinds.includes(order.status)))
    .sort((one, other) => other.created_at - one.created_at || other.id - one.id)
  return c.json(okList(paged(c, list.map(shownOrder))))
})

orderSubject.get('/api/shop/orders/statistical/data', c => {
  const list = mine(c, currentOrders(c)).filter(({ type }) => !type)
  const count = (status: number) => list.filter(order => order.status === status).length
  return c.json(
    ok<OrderCounts>({
      waiting_for_payment: count(UNPAID),
      waiting_for_delivery: count(PAID),
      waiting_for_receive: count(SENT),
      waiting_for_evaluation: count(DONE),
      after_sales: list.filter(({ is_aftersales }) => is_aftersales).length,
    }),
  )
})

const ownOrder = (c: Call) => own(c, currentOrders(c))

orderSubject.get('/api/shop/orders/:id', c => c.json(ok(shownOrder(ownOrder(c)))))

/** What those have bought whom one looks after. */
orderSubject.get('/api/agency/orders/:id', c => {
  const agent = user(c)
  const order = currentOrders(c).find(({ id }) => id === Number(c.req.param('id')))
  const buyer = state(c, people).find(({ id }) => id === order?.user_id)
  if (!order || buyer?.parent_user_id !== agent.id) throw new Refusal('没有找到这条记录')
  return c.json(ok(shownOrder(order)))
})

const cancel = (c: Call) => {
  moveOrder(c, ownOrder(c), CANCELLED)
  return c.json(ok())
}
orderSubject.put('/api/shop/order/cancels/:id', cancel)
orderSubject.put('/api/shop/cancel/orders/:id', cancel)

const receive = (c: Call) => {
  moveOrder(c, ownOrder(c), DONE, { express_time: Date.now() })
  return c.json(ok())
}
orderSubject.put('/api/shop/order/receipts/:id', receive)
orderSubject.put('/api/shop/finish/order/:id', receive)

// The seller beside the phone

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

orderSubject.get('/simulator/orders', c => {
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

orderSubject.post('/simulator/orders/:id', async c => {
  const order = currentOrders(c).find(({ id }) => id === Number(c.req.param('id')))
  if (!order) throw new Refusal('没有找到这笔订单')
  const { action } = await body<{ action: 'send' | 'deliver' | 'refuse' | 'lapse' }>(c)
  if (action === 'send') moveOrder(c, order, SENT, send(order))
  if (action === 'deliver') deliver(order)
  if (action === 'refuse') moveOrder(c, order, CLOSED, { fail_reason: '商家缺货，货款已退回余额' })
  if (action === 'lapse') order.valid_time = Date.now()
  return c.json(ok())
})
