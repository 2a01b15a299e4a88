/*
 * Exchanges points for goods, for codes sent by text message and for coupons, and shows what came
 * of it. The confirm route and `createAnew` both price through `priced`, so what is shown and what
 * is charged follow the same rules. An order takes points and stock when it is made; any money is
 * paid afterwards in one or more parts. Two hooks registered on loading carry orders on: one sends
 * codes and finishes signed parcels, the other refills the shelf. Orders hold points in hundredths
 * and the phone is told whole points, hence the many `* 100` and `/ 100`.
 */
import { randomInt } from 'node:crypto'
import type {
  CreatedPointsOrder,
  PointsOrder,
  PointsPayment,
  PointsRecord,
  PointsRequest,
  PricedPoints,
} from '../src/api/pointsOrders'
import { writtenAddress } from './addresses'
import { claimable, couponGoods, takeCoupon } from './coupons'
import {
  body,
  mine,
  nextId,
  ok,
  okList,
  own,
  paged,
  Refusal,
  serialNumber,
  state,
  subject,
  text,
  user,
  whole,
  type Call,
  type Sent,
} from './frame'
import { move } from './ledger'
import { correct, SOLD_OUT, standInLine, wantedAgain } from './orderConfirm'
import {
  addOrder,
  canCancel,
  CANCELLED,
  CLOSED,
  currentOrders,
  depositBack,
  DONE,
  FOR_POINTS,
  isOver,
  moveOrder,
  PAID,
  RETURNED,
  SENT,
  UNPAID,
  whenOrderMoves,
  whenTimePasses,
  type StoredOrder,
} from './orders'
import { payableFor } from './payments'
import { changePointsStock, CODES, findPointsCoupon, findPointsGoods, leftFor, runningSale } from './pointsGoods'
import { addressOf, farFreight, noteFor } from './pricing'
import { isMobile, sendText } from './sms'
import { payOrExamine } from './transfers'
import { orTellWhy, priceAgain } from './waitingOrders'
import { part } from './world'

/** The template of what the house itself sends. */
const OWN = 2

/** What is to be exchanged, with what it costs. The server's own records say so, whatever is sent along. */
function priced(c: Call, form: Sent<PointsRequest>) {
  // The first check that fails decides what the phone is told, so their order matters. Whether the
  // points suffice is not asked here but when they are taken.
  const goods = findPointsGoods(c, form.product_id)
  // Goods with sizes need a valid choice; goods without fall back to their one sku, so the phone
  // may leave `product_sku_id` out.
  const sku =
    goods.skus.find(({ id }) => id === Number(form.product_sku_id)) ?? (goods.is_sku ? undefined : goods.skus[0])
  if (!sku) throw new Refusal('请选择规格')
  const num = whole(form.num, 1, Infinity, '商品数量不能为0')
  const { purchase_limit_min: least, purchase_limit_max: most } = goods
  if (num < least) throw new Refusal(`${least}件起兑`)
  // A maximum of 0, or none, means no limit.
  if (most && num > most) throw new Refusal(`每单最多兑换${most}件`)
  const sale = runningSale(c, goods)
  const limit = sale?.limit_num
  // A form that names a sale must meet that very sale still running. Without `seckill_id` a
  // running sale still limits the number below.
  if (form.seckill_id && sale?.id !== Number(form.seckill_id)) throw new Refusal('秒杀活动还没开始或已经结束')
  if (sale && num > sale.left) throw new Refusal(`秒杀商品每人限购${limit}件`)
  const left = leftFor(c, goods)
  // With one left and two wanted the message says one; with none left it says that the limit is
  // reached.
  if (num > left) throw new Refusal(left ? `最多还能兑换${left}件` : '已达兑换上限')
  // The smaller number counts: 3 in `allow_stock` and 10 in `stock` allow 3.
  if (num > Math.min(sku.allow_stock, sku.stock)) throw new Refusal(SOLD_OUT)
  const isCodes = goods.type === CODES
  // A missing address is no error yet, it only makes the freight 0, so that the confirm page can
  // show a price before one is chosen. `createAnew` insists on it.
  const address = isCodes ? undefined : addressOf(c, form)
  const express_price = address ? farFreight(address.province) : 0
  return { goods, sku, num, limit, isCodes, address, express_price }
}

