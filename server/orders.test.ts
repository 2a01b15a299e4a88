/*
 * Runs the shop's order routes through a simulated phone, from confirming and ordering to paying,
 * cancelling and refunding. Most checks go through the API as a buyer would, while some reach into
 * the server's world to prepare coupons and cart lines or to read stock. Payments, the seller's
 * decisions and the passing of days are set off through the simulator and its desks. Amounts are
 * mostly compared with each other or with a value noted beforehand, so the tests do not depend on
 * exact prices.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cartLines } from './cart'
import { heldCoupons } from './coupons'
import { storedGoods } from './goods'
import { mainOrders } from './orders'
import { COACH, md5, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

/**
 * Replaced before each test, because many tests sign in as somebody else on the way.
 */
let phone: ReturnType<typeof phoneOf>
beforeEach(async () => {
  phone = await phoneOf().as(XIAOMAN)
})

// Runs after a failed test too, so a faked date cannot leak into the next one.
afterEach(() => void vi.useRealTimers())

/**
 * A function, not a constant: the phone does not exist yet when this line runs, and it changes
 * with each test.
 */
const world = () => phone.server.world
const order = async (form: object) => phone.post('/api/shop/orders', form)
const OATS = { goods_id: 14, goods_sku_id: 1401, num: 2, user_address_id: 1 }
const stockOf = (id: number) =>
  world()
    .get(storedGoods)
    .find(goods => goods.id === id)!.sku[0]!.stock
const points = async () => (await phone.get('/api/get/user/integral/deduction')).body.data.integral_deduction as number

// The prices of 1 in the form are bait. Comparing the two answers is not enough, since both could
// have believed the bait and agreed on a tiny sum; the last check rules that out.
test('the page that confirms and the order itself cost the same, whatever prices are sent along', async () => {
  const form = { ...OATS, coupon_id: 0, sale_price: 1, actual_price: 1, total_actual_price: 1 }
  const { data } = (await phone.post('/api/shop/order/confirm', form)).body
  const { main_order_id } = (await order(form)).body.data
  const { order: due } = (await phone.get(`/api/shop/order/pay?main_order_id=${main_order_id}`)).body.data
  expect(due.actual_price).toBe(data.total_data.total_actual_price)
  expect(due.actual_price).toBeGreaterThan(1000)
})

/**
 * The empty body carries no is_pay_timeout, so the route takes this for the buyer's own wish to
 * cancel and not for a clock that ran out.
 */
const cancel = (id: number) => phone.put(`/api/shop/order/cancels/${id}`, {})
/**
 * The steps depend on each other: asking to pay yields the trade number, the simulated notice
 * makes the order paid, and only then is a refund requested. The seller's decision is taken on the
 * first job of the afterSale desk.
 */
async function payAndGetBack(order_id: number) {
  const { sign } = (await phone.post('/api/shop/order/pay', { order_id, type: 'wechatpay' })).body.data
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
  await phone.post('/api/shop/order/refund', { order_id, type: 0, cause: '不想要了' })
  await phone.decide('afterSale', (await phone.jobs('afterSale'))[0]!.id, 'payBack')
}

