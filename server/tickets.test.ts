/*
 * Buys, changes, pays back and uses tickets through the routes of a server in memory. The first
 * test follows the seats of one event, first with unpaid orders and then with the education fund;
 * the second pays by the simulated WeChat payment. Later steps build on the seats that earlier
 * ones left, so their order matters.
 */
import { expect, test } from 'vitest'
import { COACH, OWNER, XIAOMAN } from './people'
import { phoneOf } from './testing'

const friend = { username: '小雨', level_id: 1, phone: '13100001111', size: 'M' }

test('tickets keep to their limit, free their seat when nobody pays, and let in once', async () => {
  const phone = await phoneOf().as(OWNER)
  // The request number is the same each time, so a repeated purchase from the fund counts as one
  // and the same.
  const buy = (tickets: object[], is_education_buy = 0) =>
    phone.post('/api/agency/activity/tickets/v2/1', {
      tickets,
      num: tickets.length,
      is_education_buy,
      request_no: '1',
    })
  const left = async () => (await phone.get('/api/agency/activity/tickets/1')).body.data
  expect((await buy([friend, { ...friend, size: '' }])).body.error_msg).toMatch('参会信息2的尺寸')
  // An empty entry must end in a refusal that names the first participant, not in a crash.
  expect((await buy([null!])).body.error_msg).toMatch('参会信息1的参会人')
  expect((await phone.put('/api/agency/tickets/orders/1/users', { tickets: null })).status).toBe(400)
  expect((await buy([friend, friend, friend, friend])).body.error_msg).toMatch('超出购买限制')

  const { order_id } = (await buy([friend, { ...friend, username: '小雪' }])).body.data
  // The same names in the same order find the unpaid order again, and only the size is corrected.
  expect((await buy([friend, { ...friend, username: '小雪', size: 'L' }])).body.data.order_id).toBe(order_id)
  expect((await phone.get('/api/agency/activity/ticket/1')).body.list[1]).toMatchObject({ username: '小雪', size: 'L' })
  // Two seats are held and two more are wanted, which is 4 against a limit of 3. The names differ,
  // so no earlier order answers instead.
  expect((await buy([friend, friend])).body.error_msg).toBe('超出购买限制。你有订单还没有付款，请到我的门票付款或取消')
  // Unpaid seats take places too: 40 less 2.
  expect(await left()).toMatchObject({ pre_num: 38, order_num: 2 })
  const [{ id }] = (await phone.get('/api/agency/activity/ticket/1')).body.list
  expect(id).toBeGreaterThan(1e9)
  // The lapse removes the seats with their order, so the id read before no longer finds one.
  await phone.decide('orders', order_id, 'lapse')
  const cancelled = await phone.put(`/api/agency/activity/tickets/cancel/orders/${id}`, {})
  expect(cancelled.body.error_msg).toBe('这张门票已经失效，不用取消')
  expect(await left()).toMatchObject({ pre_num: 40, order_num: 0 })

  const fund = async () => (await phone.get('/api/user/paypasswords')).body.data.education
  const before = await fund()
  const both = [friend, { ...friend, username: '小雪', level_id: 3 }]
  for (const _ of [1, 2]) await buy(both, 1)
  // Two tickets at 15_000 are paid once, although the request was sent twice.
  expect(await fund()).toBe(before - 30_000)
  // Another page buys others, of which one is left.
  const again = { tickets: both, is_education_buy: 1, request_no: '2' }
  expect((await phone.post('/api/agency/activity/tickets/v2/1', again)).body.error_msg).toBe('超出购买限制')
  const seats = async () => (await phone.get('/api/agency/activity/ticket/1')).body.list
  const [first, second] = await seats()
  expect(second).toMatchObject({ username: '小雪', level_id: 3 })
  const done = (who: typeof phone) => who.put(`/api/agency/tickets/order/done/${first.id}`, {})
  // Owning the ticket isn't enough to admit it; only staff may.
  expect((await done(phone)).status).toBe(400)
  const staff = await phoneOf(phone.server).as(COACH)
  expect([(await done(staff)).status, (await done(staff)).status]).toEqual([200, 400])

  await phone.post(`/api/agency/tickets/orders/refund/${second.id}`)
  await phone.decide('tickets', second.id, 'payBack')
  // One of the two comes back, so 15_000 of the 30_000 stay spent.
  expect(await fund()).toBe(before - 15_000)
  // 3 is let in, 2 is paid back: a refunded seat stays listed.
  expect((await seats()).map(({ status }: { status: number }) => status)).toEqual([3, 2])
  const stranger = await phoneOf(phone.server).as(XIAOMAN)
  const seen = (await stranger.get(`/api/agency/tickets/order/details/${first.id}`)).body.data
  expect(seen).toMatchObject({ is_check_user: false, detail: { username: '小**', phone: '' } })
})

test('the money for a ticket comes back once, by its own way', async () => {
  const phone = await phoneOf().as(OWNER)
  const form = { tickets: [friend, { ...friend, username: '小雪' }] }
  const { order_id } = (await phone.post('/api/agency/activity/tickets/v2/1', form)).body.data
  const { sign } = (await phone.post('/api/shop/order/pay', { type: 'wechatpay', order_id })).body.data
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
  const answer = await phone.post('/api/shop/order/refund', { order_id, type: 0, cause: '不想要了' })
  expect(answer.body.error_msg).toMatch('我的门票')
  expect((await phone.decide('orders', order_id, 'refuse')).status).toBe(400)
  // Nothing is sent: it is done, and nobody promises a parcel.
  const order = (await phone.get(`/api/shop/orders/${order_id}`)).body.data
  // The order went from paid through sent to done with nobody acting on it.
  expect(order).toMatchObject({ status: 3, is_allow_aftersales: 1 })
  const [{ content }] = (await phone.get('/api/messages')).body.list.data
  expect(content).toMatch('我的门票')
})
