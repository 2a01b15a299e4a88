import { expect, test } from 'vitest'
import { DAY, HOUR } from './frame'
import { phoneOf } from './testing'

const [XIAOMAN, NEW, ON_PLAN] = [10086, 10087, 10020]
const profile = { sex: 1, birthday: Date.parse('1990-05-03'), height: 176, province_id: 33, city_id: 3301 }

const dayOf = async (phone: Awaited<ReturnType<ReturnType<typeof phoneOf>['as']>>, day_time: number, is_type = 2) =>
  (await phone.get(`/api/scale/get/daily?is_type=${is_type}&day_time=${day_time}`)).body

test('a saved day takes the place of what it held, in the order of the screen, and is summed up', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const yesterday = Date.now() - DAY
  expect((await dayOf(phone, yesterday)).list.length).toBeGreaterThan(3)

  const egg = { type: 1, cen_id: 3001, quantity: 60, is_revise: 1 }
  const cen = [{ type: '7', cen_id: 1, quantity: 30, is_revise: 1 }, { type: 8 }, { ...egg, quantity: 120 }, egg]
  const save = (cen: object[]) =>
    phone.post('/api/scale/diet/motion/record', { cen, day_time: String(yesterday) }).then(({ body }) => body.error_msg)
  expect(await save(cen)).toBe('ok')
  const { data, list } = await dayOf(phone, yesterday)
  expect(list.map((row: { type: number }) => row.type)).toEqual([1, 7, 8])
  expect(list[0].list.map((entry: { quantity: number }) => entry.quantity)).toEqual([60, 120])
  expect(data).toMatchObject({
    inc_burn_calorie: list[0].burn_calorie,
    dec_burn_calorie: list[1].burn_calorie,
    is_breakfast: 1,
    is_lunch: 0,
    is_motion: 1,
  })

  // A refused entry leaves the day as it was.
  expect(await save([egg, { type: 1, cen_id: 9, quantity: 60 }])).toBe('没有找到这种食物或运动')
  expect(await save([{ ...egg, quantity: 0 }])).toBe('水煮蛋的数量有误')
  expect(await save([null as never])).toBe('没有找到这种食物或运动')
  expect((await dayOf(phone, yesterday)).list).toEqual(list)

  const other = await phoneOf(phone.server).as(NEW)
  const { id } = list[0].list[0]
  expect((await other.post('/api/scale/diet/motion/del', { id })).body.error_msg).toBe('没有找到这条记录')
  await phone.post('/api/scale/diet/motion/del', { id })
  expect((await dayOf(phone, yesterday)).list[0].list).toHaveLength(1)
})

test('what is recommended follows from the person', async () => {
  const phone = await phoneOf().as(NEW)
  const recommended = async (more: object) => {
    await phone.post('/api/scale/refine/information', { ...profile, initial_weight: 160, goal_weight: 160, ...more })
    return (await dayOf(phone, Date.now(), 1)).data.recommend_calorie
  }
  expect((await dayOf(phone, Date.now(), 1)).data.recommend_calorie).toBe(0)
  const usual = await recommended({})
  expect(usual).toBeGreaterThan(2000)
  expect(await recommended({ sex: 2 })).toBeLessThan(usual)
  expect(await recommended({ initial_weight: 200, goal_weight: 200 })).toBeGreaterThan(usual)
  expect(await recommended({ goal_weight: 140 })).toBe(usual - 400)
})

test('a day of a plan begins with its recipe, until something is recorded', async () => {
  const phone = await phoneOf().as(ON_PLAN)
  const { data, list } = await dayOf(phone, Date.now(), 3)
  expect(data).toMatchObject({ is_fat_plan: 1, is_food_sport_clock: 0, inc_burn_calorie: 0 })
  expect(list.map((row: { type: number }) => row.type)).toEqual([1, 2, 3])
  expect((await dayOf(phone, Date.now(), 2)).list).toEqual([])
  const cen = [{ type: 1, cen_id: 3001, quantity: 60, is_revise: 1 }]
  await phone.post('/api/scale/diet/motion/record', { cen, day_time: String(Date.now()), recipe_id: data.recipe_id })
  expect((await dayOf(phone, Date.now(), 3)).list).toHaveLength(1)
  expect((await dayOf(phone, Date.now() + 30 * DAY, 3)).data.is_fat_plan).toBe(0)
})

test('water, mood and sleep belong to one day, and mark it', async () => {
  const phone = await phoneOf().as(NEW)
  const day_time = Date.now() - 3 * DAY
  const marked = async (type: number) => (await phone.get(`/api/scale/get/time?type=${type}`)).body.data.list_date
  expect([await marked(2), await marked(3), await marked(4)]).toEqual([[], [], []])

  await phone.post('/api/scale/water/record/edit', { day_time, day_value: 2500 })
  await phone.post('/api/scale/water/record/store', { day_time, water_value: 200, day_value: 0 })
  await phone.post('/api/scale/water/record/store', { day_time, water_value: 300, day_value: 2500 })
  for (const mood_type_id of [1, 2]) await phone.post('/api/scale/mood/status/preserve', { day_time, mood_type_id })
  const night = { sleep_awakening_id: 1, sleep_time_id: 2, sleep_time: day_time - 8 * HOUR, day_time }
  const sleep = (wake_time: number) => phone.post('/api/scale/sleep/record/preserve', { ...night, wake_time })
  expect((await sleep(night.sleep_time - 1)).body.error_msg).toBe('醒来时间不能早于入睡时间')
  await sleep(day_time)

  expect((await dayOf(phone, day_time)).data).toMatchObject({
    already_total_water: 500,
    already_water_total_percentage: 20,
    is_water: 0,
    is_mood: '平静',
    is_sleep: 8 * HOUR,
    sleep: { time_name: '15~30分钟入睡', up_name: '精力充沛' },
  })
  const [day] = await marked(3)
  expect(day).toMatch(/^\d{4}\/\d\d\/\d\d$/)
  expect([await marked(1), await marked(2), await marked(4)]).toEqual([[], [day], [day]])
  expect((await dayOf(phone, Date.now())).data).toMatchObject({ is_water: 1, is_mood: '', is_sleep: 0 })
})

test('an analysis judges a past day, and what may still come of today it leaves open', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const verdicts = async (time: number) => {
    const { list } = (await phone.get(`/api/scale/get/clock/analyse/v2?time=${time}`)).body
    return Object.fromEntries(list.map((item: { title: string; name: string }) => [item.title, item.name]))
  }
  const yesterday = Date.now() - DAY
  const cen = [{ type: 1, cen_id: 3001, quantity: 60, is_revise: 1 }]
  await phone.post('/api/scale/diet/motion/record', { cen, day_time: String(yesterday) })
  expect(await verdicts(yesterday)).toMatchObject({ 三餐记录: '没记全', 蛋白质: '不足', 运动消耗: '不足' })
  expect(await verdicts(Date.now())).toMatchObject({ 三餐记录: '', 蛋白质: '', 饮水: '' })
})