/** What one exchanges with points is found here. */
const RECORDS = '兑换记录'

/**
 * Gives back the order already made for the same wish, or makes a new one. Nothing is awaited
 * between the search and the adding, so of two taps at once the second finds the order of the
 * first. An `await` in between would let both take points.
 */
function create(c: Call, form: Sent<PointsRequest>): CreatedPointsOrder {
  // `request_no` stays out of the comparison, so an unpaid order is found again even by a page
  // that was opened anew and sends another number.
  const { request_no, ...wanted } = form
  const deliveredTo = addressOf(c, form)
  const request = wantedAgain(wanted, deliveredTo)
  // What points have paid at once waits for nothing: it is the same only to the page that made it.
  const isRepeated = (order: StoredOrder) => request_no && order.request_no === text(request_no) && !isOver(order)
  // An order that can still be cancelled matches by its request alone; one already paid also needs
  // the same `request_no`. Nuts sent twice with '1' give one order, and '2' gives another.
  const again = mine(c, currentOrders(c)).find(
    order => order.request === request && (canCancel(order) || isRepeated(order)),
  )
  if (again) {
    correct([again], form, deliveredTo)
    return created(again)
  }
  return orTellWhy(c, () => createAnew(c, form, request), RECORDS)
}

/** Everything is checked before points are taken, and they are taken before anything else changes. */
function createAnew(c: Call, form: Sent<PointsRequest>, request: string): CreatedPointsOrder {
  const { id: user_id } = user(c)
  const { goods, sku, num, isCodes, address, express_price } = priced(c, form)
  const phone = text(form.phone, 20)
  if (isCodes && !isMobile(phone)) throw new Refusal('请输入正确的手机号')
  if (!isCodes && !address) throw new Refusal('请选择地址！')
  // An order has either a phone or an address. The hook below and `shown` tell codes from parcels
  // by the phone.
  const place = isCodes ? { phone } : { address: writtenAddress(address!) }
  // Two pieces at 680 points make 680 * 2 * 100 = 136,000, shown later as 1360.
  const integral_deduction = sku.unit_integral * num * 100
  move(c, user_id, 'points', -integral_deduction, '积分兑换', goods.name)
  // The same ids and number go into the order's line, from which the hook on moved orders puts the
  // pieces back.
  changePointsStock(c, goods.id, sku.id, -num)
  // `integral_deduction` means the sum on the order but a single piece on the line: 136,000 and
  // 68,000 for two pieces at 680. Name, picture and price are written into the line, so the order
  // can be shown without looking up the goods.
  const order = addOrder(c, {
    user_id,
    type: FOR_POINTS,
    request,
    request_no: text(form.request_no),
    integral_deduction,
    express_price,
    ...(form.seckill_id ? { seckill_id: Number(form.seckill_id) } : {}),
    ...place,
    desc: noteFor(form, OWN),
    goods: [
      {
        id: 1,
        goods_id: goods.id,
        goods_sku_id: sku.id,
        goods_name: goods.name,
        goods_cover: sku.image,
        goods_model_name: sku.value_name_array.join(' '),
        num,
        sale_price: sku.unit_price,
        integral_deduction: sku.unit_integral * 100,
      },
    ],
  })
  // With no money to pay there will be no payment to move the order on, so it is moved here. This
  // has to come before `created`, which reads the status for `pay_done`.
  if (!order.actual_price) moveOrder(c, order, PAID, { pay_time: Date.now() })
  return created(order)
}

/**
 * An order found again may have moved on since, so whatever is no longer UNPAID counts as paid.
 */
const created = ({ id, order_sn, status }: StoredOrder): CreatedPointsOrder => ({
  order_id: id,
  order_sn,
  pay_done: status !== UNPAID,
})

/** Codes go out as text messages, and with them the order is done. */
function sendCodes(c: Call, order: StoredOrder) {
  const [{ goods_name, num }] = order.goods as [StoredOrder['goods'][0]]
  // The upper bound is exclusive, so a code has ten digits, from 1000000000 to 9999999999.
  const codes = Array.from({ length: num }, () => String(randomInt(1e9, 1e10)))
  sendText(c, order.phone!, goods_name, codes.join('、'))
  // Going through SENT sets the delivery time as well. Once the order has left PAID, the hook
  // below no longer picks it, which keeps the codes from being sent twice.
  moveOrder(c, order, SENT, { deliver_time: Date.now() })
  moveOrder(c, order, DONE, { express_time: Date.now() })
}

