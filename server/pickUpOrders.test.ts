/*
 * Plays orders through the server as the app would, switching one simulated phone between people.
 * The first test follows a single order from its sending to its receipt and tries each step with
 * the wrong person before the right one. The second splits a cart into two orders and pays one of
 * them. Steps build on the state that earlier ones left, so their order matters.
 */
import { expect, test } from 'vitest'
import { cartLines } from './cart'
import { orders } from './orders'
import { WANG, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

test('an order goes to its point, waits there and is handed over, each by who may say so', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  // Takes a seeded order in status 1 instead of placing one; without such an order in the seed the
  // test can't run.
  const order = phone.server.world.get(orders).find(({ user_id, status }) => user_id === XIAOMAN && status === 1)!
  // Point 1 is the one that WANG keeps, which gives her a say over this order. ZHOU keeps none and
  // hasn't bought it.
  order.self_mention_id = 1
  const { id } = order
  // Fetches the order again at each call, so the checks see what the server holds now and not an
  // earlier copy.
  const shown = async () => (await phone.get(`/api/shop/orders/${id}`)).body.data
  const arrived = () => phone.put(`/api/shop/pick/up/order/arrived/${id}`, {})
  const finish = () => phone.put(`/api/shop/finish/order/${id}`, {})

  await phone.decide('orders', id, 'sendToPoint')
  expect(await shown()).toMatchObject({
    status: 13,
    send_express_type: 2,
    self_mention: { name: '文三路便利店', user: { username: '王姐' } },
    can_receipt: 0,
  })
  // Neither the buyer nor anybody else reports what only the keeper sees, and nobody has what isn't there yet.
  for (const { status } of [await arrived(), await finish()]) expect(status).toBe(400)
  // ZHOU tries after the buyer, while the order is still on its way, so here he is refused for who
  // he is: the same call succeeds for WANG next.
  await phone.as(ZHOU)
  expect((await arrived()).status).toBe(400)

  await phone.as(WANG)
  expect((await arrived()).status).toBe(200)
  await phone.as(ZHOU)
  expect((await finish()).status).toBe(400)
  await phone.as(XIAOMAN)
  // Status 11 means that it lies at the point, and can_receipt has changed from 0 to 1 for the
  // buyer.
  expect(await shown()).toMatchObject({ status: 11, can_receipt: 1 })
  expect((await finish()).status).toBe(200)
  expect(await shown()).toMatchObject({ status: 3 })
})

test('who has paid one of two sellers reads what is missing, and no phone ends the time to pay early', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const line = { user_id: XIAOMAN, goods_model_id: 0, num: 1 }
  // The lines go straight into the stored cart, with ids that the form below refers to.
  phone.server.world
    .get(cartLines)
    .push({ ...line, id: 90, goods_id: 14, goods_sku_id: 1401 }, { ...line, id: 91, goods_id: 96, goods_sku_id: 9601 })
  const form = { cart: [{ id: 90 }, { id: 91 }], user_address_id: 1, coupon_id: 0 }
  const { main_order_id } = (await phone.post('/api/shop/orders', form)).body.data
  // One form has made two orders with a common main_order_id; the rest of the test needs both.
  const [one, other] = phone.server.world.get(orders).filter(order => order.main_order_id === main_order_id)

  // Claiming a timeout right after ordering must fail, or the second order would be gone before
  // the checks below.
  const early = await phone.put(`/api/shop/cancel/orders/${other!.id}`, { is_pay_timeout: 1 })
  expect(early.body.error_msg).toBe('订单还没有超时')
  const { sign } = (await phone.post('/api/shop/order/pay', { type: 'wechatpay', order_id: one!.id })).body.data
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })

  const view = (await phone.get(`/api/shop/pick/up/order/user/detail/${other!.id}`)).body.data
  expect(view).toMatchObject({ status: 0, order_id: main_order_id, is_master_pay_many: 1 })
  // What is paid is the first order's price, and what is lacking is the price of the one seen
  // here.
  expect([view.paid_price, view.lack_price]).toEqual([one!.actual_price, other!.actual_price])
})