// Both ways of ending a part run through the same body and must give back stock and coupon alike.
// They differ only in the cart, which is filled again after cancelling but not after a refund.
test.each([
  ['cancelled', cancel],
  ['paid and refunded', payAndGetBack],
])('a cart of two sellers is one payment; once both parts are %s, all that was taken comes back', async (_, end) => {
  const held = world().get(heldCoupons)
  // A copy of a coupon already held, valid from the start of time until about eleven days from
  // now. It is pushed last, which is why the checks below find it with at(-1).
  held.push({ ...held[0]!, id: 50, coupon_id: 3, is_use: 0, start_time: 0, end_time: Date.now() + 1e9 })
  const cart = world().get(cartLines)
  cart.push(
    { id: 90, user_id: XIAOMAN, goods_id: 14, goods_sku_id: 1401, goods_model_id: 0, num: 9 },
    { id: 91, user_id: XIAOMAN, goods_id: 96, goods_sku_id: 9601, goods_model_id: 0, num: 1 },
  )
  // Noted before ordering: nine pieces leave the stock with the order and must be back at the end.
  const before = stockOf(14)
  const { data } = (await order({ cart: [{ id: 90 }, { id: 91 }], user_address_id: 1, coupon_id: 50 })).body
  expect(cart.some(({ id }) => id >= 90)).toBe(false)
  expect(stockOf(14)).toBe(before - 9)
  expect(held.at(-1)!.is_use).toBe(1)

  // Gives undefined once nothing is left to pay, because the answer then has no data.
  const due = async () =>
    (await phone.get(`/api/shop/order/pay?main_order_id=${data.main_order_id}`)).body.data?.order.actual_price
  const whole = await due()
  // The list runs from newest to oldest, so the first two unpaid orders are the parts just made.
  const parts = (await phone.get('/api/shop/orders?status=0')).body.list.data.slice(0, 2)
  expect(parts[0].actual_price + parts[1].actual_price).toBe(whole)
  // With place 0 the other part is still due and the coupon stays used (1 - 0). With place 1
  // nothing is due and the coupon is free again (1 - 1). A coupon that came back after the first
  // part could be spent twice.
  for (const [place, part] of parts.entries()) {
    await end(part.id)
    expect(await due()).toBe(place ? undefined : whole - part.actual_price)
    expect(held.at(-1)!.is_use).toBe(1 - place)
  }
  expect(stockOf(14)).toBe(before)
  // Who has paid for it has had it.
  expect(cart.filter(({ id }) => id >= 90)).toHaveLength(end === cancel ? 2 : 0)
})

// Both requests are sent before either is answered, as with a double tap. The third comes when the
// order looks 70 seconds old and must still find the same one, as it is unpaid.
test('two taps make one order; nobody else cancels or pays it, and only her coach sees it', async () => {
  const [one, other] = await Promise.all([order(OATS), order(OATS)])
  expect(other.body.data.main_order_id).toBe(one.body.data.main_order_id)
  // Who got no answer waits a minute before trying again.
  world().get(mainOrders).at(-1)!.created_at -= 70_000
  expect((await order(OATS)).body.data.main_order_id).toBe(one.body.data.main_order_id)
  const id = one.body.data.order_id
  await phone.as(ZHOU)
  // Reading, the agency's view, cancelling and paying are each tried by a stranger to this order.
  for (const { status } of [
    await phone.get(`/api/shop/orders/${id}`),
    await phone.get(`/api/agency/orders/${id}`),
    await phone.put(`/api/shop/order/cancels/${id}`, {}),
    await phone.get(`/api/shop/order/pay?order_id=${id}`),
  ]) {
    expect(status).toBe(400)
  }
  // The coach has brought the buyer, so the agency route finds the order among the promoted ones.
  await phone.as(COACH)
  expect((await phone.get(`/api/agency/orders/${id}`)).body.data).toMatchObject({ id })
})

// Only Date is faked, so real timers and promises go on working while an hour passes. The order
// keeps its id but must take over the corrected address and the new remark.
test('who corrects address and remark and orders once more gets one order, as he wants it now', async () => {
  const cart = { cart: [{ id: 2 }], user_address_id: 1 }
  const { order_id } = (await order(cart)).body.data
  const [address] = (await phone.get('/api/user/addresses')).body.list
  await phone.put(`/api/user/addresses/${address.id}`, { ...address, phone: '13900000000' })
  // Much later: it still waits for its money.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_000 })
  const again = await order({ ...cart, provider: [{ provider_template_id: 2, desc: '放门口' }] })
  expect(again.body.data?.order_id).toBe(order_id)
  const { data } = (await phone.get(`/api/shop/orders/${order_id}`)).body
  expect([data.address.phone, data.desc]).toEqual(['13900000000', '放门口'])
})