const SIGNED = 3

// Both steps ask for the present status and then change it, so running this again does no harm. An
// order without a parcel counts as not signed for.
whenTimePasses('pointsOrders', (c, all) => {
  for (const order of all) {
    if (order.phone && order.status === PAID) sendCodes(c, order)
    // Its buyer has nothing to confirm: who signs for the parcel has it.
    const isSigned = order.expresses[0]?.sign_status === SIGNED
    if (order.type === FOR_POINTS && order.status === SENT && isSigned) {
      moveOrder(c, order, DONE, { express_time: Date.now() })
    }
  }
})

// Puts the pieces back when an exchange is over or returned; other moves pass by untouched. It
// adds them on every such move, so an order must come to such an end just once. Points and money
// are not given back here.
whenOrderMoves('pointsGoods', (c, order) => {
  if (order.type !== FOR_POINTS || !(isOver(order) || order.status === RETURNED)) return
  order.close_time = Date.now()
  for (const line of order.goods) changePointsStock(c, line.goods_id, line.goods_sku_id, line.num)
})

// Coupons

interface BoughtCoupon {
  id: number
  user_id: number
  order_sn: string
  name: string
  /**
   * In whole points, unlike `integral_deduction` on an order, so `couponRecord` shows it without
   * dividing.
   */
  unit_integral: number
  created_at: number
}

const boughtCoupons = part('boughtCoupons', (): BoughtCoupon[] => [])

function exchangeCoupon(c: Call, product_id: unknown) {
  const { id: user_id } = user(c)
  const coupon = findPointsCoupon(c, product_id)
  const { name, unit_integral = 0 } = coupon
  // The payment is handed over as a callback, so a coupon refused for its limit costs nothing. For
  // a price of 300 points it moves -30,000.
  takeCoupon(c, coupon, () => move(c, user_id, 'points', -unit_integral * 100, '积分兑换', name))
  const all = state(c, boughtCoupons)
  const now = Date.now()
  // Reached only if nothing above has thrown, so a refused purchase leaves no record.
  all.push({ id: nextId(all), user_id, order_sn: serialNumber(now), name, unit_integral, created_at: now })
}

/**
 * Coupons and orders count their ids separately, so both lists can hold the same id; `type` tells
 * them apart, 2 here and 1 for an order.
 */
const couponRecord = ({ id, order_sn, name, unit_integral, created_at }: BoughtCoupon): PointsRecord => ({
  id,
  type: 2,
  order_sn,
  status: DONE,
  use_integral: unit_integral,
  total_price: 0,
  product_cover: '',
  item: { product_name: name },
  created_at,
})

// What the app asks for

/** What was given back reads like what came to nothing: its points are back. */
const shownStatus = ({ status }: Pick<StoredOrder, 'status'>) => (status === RETURNED ? CLOSED : status)

const orderRecord = ({ id, order_sn, actual_price, goods, ...order }: StoredOrder): PointsRecord => ({
  id,
  type: 1,
  order_sn,
  status: shownStatus(order),
  use_integral: order.integral_deduction / 100,
  total_price: actual_price,
  product_cover: goods[0]!.goods_cover,
  item: { product_name: goods[0]!.goods_name },
  created_at: order.created_at,
})

/** The newest step of a parcel first. */
const stepsOf = ({ expresses: [parcel] }: StoredOrder): { context: string; time: string }[] =>
  parcel ? JSON.parse(parcel.data_content).lastResult.data : []

/** What of its money has come back. */
function refundOf({ status, refunded, pay_time, actual_price, paid_deposit = 0 }: StoredOrder) {
  // A recorded sum wins, even if it is 0.
  if (refunded !== undefined) return refunded
  // Otherwise the sum follows from how far the order was paid: cancelled with 50,000 of 129,900
  // paid gives 50,000, fully paid gives the whole price, and an order still going on gives 0.
  return [CLOSED, CANCELLED, RETURNED].includes(status) ? (pay_time ? actual_price : paid_deposit) : 0
}

