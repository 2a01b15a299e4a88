/*
 * Checks payment by balance through the server's own routes, with a look into its world for what
 * the routes don't show. Before each test a new phone logs in and orders two goods, which gives
 * one main order in two parts, and the helpers read the state anew at each call. The first test
 * makes a payment fail halfway and then lets its time run out; the second ties people into a ring
 * of parents.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cartLines } from './cart'
import { orders, PAID, whenOrderMoves } from './orders'
import { COACH, md5, people, XIAOMAN } from './people'
import { phoneOf } from './testing'

let phone: ReturnType<typeof phoneOf>
let main_order_id: number
beforeEach(async () => {
  // Only Date stands still. Real timers go on, so nothing that waits for them hangs.
  vi.useFakeTimers({ toFake: ['Date'] })
  phone = await phoneOf().as(XIAOMAN)
  const line = { user_id: XIAOMAN, goods_model_id: 0, num: 1 }
  phone.server.world
    .get(cartLines)
    .push({ ...line, id: 90, goods_id: 45, goods_sku_id: 4501 }, { ...line, id: 91, goods_id: 96, goods_sku_id: 9601 })
  const form = { cart: [{ id: 90 }, { id: 91 }], user_address_id: 1, coupon_id: 0 }
  main_order_id = (await phone.post('/api/shop/orders', form)).body.data.main_order_id
})
afterEach(() => vi.useRealTimers())

const parts = () => phone.server.world.get(orders).filter(order => order.main_order_id === main_order_id)
const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance
const pay = () => phone.post('/api/shop/order/pay', { main_order_id, type: 'balancepay', pay_password: md5('123456') })

test('the balance and what it pays for move together or not at all', async () => {
  const before = await balance()
  const [, last] = parts()
  let isBroken = true
  whenOrderMoves('test', (_c, order) => {
    // Breaks at the second part, when the balance and the first part have already moved: only then
    // does the test show that these are taken back. The switch lets the same hook pass later.
    if (isBroken && order.id === last!.id) throw new Error('Something breaks while the second part is paid.')
  })
  const said = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect((await pay()).status).toBe(500)
  said.mockRestore()
  isBroken = false
  expect([await balance(), ...parts().map(({ status }) => status)]).toEqual([before, 0, 0])

  // The order runs out of time while the password is looked at.
  const [now, ends] = [Date.now(), Math.floor(last!.valid_time / 1000) * 1000]
  const person = phone.server.world.get(people).find(({ id }) => id === XIAOMAN)!
  const { pay_password } = person
  // Reading the password moves the clock, so the order is still in time when the route first looks
  // at it, and no longer when the money arrives.
  const readSlowly = () => {
    vi.setSystemTime(ends + 30)
    return pay_password
  }
  Object.defineProperty(person, 'pay_password', { configurable: true, get: readSlowly, set: () => {} })
  vi.setSystemTime(ends - 30)
  expect((await pay()).body.error_msg).toMatch('状态已变化')
  // Makes it a plain property again, which works because the getter was configurable. Without
  // writable it would stay read-only.
  Object.defineProperty(person, 'pay_password', { value: pay_password, writable: true })
  // Back in time, the same order can be paid, so the refusal has left it open.
  vi.setSystemTime(now)
  expect(await balance()).toBe(before)
  expect((await pay()).status).toBe(200)
  expect(await balance()).toBe(before - parts().reduce((sum, { actual_price }) => sum + actual_price, 0))
  expect(parts().map(({ status }) => status)).toEqual([PAID, PAID])
})

test('nobody names as supervisor whom he has brought, and people who stand in a ring pay and are named', async () => {
  const all = phone.server.world.get(people)
  const named = async (user_id: number, bind_phone: string) => {
    const other = await phoneOf(phone.server).as(user_id)
    const advice = { goods_id: 97, goods_sku_id: 9701, num: 1, bind_phone }
    return (await other.post('/api/shop/orders', advice)).body.error_msg
  }
  const [xiaoman, coach] = [XIAOMAN, COACH].map(id => all.find(one => one.id === id)!)
  expect(await named(COACH, xiaoman!.phone)).toMatch('不能是自己')

  // Closes the ring: from here on, going from parent to parent comes to no end by itself.
  coach!.parent_user_id = XIAOMAN
  expect((await pay()).status).toBe(200)
  expect(await named(10087, coach!.phone)).toBe('ok')
  expect((await phone.get('/api/agency/juniors')).body.list.data.map(({ id }: { id: number }) => id)).toEqual([
    10087,
    COACH,
  ])
})
