/*
 * Redeems leaflet codes over the phone's routes, for money and for goods, and checks who is
 * refused and what an order then costs.
 */
import { expect, test } from 'vitest'
import { OWNER, XIAOMAN } from './people'
import { phoneOf } from './testing'

test('a code for money is cashed once, and whoever guesses has to wait', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const cash = () => phone.post('/api/ex_change/ex_change/cash', { exchange_code: 'CASH50' })
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance
  const before = await balance()
  // Both requests leave together, and only one may bring the money. Sorting the statuses makes it
  // unimportant which of them wins.
  const answers = await Promise.all([cash(), cash()])
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 400])
  expect(await balance()).toBe(before + 5000)
  // His first answer may have got lost.
  expect((await cash()).body.error_msg).toMatch('请在余额里查看')
  const other = await phoneOf(phone.server).as(OWNER)
  const code = { exchange_code: 'CASH50' }
  expect((await other.post('/api/ex_change/ex_change/cash', code)).body.error_msg).toBe('兑换码已使用')
  // Three wrong codes, a right one and two more wrong make five in a row, because the right one
  // doesn't reset the count. After that even a good code is refused.
  for (const code of ['X0', 'X1', 'X2', 'PICKONE', 'X3', 'X4']) await phone.post('/api/ex_change/ex_change', { code })
  expect((await phone.post('/api/ex_change/ex_change', { code: 'PICKONE' })).body.error_msg).toMatch('10分钟')
})

test('a code pays for one piece of what it names, where codes are taken', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const more = { exchange_code: 'PICKONE', num: 2 }
  const ordered = async (path: string, form: object) => {
    const { data } = (await phone.post(path, { ...form, ...more, user_address_id: 1 })).body
    const { goods, actual_price } = (await phone.get(`/api/shop/orders/${data.order_id}`)).body.data
    return [goods[0].goods_id, goods[0].num, actual_price]
  }
  const rye = { goods_id: 13, goods_sku_id: 1301 }
  // Joint and flash orders pass over the code: both pieces are paid for. The plain order takes it
  // and cuts num from 2 to 1.
  expect(await ordered('/api/goods_joint/order', { comb_id: 1 })).toEqual([46, 2, 2 * 11_790 + 600])
  expect(await ordered('/api/seckill/orders/1', rye)).toEqual([13, 2, 2 * 2590 + 800])
  expect(await ordered('/api/shop/orders', { ...rye, cart: [{ id: 1 }] })).toEqual([13, 1, 0])
})