// The wrong number is refused first. That the right one then returns the same order_id shows that
// the refusal neither closed the waiting order nor replaced it.
test('a supervisor can be named for an order that waits, and a wrong number leaves it waiting', async () => {
  await phone.as(COACH)
  const address = { consignee: '林教练', phone: '13700137000', district_id: 330106, address: '文三路 1 号' }
  const { address_id: user_address_id } = (await phone.post('/api/user/addresses', address)).body.data
  const form = { ...OATS, user_address_id }
  const { order_id } = (await order(form)).body.data
  expect((await order({ ...form, bind_phone: '13000000000' })).body.error_msg).toMatch('没有找到这位体脂督导')
  expect((await order({ ...form, bind_phone: '13600136000' })).body.data.order_id).toBe(order_id)
  expect((await phone.get('/api/user/can-binds')).body.data.can_bind).toBe(0)
})

// Added up, 5 and -4 would make one piece, and the negative line would pay for most of the other.
// So each line's number has to be checked, not just the total.
test('no line of a cart takes away what another one costs', async () => {
  const line = { user_id: XIAOMAN, goods_id: 1, goods_sku_id: 101, num: 1 }
  world()
    .get(cartLines)
    .push({ ...line, id: 90, goods_model_id: 1 }, { ...line, id: 91, goods_model_id: 2 })
  const cart = [
    { id: 90, num: 5 },
    { id: 91, num: -4 },
  ]
  expect((await order({ cart, user_address_id: 1 })).body.error_msg).toBe('请选择商品数量')
})

// A cancelled order must not be taken for the repeat of a new one, though the forms are equal.
test('what was cancelled can be bought again at once, and time that ran out is told', async () => {
  const { order_id } = (await order(OATS)).body.data
  await phone.put(`/api/shop/order/cancels/${order_id}`, {})
  const again = (await order(OATS)).body.data
  expect(again).toMatchObject({ need_pay: true })
  await phone.decide('orders', again.order_id, 'lapse')
  const record = async (id: number) => (await phone.get(`/api/shop/order/pay?order_id=${id}`)).body
  // The answer gives valid_time in seconds, hence the factor. The lapsed order can still be looked
  // up, while the cancelled one no longer needs paying; an attempt to pay the lapsed one is
  // refused.
  expect((await record(again.order_id)).data.order.valid_time * 1000).toBeLessThanOrEqual(Date.now())
  expect((await record(order_id)).error_msg).toBe('订单不需要付款')
  const late = await phone.post('/api/shop/order/pay', { type: 'wechatpay', order_id: again.order_id })
  expect(late.body.error_msg).toBe('当前订单已过期')
})

// Neither request names an address, and both must still go through.
test('advice needs no address', async () => {
  await phone.as(ZHOU)
  const advice = { goods_id: 97, goods_sku_id: 9701, num: 1 }
  expect((await phone.post('/api/shop/order/confirm', advice)).body.data.sence).toBe(9)
  expect((await order(advice)).body.data.need_pay).toBe(true)
})

// Stock cannot stop these numbers, so something else has to. 5e15 is still an exact integer, but
// times a price it can pass 2^53, where integers stop being exact; 1e308 times ten is already
// Infinity. Two pieces are ordered first to show that the rest of the form is fine.
test.each([5e15, 1e308])('of a book that never runs out nobody orders %d pieces', async num => {
  const book = { goods_id: 96, goods_sku_id: 9601, user_address_id: 1 }
  expect((await order({ ...book, num: 2 })).status).toBe(200)
  expect((await phone.post('/api/shop/order/confirm', { ...book, num })).status).toBe(400)
  expect((await order({ ...book, num })).status).toBe(400)
})

// Each form breaks a different rule. Stock and points are compared only after the last refusal, so
// a trace left by any one of them would show.
test('what is refused leaves everything as it was', async () => {
  const [stock, had] = [stockOf(14), await points()]
  const refusals = [
    [{ ...OATS, user_address_id: 99 }, '请选择地址'],
    [{ ...OATS, num: 100_000 }, '商品库存不足'],
    [{ ...OATS, coupon_id: 1 }, '优惠券不能用于这笔订单，请重新选择'],
    [{ goods_id: 62, goods_sku_id: 6201, num: 1, user_address_id: 1 }, '当前商品为跨境商品，请填写姓名和身份证'],
    [{ ...OATS, goods_id: 46, goods_sku_id: 4601, exchange_code: 'NO' }, '兑换码无效'],
  ] as const
  for (const [form, message] of refusals) expect((await order(form)).body.error_msg).toBe(message)
  expect([stockOf(14), await points()]).toEqual([stock, had])
})

