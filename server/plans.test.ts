/*
 * Plays the life of a fat reduction plan from the phone's side: it is created with an order, fed
 * with weigh-ins and nights, then finished, stopped or ended by a refund, and its report and diary
 * are read and written. planner() gives each test a phone with helpers, and the simulator's clock
 * carries a plan from one day to another. The tests of the report and the diary use plan 2, which
 * the world starts with.
 */
import { afterEach, expect, test } from 'vitest'
import { cartLines } from './cart'
import { setClock } from './clock'
import { HOUR } from './frame'
import { XIAOMAN } from './people'
import { phoneOf } from './testing'

const PLAN = '/api/scale/fat/reduction/plan'
const RECEIPT = '20261201000000000001'

// The clock is set for the module, not for one phone, so a test that ends 30 days ahead would hand
// that on to the next.
afterEach(() => setClock(0))

/**
 * Further phones in a test are made from this one's server, so that they meet the same plans.
 */
async function planner() {
  const phone = await phoneOf().as(10086)
  return {
    ...phone,
    summary: async () => (await phone.get('/api/scale/top/information')).body.data.scale_fat_reduction_plan_arr,
    // Days don't add up from call to call: 1 and then 21 is day 21, and 22 followed by 8 goes back
    // to day 8.
    daysLater: (days: number) => phone.post('/simulator/clock', { days }),
    lastMessage: async () => (await phone.get('/api/query-companion-assistant-history-message')).body.list[0].text,
    // Fat is 30% of the weight, so 60 comes with 18 and 57.5 with 17.25.
    weigh: (weight: string) =>
      phone.post('/api/scale/historys', { impedance: '480', weight, fatamount: String(Number(weight) * 0.3) }),
    sleepUntil: (wake_time: number) =>
      phone.post('/api/scale/sleep/record/preserve', {
        sleep_time: wake_time - 7 * HOUR,
        wake_time,
        sleep_awakening_id: 1,
        sleep_time_id: 1,
      }),
  }
}

test('a plan needs an order that is good for one, begins at midnight and ends with the last weigh-in and night', async () => {
  const phone = await planner()
  expect(await phone.summary()).toMatchObject({ status: 'no_goods', scale_fat_reduction_plan_id: '' })
  expect((await phone.post(`${PLAN}/create`)).status).toBe(400)
  expect((await phone.post(`${PLAN}/create`, { order_sn: '20261201000000000009' })).status).toBe(400)
  // The same order may be sent twice and succeeds both times; it is another order that is refused
  // while a plan exists.
  for (let tries = 0; tries < 2; tries++) {
    expect((await phone.post(`${PLAN}/create`, { order_sn: RECEIPT })).status).toBe(200)
  }
  expect((await phone.post(`${PLAN}/create`, { order_sn: '20261201000000000002' })).body.error_msg).toMatch('已有')
  const created = await phone.summary()
  expect(created.status).toBe('exist_no_start_scale_fat_reduction_plan')
  // The start comes in seconds, and 16:00 in UTC is midnight at UTC+8.
  expect(new Date(created.scale_fat_reduction_plan_start_at * 1000).toISOString()).toMatch('T16:00:00')

  const detail = async () =>
    (await phone.get(`${PLAN}/detail/${created.scale_fat_reduction_plan_id}`)).body.data as Record<string, unknown>
  await phone.daysLater(1)
  expect(await phone.summary()).toMatchObject({ is_first_weight: false, is_today_weight: false, is_21th_day: false })
  await phone.weigh('60')
  expect(await detail()).toMatchObject({ today: 1, total_clock_days: 1, fat_reduction_behind_weight_list: '' })

  await phone.daysLater(21)
  expect(await phone.summary()).toMatchObject({
    status: 'exist_doing_scale_fat_reduction_plan',
    is_first_weight: true,
    is_today_weight: false,
    is_21th_day: true,
    is_20th_day_sleep: false,
  })
  await phone.weigh('57.5')
  // 60 - 57.5 = 2.5 of weight, and 18 - 17.25 = 0.75 of fat.
  expect(await detail()).toMatchObject({ today: 21, fat_reduction_weight: 2.5, body_fat_reduce: 0.75 })
  // The last weigh-in alone doesn't finish the plan; the night is still missing.
  expect(await phone.lastMessage()).not.toMatch('方案完成了')
  await phone.sleepUntil(Date.now())
  expect(await phone.lastMessage()).toMatch('方案完成了')
  expect((await phone.summary()).status).toBe('no_goods')
  expect((await phone.get(`${PLAN}/check/order?order_sn=${RECEIPT}`)).body.error_msg).toMatch('已经创建过')
  const { list } = (await phone.get(`${PLAN}/list?status=2`)).body
  // Two weigh-ins but one clock day: that of day 21 isn't counted.
  expect(list.data[0]).toMatchObject({ status_name: '已完成', total_clock_days: 1, fat_reduction_weight: 2.5 })
})

test('a plan that nobody closes is over when its last morning has passed; a stopped one stays as it was', async () => {
  const phone = await planner()
  await phone.post(`${PLAN}/create`, { order_sn: RECEIPT })
  const id = (await phone.summary()).scale_fat_reduction_plan_id
  expect(await phone.lastMessage()).not.toMatch('方案完成了')
  await phone.daysLater(22)
  // Nobody weighed in or slept, yet on day 22 there is nothing left to stop.
  expect((await phone.get(`${PLAN}/stop?id=${id}`)).status).toBe(400)
  expect(await phone.lastMessage()).toMatch('方案完成了')
  // Back on day 8 the same plan runs again and can be stopped, since whether it is over follows
  // from the clock.
  await phone.daysLater(8)
  expect((await phone.get(`${PLAN}/stop?id=${id}`)).status).toBe(200)
  await phone.daysLater(30)
  expect((await phone.get(`${PLAN}/list?status=3`)).body.list.data[0]).toMatchObject({ id })
})

