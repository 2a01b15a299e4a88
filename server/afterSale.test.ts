/*
 * Tests claims after a sale through the HTTP routes, as a buyer's phone and the desk use them.
 * Before each test a new phoneOf logs in as XIAOMAN, and the helpers below read the variable phone
 * at each call, so a test can switch the person or replace the phone midway. The tests compare
 * balances, points, stock and order states before and after, and reach into the world's state
 * where an order or a coupon has to be prepared.
 */
import { beforeEach, expect, test } from 'vitest'
import { heldCoupons } from './coupons'
import { storedGoods } from './goods'
import { orders } from './orders'
import { COACH, md5, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

let phone: ReturnType<typeof phoneOf>
beforeEach(async () => {
  phone = await phoneOf().as(XIAOMAN)
})

/** Three things, of the second two pieces, on their way to the buyer. */
const SENT = 903
const orderNow = async (id = SENT) => (await phone.get(`/api/shop/orders/${id}`)).body.data
const claimable = async (id = SENT) => (await phone.get(`/api/get/wait/refund/goodses?order_id=${id}`)).body.list
/**
 * Fields of the form win over the defaults. The answer is 'ok' or the words of the refusal, so
 * tests can compare it directly.
 */
const ask = async (form: object) =>
  (await phone.post('/api/shop/order/refund', { order_id: String(SENT), cause: '商品破损', ...form })).body.error_msg
const newest = async () => (await phone.get('/api/shop/order/refund')).body.list.data[0]
const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance
const stockOf = (id: number) => phone.server.world.get(storedGoods).find(goods => goods.id === id)!.sku[0]!.stock

/** Goods go all the way back: accepted, sent, received. */
async function giveBack(order_goods_ids: { id: number; num: number }[], cause_many: string, order_id = SENT) {
  expect(await ask({ order_id, type: 1, order_goods_ids, cause_many })).toBe('ok')
  const { id } = await newest()
  // The desk offers payBack for a return only once the buyer has given a waybill number, so these
  // three steps can't change places.
  await phone.decide('afterSale', id, 'accept')
  expect(
    (await phone.put(`/api/shop/orders/aftersales/user/return/${id}`, { express_sn: 'SF1234567890' })).status,
  ).toBe(200)
  await phone.decide('afterSale', id, 'payBack')
  return (await phone.get(`/api/shop/order/refund/${id}`)).body.data
}

test('piece by piece all that was paid for the goods comes back, and no fen more', async () => {
  const order = phone.server.world.get(orders).find(({ id }) => id === SENT)!
  // An amount that no number of pieces divides.
  order.actual_price = order.express_price + 10_001
  const [before, stock] = [await balance(), stockOf(4)]
  const first = await giveBack([{ id: 2, num: 1 }], 'one')
  expect(first).toMatchObject({ status: 1, refund_price: first.allow_refund_price })
  expect(await balance()).toBe(before + first.refund_price)
  expect(stockOf(4)).toBe(stock + 1)
  expect(await orderNow()).toMatchObject({ status: 2, is_aftersales: 0, is_allow_aftersales: 0 })

  // The first piece was worth half of the line's share, rounded down; this last one takes the
  // rest, so an odd fen isn't lost. What the delivery cost stays out of it.
  await giveBack([{ id: 2, num: 1 }], 'two')
  await giveBack(
    [
      { id: 1, num: 1 },
      { id: 3, num: 1 },
    ],
    'three',
  )
  expect(await balance()).toBe(before + 10_001)
  expect(await orderNow()).toMatchObject({ status: 6, is_allow_aftersales: 1 })
})

test('the points that paid a part come back with the goods, and nobody earns with what went back', async () => {
  const points = async () => (await phone.get('/api/get/user/integral/deduction')).body.data.integral_deduction
  const before = await points()
  const [{ id: adderss_id }] = (await phone.get('/api/user/addresses')).body.list
  const bag = { comb_id: 1, num: 1, device: 'WX', adderss_id, is_integral_deduct: 1 }
  const { order_id } = (await phone.post('/api/goods_joint/order', bag)).body.data
  expect(await points()).toBeLessThan(before)
  await phone.post('/api/shop/order/pay', { order_id, type: 'balancepay', pay_password: md5('123456') })
  await phone.decide('orders', order_id, 'send')
  await phone.put(`/api/shop/order/receipts/${order_id}`, {})
  // The balance and the benefit are those of whoever is logged in, so this logs in as the coach
  // and goes back to the buyer before it returns.
  const income = async () => {
    await phone.as(COACH)
    const { benefit } = (await phone.get(`/api/get/extend/orders/${order_id}`)).body.data
    const has = await balance()
    await phone.as(XIAOMAN)
    return { has, income: benefit.income_price }
  }

  const all = await income()
  for (const { id } of await claimable(order_id)) {
    await giveBack([{ id, num: 1 }], String(id), order_id)
    const left = await income()
    // What the coach has besides this order's income must stay the same: with 500 in all and 80
    // from the order, an income of 50 leaves him 470.
    expect(left.has).toBe(all.has - all.income + left.income)
    expect(left.income).toBeLessThan(all.income)
  }
  expect(await points()).toBe(before)
  expect((await income()).income).toBe(0)
})

test('a coupon and a code come back once all that they paid for has, as the request says before', async () => {
  const held = phone.server.world.get(heldCoupons)
  // A copy of a coupon that is there, open from 0 until about 11.6 days from now. It is pushed
  // last, which is why at(-1) finds it below.
  held.push({ ...held[0]!, id: 50, coupon_id: 2, is_use: 0, start_time: 0, end_time: Date.now() + 1e9 })
  const oats = { goods_id: 14, goods_sku_id: 1401, user_address_id: 1 }
  const buy = async (form: object) => {
    const { order_id } = (await phone.post('/api/shop/orders', { ...oats, ...form })).body.data
    await phone.post('/api/shop/order/pay', { order_id, type: 'balancepay', pay_password: md5('123456') })
    await phone.decide('orders', order_id, 'send')
    const { data } = (await phone.get(`/api/get/wait/refund/goodses?order_id=${order_id}`)).body
    return [order_id as number, data.refund_notice as string] as const
  }
  const [withCoupon, nothingSpecial] = await buy({ num: 2, coupon_id: 50 })
  expect(nothingSpecial).toBe('')
  // After the first of two pieces the coupon is still used, after the second it is free again.
  for (const isUsed of [1, 0]) {
    await giveBack([{ id: 1, num: 1 }], String(isUsed), withCoupon)
    expect(held.at(-1)!.is_use).toBe(isUsed)
  }

  const [withCode, notice] = await buy({ exchange_code: 'PICKONE' })
  // [^] also matches the line break between the sentences of the notice. The refund is 0.00
  // because the code leaves nothing that was paid in money.
  expect(notice).toMatch(/兑换码会还给您[^]*退款￥0.00/)
  await giveBack([{ id: 1, num: 1 }], 'code', withCode)
  expect((await phone.post('/api/ex_change/ex_change', { code: 'PICKONE' })).status).toBe(200)
})

test('nobody claims more than he has, twice, or of somebody else', async () => {
  const two = { type: 1, order_goods_ids: [{ id: 2, num: 2 }] }
  expect(await ask({ ...two, order_goods_ids: [{ id: 2, num: 3 }] })).toBe('最多可申请2件')
  // Each entry would pass by itself, and both together are the two pieces he has; it is the
  // repeated id that is refused.
  const twice = [1, 1].map(num => ({ id: 2, num }))
  expect(await ask({ ...two, order_goods_ids: twice })).toBe('商品重复了，请重新选择')
  expect(await ask({ type: 2, order_goods_ids: [{ id: 1, num: 1 }] })).toBe('请选择收货地址')
  expect(await ask({ type: 0 })).toBe('订单已经发货，请在收到后申请售后')

  expect(await ask(two)).toBe('ok')
  expect((await claimable()).map(({ id }: { id: number }) => id)).toEqual([1, 3])
  expect(await ask({ ...two, type: 2 })).toBe('这件商品已经申请过售后')

  const { id } = await newest()
  await phone.as(ZHOU)
  expect(await ask({ ...two, order_goods_ids: [{ id: 1, num: 1 }] })).toBe('没有找到这条记录')
  expect((await phone.get(`/api/shop/order/refund/${id}`)).status).toBe(400)
  await phone.as(XIAOMAN)
  await phone.decide('afterSale', id, 'refuse')
  expect(await claimable()).toHaveLength(3)
  expect(await orderNow()).toMatchObject({ status: 2, is_aftersales: 0, aftersales_id: id })
})

test('what was decided is told each time, and by text message where the goods go', async () => {
  const unread = async () => (await phone.get('/api/users')).body.data.unread_num
  const news = async () => (await phone.get('/api/messages')).body.list.data[0]
  for (const [id, action] of [
    [1, 'accept'],
    [2, 'refuse'],
    [2, 'refuse'],
  ] as const) {
    expect(await ask({ type: 1, order_goods_ids: [{ id, num: 1 }] })).toBe('ok')
    const request = await newest()
    const before = await unread()
    await phone.decide('afterSale', request.id, action)
    expect(await unread()).toBe(before + 1)
    const words = (await newest()).reject_cause ?? '请寄回商品'
    expect(await news()).toMatchObject({ order_id: SENT, content: expect.stringContaining(words) })
    // Only the acceptance sends a text, so in the later rounds the first message is still that
    // one.
    const [text] = (await phone.get('/simulator/messages')).body.list
    expect(text).toMatchObject({ phone: '13800138000', code: expect.stringContaining('陈立秋') })
  }
})

test('of two pieces one can go back, and then the other', async () => {
  const one = { type: 1, order_goods_ids: [{ id: 2, num: 1 }] }
  expect([await ask(one), await ask(one), await ask(one)]).toEqual(['ok', 'ok', '这件商品已经申请过售后'])
  expect((await phone.get(`/api/shop/order/refund?order_split_id=${SENT}`)).body.list.total).toBe(2)
})

test('what was never sent is paid back with its way, by whomever', async () => {
  for (const [desk, action] of [
    ['afterSale', 'payBack'],
    ['orders', 'refuse'],
  ] as const) {
    // A new phone for each round, because the first round has already paid back order 902.
    phone = await phoneOf().as(XIAOMAN)
    const [before, { actual_price }] = [await balance(), await orderNow(902)]
    expect(await ask({ order_id: '902', type: 0, linkman: '小满', phone: '13800138000' })).toBe('ok')
    const { id } = await newest()
    await phone.decide(desk, desk === 'orders' ? 902 : id, action)
    // The whole price returns, with what the delivery cost, since the parcel hasn't left yet.
    expect(await balance()).toBe(before + actual_price)
    expect(await newest()).toMatchObject({ status: 1, refund_price: actual_price })
    expect((await orderNow(902)).is_aftersales).toBe(0)
    expect((await phone.decide('afterSale', id, 'payBack')).status).toBe(400)
  }
})

test('a line is reviewed once, and the last one ends the order', async () => {
  const unreviewed = async () => (await phone.get(`/api/get/uncomment/goods?order_id=${SENT}`)).body
  expect((await unreviewed()).error_msg).toBe('确认收货后才能评价')
  await phone.put(`/api/shop/order/receipts/${SENT}`, {})
  const left = async () => (await unreviewed()).data
  const stars = async () => (await phone.get('/api/get/goods/comments?goods_id=4')).body.data
  const before = await stars()
  for (const line of await left()) {
    const review = { order_id: SENT, goods_id: line.goods_id, sku_id: line.goods_sku_id, star_num: 2 }
    const send = async (more: object) =>
      (await phone.post('/api/shop/comments', { ...review, goods_sku_name: line.goods_sku_name, ...more })).body
        .error_msg
    expect(await send({ comment: '一般', img: 'https://elsewhere.example/files/uploads/x.png' })).toContain(
      '图片已失效',
    )
    // Still 3 in each round, the last included: the order moves on only with the last accepted
    // review.
    expect((await orderNow()).status).toBe(3)
    // The same review sent twice at once is answered with ok both times but counted once, as
    // comment_num at the end shows; other words for the same line are refused.
    expect(await Promise.all([send({ comment: '一般' }), send({ comment: '一般' })])).toEqual(['ok', 'ok'])
    expect(await send({ comment: '很好' })).toBe('这件商品已经评价过了')
  }
  expect(await left()).toEqual([])
  expect((await orderNow()).status).toBe(10)
  const after = await stars()
  expect([after.comment_num, after.bad_comments_num]).toEqual([before.comment_num + 1, before.bad_comments_num + 1])
})
