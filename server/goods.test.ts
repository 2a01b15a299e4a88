/*
 * Tests the shop through its routes: finding goods, filling the cart and the rules around a first
 * order. Each test starts with a phone of person 10087 and builds up its own state by calls, so
 * the order of calls within a test matters: later expectations count on what earlier ones stored
 * or were refused.
 */
import { expect, test } from 'vitest'
import { phoneOf } from './testing'

const shopper = () => phoneOf().as(10087)

// Just the first two names are compared, which checks filter and order together; undefined says
// that there is no second hit.
test.each([
  ['name=燕麦&order=price_asc', '即食燕麦片 无糖 1kg', '烤燕麦脆 坚果水果 500g'],
  ['name=鸡胸肉&sale_price=1,4000', '鸡胸肉丸 速冻 500g', undefined],
  ['type=3&order=price_desc', '深海鱼油 90粒', '复合维生素 女士 60片'],
  ['goods_cat_id_first=1&sale_price=0', '无糖薄荷糖 60粒', '北豆腐 非转基因 400g×4'],
  ['min_price=90000', '走步机 可折叠', '区域经销商开店套装 体脂秤10台'],
])('goods are found by %s', async (query, first, second) => {
  const phone = await shopper()
  const { data } = (await phone.get(`/api/shop/goodses?${query}`)).body.list
  expect([data[0]?.name, data[1]?.name]).toEqual([first, second])
})

test('the cart takes what can be bought, adds up what is the same, and belongs to its person', async () => {
  const phone = await shopper()
  // The entry is spread last, so a goods_model_id of its own replaces the 0.
  const add = async (entry: object) => (await phone.post('/api/shop/carts', { goods_model_id: 0, ...entry })).body
  expect(await add({ goods_id: 2, num: 1 })).toMatchObject({ error_msg: '请将规格选择完整' })
  expect(await add({ goods_id: 2, num: 1, goods_sku_id: 203 })).toMatchObject({ error_msg: '商品库存不足' })
  expect(await add({ goods_id: 6, num: 3 })).toMatchObject({ data: { shopcart_count: 3 } })
  expect(await add({ goods_id: 6, num: 2 })).toMatchObject({ data: { shopcart_count: 5 } })
  // The stock is held against what the cart already has: 3 and 2 were taken, and one more would
  // make 6.
  expect(await add({ goods_id: 6, num: 1 })).toMatchObject({ error_msg: '商品库存不足' })
  expect(await add({ goods_id: 6, num: -1 })).toMatchObject({ error_msg: '请选择商品数量' })
  expect(await add({ goods_id: 6, num: 1, goods_model_id: 11 })).toMatchObject({ error_msg: '请先选择规格' })
  expect(await add({ goods_id: 60, num: 1, goods_sku_id: 6001 })).toMatchObject({ error_msg: '该商品2件起购' })
  expect(await add({ goods_id: 52, num: 2 })).toMatchObject({ error_msg: '商品限购，当前还可购买1件' })

  const [{ item }] = (await phone.get('/api/shop/carts')).body.list
  // One entry with 5 pieces: the same goods were added up, and none of the refused calls left a
  // trace.
  expect(item).toMatchObject([{ goods_id: 6, num: 5 }])
  // The second phone shares the server, so the entry exists for it and the refusal is about whose
  // it is.
  const other = await phoneOf(phone.server).as(10086)
  expect((await other.put(`/api/shop/carts/${item[0].id}`, { num: 1 })).status).toBe(400)
  await other.delete('/api/shop/batch/carts', { ids: String(item[0].id) })
  // That the owner can still change the entry shows the other person's delete did nothing. The
  // number is set, not added: the cart then counts 4.
  expect((await phone.put(`/api/shop/carts/${item[0].id}`, { num: 4 })).body.error_msg).toBe('ok')
  expect((await phone.get('/api/shop/cart/num')).body.data).toEqual({ shopcart_count: 4 })
})

test('goods say what a first order brings, and which of them nobody begins with', async () => {
  const phone = await shopper()
  const about = async (id: number) => (await phone.get(`/api/shop/goodses/${id}`)).body.data
  expect(await about(13)).toMatchObject({ gift: [{ can_join: true, gift_name: '软尺' }], no_first_order_msg: false })
  const address = { consignee: '陈新', phone: '13900139000', area_id: 330106, address: '文三路 12 号' }
  const user_address_id = (await phone.post('/api/user/addresses', address)).body.data.address_id
  const order = async (goods_id: number) =>
    (await phone.post('/api/shop/orders', { goods_id, num: 1, user_address_id })).body
  expect(await about(101)).toMatchObject({ no_first_order_msg: true })
  // The order is refused just as the goods announced, and so doesn't count as the first one.
  expect(await order(101)).toMatchObject({ error_msg: '下过第一单以后才能购买' })

  const { order_id } = (await order(13)).data
  // Placing the order is enough to change both answers: the gift can't be joined again and names
  // the order that holds it, and goods 101 are open now.
  expect(await about(13)).toMatchObject({ gift: [{ can_join: false, has_padding_order: order_id }] })
  expect(await about(101)).toMatchObject({ no_first_order_msg: false })
})