test('a plan that never began leaves its order unused; one that was begun ends when its order is paid back', async () => {
  const phone = await planner()
  const status = async () => (await phone.summary()).status
  // Two goods go into one order, so that later only one of them is returned.
  const line = { user_id: XIAOMAN, goods_model_id: 0, num: 1 }
  phone.server.world
    .get(cartLines)
    .push({ ...line, id: 90, goods_id: 98, goods_sku_id: 9801 }, { ...line, id: 91, goods_id: 14, goods_sku_id: 1401 })
  const form = { cart: [{ id: 90 }, { id: 91 }], user_address_id: 1 }
  const { order_id } = (await phone.post('/api/shop/orders', form)).body.data
  const { sign } = (await phone.post('/api/shop/order/pay', { type: 'wechatpay', order_id })).body.data
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })

  expect(await status()).toBe('exist_goods')
  // Without order_sn this was refused in the first test; now there is a paid order to take.
  await phone.post(`${PLAN}/create`)
  // Stopped before its first midnight, so the order is still good for the plan created next.
  await phone.get(`${PLAN}/stop?id=${(await phone.summary()).scale_fat_reduction_plan_id}`)
  expect(await status()).toBe('exist_goods')

  await phone.post(`${PLAN}/create`)
  await phone.daysLater(1)
  expect(await status()).toBe('exist_doing_scale_fat_reduction_plan')
  await phone.decide('orders', order_id, 'send')
  const { list } = (await phone.get(`/api/get/wait/refund/goodses?order_id=${order_id}`)).body
  // The refund names the id from this list, not the goods_id that was put into the cart.
  const { id } = list.find(({ goods_name }: { goods_name: string }) => goods_name.includes('减脂套餐'))
  const claim = { order_id, type: 1, cause: '质量问题', order_goods_ids: [{ id, num: 1 }] }
  await phone.post('/api/shop/order/refund', claim)
  const [job] = await phone.jobs('afterSale')
  await phone.decide('afterSale', job!.id, 'accept')
  await phone.put(`/api/shop/orders/aftersales/user/return/${job!.id}`, { express_sn: '9812345678901' })
  // Neither accepting the claim nor sending the parcel back ends the plan; only the payment does.
  expect(await status()).toBe('exist_doing_scale_fat_reduction_plan')
  await phone.decide('afterSale', job!.id, 'payBack')
  expect(await status()).toBe('no_goods')
})

test('a report is for its owner, his coach, and whoever has its link or finds its story', async () => {
  const owner = await planner()
  const { data } = (await owner.get(`${PLAN}/detail/2`)).body
  const stranger = await phoneOf(owner.server).as(10020)
  const coach = await phoneOf(owner.server).as(10010)
  const shared = `${PLAN}/share/detail/2`
  // The coach may read the report, but isn't handed the ticket that opens it to others.
  expect((await coach.get(`${PLAN}/detail/2?user_id=10086`)).body.data.ticket).toBeUndefined()
  expect((await stranger.get(`${PLAN}/detail/2`)).status).toBe(403)
  expect((await stranger.get(shared)).status).toBe(403)
  const guest = await phoneOf(owner.server).start()
  expect((await guest.get(shared)).status).toBe(403)
  for (const one of [stranger, guest]) {
    expect((await one.get(`${shared}?ticket=${data.ticket}`)).status).toBe(200)
  }
  await owner.post(`${PLAN}/same/fat/article`, { id: 2, type: 2 })
  // A story can be published once. After that the shared report opens without a ticket, even for
  // the stranger refused above.
  expect((await owner.post(`${PLAN}/same/fat/article`, { id: 2, type: 2 })).status).toBe(400)
  expect((await stranger.get(shared)).body.data).toMatchObject({ username: '小满', is_same_fat_article: 1 })
})

test('the diary takes what its owner writes, and photos that he has uploaded', async () => {
  const phone = await planner()
  const diary = async () => (await phone.get(`${PLAN}/detail/2`)).body.list.scale_fat_reduction_plan_today_feel_list
  await phone.post(`${PLAN}/today/feel`, { content: '坚持下来了', fat_reduction_plan_id: 2 })
  // The newest day comes first, and it must hold exactly this one entry.
  const [{ list }] = await diary()
  expect(list).toMatchObject([{ content: '坚持下来了', strong: 'false' }])
  await phone.put(`${PLAN}/today/feel/${list[0].id}`, { content: '真的坚持下来了' })
  expect((await diary())[0].list[0].content).toBe('真的坚持下来了')
  const stranger = await phoneOf(phone.server).as(10020)
  expect((await stranger.delete(`${PLAN}/today/feel/${list[0].id}`)).status).toBe(400)
  await phone.delete(`${PLAN}/today/feel/${list[0].id}`)
  // Older entries of plan 2 remain, so there is still a first one to compare with.
  expect((await diary())[0].list[0].id).not.toBe(list[0].id)
  expect((await phone.post(`${PLAN}/upload/image`, { img_use_type: 1, image: 5, id: 2 })).status).toBe(400)
})
