/*
 * Follows orders from purchase to return and checks what the person who brought the buyer sees and
 * earns. `buy` and `giveBack` take an order through its whole course by way of the shop's own
 * requests and the decisions of the house, so that ledger and order lists change as they would in
 * use. Buyer and promoter are two phones on one server, or one phone that signs in as each in
 * turn.
 */
import { expect, test } from 'vitest'
import { ledger } from './ledger'
import { orders } from './orders'
import { COACH, OWNER, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

test('who has brought the buyer sees the order and earns once it has arrived; nobody else sees it', async () => {
  const phone = await phoneOf().as(COACH)
  const list = async (status = '') => (await phone.get(`/api/get/extend/orders?status=${status}`)).body.list.data
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance
  // Needs a paid order that hasn't been sent yet among those of the coach's buyers; its benefit is
  // still only expected.
  const [{ id, benefit }] = await list('1')
  const before = await balance()
  expect(benefit).toMatchObject({ status: 0 })

  await phone.as(XIAOMAN)
  await phone.decide('orders', id, 'send')
  // The buyer's receipt, not the sending, is what credits the income.
  await phone.put(`/api/shop/order/receipts/${id}`, {})
  await phone.as(COACH)
  expect(await balance()).toBe(before + benefit.income_price)
  // It waits for its review, and counts as done after that.
  expect((await list('10')).find((order: { id: number }) => order.id === id).benefit.status).toBe(1)
  // Filter 10 asks for orders waiting for their review and 3 for reviewed ones, so the order may
  // appear under just one of them.
  expect((await list('3')).some((order: { id: number }) => order.id === id)).toBe(false)
  const parcelOf = async () => (await phone.get(`/api/shop/orders/${id}`)).body.data
  expect(await parcelOf()).toMatchObject({ expresses: [{}], address: { phone: expect.stringContaining('****') } })

  // Zhou neither bought this nor brought the buyer, so the order is missing from his list and
  // can't be opened by its id either.
  await phone.as(ZHOU)
  expect((await list()).some((order: { id: number }) => order.id === id)).toBe(false)
  expect((await phone.get(`/api/get/extend/orders/${id}`)).status).toBe(400)
  expect(await parcelOf()).toBeUndefined()
})

const HOME = { consignee: '新同学', phone: '13900139000', address: '文三路 9 号' }

/** Somebody buys something, pays and has it delivered. */
async function buy(phone: ReturnType<typeof phoneOf>, form: object, beforePaying = async () => {}) {
  const { order_id } = (await phone.post('/api/shop/orders', form)).body.data
  // Runs between placing and paying, so a test can change something while the order is still
  // unpaid.
  await beforePaying()
  const { sign } = (await phone.post('/api/shop/order/pay', { order_id, type: 'wechatpay' })).body.data
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
  await phone.decide('orders', order_id, 'send')
  await phone.put(`/api/shop/order/receipts/${order_id}`, {})
  return order_id as number
}

async function giveBack(phone: ReturnType<typeof phoneOf>, order_id: number, num: number) {
  const order_goods_ids = [{ id: 1, num }]
  await phone.post('/api/shop/order/refund', { order_id, type: 1, cause: '质量问题', order_goods_ids })
  // Takes the first refund in the list, so the buyer should have no other one that could come
  // before it.
  const { id } = (await phone.get('/api/shop/order/refund')).body.list.data[0]
  await phone.decide('afterSale', id, 'accept')
  await phone.put(`/api/shop/orders/aftersales/user/return/${id}`, { express_sn: 'SF1234567890' })
  expect((await phone.decide('afterSale', id, 'payBack')).status).toBe(200)
}

test('what was ordered before somebody was named as inviter is not his, nor does he pay for its return', async () => {
  const phone = await phoneOf().as(10087)
  const inviter = await phoneOf(phone.server).as(OWNER)
  // Balance, number of promoted orders and number of agency orders: none of the three may move.
  const has = async () => [
    (await inviter.get('/api/user/paypasswords')).body.data.balance,
    (await inviter.get('/api/get/extend/orders')).body.list.total,
    (await inviter.get('/api/agency/orders')).body.list.total,
  ]
  const before = await has()
  // The inviter is named after placing but before paying. The order has to remember that it had no
  // promoter; if `promoter_id` were simply missing, `promoterOf` would fall back to the buyer's
  // present inviter.
  const order_id = await buy(phone, { goods_id: 97, goods_sku_id: 9701, num: 1 }, async () => {
    await phone.post('/api/user/share/binds', { from: OWNER })
  })
  await giveBack(phone, order_id, 1)
  expect(await has()).toEqual(before)
})

test('an unpaid order is his who is named when it is placed once more', async () => {
  const phone = await phoneOf().as(10087)
  const coach = await phoneOf(phone.server).as(COACH)
  const place = async (more = {}) =>
    (await phone.post('/api/shop/orders', { goods_id: 97, goods_sku_id: 9701, num: 1, ...more })).body.data.order_id
  const id = await place()
  // Placing the same unpaid order again gives back the same id instead of a second order, yet it
  // now belongs to the promoter named with `bind_phone`.
  expect(await place({ bind_phone: '13700137000' })).toBe(id)
  expect((await coach.get(`/api/get/extend/orders/${id}`)).body.data).toMatchObject({ id })
})

test('whoever earns with an order knows whose it is, and learns neither real name, nor street, nor phone', async () => {
  const phone = await phoneOf().as(10087)
  const inviter = await phoneOf(phone.server).as(OWNER)
  await phone.post('/api/user/share/binds', { from: OWNER })
  await phone.post('/api/user/addresses', { ...HOME, area_id: 330106 })
  const [{ id: user_address_id }] = (await phone.get('/api/user/addresses')).body.list
  const id = await buy(phone, { goods_id: 14, goods_sku_id: 1401, num: 1, user_address_id })
  // Set directly in the world, so that the number to be masked is known: 13900139000 has to come
  // out as 139****9000.
  phone.server.world.get(orders).find(order => order.id === id)!.phone = HOME.phone
  for (const path of ['get/extend/orders', 'shop/orders', 'agency/orders']) {
    const { address, phone } = (await inviter.get(`/api/${path}/${id}`)).body.data
    // The path is part of the comparison so that a failure tells which of the three views it was.
    expect([path, address, phone]).toMatchObject([
      path,
      { consignee: '阿新', address: '', city: '杭州市' },
      '139****9000',
    ])
  }
  const lists = await Promise.all(['get/extend', 'agency'].map(path => inviter.get(`/api/${path}/orders`)))
  // Searching the whole answer as text catches a leak in whatever field it occurs.
  expect(JSON.stringify(lists.map(({ body }) => body))).not.toMatch(/13900139000|文三路 9 号|新同学/)
  // The buyer himself still sees his address in full.
  expect((await phone.get(`/api/shop/orders/${id}`)).body.data.address).toMatchObject(HOME)
})

test('what a promoter had spent before it went back comes out of what he earns next', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const coach = await phoneOf(phone.server).as(COACH)
  const balance = async () => (await coach.get('/api/user/paypasswords')).body.data.balance as number
  const spend = async () => {
    const line = { id: 1e6, user_id: COACH, account: 'balance' as const, kind: '余额提现', remark: '', created_at: 0 }
    // A line of minus the whole balance brings it to zero, as if everything had been withdrawn.
    phone.server.world.get(ledger).push({ ...line, amount: -(await balance()) })
  }
  const oats = { goods_id: 14, goods_sku_id: 1401, num: 2, user_address_id: 1, coupon_id: 0 }
  // Starting from zero makes `share` exactly the income from two pieces.
  await spend()
  const first = await buy(phone, oats)
  const share = await balance()
  expect(share).toBeGreaterThan(0)
  await spend()
  // The balance is empty again, so nothing can be taken back now and the whole `share` stays owed
  // on the first order.
  await giveBack(phone, first, 2)
  expect(await balance()).toBe(0)
  // Four pieces earn twice `share`; the debt takes one of them, and one is left.
  await buy(phone, { ...oats, num: 4 })
  expect(await balance()).toBe(share)
})
