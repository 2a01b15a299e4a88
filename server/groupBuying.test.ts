/*
 * Plays group buys through the server's routes as one shopper: he orders with a seat in team 1,
 * pays, sees friends fill the team or its time run out, and is refunded. Small helpers read the
 * order, the team and the balance back, so that each test can check that the three agree. The
 * tests count on team 1 starting open with two places left, which is why the phone is made anew
 * before each one.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { AUTHORS } from './content/authors'
import { teams } from './groupBuying'
import { md5, XIAOMAN } from './people'
import { phoneOf } from './testing'

let phone: ReturnType<typeof phoneOf>
beforeEach(async () => {
  phone = await phoneOf().as(XIAOMAN)
})
// Puts the simulator's clock back to 0 days: one test moves it on by a day, and the others need
// team 1 still running.
afterEach(() => phone.post('/simulator/clock', { days: 0 }))

const SCALE = { goods_id: 1, goods_sku_id: 101, goods_model_id: 11, num: 1, group_buy_id: 1, group_buy_info_id: 1 }
const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance
const statusOf = async (id: number) => (await phone.get(`/api/shop/orders/${id}`)).body.data.status
const verdict = async () => (await phone.post('/api/group/buy/join/1')).body.data.status
const team = async () => (await phone.get('/api/group/buy/details/1')).body.data.group_buy_info

const order = async () => {
  const [address] = (await phone.get('/api/user/addresses')).body.list
  return (await phone.post('/api/shop/orders', { ...SCALE, user_address_id: address.id })).body
}
/**
 * Takes an order by its own id or by its main order's, because both are ways to pay and a late
 * payer has to be refused either way.
 */
const pay = (id: { order_id: number } | { main_order_id: number }) =>
  phone.post('/api/shop/order/pay', { ...id, type: 'balancepay', pay_password: md5('123456') })

test('a paid order joins a team, which is sent for once it is complete', async () => {
  const { goods_info } = (await phone.get('/api/group/buy/details/1')).body.data
  const { order_id } = (await order()).data
  expect((await phone.get(`/api/shop/orders/${order_id}`)).body.data.goods_price).toBe(
    goods_info.default_sku.sale_price,
  )
  // Ordering alone gives no seat: the verdict is 4, an order that waits for payment, and the team
  // still lacks 3 - 1 = 2.
  expect(await verdict()).toBe(4)
  expect(await team()).toMatchObject({ diff_num: 2, is_join: 0 })
  await pay({ order_id })
  expect(await verdict()).toBe(3)
  expect(await team()).toMatchObject({ diff_num: 1, is_join: 1, status: 1 })
  expect((await phone.decide('orders', order_id, 'send')).status).toBe(400)

  await phone.decide('groupBuying', 1, 'join')
  expect(await team()).toMatchObject({ diff_num: 0, status: 2 })
  await phone.decide('orders', order_id, 'send')
  expect(await statusOf(order_id)).toBe(2)
})

test('who pays after the team is complete finds his order closed, and keeps his money', async () => {
  const before = await balance()
  const { order_id, main_order_id } = (await order()).data
  // One member and two friends make the 3 that the offer asks for. The unpaid order is closed at
  // that moment, before anybody tries to pay it.
  for (let friends = 0; friends < 2; friends++) await phone.decide('groupBuying', 1, 'join')
  for (const id of [{ order_id }, { main_order_id }]) expect((await pay(id)).status).toBe(400)
  expect(await balance()).toBe(before)
  expect(await statusOf(order_id)).toBe(5)
  expect(await verdict()).toBe(2)
  expect((await order()).error_msg).toBe('活动已上限')
})

test('a team that runs out of time gets its money back, once', async () => {
  const before = await balance()
  const { order_id } = (await order()).data
  await pay({ order_id })
  expect(await balance()).toBeLessThan(before)
  // Team 1 ends 22 hours and 43 minutes after the world began, so one day is enough.
  await phone.post('/simulator/clock', { days: 1 })
  // The refund leaves him among the members, since only a team that is still open gives up a seat.
  expect(await team()).toMatchObject({ status: 3, is_join: 1 })
  expect(await statusOf(order_id)).toBe(5)
  expect(await balance()).toBe(before)
})

test('whoever is refunded leaves the open team, and may join again', async () => {
  const { order_id } = (await order()).data
  await pay({ order_id })
  await phone.decide('orders', order_id, 'refuse')
  expect(await team()).toMatchObject({ diff_num: 2, is_join: 0 })
  expect(await verdict()).toBe(0)
})

test.each([
  ['what the team does not buy', { goods_id: 14, goods_sku_id: 1401, goods_model_id: 0 }, '这个规格不参加拼团'],
  [
    'a size that is not for teams',
    { goods_id: 2, goods_sku_id: 202, goods_model_id: 0, group_buy_info_id: 2 },
    '这个规格不参加拼团',
  ],
  [
    'a team for newcomers',
    { goods_id: 46, goods_sku_id: 4601, goods_model_id: 0, group_buy_info_id: 3 },
    '非活动用户，无法参与',
  ],
  ['a team that is not there', { group_buy_info_id: 99 }, '没有找到这个拼团'],
])('the price of a team does not hold for %s', async (_what, form, message) => {
  // The price is refused on confirming, before there is an order. Goods are checked before the
  // person, so the case for newcomers needs goods that fit team 3 to reach its own message.
  const { body } = await phone.post('/api/shop/order/confirm', { ...SCALE, ...form })
  expect(body.error_msg).toBe(message)
})

test('no kind of order brings something else into a team, or somebody twice', async () => {
  const seat = { group_buy_info_id: 1, user_address_id: 1, num: 1 }
  for (const [path, form] of [
    ['/api/goods_joint/order', { comb_id: 1 }],
    ['/api/seckill/orders/1', { goods_id: 5, goods_sku_id: 501 }],
  ] as const) {
    expect((await phone.post(path, { ...form, ...seat })).body.error_msg).toBe('这个规格不参加拼团')
  }
  // The first friend who would join has an order of his own that waits.
  const friend = await phoneOf(phone.server).as(AUTHORS[1]!.id)
  const address = { consignee: '好友', phone: '13900139000', address: '文三路 1 号', area_id: 330106 }
  const user_address_id = (await friend.post('/api/user/addresses', address)).body.data.address_id
  const { order_id } = (await friend.post('/api/shop/orders', { ...SCALE, user_address_id })).body.data
  // The desk has to pass over this friend, whose verdict is 4 while his order waits, and take
  // another. Otherwise he would be in the team twice once he pays.
  await phone.decide('groupBuying', 1, 'join')
  const { sign } = (await friend.post('/api/shop/order/pay', { order_id, type: 'wechatpay' })).body.data
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
  const members = phone.server.world.get(teams)[0]!.members.map(({ user_id }) => user_id)
  expect([members.length, new Set(members).size]).toEqual([3, 3])
})
