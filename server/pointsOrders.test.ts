/*
 * Plays a phone that exchanges points for goods, codes and coupons, and checks what is left
 * afterwards. A new phone is signed in before each test. Exchanges, payments and cancellations go
 * through the routes, while `phone.decide` plays the shop's side. Most tests note points or stock
 * first and compare them at the end, so a step that takes or gives back twice shows up as a wrong
 * sum. Stock is read straight from the server's world, which some tests also change to set up a
 * case.
 */
import { beforeEach, expect, test } from 'vitest'
import { orders } from './orders'
import { XIAOMAN } from './people'
import { pointsGoods } from './pointsGoods'
import { phoneOf } from './testing'

let phone: ReturnType<typeof phoneOf>
beforeEach(async () => {
  phone = await phoneOf().as(XIAOMAN)
})

const points = async () => (await phone.get('/api/integral/shop/user/integral')).body.data.integral as number
const exchange = async (form: object) => (await phone.post('/api/integral/shop/integral/orders', form)).body
const orderOf = async (id: number) => (await phone.get(`/api/integral/shop/product/order/detail/${id}`)).body.data
/**
 * One number for each sku, in the order of the goods' skus, so a comparison also notices when the
 * wrong size was taken.
 */
const stockOf = (id: number) =>
  phone.server.world
    .get(pointsGoods)
    .find(goods => goods.id === id)!
    .skus.map(({ stock }) => stock)

/**
 * The two stand for the two ways through `create`. Nuts cost points alone, are paid at once, and
 * are recognised again by `request_no`. A bottle also costs money, so its unpaid order is found
 * again without any `request_no`.
 */
const NUTS = { product_id: 2003, num: 1, adderss_id: 1, request_no: '1' }
const BOTTLE = { product_id: 2001, product_sku_id: 200102, num: 1, adderss_id: 1 }

test('points are taken once however often one taps, and come back with a cancelled order', async () => {
  const [had, stock] = [await points(), stockOf(2001)]
  // Both requests leave before either is answered; the second must find the order of the first
  // instead of taking points again.
  const [one, other] = await Promise.all([exchange(BOTTLE), exchange(BOTTLE)])
  expect(other.data).toEqual(one.data)
  expect(one.data.pay_done).toBe(false)
  const { use_integral } = await orderOf(one.data.order_id)
  expect(await points()).toBe(had - use_integral)
  const cancel = () => phone.put(`/api/integral/shop/order/cancel/${one.data.order_id}`, {})
  await cancel()
  // A second cancel has to fail, or points and stock would come back twice.
  expect((await cancel()).status).toBe(400)
  expect([await points(), stockOf(2001)]).toEqual([had, stock])
})

// The message shows which check refused. Five nuts pass the limit of one order but would cost 5 ×
// 680 = 3400 points, so they fail on the points; six already fail on the limit.
test.each([
  ['more than there is', { ...BOTTLE, num: 9 }, '商品库存不足'],
  ['one that is not open to exchange', { ...BOTTLE, product_sku_id: 200103 }, '商品库存不足'],
  ['two of what one may have once', { ...NUTS, product_id: 2006, num: 2 }, '最多还能兑换1件'],
  ['no size chosen', { ...BOTTLE, product_sku_id: undefined }, '请选择规格'],
  ['more than one order may hold', { ...NUTS, num: 6 }, '每单最多兑换5件'],
  ['without enough points', { ...NUTS, num: 5 }, '积分不足'],
  ['somebody else’s address', { ...NUTS, adderss_id: 99 }, '请选择地址！'],
  ['codes for no phone', { product_id: 2004, num: 1, phone: '123' }, '请输入正确的手机号'],
])('%s is refused, and nothing is taken', async (_, form, message) => {
  const [had, stock] = [await points(), stockOf(form.product_id)]
  expect((await exchange(form)).error_msg).toBe(message)
  expect([await points(), stockOf(form.product_id)]).toEqual([had, stock])
})

test('points are taken once when the answer got lost and the phone asks again later', async () => {
  const had = await points()
  const { order_id, pay_done } = (await exchange(NUTS)).data
  expect(pay_done).toBe(true)
  // Makes the order two minutes older instead of waiting, so the repeat has to be recognised by
  // its `request_no` and not by how recent it is.
  phone.server.world.get(orders).find(({ id }) => id === order_id)!.created_at -= 120_000
  expect((await exchange(NUTS)).data.order_id).toBe(order_id)
  expect(await points()).toBe(had - 680)
  // Who opens the page anew wants another one.
  expect((await exchange({ ...NUTS, request_no: '2' })).data.order_id).not.toBe(order_id)
  expect(await points()).toBe(had - 2 * 680)
})

test('an exchange is done once somebody has signed for its parcel', async () => {
  const { order_id } = (await exchange(NUTS)).data
  await phone.decide('orders', order_id, 'send')
  expect((await orderOf(order_id)).status).toBe(2)
  // Nobody confirms anything here: the signed parcel alone takes the order from 2 to 3.
  await phone.decide('orders', order_id, 'deliver')
  expect((await orderOf(order_id)).status).toBe(3)
})

