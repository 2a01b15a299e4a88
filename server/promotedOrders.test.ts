import { expect, test } from 'vitest'
import { COACH, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

test('who has brought the buyer sees the order and earns once it has arrived; nobody else sees it', async () => {
  const phone = await phoneOf().as(COACH)
  const list = async (status = '') => (await phone.get(`/api/get/extend/orders?status=${status}`)).body.list.data
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance
  const [{ id, benefit }] = await list('1')
  const before = await balance()
  expect(benefit).toMatchObject({ status: 0 })

  await phone.as(XIAOMAN)
  await phone.decide('orders', id, 'send')
  await phone.put(`/api/shop/order/receipts/${id}`, {})
  await phone.as(COACH)
  expect(await balance()).toBe(before + benefit.income_price)
  // It waits for its review, and counts as done after that.
  expect((await list('10')).find((order: { id: number }) => order.id === id).benefit.status).toBe(1)
  expect((await list('3')).some((order: { id: number }) => order.id === id)).toBe(false)

  await phone.as(ZHOU)
  expect((await list()).some((order: { id: number }) => order.id === id)).toBe(false)
  expect((await phone.get(`/api/get/extend/orders/${id}`)).status).toBe(400)
})