// Asking to pay leaves the status at 0; only the notice changes it. Of two payments begun for one
// order, the first notice settles it and the second finds its payment closed.
test('only the payment service makes an order paid, once, and late money goes back', async () => {
  const id = (await order(OATS)).body.data.order_id
  const pay = (type: string, more = {}) => phone.post('/api/shop/order/pay', { type, order_id: id, ...more })
  const statusOf = async (order = id) => (await phone.get(`/api/shop/orders/${order}`)).body.data.status
  const [first, second] = [await pay('wechatpay'), await pay('wechatpay')].map(
    ({ body }) => body.data.sign.out_trade_no,
  )
  expect(await statusOf()).toBe(0)
  const notice = async (out_trade_no: string) =>
    (await phone.post('/simulator/payment', { out_trade_no })).body.data.state
  expect(await notice(first)).toBe('paid')
  expect(await notice(second)).toBe('closed')
  expect(await statusOf()).toBe(1)

  // This payment begins before the order is cancelled and its notice arrives after. The money is
  // returned, and the order stays cancelled with status 7.
  const next = (await order({ ...OATS, num: 1 })).body.data.order_id
  const late = await phone.post('/api/shop/order/pay', { type: 'wechatpay', order_id: next })
  await phone.put(`/api/shop/order/cancels/${next}`, {})
  expect(await notice(late.body.data.sign.out_trade_no)).toBe('returned')
  expect(await statusOf(next)).toBe(7)
})

// One wrong entry leaves four tries and does not keep the right digits from paying.
test('the balance pays with the right digits alone, and wrong ones are counted', async () => {
  const id = (await order({ ...OATS, num: 1 })).body.data.order_id
  const pay = (digits: string) =>
    phone.post('/api/shop/order/pay', { type: 'balancepay', order_id: id, pay_password: md5(digits) })
  expect((await pay('000000')).body.error_msg).toBe('支付密码错误，还可以输入4次')
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance
  const before = await balance()
  expect((await pay('123456')).body.error_msg).toBe('ok')
  expect(await balance()).toBeLessThan(before)
  // Who buys the same again wants it twice.
  expect((await order({ ...OATS, num: 1 })).body.data).toMatchObject({ need_pay: true })
  const other = (await order({ ...OATS, num: 3 })).body.data.order_id
  const wrong = () =>
    phone.post('/api/shop/order/pay', { type: 'balancepay', order_id: other, pay_password: md5('111111') })
  // After five wrong entries even the right digits are refused, so the count is checked before the
  // password can help.
  for (let tries = 0; tries < 5; tries++) await wrong()
  const right = await phone.post('/api/shop/order/pay', {
    type: 'balancepay',
    order_id: other,
    pay_password: md5('123456'),
  })
  expect(right.body.error_msg).toContain('次数过多')
})