test('what comes back after it has arrived lies on the shelf again, and its points and money are there', async () => {
  const [had, stock] = [await points(), stockOf(2001)]
  const { order_id } = (await exchange(BOTTLE)).data
  // The bottle leaves money to pay, and the order must be paid before it can be sent.
  const { sign } = (await phone.post('/api/integral/shop/order/pays', { order_id, type: 'wechatpay' })).body.data
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
  for (const action of ['send', 'deliver']) await phone.decide('orders', order_id, action)
  // The id 1 is that of the line within the order, not of the goods; an exchange has a single
  // line, numbered 1.
  const claim = { order_id, type: 1, cause: '质量问题', order_goods_ids: [{ id: 1, num: 1 }] }
  await phone.post('/api/shop/order/refund', claim)
  const { id } = (await phone.jobs('afterSale'))[0]!
  await phone.decide('afterSale', id, 'accept')
  await phone.put(`/api/shop/orders/aftersales/user/return/${id}`, { express_sn: 'AB12345678' })
  // Neither accepting the claim nor sending the parcel back refills the shelf; that waits for
  // `payBack`.
  expect(stockOf(2001)).not.toEqual(stock)
  await phone.decide('afterSale', id, 'payBack')
  expect([await points(), stockOf(2001)]).toEqual([had, stock])
  const { actual_price, ...order } = await orderOf(order_id)
  expect(order).toMatchObject({ status: 5, refund_price: actual_price })
  const { list } = (await phone.get('/api/integral/shop/product/order/list')).body
  expect(list.data[0]).toMatchObject({ id: order_id, status: 5 })
})

test('codes that were paid for are sent once, and end their order', async () => {
  const { order_id } = (await exchange({ product_id: 2004, num: 2, phone: '13800138000' })).data
  const send = () => phone.post('/api/integral/shop/order/user/ecc/compensate', { order_split_id: order_id })
  const sent = async () => (await phone.get('/simulator/messages')).body.list.length
  // Asking for the codes before paying is answered, but must send nothing.
  await send()
  expect(await sent()).toBe(0)
  const { data } = (await phone.post('/api/shop/order/pay', { type: 'wechatpay', order_id })).body
  await phone.post('/simulator/payment', { out_trade_no: data.sign.out_trade_no })
  expect((await orderOf(order_id)).status).toBe(3)
  await send()
  // One message although two codes were bought, since both stand in the same text, and asking
  // again adds none.
  expect(await sent()).toBe(1)
})

test('much money can be paid in parts; what has been paid comes back with the points', async () => {
  const had = await points()
  const balance = async () => (await phone.get('/api/shop/user/balance')).body.data.balance as number
  const before = await balance()
  const { order_id } = (await exchange({ product_id: 2008, num: 1, adderss_id: 1 })).data
  // Gives the refusal's message or, if there is something to pay, the state of the simulated
  // payment.
  const pay = async (price_pay_many?: number) => {
    const form = { order_id, type: 'wechatpay', price_pay_many }
    const { data, error_msg } = (await phone.post('/api/integral/shop/order/pays', form)).body
    if (!data) return error_msg
    return (await phone.post('/simulator/payment', { out_trade_no: data.sign.out_trade_no })).body.data.state
  }
  expect(await pay(50_000)).toBe('paid')
  // The whole price is 129,900, so 50,000 paid leaves 79,900 and the order still counts as unpaid.
  // The next part of 80,000 is therefore just too much.
  expect(await orderOf(order_id)).toMatchObject({
    status: 0,
    is_pay_many: true,
    paid_price: 50_000,
    lack_price: 79_900,
  })
  expect(await pay(80_000)).toBe('支付金额不能超过还需支付的金额')
  await phone.put(`/api/integral/shop/order/cancel/${order_id}`, {})
  // The part paid by `wechatpay` comes back to the balance.
  expect([await points(), await balance()]).toEqual([had, before + 50_000])

  const again = (await exchange({ product_id: 2008, num: 1, adderss_id: 2 })).data
  // Without `price_pay_many` the whole rest is due at once.
  const rest = (await phone.post('/api/integral/shop/order/pays', { order_id: again.order_id, type: 'wechatpay' })).body
  await phone.post('/simulator/payment', { out_trade_no: rest.data.sign.out_trade_no })
  expect(await orderOf(again.order_id)).toMatchObject({ status: 1, lack_price: 0 })
})

test('a coupon costs its points, as often as one may have it', async () => {
  const had = await points()
  const buy = async () => (await phone.post('/api/integral/shop/product/coupon/purchase', { product_id: 3007 })).body
  for (const message of ['ok', 'ok', '已达领取上限']) expect((await buy()).error_msg).toBe(message)
  // Two coupons at 300 points; the refused third costs nothing.
  expect(await points()).toBe(had - 600)
  expect((await phone.post('/api/coupons', { coupon_id: 8 })).status).toBe(400)
})

test('what was missing in a parcel leaves the shelf once more, as far as it is there', async () => {
  const { order_id } = (await exchange(NUTS)).data
  await phone.decide('orders', order_id, 'send')
  // Read after the exchange has taken its own piece, so the replacement must bring it down by one
  // more.
  const [left] = stockOf(NUTS.product_id)
  const claim = { order_id, type: 3, cause: '少发了商品', address_id: 1, order_goods_ids: [{ id: 1, num: 1 }] }
  const send = async () => {
    await phone.post('/api/shop/order/refund', claim)
    const { id } = (await phone.get('/api/shop/order/refund')).body.list.data[0]
    return (await phone.decide('afterSale', id, 'send')).status
  }
  expect([await send(), stockOf(NUTS.product_id)]).toEqual([200, [left! - 1]])
  // With an empty shelf the replacement is refused, and the stock stays at 0 instead of falling to
  // -1.
  phone.server.world.get(pointsGoods).find(({ id }) => id === NUTS.product_id)!.skus[0]!.stock = 0
  expect([await send(), stockOf(NUTS.product_id)]).toEqual([400, [0]])
})
