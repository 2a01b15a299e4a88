/*
 * Drives the scale's routes as a signed-in person and checks what his body data allow: weigh-ins,
 * plans, activities, goals and badges. Profiles are given in jin, two to the kilogram, while
 * weigh-ins and the summary use kilograms. Later steps build on what earlier ones in the same test
 * have saved, so their order matters.
 */
import { expect, test } from 'vitest'
import { DAY } from './frame'
import { plans, type StoredPlan } from './plans'
import { phoneOf } from './testing'

/**
 * 160 jin are 80 kg. Midnight at +09:00 is 23:00 of the day before at +08:00, so a fixed offset
 * would turn the birthday into 2 May.
 */
const profile = {
  sex: 1,
  // China had summer time in that year.
  birthday: Date.parse('1990-05-03T00:00:00+09:00'),
  height: 176,
  initial_weight: 160,
  goal_weight: 140,
}
/**
 * Kept apart so that the first test can leave it out and be refused.
 */
const place = { province_id: 33, city_id: 3301 }

test('a new person gives his profile in jin, weighs in, and the summary speaks kilograms', async () => {
  const phone = await phoneOf().as(10087)
  const summary = async () => (await phone.get('/api/scale/top/information')).body.data
  expect(await summary()).toMatchObject({ latest_weight: '', scale_fat_reduction_plan_arr: { status: 'no_height' } })

  expect((await phone.post('/api/scale/refine/information', profile)).body.error_msg).toBe('请选择地址')
  await phone.post('/api/scale/refine/information', { ...profile, ...place })
  expect((await phone.get('/api/scale/users')).body.data).toMatchObject({
    initial_weight: 160,
    birthday: '1990-05-03',
    city: '杭州市',
  })

  // user_id names somebody else, yet the answer carries the height of the person who is signed in.
  const record = { impedance: '480', weight: '79.5', fat: '21.3', fat_type: '标准', score: '88', user_id: '10086' }
  const first = (await phone.post('/api/scale/historys', record)).body.data
  // The same record sent twice stays one weigh-in with one id.
  expect((await phone.post('/api/scale/historys', record)).body.data.id).toBe(first.id)
  expect(first).toMatchObject({ sex: 1, age: expect.any(Number), height: 176 })
  expect(first.weight_diff).toBeUndefined()
  // 79.5 − 79.2 is slightly less than 0.3 in floating point, so this exact comparison needs a
  // rounded difference. A loss is positive.
  expect((await phone.post('/api/scale/historys', { ...record, weight: '79.2' })).body.data.weight_diff).toBe(0.3)
  expect(await summary()).toMatchObject({
    latest_weight: 79.2,
    initial_weight: 80,
    fat_level: 3,
    scale_fat_reduction_plan_arr: { status: 'no_goods' },
  })
  expect((await phone.get('/api/badge/get/new/badge')).body.list).toMatchObject([{ title: '初次上秤' }])
  // A new badge is reported once; the first request has used it up.
  expect((await phone.get('/api/badge/get/new/badge')).body.list).toEqual([])
  // Two weigh-ins, one welcome.
  expect((await phone.get('/api/integral/shop/user/integral')).body.data.integral).toBe(50)
})

test('body data are for the person and his coach', async () => {
  const phone = await phoneOf().as(10010)
  expect((await phone.get('/api/scale/top/information?user_id=10086')).body.data.latest_weight).toBe(60.5)
  await phone.as(10087)
  expect((await phone.get('/api/scale/top/information?user_id=10086')).status).toBe(403)
})

