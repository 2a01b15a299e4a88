/*
 * Checks what an unpaid order means for its buyer's next request. Asking for the same goods must
 * bring the same price and the same order, as if what that order holds were free. Asking for
 * something else must bring a separate order, or a refusal that tells him to pay or cancel. Each
 * case prices first, orders, and then prices again to compare.
 */
import { beforeEach, expect, test } from 'vitest'
import { cartLines } from './cart'
import { heldCoupons } from './coupons'
import { COACH, XIAOMAN } from './people'
import { phoneOf } from './testing'

const NEWCOMER = 10087

let phone: ReturnType<typeof phoneOf>
// Every test starts signed in as XIAOMAN; two of them then switch the same phone to another
// person.
beforeEach(async () => {
  phone = await phoneOf().as(XIAOMAN)
})

/**
 * Gives the message where there is no data, so a refusal can be compared like an answer.
 */
const data = async (path: string, form: object) => {
  const { body } = await phone.post(path, form)
  return body.data ?? body.error_msg
}
const PRICE = '/api/shop/order/confirm'
const ORDER = '/api/shop/orders'
/**
 * The ending that `orTellWhy` adds to a refusal when it isn't given another name for the list.
 */
const WAYS_OUT = '你有订单还没有付款，请到订单列表付款或取消'

test('the same goods cost the same again, with the coupon of the order that waits; others don’t', async () => {
  // Leaves a single coupon in the world, usable at any time, so the price can't select another.
  // `held` is the server's own array, and the copy is made from `held[0]` before the splice
  // empties it.
  const held = phone.server.world.get(heldCoupons)
  held.splice(0, held.length, { ...held[0]!, user_id: XIAOMAN, coupon_id: 3, is_use: 0, start_time: 0, end_time: 9e15 })
  const { id } = held[0]!
  const cart = { cart: [{ id: 1 }, { id: 2 }], user_address_id: 1 }
  const first = await data(PRICE, cart)
  expect(first.coupon_selected.id).toBe(id)
  const { main_order_id } = await data(ORDER, { ...cart, coupon_id: id })

  // The extra `device` doesn't make it another order. The coupon is used by now, yet the price
  // still selects it, because the waiting order counts as cancelled while the price is asked.
  expect(await data(PRICE, { ...cart, device: 'APP' })).toEqual(first)
  // `type` makes no difference either: the answer is the order that waits, not a second one.
  expect((await data(ORDER, { ...cart, type: 1, coupon_id: id })).main_order_id).toBe(main_order_id)
  // Nothing of it has moved.
  expect(phone.server.world.get(cartLines)).toHaveLength(2)
  expect(held[0]!.is_use).toBe(1)

  // Other goods don't free the coupon, so none is selected, and naming it is refused with the ways
  // out. Without it the order goes through beside the first.
  const other = { goods_id: 19, goods_sku_id: 1901, num: 3, user_address_id: 1 }
  expect((await data(PRICE, other)).coupon_selected).toBeUndefined()
  expect(await data(ORDER, { ...other, coupon_id: id })).toBe(`优惠券不能用于这笔订单，请重新选择。${WAYS_OUT}`)
  const { main_order_id: second } = await data(ORDER, other)
  expect(second).not.toBe(main_order_id)
  expect((await phone.get('/api/shop/orders?status=0')).body.list.total).toBeGreaterThan(2)
})

test('who takes his coupon off the first order again orders another, which comes without its gift', async () => {
  await phone.as(NEWCOMER)
  const address = { consignee: '陈新', phone: '13900139000', district_id: 330106, address: '文三路 1 号' }
  const { address_id: user_address_id } = await data('/api/user/addresses', address)
  await data('/api/coupons', { coupon_id: 2 })
  const scale = { goods_id: 1, goods_sku_id: 101, num: 1, user_address_id }
  const first = await data(PRICE, scale)
  const coupon_id = first.coupon_selected.id
  const { main_order_id } = await data(ORDER, { ...scale, coupon_id })
  // The first order takes the gift with it. The same price again still shows it, since that order
  // is the one being asked about.
  expect(first.gift_info).toHaveLength(1)
  expect(await data(PRICE, scale)).toEqual(first)

  // A `coupon_id` of 0 declines the coupon, which makes this another order. The first one still
  // waits and holds the gift, so none is left for this one.
  const without = await data(PRICE, { ...scale, coupon_id: 0 })
  expect([without.gift_info, without.coupon_selected]).toEqual([[], undefined])
  // It can be put back, and is that order then.
  expect(without.coupon_list[0].id).toBe(coupon_id)
  // With the coupon back the form matches the waiting order again, so its price and its id return.
  expect(await data(PRICE, { ...scale, coupon_id })).toEqual(first)
  expect((await data(ORDER, { ...scale, coupon_id })).main_order_id).toBe(main_order_id)
})

// The last column overrides `num`: 2 becomes 1 for the flash sale, and 1 becomes 2 for the team.
// Even the smaller number is no longer the same order, so what the waiting one holds stays taken.
test.each([
  ['a flash sale', { seckill_id: 1, goods_id: 5, goods_sku_id: 501, num: 2 }, { num: 1 }],
  ['a team', { group_buy_info_id: 1, goods_id: 1, goods_sku_id: 101, goods_model_id: 11, num: 1 }, { num: 2 }],
])(
  'his share of %s is there for who asks for the same, and the refusal of more names the ways out',
  async (_, form, more) => {
    const wanted = { ...form, user_address_id: 1 }
    const first = await data(PRICE, wanted)
    await data(ORDER, wanted)
    // The waiting order must not count against his own share when he asks for the same again.
    expect(await data(PRICE, wanted)).toEqual(first)
    expect(await data(PRICE, { ...wanted, ...more })).toContain(WAYS_OUT)
  },
)

test('each basket of a group is an order of its own, and a paid deposit holds its buyer to it', async () => {
  await phone.as(COACH)
  const { address_id } = await data('/api/user/addresses', {
    consignee: '林教练',
    phone: '13700137000',
    district_id: 330106,
    address: '文三路 1 号',
  })
  const line = { group_booking_id: 1, goods_id: 42, num: 1, action: 1 }
  // The basket has to be filled before each new order. Ordering again without filling it brings
  // back the order that waits.
  const fill = () => data('/api/group/booking/goods/carts', line)
  const order = () => data('/api/group/booking/goods/orders', { group_booking_id: 1, address_id })
  const cancel = (id: number) => phone.put(`/api/shop/order/cancels/${id}`, {})
  await fill()
  const { order_id } = await order()
  expect((await order()).order_id).toBe(order_id)
  // The same line once more, yet it is a new basket and therefore a second order.
  await fill()
  const { order_id: second } = await order()
  expect(second).not.toBe(order_id)
  // Only the first order's deposit is paid, so the two can be compared: that one can't be
  // cancelled any more, the unpaid one can.
  const { sign } = await data('/api/shop/order/pay', { order_id, type: 'wechatpay' })
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
  expect((await cancel(order_id)).body.error_msg).toBe('预付款已支付，不能取消订单')
  expect((await cancel(second)).status).toBe(200)
})
