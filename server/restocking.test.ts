/*
 * Checks buying at reseller prices from the phone's side: each test signs in as somebody, posts to
 * the shop's routes and compares the replies, in places also the goods and stocks read straight
 * from the server's world. The helpers share one phone, which is made anew before every test, so a
 * test has to sign in before it uses them. Ordering and paying are separate steps, and several
 * tests look at the state between them. Amounts are in fen.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storedGoods } from './goods'
import { COACH, md5, OWNER, XIAOMAN, ZHOU } from './people'
import { stocks } from './stock'
import { phoneOf } from './testing'

let phone: ReturnType<typeof phoneOf>
beforeEach(() => {
  phone = phoneOf()
})
// One test moves the clock forward; without this its faked Date would stay in place for the tests
// that follow.
afterEach(() => vi.useRealTimers())

/**
 * The request is really sent, so a form that is accepted would leave its order behind.
 */
const refusal = async (path: string, form: object) => (await phone.post(path, form)).body.error_msg
const orderOf = async (id: number) => (await phone.get(`/api/shop/orders/${id}`)).body.data
/**
 * Reads the world directly, past the routes. A person without a row for this SKU has 0, so the
 * same check serves before the first purchase.
 */
const inStock = (user_id: number, sku_id: number) =>
  phone.server.world.get(stocks).find(one => one.user_id === user_id && one.goods_sku_id === sku_id)?.num ?? 0

/**
 * Asks for a payment first, because the answer holds the out_trade_no, then reports that number to
 * the simulator as paid. The order takes effect only after the second call.
 */
async function pay(order_id: number) {
  const { sign } = (await phone.post('/api/shop/order/pay', { order_id, type: 'wechatpay' })).body.data
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
}

test('what a reseller has paid lies in his stock, with its gifts, once', async () => {
  await phone.as(ZHOU)
  const [meals, cups] = [9801, 1101]
  // The total_price of 1 has no effect: the reply counts 6 × 35,880 = 215,280 fen, which holds
  // 100,000 twice and so brings two cups.
  const form = { goods: [{ id: 98, sku_id: meals, num: 6 }], total_price: 1 }
  const { data } = (await phone.post('/api/agency/replenish/order/confirms', form)).body
  // 60 % of 598 yuan.
  expect(data).toMatchObject({
    total_price: 6 * 35_880,
    user_price_text: '代理价',
    replenish_gift_list: [{ goods_name: '保温水杯 带刻度 800ml 薄荷', num: 2 }],
  })
  const coupon = data.coupon_list[0]
  // Looks the cup up again at each call, so that it shows the stock of the moment.
  const shelf = () => phone.server.world.get(storedGoods).find(({ id }) => id === 11)!.default_sku.stock
  const before = shelf()
  // Ordered without the coupon and never paid. The two cups leave the shelf with the order
  // already, and the cancellation brings them back.
  const lapsed = (await phone.post('/api/agency/replenish/orders', form)).body.data.order_id
  expect(shelf()).toBe(before - 2)
  await phone.put(`/api/shop/order/cancels/${lapsed}`, {})
  expect(shelf()).toBe(before)
  const { order_id, is_pay } = (await phone.post('/api/agency/replenish/orders', { ...form, coupon_id: coupon.id }))
    .body.data
  // is_pay is 1 while the money is still to come, and until then nothing lies in his stock.
  expect([is_pay, inStock(ZHOU, meals)]).toEqual([1, 0])
  await pay(order_id)
  expect(await orderOf(order_id)).toMatchObject({
    type: 4,
    status: 3,
    actual_price: data.total_price - coupon.reduce_price,
    is_allow_aftersales: 1,
  })
  // The cups left the shelf when the order was made; paying must not take them a second time.
  expect([inStock(ZHOU, meals), inStock(ZHOU, cups), shelf()]).toEqual([6, 2, before - 2])
  const claim = { order_id, type: 1, cause: '不想要了', order_goods_ids: [{ id: 1, num: 1 }] }
  expect(await refusal('/api/shop/order/refund', claim)).toBe('这笔订单现在不能申请售后')
})