test('the plan status names what comes first', async () => {
  const phone = await phoneOf().as(10087)
  // Saves first, then reads. Each call sends the full profile again, so changes from an earlier
  // call don't linger.
  const statusWith = async (more: object = {}) => {
    await phone.post('/api/scale/refine/information', { ...profile, ...place, ...more })
    return (await phone.get('/api/scale/top/information')).body.data.scale_fat_reduction_plan_arr
  }
  // 366 days a year make a few days more than ten years, so the age is ten whatever leap years lie
  // between.
  const child = { birthday: Date.now() - 10 * 366 * DAY }
  // Both height and age are too low here, and the height is named first.
  expect(await statusWith({ ...child, height: 104 })).toMatchObject({ status: 'no_enough_height' })
  expect(await statusWith(child)).toMatchObject({ status: 'no_enough_age' })
  expect(await statusWith()).toMatchObject({ status: 'no_goods' })
  const thin = { initial_weight: 110, goal_weight: 0 }
  expect(await statusWith(thin)).toMatchObject({ status: 'no_enough_weight' })
  const refusal = await phone.post('/api/scale/fat/reduction/plan/create', { order_sn: '20261201000000000001' })
  expect(refusal.body.error_msg).toMatch('体重偏低')

  const times = { start_at: Date.now() + DAY, end_at: Date.now() + 20 * DAY }
  const plan: StoredPlan = { user_id: 10087, id: 7, order_sn: '', photos: [], ticket: '', ...times }
  // The world holds this very object, so setting plan.start_at below moves the stored plan from
  // tomorrow to now.
  phone.server.world.get(plans).push(plan)
  expect(await statusWith()).toMatchObject({ status: 'exist_no_start_scale_fat_reduction_plan' })
  plan.start_at = Date.now()
  expect(await statusWith()).toMatchObject({
    status: 'exist_doing_scale_fat_reduction_plan',
    scale_fat_reduction_plan_id: 7,
  })
  // Who gets too thin on the way still sees it.
  expect(await statusWith(thin)).toMatchObject({ scale_fat_reduction_plan_id: 7 })
})

test('who is thin or young joins nothing that rewards losing weight', async () => {
  const phone = await phoneOf().as(10087)
  for (const body of [{ initial_weight: 100, goal_weight: 0 }, { birthday: Date.now() - 15 * 366 * DAY }]) {
    await phone.post('/api/scale/refine/information', { ...profile, ...place, ...body })
    // The three routes have to refuse the thin and the young alike; path goes to expect so that a
    // failure names the route.
    for (const [path, form] of [
      ['/api/scale/activity/scale/activity/pays', { activity_id: 1, interfere_num: 1 }],
      ['/api/scale/fat/loss/competition/activity/enroll', { activity_id: 1 }],
      ['/api/ai/workflows/chat/improve', { target: '减掉肚子上的肉' }],
    ] as const) {
      expect((await phone.post(path, form)).body.error_msg, path).toMatch('不适合减脂')
    }
  }
})

test('no goal lies below a healthy weight, and nobody earns a badge by getting there', async () => {
  const phone = await phoneOf().as(10087)
  const save = async (more: object) =>
    (await phone.post('/api/scale/refine/information', { ...profile, ...place, height: 165, ...more })).body.error_msg
  // The limit at 165 cm is inclusive: 100 is refused, 101 passes. A goal of 0 passes too, and a
  // child of nine isn't held to the limit.
  expect(await save({ goal_weight: 100 })).toMatch('最低101斤')
  expect(await save({ goal_weight: 101 })).toBe('ok')
  expect(await save({ goal_weight: 0 })).toBe('ok')
  expect(await save({ goal_weight: 60, height: 130, birthday: Date.now() - 9 * 366 * DAY })).toBe('ok')

  await save({})
  const badgesAfter = async (weight: string) => {
    await phone.post('/api/scale/historys', { impedance: '480', weight })
    return (await phone.get('/api/badge/get/new/badge')).body.list.map(({ title }: { title: string }) => title)
  }
  // 56 kg are 112 jin, far below the profile's 160, yet no loss is rewarded: it counts from the
  // first weigh-in. 50 kg are 12 jin less but lie below the healthy 101, so they bring nothing. 51
  // kg are 102 jin, 10 less than at first, and bring both badges at once.
  expect(await badgesAfter('56')).toEqual(['初次上秤'])
  expect(await badgesAfter('50')).toEqual([])
  expect(await badgesAfter('51')).toEqual(['减重4斤', '减重10斤'])
})
