/*
 * Plays whole group purchases against the simulated server, from the basket through deposit and
 * closing to the final payment. Each test gets a phone signed in as XIAOMAN and starts from his
 * seeded basket for booking 1: 3 of SKU 201 and 2 of SKU 401. The helpers act for whoever is
 * signed in on the shared `phone` and mostly return the response body, so refusals are read from
 * `error_msg`. A group is ended either by the desk's `close` or by moving the clock.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Supply } from '../src/api/supplies'
import { storedAddresses } from './addresses'
import { md5, OWNER, people, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

let phone: ReturnType<typeof phoneOf>
beforeEach(async () => {
  phone = await phoneOf().as(XIAOMAN)
})
// Some tests move the clock by days, so it is put back after each one.
afterEach(() => phone.post('/simulator/clock', { days: 0 }))

/**
 * The first offer of booking 1: 36 pieces from neighbours, and a first price step at 40.
 */
const CHICKEN = 4
/**
 * In booking 1 these have a minimum of 3 and a limit of 10 a person.
 */
const NUTS = 10
/**
 * `num` is the new total of the line, not an addition to it; `more` carries the SKU where one has
 * to be named.
 */
const put = async (goods_id: number, num: number, more = {}) =>
  (await phone.post('/api/group/booking/goods/carts', { group_booking_id: 1, goods_id, num, action: 1, ...more })).body
const numbers = ({ list }: { list: { goods_sku_id: number; num: number }[] }) =>
  list.map(({ goods_sku_id, num }) => [goods_sku_id, num])
const goods = async () => (await phone.get('/api/group/booking/goods?group_booking_id=1')).body.list

/**
 * Orders all that lies in the basket of booking 1, to the first address on the list.
 */
async function order() {
  const [{ id: address_id }] = (await phone.get('/api/user/addresses')).body.list
  return (await phone.post('/api/group/booking/goods/orders', { group_booking_id: 1, address_id })).body
}
/**
 * The same call pays the deposit while the group runs and the remainder once it has closed.
 */
const pay = (order_id: number) =>
  phone.post('/api/shop/order/pay', { order_id, type: 'balancepay', pay_password: md5('123456') })
const shown = async (id: number) => (await phone.get(`/api/shop/orders/${id}`)).body.data

test('a basket is its owner’s, and holds the size that was chosen', async () => {
  expect(numbers(await put(2, 1, { goods_sku_id: 202 }))).toEqual([
    [201, 3],
    [401, 2],
    [202, 1],
  ])
  // Zero takes the line out, where any other number below 1 would be refused.
  expect(numbers(await put(2, 0, { goods_sku_id: 201 }))).toEqual([
    [401, 2],
    [202, 1],
  ])
  // Goods 2 come in several sizes, so a request without a SKU is incomplete.
  expect((await put(2, 1)).error_msg).toBe('请将规格选择完整')
  await phone.as(ZHOU)
  expect((await phone.get('/api/group/booking/goods/carts?group_booking_id=1')).body).toMatchObject({
    data: { total_deposit: 0 },
    list: [],
  })
})

test('nobody orders fewer or more than he may, whether at once or in several orders', async () => {
  expect((await put(NUTS, 2)).error_msg).toContain('最低3件起购')
  expect((await put(NUTS, 11)).error_msg).toContain('每人限购10件')
  expect((await put(NUTS, 1.5)).error_msg).toBe('请选择商品数量')
  expect((await put(CHICKEN, 99_999, { goods_sku_id: 401 })).error_msg).toBe('商品库存不足')
  // The 8 count towards the limit although their order is unpaid: 8 + 3 = 11 is refused, 8 + 2 =
  // 10 passes. Those 2 also meet the minimum of 3, as earlier orders count there too.
  await put(NUTS, 8)
  await order()
  expect((await put(NUTS, 3)).error_msg).toContain('每人限购10件')
  expect((await put(NUTS, 2)).error_msg).toBe('ok')
})