test('a paid package raises the level, and with it what is sold at which price', async () => {
  await phone.as(XIAOMAN)
  const level = async () => (await phone.get('/api/users')).body.data.level_id
  const { data } = (await phone.get('/api/agency/goods/mixs/2')).body
  const [sets, boxes] = data.groups.map(({ item }: { item: { id: number }[] }) => item[0]!.id)
  // At the level 3 price of 41,860 twelve sets cost 502,320, above the 500,000 for the whole
  // package, yet five boxes stay below their group's 100,000. Six sets make 251,160, enough for
  // their group's 250,000 but, with 27 boxes, not for the whole.
  const form = (first: number, second: number) => ({
    mix_id: 2,
    goods: [
      { item_id: sets, num: first, mix_id: 2 },
      { item_id: boxes, num: second, mix_id: 2 },
    ],
  })
  // Enough in all, but not of the second group; then too little in all.
  for (const wrong of [form(12, 5), form(6, 27)])
    expect(await refusal('/api/agency/order/mixs', wrong)).toBe('还没有满足最低选购金额')
  // The level is looked at before the goods are, so even an empty list gets the answer about the
  // level.
  expect(await refusal('/api/agency/replenish/order/confirms', { goods: [] })).toMatch('级别')
  const { order_id } = (await phone.post('/api/agency/order/mixs', form(9, 40))).body.data
  expect(await level()).toBe(1)
  await pay(order_id)
  expect(await level()).toBe(3)
  expect((await phone.get('/api/supplier/waitdeal')).body.data).toMatchObject({ up_a: 1, up_level: 3 })
  expect(inStock(XIAOMAN, sets)).toBe(9)
  // 70 % of 598 yuan, the rate of the level just reached.
  expect((await phone.get('/api/agency/replenish/goodses')).body.list.data[0].sale_price).toBe(41_860)
  expect(await refusal('/api/agency/order/mixs', form(9, 40))).toMatch('已经达到')
})

test('a retail mix costs the same confirmed and ordered, and one whole group is enough', async () => {
  await phone.as(XIAOMAN)
  const path = '/api/agency/order/retail/mix'
  const bread = { item_id: 1301, num: 7, model_id: 0 }
  const form = { mix_id: 1, address_id: 1, goods: [{ item_id: 6401, model_id: 641, num: 2 }, bread] }
  const { data } = (await phone.post(`${path}/confirm`, form)).body
  expect(data).toMatchObject({ express_price: 0, coupon_selected: { reduce_price: 500 }, full_reduction_amount: 0 })
  // A coupon_id of 0 declines coupons, while a form without the field gets one picked. The
  // difference is that coupon's 500.
  const without = (await phone.post(`${path}/confirm`, { ...form, coupon_id: 0 })).body.data
  expect(without.total_price - data.total_price).toBe(500)
  const few = { ...form, goods: [{ ...bread, num: 2 }] }
  expect(await refusal(`${path}s`, few)).toBe('还没有满足最低选购金额')
  const { order_id } = (await phone.post(`${path}s`, { ...form, coupon_id: data.coupon_selected.id })).body.data
  expect(await orderOf(order_id)).toMatchObject({ type: 0, actual_price: data.total_price, coupon_price: 500 })
})

test('what is on offer is sent to the lower levels and kept for the higher ones', async () => {
  const path = '/api/agency/replenish/other/goods'
  const goods = [{ sku_id: 3501, num: 1 }]
  await phone.as(XIAOMAN)
  const fee = (await phone.post(`${path}/calculate/post/fee`, { address_id: 1, goods })).body.data.express_price
  const sent = await orderOf((await phone.post(`${path}es`, { address_id: 1, goods })).body.data.order_id)
  expect(sent).toMatchObject({ type: 0, express_price: fee, address: { consignee: '小满' } })
  expect(fee).toBe(800)
  // The same goods without an address: the coach is asked for one, while the owner, whose goods go
  // into his stock, needs none.
  await phone.as(COACH)
  expect(await refusal(`${path}es`, { goods })).toBe('请选择地址')
  await phone.as(OWNER)
  const kept = await orderOf((await phone.post(`${path}es`, { goods })).body.data.order_id)
  expect(kept).toMatchObject({ type: 4, express_price: 0 })
  expect(kept.address).toBeUndefined()
})

