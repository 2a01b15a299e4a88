/*
 * Plays a buyer who orders goods sold under special terms and checks prices, refusals, limits,
 * points and stock by what the server answers. One phone is shared by the tests and replaced
 * before each, signed in as the same person. Within a test the order of steps matters, because
 * what has been bought or cancelled decides the next answer. Some checks read or change the
 * server's stored world directly.
 */
import { beforeEach, expect, test } from 'vitest'
import { storedAddresses } from './addresses'
import { storedGoods } from './goods'
import { XIAOMAN } from './people'
import { phoneOf } from './testing'

const NEWCOMER = 10087

let phone: ReturnType<typeof phoneOf>
beforeEach(async () => {
  phone = await phoneOf().as(XIAOMAN)
})

const orderOf = async (id: number) => (await phone.get(`/api/shop/orders/${id}`)).body.data
const refusal = async (path: string, form: object) => (await phone.post(path, form)).body.error_msg

test('a package costs the same confirmed and ordered, and only whole ones are sold, in their time', async () => {
  const path = '/api/agency/order/combination/packages'
  const bottles = [641, 642, 643].map(model_id => ({ item_id: 1, model_id, num: 2 }))
  const eggs = { item_id: 4, model_id: 0, num: 3 }
  const form = { package_id: 1, address_id: 1, goods: [...bottles, eggs], total_price: 1 }
  const { total_price } = (await phone.post(`${path}/confirm`, form)).body.data
  const { order_id } = (await phone.post(path, form)).body.data
  const order = await orderOf(order_id)
  expect(order.actual_price).toBe(total_price)
  // Three models, two of each, make six bottles: 8280 + 10170 = 18450 fen. The total_price of 1
  // sent in the form has no say in it.
  expect(order.actual_price).toBe(6 * 1380 + 3 * 3390)

  // Each variant changes one thing in the form that has just been accepted, so its message can
  // only come from that change.
  const refusals: [object, string][] = [
    [{ ...form, goods: bottles }, '还没有满足最低选购金额'],
    [{ ...form, goods: [...bottles, { ...eggs, num: 5 }] }, '无抗鲜鸡蛋 30枚最多购买4件'],
    [{ ...form, goods: [...bottles, eggs, eggs] }, '请选择商品'],
    [{ ...form, goods: [{ item_id: 1, num: 5 }, eggs] }, '请将规格选择完整'],
    [{ ...form, package_id: 2 }, '活动未开始'],
    [{ ...form, package_id: 3 }, '活动已结束'],
  ]
  for (const [wrong, message] of refusals) expect(await refusal(path, wrong)).toBe(message)

  // Changes the stored address in place. Without a house number the order is answered with a
  // question, and toEqual makes sure that no order_id comes with it.
  phone.server.world.get(storedAddresses)[0]!.address = '大树旁边'
  const answer = (await phone.post(path, { ...form, bind_phone: '' })).body.data
  expect(answer).toEqual({ is_verify_address: 1, verify_address_msg: expect.stringContaining('门牌号') })
})

test('a flash sale stops at what one person may buy in all, and a cancelled order gives his share back', async () => {
  const buy = (num: number) =>
    phone.post('/api/seckill/orders/1', { goods_id: 5, goods_sku_id: 501, num, address_id: 1, sale_price: 1 })
  // A refused purchase counts for nothing: the two bought next still fit the limit.
  expect((await buy(3)).body.error_msg).toBe('秒杀商品每人限购2件')
  const { order_id } = (await buy(2)).body.data
  expect((await orderOf(order_id)).goods_price).toBe(2 * 2990)
  // An unpaid order counts too: 2 + 1 is over the limit of 2.
  expect((await buy(1)).body.error_msg).toBe(
    '秒杀商品每人限购2件，你已经买了2件。你有订单还没有付款，请到订单列表付款或取消',
  )
  // A cancelled order goes through takeBack, which lowers the buyer's counted purchases from 2 to
  // 0.
  await phone.put(`/api/shop/order/cancels/${order_id}`, {})
  expect((await buy(1)).body.error_msg).toBe('ok')
})

