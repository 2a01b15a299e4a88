import type { Address } from '../src/api/addresses'
import type { CreatedOrder, Gift, OrderRequest, PricedOrder } from '../src/api/orders'
import { findByPhone, provenOwner } from './account'
import { writtenAddress } from './addresses'
import { cartLines, type CartLine } from './cart'
import { heldCoupons } from './coupons'
import { canGetCoach, inviterFor, join } from './distribution'
import { useUp } from './exchangeCodes'
import {
  body,
  fingerprint,
  mine,
  nextId,
  ok,
  Refusal,
  serialNumber,
  state,
  subject,
  text,
  user,
  type Call,
  type Sent,
} from './frame'
import { changeStock, purchases } from './goods'
import {
  basketOf,
  baskets,
  bookedLines,
  bookedPrice,
  bookingNamed,
  confirmBooking,
  emptyBasket,
  isPickedUp,
  type Booking,
} from './groupBookings'
import { joining } from './groupBuying'
import {
  addOrder,
  canCancel,
  CANCELLED,
  currentOrders,
  INTO_STOCK,
  isOver,
  mainOrders,
  moveOrder,
  PAID,
  partsOf,
  PATIENCE,
  REST,
  UNPAID,
  whenOrderMoves,
  type MainOrder,
  type OrderLine,
  type StoredOrder,
} from './orders'
import { balanceOf, move } from './ledger'
import { payableId } from './payments'
import { pointNamed } from './pickUpPoints'
import {
  addressOf,
  confirmed,
  giftsFor,
  isParcel,
  isWholePack,
  noteFor,
  price,
  sumOf,
  type Line,
  type Terms,
} from './pricing'
import { isMobile } from './sms'
import { orTellWhy, priceAgain } from './waitingOrders'
import { paperAddress, paperPath, uploadedAddress } from './uploads'
import { part } from './world'

// From a chosen thing to an order that waits for its money.

interface Photos {
  user_id: number
  photo_front: string
  photo_back: string
}

const identityPhotos = part('identityPhotos', (): Photos[] => [])

export function identityOf(c: Call): PricedOrder['real_name'] {
  const { order_name } = user(c)
  const photos = mine(c, state(c, identityPhotos))[0]
  return (
    order_name &&
    photos && {
      ...order_name,
      photo_front: paperAddress(c, photos.photo_front),
      photo_back: paperAddress(c, photos.photo_back),
    }
  )
}

const ID_CARD = /^[1-9]\d{5}[1-9]\d{3}(0\d|1[0-2])([0-2]\d|3[01])\d{3}[\dXx]$/

/** Customs asks who gets what comes from abroad. */
function keepIdentity(c: Call, form: Sent<OrderRequest>) {
  const person = user(c)
  const known = mine(c, state(c, identityPhotos))[0]
  const name = text(form.name, 50).replace(/\s/g, '')
  const idcard = text(form.idcard, 18).replace(/\s/g, '')
  if (!name || !idcard) throw new Refusal('当前商品为跨境商品，请填写姓名和身份证')
  if (!ID_CARD.test(idcard)) throw new Refusal('身份证无效')
  const photoOf = (side: 'photo_front' | 'photo_back') => {
    const sent = text(form[side], 500)
    return (
      uploadedAddress(c, sent, 'identity_card') ?? (sent && paperPath(sent) === known?.[side] ? known[side] : undefined)
    )
  }
  const [photo_front, photo_back] = [photoOf('photo_front'), photoOf('photo_back')]
  if (!photo_front) throw new Refusal('请上传身份证正面照')
  if (!photo_back) throw new Refusal('请上传身份证反面照')
  person.order_name = { name, idcard }
  const all = state(c, identityPhotos)
  const old = all.findIndex(({ user_id }) => user_id === person.id)
  all.splice(old < 0 ? all.length : old, 1, { user_id: person.id, photo_front, photo_back })
}