test('an order with an empty entry is refused in words', async () => {
  // The null must be caught before its fields are read, in the retail mix as well as in
  // restocking.
  const empty = { mix_id: 1, address_id: 1, goods: [null] }
  await phone.as(XIAOMAN)
  expect(await refusal('/api/agency/order/retail/mixs', empty)).toMatch('重新选择')
  await phone.as(ZHOU)
  expect(await refusal('/api/agency/replenish/orders', empty)).toMatch('重新选择')
})

test('a supervisor whom nobody knows is refused where his number can still be corrected', async () => {
  await phone.as(OWNER)
  const [{ id, sku }] = (await phone.get('/api/agency/replenish/goodses')).body.list.data
  const form = { goods: [{ id, sku_id: sku[0].id, num: 1 }], bind_phone: '13000000000' }
  expect(await refusal('/api/agency/replenish/order/confirms', form)).toMatch('请核对手机号')
})

test('the place on the study tour counts what was paid for', async () => {
  await phone.as(OWNER)
  // Takes fen and answers in points, one for a yuan: 30,000 fen shorten the way by 300.
  const gap = async (fen: number) => (await phone.get(`/api/agency/get/lack/integral?integral=${fen}`)).body.data
  const { current_integral, lack_integral } = await gap(0)
  expect(current_integral + lack_integral).toBe(20_000)
  expect((await gap(30_000)).lack_amount).toBe(`${lack_integral - 300}.00`)
  // 90,000 yuan are more than the 20,000 points need, and the lack stops at 0.
  expect((await gap(9_000_000)).lack_integral).toBe(0)
})

test('what is bought and paid in one step is priced here, and leaves nothing behind when it isn’t paid', async () => {
  await phone.as(ZHOU)
  const first = (await phone.get('/api/agency/replenish/goodses')).body.list.data.at(-1)
  // The goods travel as JSON text here. What is passed in more comes last and so replaces the type
  // or the password.
  const buy = (more: object) =>
    phone.post('/api/shop/order/create/pays', {
      goods: JSON.stringify([{ sku_id: first.sku[0].id, num: 2 }]),
      type: 'balance',
      password: md5('123456'),
      ...more,
    })
  const waiting = async () => (await phone.get('/api/shop/orders?type=4&status=0')).body.list.total
  expect((await buy({ amount: '1' })).body.error_msg).toMatch('价格已变化')
  expect((await buy({ password: md5('000000') })).body.error_msg).toMatch('支付密码')
  expect(await waiting()).toBe(0)
  const before = (await phone.get('/api/user/paypasswords')).body.data.balance
  const amount = String(first.sale_price * 2)
  expect((await buy({ amount, request_no: 'a' })).status).toBe(200)
  // The same page again, whose answer got lost a while ago; then another one, on which somebody wants more.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 120_000 })
  // Only Date is faked, so real timers go on working while two minutes seem to pass. Repeating
  // request_no a must not buy again, whereas b is a new purchase: three accepted requests lower
  // the balance by two payments.
  for (const request_no of ['a', 'b']) expect((await buy({ amount, request_no })).status).toBe(200)
  expect((await phone.get('/api/user/paypasswords')).body.data.balance).toBe(before - 2 * Number(amount))
  expect((await buy({ amount, request_no: 'a', type: 'wechatpay' })).body.error_msg).toMatch('已经付款')
})

test('who sent money that nobody finds is told so', async () => {
  await phone.as(ZHOU)
  const form = new FormData()
  const picture = Buffer.from('89504e470d0a1a0a', 'hex')
  form.append('file', new File([picture], 'proof.png'))
  form.append('upload_type', 'bank_transfer')
  const { upload_id } = (await phone.post('/api/wechat/miniapp/uploads', form)).body.data
  const [first] = (await phone.get('/api/agency/replenish/goodses')).body.list.data
  const goods = [{ sku_id: first.sku[0].id, num: 1 }]
  await phone.post('/api/shop/order/create/pays', { goods, type: 'bank', bank_transfer: String(upload_id) })
  // The job carries the order's id, so it serves both for the decision and for looking the order
  // up.
  const [job] = await phone.jobs('transfers')
  await phone.decide('transfers', job!.id, 'refuse')
  expect((await orderOf(job!.id)).fail_reason).toMatch('没有查到这笔转账')
})