// The second confirm sends no identity, yet gets back the one given with the order, so the buyer
// need not type it again.
test('customs gets the identity, and a card pays with the code that its bank sent', async () => {
  const photo = async () => {
    const form = new FormData()
    form.set('upload_type', 'identity_card')
    form.set('file', new File([new Uint8Array([0xff, 0xd8, 0xff, 0xe0])], 'card.jpg', { type: 'image/jpeg' }))
    return (await phone.post('/api/wechat/miniapp/uploads', form)).body.data.upload_id
  }
  const fromAbroad = { goods_id: 62, goods_sku_id: 6201, num: 1, user_address_id: 1 }
  const identity = { name: '林小满', idcard: '33010619950412002x' }
  const { order_id } = (
    await order({ ...fromAbroad, ...identity, photo_front: await photo(), photo_back: await photo() })
  ).body.data
  const { real_name } = (await phone.post('/api/shop/order/confirm', fromAbroad)).body.data
  expect(real_name).toMatchObject(identity)

  const [{ protocol_no }] = (await phone.get('/api/yse/user/bankcards')).body.data
  const { data } = (await phone.post('/api/shop/order/pay', { type: 'ysepay_bank_card', protocol_no, order_id })).body
  const paygate_biz_sn = data.bizResponseJson.paygateBizSn
  const right = await phone.lastCode()
  const confirm = async (code: string) =>
    (await phone.post('/api/yse/pay/confirm', { paygate_biz_sn, code })).body.error_msg
  // The wrong code is picked so that it can never equal the right one by chance. After that
  // failure the right code must still work.
  expect(await confirm(right === '111111' ? '222222' : '111111')).toBe('验证码错误')
  expect(await confirm(right)).toBe('ok')
  expect((await phone.get(`/api/shop/orders/${order_id}`)).body.data).toMatchObject({ status: 1, pay_method: 13 })
})

// This phone and the order helper below hide the shared ones, as the test needs another buyer.
test('a booking is paid twice, its deposit at once and the rest when the group has closed', async () => {
  const phone = await phoneOf().as(10086)
  const [{ id: address_id }] = (await phone.get('/api/user/addresses')).body.list
  const booking = { group_booking_id: 1, address_id }
  const { goods_price, total_deposit } = (await phone.post('/api/group/booking/goods/order/confirms', booking)).body
    .data
  expect((await phone.post('/api/group/booking/goods/orders', { group_booking_id: 1 })).body.error_msg).toBe(
    '请选择地址',
  )
  const { order_id } = (await phone.post('/api/group/booking/goods/orders', booking)).body.data
  // Somebody taps again, since the first answer got lost.
  expect((await phone.post('/api/group/booking/goods/orders', booking)).body.data.order_id).toBe(order_id)

  const due = async () => (await phone.get(`/api/shop/order/pay?order_id=${order_id}`)).body.data?.order.actual_price
  const payment = { order_id, device: 'app', type: 'balancepay', pay_password: md5('123456') }
  const order = async () => (await phone.get(`/api/shop/orders/${order_id}`)).body.data
  // Nothing but the deposit is due at first. Once it is paid the order still has status 0, cannot
  // be cancelled, and has nothing due until the group closes.
  expect(await due()).toBe(total_deposit)
  await phone.post('/api/shop/order/pay', payment)
  expect(await order()).toMatchObject({ status: 0, paid_deposit: total_deposit, can_cancel: 0 })
  expect(await due()).toBeUndefined()

  // Three days on, the group has closed and the rest falls due: goods_price less the deposit.
  // Paying that brings paid_price up to the whole goods_price.
  await phone.post('/simulator/clock', { days: 3 })
  expect(await order()).toMatchObject({ status: 0, group_status: 2 })
  expect(await due()).toBe(goods_price - total_deposit)
  await phone.post('/api/shop/order/pay', payment)
  expect(await order()).toMatchObject({ status: 1, paid_price: goods_price })
  await phone.post('/simulator/clock', { days: 0 })
})

// The balance is noted before the deposit is paid, must drop with it, and must be exactly the same
// after the seller's refusal. The order is still unpaid as a whole, so the refund has to follow
// the deposit and not the status.
test('a paid deposit comes back to the balance when the seller closes its booking', async () => {
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance
  const before = await balance()
  const { order_id } = (await phone.post('/api/group/booking/goods/orders', { group_booking_id: 1, address_id: 1 }))
    .body.data
  await phone.post('/api/shop/order/pay', { order_id, type: 'balancepay', pay_password: md5('123456') })
  expect(await balance()).toBeLessThan(before)
  await phone.decide('orders', order_id, 'refuse')
  expect((await phone.get(`/api/shop/orders/${order_id}`)).body.data.status).toBe(5)
  expect(await balance()).toBe(before)
})