/** Who changes his mind before he has paid finds everything in the cart, or in the group's basket, as it lay there. */
whenOrderMoves('chosenLines', (c, { status, chosen_lines = [] }, from) => {
  if (from !== UNPAID || status !== CANCELLED) return
  for (const line of chosen_lines) putBack(line.group_booking_id ? state(c, baskets) : state(c, cartLines), line)
})

function putBack(all: CartLine[], line: CartLine) {
  const { id, num, ...goods } = line
  const known = all.find(one => Object.entries(goods).every(([key, value]) => one[key as keyof CartLine] === value))
  if (known) known.num += num
  else all.push({ ...line, id: all.some(one => one.id === id) ? nextId(all) : id })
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

/**
 * While an order isn't paid, the same request means that order; once it is, another one. What costs nothing is never paid:
 * there somebody has tapped twice within this time.
 */
const TWICE = 10_000

/** What lies on no shelf has no id. */
type Given = Gift & Partial<Pick<OrderLine, 'goods_id' | 'goods_sku_id'>>

const offTheShelf = ({ goods, goods_name, sku, num }: Line): Given => ({
  goods_id: goods.id,
  goods_sku_id: sku.id,
  gift_code: '',
  gift_title: goods_name,
  gift_name: goods_name,
  gift_cover: sku.image,
  gift_num: num,
})

export function goodsOf(lines: Line[], gifts: Given[] = []): StoredOrder['goods'] {
  const bought = lines.map((line, place) => ({
    id: place + 1,
    goods_id: line.goods.id,
    goods_sku_id: line.sku.id,
    goods_name: line.goods_name,
    goods_cover: line.sku.image,
    goods_model_name: line.goods_model_name,
    num: line.num,
    sale_price: line.price,
    integral_deduction: line.goods.integral_deduction ?? 0,
  }))
  const given = gifts.map((gift, place) => ({
    id: bought.length + place + 1,
    goods_id: gift.goods_id ?? 0,
    goods_sku_id: gift.goods_sku_id ?? 0,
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

/** Makes the consignee's phone the buyer's, unless somebody has it already. He logs in with it once he has proved it. */
function bindPhone(c: Call, form: Sent<OrderRequest>, phone?: string) {
  const person = user(c)
  if (!phone || Number(form.is_bind_address_phone) !== 1 || person.phone || findByPhone(c, phone)) return
  Object.assign(person, { phone, is_phone_unproven: true })
}

/** What the buyer tells of himself, and what led him here. */
const BESIDE = [
  ...['provider', 'bind_phone', 'is_bind_address_phone', 'name', 'idcard', 'photo_front', 'photo_back'],
  ...['type', 'ismain', 'shop_type', 'share_from', 'tongue_diagnosis_id', 'is_tongue_diagnosis'],
]

/** What is chosen on the page that confirms the order: some of it is sent only with the order. */
const CHOSEN = [
  ...['device', 'express', 'user_address_id', 'address_id', 'adderss_id', 'pick_up_address_id', 'self_mention_id'],
  ...['coupon_id', 'user_coupon_id', 'is_integral_deduct', 'goods_models'],
]

/** The same for the same values, in whichever order and form they were sent. */
const told = (form: object, without: string[]) =>
  fingerprint(
    Object.entries(form)
      .filter(([field, value]) => !without.includes(field) && value && value !== '0')
      .map(([field, value]) => [field, typeof value === 'object' ? value : String(value)])
      .sort(([one], [other]) => (one! < other! ? -1 : 1)),
  )

/**
 * Tells the same order from another one. Its remark doesn't make it another, nor does a corrected address or what the
 * buyer tells of himself; in another province the way costs more.
 */
export const wantedAgain = (form: Sent<OrderRequest>, address?: Address) =>
  told({ ...form, province: address?.province }, BESIDE)

const goodsIn = (form: Sent<OrderRequest>) => told(form, [...BESIDE, ...CHOSEN])
const placeOf = (address?: Address) => address && `${address.province} ${address.id}`

/** Asks for a price. An order that waits for its money is the same as far as its buyer has chosen by now. */
export function quote<Answer>(c: Call, form: Sent<OrderRequest>, ask: (usualCoupon?: number) => Answer) {
  const [goods, place] = [goodsIn(form), placeOf(addressOf(c, form))]
  const waiting = mine(c, state(c, mainOrders)).filter(
    one =>
      one.goods === goods &&
      (!place || one.place === place) &&
      partsOf(c, one).every(({ status }) => status === UNPAID),
  )
  const coupon = text(form.coupon_id ?? form.user_coupon_id)
  const same = waiting.findLast(({ coupon_id }) => !coupon || coupon_id === Number(coupon))
  if (same) return priceAgain(c, partsOf(c, same), () => ask(same.coupon_id))
  // With another coupon it is another order; the first one's can still be chosen, and leads back to that.
  const held = state(c, heldCoupons).filter(({ id }) => waiting.some(({ coupon_id }) => coupon_id === id))
  const offered = () => {
    for (const one of held) one.is_use = 0
    return ask()
  }
  return priceAgain(c, [], held.length ? () => c.var.world.asIf(offered) : ask)
}

/** Who orders the same once more may have corrected address and remark meanwhile. */
export function correct(orders: StoredOrder[], form: Sent<OrderRequest>, address?: Address) {
  for (const order of orders) {
    if (order.status !== UNPAID) continue
    if (address && order.address) order.address = writtenAddress(address)
    order.desc = noteFor(form, order.provider_template_id)
  }
}

/** Whom somebody who has nobody yet names as his supervisor. */
export function supervisorFor(c: Call, value: unknown) {
  const phone = text(value)
  const person = user(c)
  if (!phone || (person.parent_user_id && person.coach_id)) return undefined
  const found = isMobile(phone) ? provenOwner(c, phone) : undefined
  if (!found) throw new Refusal('没有找到这位体脂督导，请核对手机号')
  if (person.parent_user_id) return canGetCoach(person, found) ? found : undefined
  return inviterFor(c, person, one => one === found)
}

export function create(c: Call, form: Sent<OrderRequest>, termsOf?: () => Terms, twice?: number): CreatedOrder {
  const person = user(c)
  const now = Date.now()
  const deliveredTo = addressOf(c, form)
  const request = wantedAgain(form, deliveredTo)
  const again = mine(c, state(c, mainOrders)).find(one => {
    if (one.request !== request) return false
    const parts = partsOf(c, one)
    if (parts.every(({ status }) => status === UNPAID)) return true
    const isPaid = parts.some(({ pay_time, actual_price }) => pay_time && actual_price)
    return now - one.created_at < (twice ?? (isPaid ? 0 : TWICE)) && !parts.every(isOver)
  })
  if (again) {
    const supervisor = supervisorFor(c, form.bind_phone)
    if (form.idcard) keepIdentity(c, form)
    if (supervisor) {
      join(c, person, supervisor)
      const isBrought = person.parent_user_id === supervisor.id
      for (const order of partsOf(c, again)) if (isBrought && order.status === UNPAID) delete order.promoter_id
    }
    bindPhone(c, form, deliveredTo?.phone)
    correct(partsOf(c, again), form, deliveredTo)
    return createdOrder(c, again)
  }
  return orTellWhy(c, () => createAnew(c, form, request, termsOf?.()))
}

/** Everything is checked before anything changes: an order comes into being wholly or not at all. */
function createAnew(c: Call, form: Sent<OrderRequest>, request: string, terms?: Terms): CreatedOrder {
  const person = user(c)
  const now = Date.now()
  if (!isWholePack(form)) throw new Refusal('请选满3件')
  const priced = price(c, form, terms)
  const { address, isFetched, lines, groups, coupon, code } = priced
  const point = isFetched ? pointNamed(form.self_mention_id ?? form.pick_up_address_id) : undefined
  if (!address && !point && !terms?.intoStock && isParcel(lines)) throw new Refusal('请选择地址')
  const writtenTo = address && writtenAddress(address)
  const points = sumOf(groups, 'integral_deduction')
  if (points > balanceOf(c, person.id, 'points')) throw new Refusal('积分不足')
  const supervisor = supervisorFor(c, form.bind_phone)
  const seat = joining(c, form, lines)
  if (lines.some(({ goods }) => goods.type === 3)) keepIdentity(c, form)

  if (supervisor) join(c, person, supervisor)
  const { gifts, more } = giftsFor(c, priced)
  bindPhone(c, form, address?.phone)
  const given = terms?.intoStock?.gifts ?? []
  take(c, person.id, [...lines, ...given])
  move(c, person.id, 'points', -points, '下单抵扣', lines[0]!.goods.name)
  if (code) useUp(c, code)
  const held = state(c, heldCoupons).find(({ id }) => id === coupon?.id)
  if (held) held.is_use = 1

  const main: MainOrder = {
    id: payableId(c),
    user_id: person.id,
    created_at: now,
    request,
    coupon_id: held?.id ?? 0,
    exchange_code: code?.code ?? '',
    goods: goodsIn(form),
    place: placeOf(addressOf(c, form)),
  }
  state(c, mainOrders).push(main)
  groups.forEach((group, place) => {
    const { lines: _lines, ...prices } = group
    const withGifts = group.provider_template_id === 2
    const order = addOrder(c, {
      main_order_id: main.id,
      user_id: person.id,
      order_sn: serialNumber(now + place),
      ...prices,
      ...(form.seckill_id ? { seckill_id: Number(form.seckill_id) } : {}),
      desc: noteFor(form, group.provider_template_id),
      ...(writtenTo && { address: writtenTo }),
      ...(point && { self_mention_id: point.id }),
      goods: goodsOf(group.lines, [...(withGifts ? gifts : []), ...(place ? [] : given.map(offTheShelf))]),
      chosen_lines: group.lines.flatMap(({ cart_id, goods, sku, goods_model_id, num }) =>
        cart_id
          ? [{ id: cart_id, user_id: person.id, goods_id: goods.id, goods_sku_id: sku.id, goods_model_id, num }]
          : [],
      ),
      full_gift_activity_info: withGifts ? more : [],
      price_level: terms?.price_level,
      ...(terms?.intoStock && { type: INTO_STOCK, upgrade_level: terms.intoStock.level }),
      ...seat,
    })
    if (!order.actual_price) moveOrder(c, order, PAID, { pay_time: now })
  })
  return createdOrder(c, main)
}

const createdBooking = ({ id, order_sn, total_deposit }: StoredOrder): CreatedOrder => ({
  order_id: id,
  order_sn,
  need_pay: total_deposit! > 0,
})

/** An order with a group names no goods: it is the same again only where its basket has been empty since then. */
const bookedBefore = (c: Call, booking: Booking) =>
  basketOf(c, booking).length
    ? undefined
    : mine(c, currentOrders(c)).findLast(order => order.group_booking_id === booking.id && canCancel(order))

/** The calls have different names for the place that it goes to. */
function book(c: Call, form: Sent<OrderRequest>, to: { address_id: unknown; point_id: unknown }): CreatedOrder {
  const person = user(c)
  const booking = bookingNamed(c, form.group_booking_id)
  const again = bookedBefore(c, booking)
  const point = isPickedUp(booking) ? pointNamed(to.point_id) : undefined
  const address = addressOf(c, { address_id: to.address_id })
  if (again) {
    correct([again], form, address)
    if (point) again.self_mention_id = point.id
    return createdBooking(again)
  }

  const lines = orTellWhy(c, () => bookedLines(c, booking))
  if (!point && !address) throw new Refusal('请选择地址')
  const place = point ? { self_mention_id: point.id } : { address: writtenAddress(address!) }
  const { goods_price, express_price, total_deposit } = bookedPrice(booking, lines)
  take(c, person.id, lines)
  const chosen_lines = emptyBasket(c, booking)
  const order = addOrder(c, {
    user_id: person.id,
    goods_price,
    express_price,
    valid_time: total_deposit ? Math.min(booking.ends_at, Date.now() + PATIENCE) : booking.ends_at + REST,
    desc: noteFor(form, 2),
    ...place,
    goods: goodsOf(lines),
    chosen_lines,
    group_booking_id: booking.id,
    group_booking: { title: booking.title },
    group_booking_price: goods_price,
    group_ends_at: booking.ends_at,
    total_deposit,
    paid_deposit: 0,
    group_status: 1,
  })
  return createdBooking(order)
}

function createdOrder(c: Call, main: MainOrder): CreatedOrder {
  const own = partsOf(c, main)
  const need_pay = own.some(({ status }) => status === UNPAID)
  return { main_order_id: main.id, order_id: own[0]!.id, order_sn: own[0]!.order_sn, need_pay }
}

export const orderConfirm = subject()

orderConfirm.post('/api/shop/order/confirm', async c => {
  const form = await body<OrderRequest>(c)
  const real_name = identityOf(c)
  return c.json(ok(quote(c, form, usualCoupon => confirmed(c, form, usualCoupon, real_name))))
})

/** The pages that can also send things to a pick-up point name the phone's other platform. */
export const termsOf = ({ device, exchange_code }: Sent<OrderRequest>): Terms => ({
  takesPoints: device === 'WX' && !exchange_code,
})

/** Buyers of a flash sale wait in a line. */
const queue = part('orderQueue', (): { order_sn: string; user_id: number; order_id: number; from: number }[] => [])
const QUEUED_FOR = 3000

export const SOLD_OUT = '商品库存不足'

/** Puts a buyer in the line; gives the number by which he asks whether it is his turn. */
export function standInLine(c: Call, order: () => number) {
  const now = Date.now()
  const order_sn = serialNumber(now)
  let order_id = -1
  try {
    order_id = order()
  } catch (error) {
    if (!(error instanceof Refusal) || error.message !== SOLD_OUT) throw error
  }
  state(c, queue).push({ order_sn, user_id: user(c).id, order_id, from: now + QUEUED_FOR })
  return { order_sn }
}

orderConfirm.post('/api/shop/orders', async c => {
  const form = await body<OrderRequest>(c)
  if (form.group_booking_id) {
    return c.json(ok(book(c, form, { address_id: form.adderss_id, point_id: form.self_mention_id })))
  }
  const order = () => create(c, form, () => termsOf(form))
  return c.json(ok(form.seckill_id ? standInLine(c, () => order().order_id) : order()))
})

orderConfirm.post('/api/group/booking/goods/order/confirms', async c => {
  const form = await body<OrderRequest>(c)
  const booking = bookingNamed(c, form.group_booking_id)
  const same = bookedBefore(c, booking)
  return c.json(ok(priceAgain(c, same ? [same] : [], () => confirmBooking(c, booking, addressOf(c, form)))))
})

orderConfirm.post('/api/group/booking/goods/orders', async c => {
  const form = await body<OrderRequest>(c)
  return c.json(ok(book(c, form, { address_id: form.address_id, point_id: form.pick_up_address_id })))
})

orderConfirm.get('/api/shop/seckill/pollings', c => {
  const place = mine(c, state(c, queue)).find(({ order_sn }) => order_sn === c.req.query('order_sn'))
  if (!place) throw new Refusal('没有找到这笔订单')
  return c.json(ok({ order_id: place.from > Date.now() ? null : place.order_id }))
})