test('what all have ordered by the end lowers the price of everybody', async () => {
  const before = (await goods()).find((one: { goods_id: number }) => one.goods_id === CHICKEN)
  const [step] = before.skus[0].ladder_price
  const { order_id } = (await order()).data
  const booked = await shown(order_id)
  // Chicken is the first offer, hence the first in the list.
  const countOf = async () => (await goods())[0].sale_num
  expect(await countOf()).toBe(before.sale_num)
  await pay(order_id)
  expect(await countOf()).toBe(before.sale_num + 2)
  // 36 and 2 make 38, so without more neighbours the step at 40 would not be reached.
  expect(before.sale_num + 2).toBeLessThan(step.num)

  // More orders alone leave the booked price as it was; only closing works it out anew.
  await phone.decide('groupBookings', 1, 'order')
  expect((await shown(order_id)).actual_price).toBe(booked.actual_price)
  await phone.decide('groupBookings', 1, 'close')
  const closed = await shown(order_id)
  const chicken = closed.goods.find((line: { goods_id: number }) => line.goods_id === CHICKEN)
  expect(chicken.sale_price).toBe(step.price)
  expect(closed).toMatchObject({ status: 0, group_status: 2, paid_deposit: booked.total_deposit })
  expect(closed.actual_price).toBeLessThan(booked.actual_price)
  expect((await put(CHICKEN, 1)).error_msg).toBe('团购已经结束')

  // With OWNER as his parent, the order turns up among OWNER's distributor orders, where the goods
  // price has to be the lowered one.
  phone.server.world.get(people).find(({ id }) => id === XIAOMAN)!.parent_user_id = OWNER
  await pay(order_id)
  expect(await shown(order_id)).toMatchObject({ status: 1, paid_price: closed.actual_price })
  await phone.as(OWNER)
  const supplies = (await phone.get('/api/agency/distributor/orders')).body.list.data as Supply[]
  const { goods_price } = supplies.find(({ order }) => order.order_sn === closed.order_sn)!.order
  expect(goods_price).toBe(closed.actual_price - closed.express_price)
})

test('who has paid a deposit hears what is still due, by when, and that it came back when he forgot', async () => {
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance
  const before = await balance()
  const { order_id } = (await order()).data
  await pay(order_id)
  await phone.decide('groupBookings', 1, 'close')
  const news = async () => (await phone.get('/api/messages')).body.list.data[0]
  const due = (await phone.get(`/api/shop/pick/up/order/user/detail/${order_id}`)).body.data
  // The answer gives seconds, `Date.now()` milliseconds.
  expect(due.valid_time * 1000).toBeGreaterThan(Date.now())
  expect(due.is_pay_many).toBe(false)
  expect(await news()).toMatchObject({ title: '团购已截团，请付余款', order_id })
  expect((await news()).content).toContain(`还需付￥${(due.lack_price / 100).toFixed(2)}`)

  await phone.post('/simulator/clock', { days: 3 })
  // The deposit left the balance and came back, so the sum is the one from before the order.
  expect(await balance()).toBe(before)
  expect(await news()).toMatchObject({ title: '订单已关闭', order_id })
  expect((await news()).content).toContain(`已付的￥${(due.paid_price / 100).toFixed(2)}已退回余额`)
})

test('nobody is asked for what he can’t pay any more', async () => {
  const { order_id } = (await order()).data
  await pay(order_id)
  // Five days pass the end of the group and the time for the remainder in one go, so a request to
  // pay would already be out of date.
  await phone.post('/simulator/clock', { days: 5 })
  const { data } = (await phone.get('/api/messages')).body.list
  expect(data.filter((one: { order_id?: number }) => one.order_id === order_id)).toMatchObject([
    { title: '订单已关闭' },
  ])
})

test('a deposit that comes after the end buys nothing', async () => {
  const { order_id } = (await order()).data
  await phone.decide('groupBookings', 1, 'close')
  expect((await pay(order_id)).status).toBe(400)
  expect((await shown(order_id)).status).toBe(5)
})

// Booking 1 is sent and booking 2 picked up, so the same bad address blocks the first and doesn't
// matter to the second. The loop holds the other kinds of order to the same rule.
test('no order sends a parcel to an address that can’t be found, and what is fetched needs none', async () => {
  phone.server.world.get(storedAddresses)[0]!.address = '大树旁边'
  const to = { address_id: 1, num: 1 }
  const path = '/api/group/booking/goods/order'
  const trouble = async (group_booking_id: number) =>
    (await phone.post(`${path}/confirms`, { group_booking_id, ...to })).body.data.is_verify_address
  expect([await trouble(1), await trouble(2)]).toEqual([expect.stringContaining('门牌号'), ''])
  for (const [path, form] of [
    ['/api/group/booking/goods/orders', { group_booking_id: 1 }],
    ['/api/seckill/orders/1', { goods_id: 5, goods_sku_id: 501 }],
    ['/api/shop/orders', { goods_id: 45 }],
    ['/api/integral/shop/integral/orders', { product_id: 2003 }],
  ] as const) {
    expect((await phone.post(path, { ...form, ...to })).body.error_msg).toMatch('门牌号')
  }
  const fetched = { group_booking_id: 2, pick_up_address_id: 1, ...to }
  expect((await phone.post(`${path}s`, fetched)).body.error_msg).toBe('ok')
})
