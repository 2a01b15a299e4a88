/*
 * Follows a person's level through whole purchases: ordered, paid by the simulator, sent and given
 * back by way of the desk. The tests check when an order raises the level, when its return lowers
 * it again, and how the savings that the level brought are settled on refund. They go through the
 * same routes as the app, and the order of the steps matters, since each one depends on the state
 * that the last one left.
 */
import { expect, test } from 'vitest'
import { XIAOMAN } from './people'
import { phoneOf } from './testing'

test('a level that was bought goes when its money comes back, down to what other orders have earned', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const level = async () => (await phone.get('/api/users')).body.data.level_id
  // Orders and pays in one go. The sku follows from the goods, 14 gives 1401, so this works just
  // for goods that have a sku with that number.
  async function buy(goods_id: number, num: number) {
    const form = { goods_id, goods_sku_id: goods_id * 100 + 1, num, user_address_id: 1, coupon_id: 0 }
    const { main_order_id, order_id } = (await phone.post('/api/shop/orders', form)).body.data
    const { sign } = (await phone.post('/api/shop/order/pay', { main_order_id, type: 'wechatpay' })).body.data
    await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
    return order_id as number
  }
  // The awaits run one after the other, so the set is paid before the oats are ordered.
  const [set, oats] = [await buy(99, 1), await buy(14, 30)]
  expect(await level()).toBe(3)
  await phone.decide('orders', set, 'refuse')
  // The thirty oats alone still carry level 2, so losing the set costs one level and not both.
  expect(await level()).toBe(2)
  await phone.decide('orders', oats, 'refuse')
  expect(await level()).toBe(1)
  // Nobody is congratulated on what he no longer has.
  expect((await phone.get('/api/supplier/waitdeal')).body.data.up_a).toBe(0)

  // Nearly all of it comes back, piece by piece.
  const order_id = await buy(14, 31)
  // One more than the thirty that were enough above, so that a single one can stay behind when
  // thirty go back.
  expect(await level()).toBe(2)
  await phone.decide('orders', order_id, 'send')
  const [{ id: line }] = (await phone.get(`/api/shop/orders/${order_id}`)).body.data.order_goods
  const order_goods_ids = [{ id: line, num: 30 }]
  await phone.post('/api/shop/order/refund', { order_id, type: 1, cause: '质量问题', order_goods_ids })
  const { id } = (await phone.get('/api/shop/order/refund')).body.list.data[0]
  await phone.decide('afterSale', id, 'accept')
  await phone.put(`/api/shop/orders/aftersales/user/return/${id}`, { express_sn: 'SF1234567890' })
  await phone.decide('afterSale', id, 'payBack')
  // The order still exists with one piece in it, but what was paid back no longer counts towards
  // the level.
  expect(await level()).toBe(1)
})

test('what is bought with friends raises a level once their team is complete and the goods are sent', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const level = async () => (await phone.get('/api/users')).body.data.level_id
  const meals = { goods_id: 19, goods_sku_id: 1901, num: 40, group_buy_info_id: 6, user_address_id: 1 }
  const { order_id } = (await phone.post('/api/shop/orders', meals)).body.data
  const { sign } = (await phone.post('/api/shop/order/pay', { order_id, type: 'wechatpay' })).body.data
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
  // Paid, yet the team isn't complete and nothing is sent, so forty meals change nothing so far.
  expect(await level()).toBe(1)
  await phone.decide('groupBuying', 6, 'join')
  await phone.decide('orders', order_id, 'send')
  expect(await level()).toBe(2)
})

test('what a level has saved is kept back when the level goes back, as said before, and goes out with the cheap goods', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const pay = async (order_id: number) => {
    const { sign } = (await phone.post('/api/shop/order/pay', { order_id, type: 'wechatpay' })).body.data
    await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
    return order_id
  }
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance as number
  const notice = async (id: number) =>
    (await phone.get(`/api/get/wait/refund/goodses?order_id=${id}`)).body.data.refund_notice as string
  // Takes a return through all its steps and gives two numbers: what the balance really gained,
  // and what was announced. The announcement is read before the desk decides, so it is what the
  // person saw beforehand.
  const giveBack = async (order_id: number, form: object) => {
    const before = await balance()
    await phone.post('/api/shop/order/refund', { order_id, cause: '质量问题', ...form })
    const { id } = (await phone.get('/api/shop/order/refund')).body.list.data[0]
    const announced = (await phone.get(`/api/shop/order/refund/${id}`)).body.data.allow_refund_price as number
    await phone.decide('afterSale', id, 'accept')
    await phone.put(`/api/shop/orders/aftersales/user/return/${id}`, { express_sn: 'SF1234567890' })
    await phone.decide('afterSale', id, 'payBack')
    return [(await balance()) - before, announced]
  }
  const retail = async (num: number) => {
    const form = { user_address_id: 1, coupon_id: 0, goods: [{ item_id: 5901, num }] }
    return (await phone.post('/api/agency/order/retail/mixs', form)).body.data.order_id as number
  }

  const oats = { goods_id: 14, goods_sku_id: 1401, num: 31, user_address_id: 1, coupon_id: 0 }
  const vip = await pay((await phone.post('/api/shop/orders', oats)).body.data.order_id)
  // Ordered after the oats were paid, so these goods already have the level's price.
  const cheap = await pay(await retail(10))
  // Left unpaid on purpose: it has to be open when the level goes.
  const unpaid = await retail(11)
  const [paid, { goods_price }] = await Promise.all(
    [vip, cheap].map(async id => (await phone.get(`/api/shop/orders/${id}`)).body.data),
  )
  // The goods cost 92 parts of 100 at this level, so the saving is 8 of those parts. A goods_price
  // of 9200 would mean 10000 without the level, and 800 saved.
  const saved = Math.round((goods_price / 92) * 8)
  // Giving back the cheap goods costs no level, so there is nothing to warn of. Giving back the
  // oats does, and the notice names the saving in yuan.
  expect(await notice(cheap)).toBe('')
  expect(await notice(vip)).toContain(`￥${(saved / 100).toFixed(2)}会从退款里扣除`)
  // The saving on the cheap order is taken from the refund of the oats, and the announced sum has
  // it taken off already.
  expect(await giveBack(vip, { type: 0 })).toEqual([paid.actual_price - saved, paid.actual_price - saved])
  // What had the level's price, but wasn't paid yet, has to be ordered anew.
  expect((await phone.get(`/api/shop/orders/${unpaid}`)).body.data).toMatchObject({ status: 5 })

  await phone.decide('orders', cheap, 'send')
  const [back, announced] = await giveBack(cheap, { type: 1, order_goods_ids: [{ id: 1, num: 5 }] })
  // Five of ten go back, so half of what was kept back comes out with them: with 800 saved, 400 on
  // top of the announced sum.
  expect(back).toBe(announced! + saved / 2)
})
