import { expect, test } from 'vitest'
import { XIAOMAN } from './people'
import { phoneOf } from './testing'

test('a level that was bought goes when its money comes back, down to what other orders have earned', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const level = async () => (await phone.get('/api/users')).body.data.level_id
  async function buy(goods_id: number, num: number) {
    const form = { goods_id, goods_sku_id: goods_id * 100 + 1, num, user_address_id: 1, coupon_id: 0 }
    const { main_order_id, order_id } = (await phone.post('/api/shop/orders', form)).body.data
    const { sign } = (await phone.post('/api/shop/order/pay', { main_order_id, type: 'wechatpay' })).body.data
    await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
    return order_id as number
  }
  const [set, oats] = [await buy(99, 1), await buy(14, 30)]
  expect(await level()).toBe(3)
  await phone.decide('orders', set, 'refuse')
  expect(await level()).toBe(2)
  await phone.decide('orders', oats, 'refuse')
  expect(await level()).toBe(1)
})
