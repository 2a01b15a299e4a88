import { expect, test } from 'vitest'
import { OWNER, ZHOU } from './people'
import { phoneOf } from './testing'

interface Row {
  id: number
  can_do: Record<string, boolean>
  order: { goods: { num: number; now_stock_num: number }[] }
}

test('an order is supplied once, out of one’s own stock, or passed on to whoever stands above', async () => {
  const phone = await phoneOf().as(ZHOU)
  const rows = async (who = phone) => (await who.get('/api/agency/distributor/orders?status=0')).body.list.data as Row[]
  const decide = (id: number, decision: string, who = phone) => who.post(`/api/agency/supplier/${id}/${decision}`)
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance as number

  const ready = (await rows()).find(({ can_do }) => can_do.can_profit)!
  const lacking = (await rows()).find(({ can_do }) => can_do.need_replenish)!
  expect(lacking.order.goods[0]!.num).toBeGreaterThan(lacking.order.goods[0]!.now_stock_num)
  expect((await decide(lacking.id, 'profit')).status).toBe(400)
  const before = await balance()
  const answers = await Promise.all([decide(ready.id, 'profit'), decide(ready.id, 'profit')])
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 400])
  expect(await balance()).toBeGreaterThan(before)
  expect((await rows()).some(({ id }) => id === ready.id)).toBe(false)

  const owner = await phoneOf(phone.server).as(OWNER)
  expect((await decide(lacking.id, 'unup', owner)).status).toBe(400)
  expect((await decide(lacking.id, 'waive')).status).toBe(200)
  expect((await rows(owner)).some(({ id }) => id === lacking.id)).toBe(true)
})