/** What costs so much can be paid in parts. */
const PARTS_FROM = 100_000

function shown(order: StoredOrder): PointsOrder {
  const { id, order_sn, created_at, actual_price, express_price, pay_time, desc } = order
  const status = shownStatus(order)
  const { paid_deposit = 0, expresses, goods } = order
  // Without a parcel, or before its first step, this is undefined and `express` goes out as an
  // empty object.
  const [step] = stepsOf(order)
  // True only between the first part and the last. With 50,000 of 129,900 paid, `lack_price` is
  // 79,900; in any other state it is 0.
  const is_pay_many = status === UNPAID && paid_deposit > 0
  // `remark` takes the first text that is not empty: a rejected transfer, then a failure, then
  // where the paid part of a cancelled order went.
  return {
    id,
    status,
    order_sn,
    created_at,
    actual_price,
    express_price,
    pay_time,
    desc,
    is_aftersales: order.is_aftersales,
    is_electronic_card_coupons: Number(Boolean(order.phone)),
    valid_time: Math.floor(order.valid_time / 1000),
    is_master_pay_many: 0,
    is_pay_many,
    paid_price: pay_time ? actual_price : paid_deposit,
    lack_price: is_pay_many ? actual_price - paid_deposit : 0,
    pay_many_use_price: PARTS_FROM,
    express: step ? { ...step, express_name: expresses[0]!.express_name, express_num: expresses[0]!.express_num } : {},
    ...(order.address && { address: order.address }),
    order_goods: goods.map(line => ({
      goods_id: line.goods_id,
      goods_name: line.goods_name,
      goods_sku_name: line.goods_model_name,
      product_cover: line.goods_cover,
      sale_integral: line.integral_deduction / 100,
      unit_price: line.sale_price,
      num: line.num,
    })),
    use_integral: order.integral_deduction / 100,
    deliver_time: order.deliver_time,
    close_time: order.close_time,
    remark:
      order.bank_transfer_reject_msg ||
      order.fail_reason ||
      (order.status === CANCELLED && paid_deposit ? depositBack(paid_deposit) : ''),
    refund_price: refundOf(order),
  }
}

/**
 * The expresses route calls a parcel with a number not listed here '在途中'.
 */
const SIGNS: Record<number, string | undefined> = { 1: '已揽收', [SIGNED]: '已签收', 5: '派送中' }

const exchanged = (c: Call) => currentOrders(c).filter(({ type }) => type === FOR_POINTS)
/**
 * Narrowed to exchanges before the id is looked for, so these routes cannot reach orders of
 * another type. Routes with the id in their body pass it themselves.
 */
const ownOrder = (c: Call, id = c.req.param('id')) => own(c, exchanged(c), id)

export const pointsOrders = subject()

pointsOrders.post('/api/integral/shop/integral/confirm/orders', async c => {
  const form = await body<PointsRequest>(c)
  // An unpaid order for the same thing has already taken its pieces from the shelf, so plain
  // pricing could find too few. The latest one is therefore given to `priceAgain` along with
  // `ask`. A form without a sku matches whichever the order has.
  const same = mine(c, exchanged(c)).filter(
    ({ status, paid_deposit, goods: [line] }) =>
      canCancel({ status, paid_deposit }) &&
      line!.goods_id === Number(form.product_id) &&
      line!.goods_sku_id === Number(form.product_sku_id ?? line!.goods_sku_id) &&
      line!.num === Number(form.num),
  )
  const ask = () => priced(c, form)
  const { goods, sku, num, limit, isCodes, express_price } = priceAgain(c, same.slice(-1), ask, RECORDS)
  const data: Omit<PricedPoints, 'list'> = {
    is_electronic_card_coupons: Number(isCodes),
    total_price: sku.unit_price * num + express_price,
    total_integral_price: sku.unit_integral * num,
    user_express_price: express_price,
    ...(limit && { seckill: { is_limit_num: 1 }, limit_num: limit }),
  }
  const line = {
    goods_id: goods.id,
    goods_name: goods.name,
    goods_sku_name: sku.value_name_array.join(' '),
    goods_cover: sku.image,
    num,
    stock: Math.min(sku.allow_stock, sku.stock),
    integral_price: sku.unit_integral,
    unit_price: sku.unit_price,
  }
  // `list` stands beside `data`, not in it, which is why the type above omits it.
  return c.json({ ...ok(data), list: [{ provider_name: '', provider_template_id: OWN, goods_list: [line] }] })
})

