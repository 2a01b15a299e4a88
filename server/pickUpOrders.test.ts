import { expect, test } from 'vitest'
import { orders } from './orders'
import { WANG, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

test('an order goes to its point, waits there and is handed over, each by who may say so', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const order = phone.server.world.get(orders).find(({ user_id, status }) => user_id === XIAOMAN && status === 1)!
  order.self_mention_id = 1
  const { id } = order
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
  await phone.as(ZHOU)
  expect((await arrived()).status).toBe(400)

  await phone.as(WANG)
  expect((await arrived()).status).toBe(200)
  await phone.as(ZHOU)
  expect((await finish()).status).toBe(400)
  await phone.as(XIAOMAN)
  expect(await shown()).toMatchObject({ status: 11, can_receipt: 1 })
  expect((await finish()).status).toBe(200)
  expect(await shown()).toMatchObject({ status: 3 })
})
