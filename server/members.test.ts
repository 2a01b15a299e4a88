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

  // Nearly all of it comes back, piece by piece.
  const order_id = await buy(14, 31)
  expect(await level()).toBe(2)
  await phone.decide('orders', order_id, 'send')
  const [{ id: line }] = (await phone.get(`/api/shop/orders/${order_id}`)).body.data.order_goods
  const order_goods_ids = [{ id: line, num: 30 }]
  await phone.post('/api/shop/order/refund', { order_id, type: 1, cause: '质量问题', order_goods_ids })
  const { id } = (await phone.get('/api/shop/order/refund')).body.list.data[0]
  await phone.decide('afterSale', id, 'accept')
  await phone.put(`/api/shop/orders/aftersales/user/return/${id}`, { express_sn: 'SF1234567890' })
  await phone.decide('afterSale', id, 'payBack')
  expect(await level()).toBe(1)
})