pointsOrders.post('/api/integral/shop/integral/orders', async c => {
  const form = await body<PointsRequest>(c)
  if (!form.seckill_id) return c.json(ok(create(c, form)))
  // Orders in a sale wait in line, and the phone gets what `standInLine` returns instead of the
  // finished order.
  return c.json(ok(standInLine(c, () => create(c, form).order_id)))
})

pointsOrders.get('/api/integral/shop/product/order/list', c => {
  const coupons = mine(c, state(c, boughtCoupons)).map(couponRecord)
  const all = [...mine(c, exchanged(c)).map(orderRecord), ...coupons]
  // Sorted after joining and before paging, so that a page can hold orders and coupons by their
  // time.
  all.sort((one, other) => other.created_at - one.created_at)
  return c.json(okList(paged(c, all)))
})

pointsOrders.get('/api/integral/shop/product/order/detail/:id', c => c.json(ok(shown(ownOrder(c)))))

pointsOrders.put('/api/integral/shop/order/cancel/:id', c => {
  moveOrder(c, ownOrder(c), CANCELLED)
  return c.json(ok())
})

/** A phone thinks that the time to pay is over. The server's own clock has closed the order by now, or not. */
pointsOrders.put('/api/integral/shop/cancel/orders/:id', c => {
  // Nothing is closed here. An order still unpaid is refused, and any other status is simply
  // confirmed.
  if (ownOrder(c).status === UNPAID) throw new Refusal('订单还没有超时')
  return c.json(ok())
})

pointsOrders.post('/api/integral/shop/order/pays', async c => {
  const form = await body<PointsPayment & { order_id: string }>(c)
  const order = ownOrder(c, text(form.order_id))
  // Clears the part chosen in an earlier attempt, so that it does not linger when the whole rest
  // is paid now.
  order.pay_part = undefined
  const thing = payableFor(c, 'order', order.id)
  if (form.price_pay_many !== undefined && form.type !== 'bank') {
    // The old `thing.due` is the upper bound, and `whole` throws before anything is assigned:
    // 80,000 with 79,900 due leaves both values as they were. Bank transfers are not split.
    order.pay_part = thing.due = whole(form.price_pay_many, 1, thing.due, '支付金额不能超过还需支付的金额')
  }
  return c.json(ok(await payOrExamine(c, order, form, thing)))
})

pointsOrders.post('/api/integral/shop/order/user/ecc/compensate', async c => {
  const { order_split_id } = await body<{ order_split_id: number }>(c)
  // Whatever has been paid is sent before anybody looks at it.
  ownOrder(c, String(order_split_id))
  return c.json(ok())
})

pointsOrders.get('/api/integral/shop/get/integral/order/expresses/:id', c => {
  const order = ownOrder(c)
  const [parcel] = order.expresses
  const data = {
    product_cover: order.goods[0]!.goods_cover,
    product_num: order.goods.reduce((sum, { num }) => sum + num, 0),
    sign_status_text: parcel ? (SIGNS[parcel.sign_status] ?? '在途中') : '',
    express_name: parcel?.express_name ?? '',
    express_num: parcel?.express_num ?? '',
  }
  return c.json({ ...ok(data), list: stepsOf(order) })
})

pointsOrders.post('/api/integral/shop/product/coupon/purchase', async c => {
  exchangeCoupon(c, (await body<{ product_id: number }>(c)).product_id)
  return c.json(ok())
})

pointsOrders.get('/api/integral/shop/coupon/shop/list/:id', c => {
  const coupon = findPointsCoupon(c, c.req.param('id'))
  const list = couponGoods(c, coupon).map(({ shop_goods, ...goods }) => {
    // This list calls two fields differently from the goods themselves, so they are taken out and
    // put back as `sale_nums` and `tag_text`.
    const { sale_num: sale_nums, tagname: tag_text, ...shown } = shop_goods!
    return { ...goods, shop_goods: { ...shown, sale_nums, tag_text } }
  })
  return c.json({ ...okList(paged(c, list)), data: { user_coupon: claimable(c, coupon) } })
})