test('the first pack is cheap once, whole, and only for whoever has bought nothing', async () => {
  const { id, ...offer } = (await phone.get('/api/coupon/goods/detail')).body.data
  // Numbers go to the models by position, so pack(2, 0, 1) takes two of the first and one of the
  // third. There may not be more numbers than the offer has models.
  const pack = (...numbers: number[]) => ({
    ...offer,
    goods_id: id,
    num: 1,
    goods_models: numbers.map((num, place) => ({ id: offer.goods_models[place].id, num })),
  })
  // Must come before the phone changes hands: this buyer has ordered before.
  expect(await refusal('/api/shop/order/confirm', pack(3))).toBe('首单特惠只限第一次下单')
  await phone.as(NEWCOMER)
  const address = { consignee: '阿新', phone: '13900139000', province_id: 33, city_id: 3301, district_id: 330106 }
  await phone.post('/api/user/addresses', { ...address, address: '文三路 12 号', is_default: 1 })
  const [home] = (await phone.get('/api/user/addresses')).body.list
  const order = (...numbers: number[]) =>
    phone.post('/api/shop/orders', { ...pack(...numbers), user_address_id: home.id })
  // Two pieces are enough to be shown the price; only ordering insists on three.
  expect((await phone.post('/api/shop/order/confirm', pack(1, 1))).body.data.total_data.total_actual_price).toBe(2970)
  // The first falls short with 2 pieces; the second adds up to 3, but not in whole pieces.
  for (const wrong of [
    [1, 1],
    [1.5, 1.5],
  ])
    expect((await order(...wrong)).body.error_msg).toBe('请选满3件')
  const { order_id } = (await order(2, 0, 1)).body.data
  expect(await orderOf(order_id)).toMatchObject({
    goods_price: 2970,
    goods: [{ num: 3, goods_model_name: '草莓味×2 抹茶味×1' }],
  })
  expect((await order(3)).body.error_msg).toBe('首单特惠只限第一次下单。你有订单还没有付款，请到订单列表付款或取消')
})

test('points pay a tenth of what is fetched, and come back with a cancelled order', async () => {
  // Points are counted in hundredths.
  const points = async () => (await phone.get('/api/get/user/integral/deduction')).body.data.integral_deduction
  const before = await points()
  const form = { goods_id: 22, goods_sku_id: 2201, num: 1, express: 1, device: 'WX' }
  const { data } = (await phone.post('/api/shop/confirm/orders', form)).body
  expect(data).toMatchObject({ total_price: 3990, user_express_price: 0, allow_integral: 399 })
  const wanted = { ...form, is_integral_deduct: 1 }
  expect(await refusal('/api/shop/orders', wanted)).toBe('请选择自提点')
  const { order_id } = (await phone.post('/api/shop/orders', { ...wanted, self_mention_id: 1 })).body.data
  expect(await orderOf(order_id)).toMatchObject({ actual_price: 3591, self_mention: { id: 1 } })
  // A tenth of 3990 fen is 399, paid with 399 points, which are 39900 hundredths. The refused
  // attempt above has taken none.
  expect(await points()).toBe(before - 39_900)
  await phone.put(`/api/shop/order/cancels/${order_id}`, {})
  expect(await points()).toBe(before)
})

test('a gift bag takes of the stock of everything that is in it', async () => {
  // Copies the numbers out, so that a later change of stock leaves the earlier reading as it was.
  const stocks = () =>
    phone.server.world
      .get(storedGoods)
      .filter(({ id }) => [5, 45, 46].includes(id))
      .map(({ sku }) => sku[0]!.stock)
  const before = stocks()
  const { data, list } = (await phone.post('/api/goods_joint/order/pre', { comb_id: '1', num: '2' })).body
  expect(list[0].goods_list[0]).toMatchObject({ comb_num: 2, items: { length: 3 } })
  const { order_id } = (await phone.post('/api/goods_joint/order', { comb_id: '1', num: 2, adderss_id: 1 })).body.data
  expect((await orderOf(order_id)).actual_price).toBe(data.comb_total_price + data.user_express_price)
  const fetched = (await phone.post('/api/goods_joint/order/pre', { comb_id: '1', express: '1' })).body.data
  expect(fetched).toMatchObject({ user_express_price: 0, group_booking: { express_type: 1 } })
  // Two bags take two of each article. Both previews have run by now, so this also shows that they
  // take nothing.
  expect(stocks()).toEqual(before.map(stock => stock - 2))
})
