/*
 * Tests the check-ins through the server's HTTP answers: what a day holds, what is recommended,
 * what a plan proposes and how a day is judged. Each test starts with phoneOf and logs somebody
 * in, then records through the same requests as the app and reads the day or its analysis back.
 * Dates count from the present moment, because the verdicts depend on whether a day is over.
 */
import { expect, test } from 'vitest'
import type { CheckInRow } from '../src/api/checkIns'
import { DAY, HOUR } from './frame'
import { plans, type StoredPlan } from './plans'
import { phoneOf } from './testing'

/**
 * The tests need these starting points: the first has entries from the beginning, the second has
 * no profile and no records, the third follows a plan.
 */
const [XIAOMAN, NEW, ON_PLAN] = [10086, 10087, 10020]
const profile = { sex: 1, birthday: Date.parse('1990-05-03'), height: 176, province_id: 33, city_id: 3301 }

const dayOf = async (phone: Awaited<ReturnType<ReturnType<typeof phoneOf>['as']>>, day_time: number, is_type = 2) =>
  (await phone.get(`/api/scale/get/daily?is_type=${is_type}&day_time=${day_time}`)).body

test('a saved day takes the place of what it held, in the order of the screen, and is summed up', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const yesterday = Date.now() - DAY
  // Without something there beforehand, the test couldn't show that saving replaces it.
  expect((await dayOf(phone, yesterday)).list.length).toBeGreaterThan(3)

  const egg = { type: 1, cen_id: 3001, quantity: 60, is_revise: 1 }
  // Sent out of order on purpose: sport before breakfast, and one kind as text. The entry of kind
  // 8 has no food or amount and has to be passed over, not refused.
  const cen = [{ type: '7', cen_id: 1, quantity: 30, is_revise: 1 }, { type: 8 }, { ...egg, quantity: 120 }, egg]
  const save = (cen: object[]) =>
    phone.post('/api/scale/diet/motion/record', { cen, day_time: String(yesterday) }).then(({ body }) => body.error_msg)
  expect(await save(cen)).toBe('ok')
  const { data, list } = await dayOf(phone, yesterday)
  // The row of kind 8 comes from the drinks already stored for that day, not from the entry sent
  // above.
  expect(list.map((row: { type: number }) => row.type)).toEqual([1, 7, 8])
  // Within a row the newest stands first, so the egg sent last, with 60 g, leads.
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
  // Comparing the whole list, ids included, shows that the entries weren't removed and added anew.
  expect((await dayOf(phone, yesterday)).list).toEqual(list)

  // Both phones share one server, so the entry does exist; it is only not this person's.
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
  // Before any height or weight is known, the recommendation is 0, not a guess.
  expect((await dayOf(phone, Date.now(), 1)).data.recommend_calorie).toBe(0)
  const usual = await recommended({})
  expect(usual).toBeGreaterThan(2000)
  expect(await recommended({ sex: 2 })).toBeLessThan(usual)
  expect(await recommended({ initial_weight: 200, goal_weight: 200 })).toBeGreaterThan(usual)
  // Wanting to lose weight takes off 400 kcal. As the result is rounded to tens, the difference
  // stays exactly 400.
  expect(await recommended({ goal_weight: 140 })).toBe(usual - 400)
  // Small enough to reach the lower bounds. At 55 kg, 155 cm and 75 years the need at rest is
  // about 983 kcal for her and 1149 for him. Times 1.375 and less 400 that gives about 951 and
  // 1180, below 1200 and 1500. A higher age only lowers it further.
  const old = { birthday: Date.parse('1950-05-03'), height: 155, initial_weight: 110, goal_weight: 90 }
  expect([await recommended({ ...old, sex: 2 }), await recommended({ ...old, sex: 1 })]).toEqual([1200, 1500])
})

test.each([
  ['a small old woman', 2, '1950-05-03', 150, 52],
  ['a woman', 2, '1996-05-03', 165, 64],
  ['a man', 1, '1990-05-03', 176, 85],
  ['a heavy man', 1, '1986-05-03', 175, 150],
])('whoever eats what the plan of %s proposes has eaten right', async (_, sex, birthday, height, weight) => {
  const phone = await phoneOf().as(NEW)
  // The profile takes weights in half kilograms, so 52 kg is sent as 104, with a goal 3 kg lower.
  const weights = { height, initial_weight: weight * 2, goal_weight: weight * 2 - 6 }
  await phone.post('/api/scale/refine/information', { ...profile, ...weights, sex, birthday: Date.parse(birthday) })
  // Midnight at UTC+8: the start of the UTC day less eight hours.
  const start_at = Date.now() - (Date.now() % DAY) - 8 * HOUR
  const plan: StoredPlan = {
    user_id: NEW,
    id: 7,
    order_sn: '',
    photos: [],
    ticket: '',
    start_at,
    end_at: start_at + 20 * DAY,
  }
  // Put straight into the server's state, so the test needs no order for it.
  phone.server.world.get(plans).push(plan)
  const detail = (await phone.get('/api/scale/fat/reduction/plan/detail/7')).body.list.meal_sport_all_list
  for (let day = 0; day < 7; day++) {
    // Noon lies well inside the day, so no rounding at its edges can move it to another one.
    const day_time = start_at + (day + 0.5) * DAY
    const { data, list } = await dayOf(phone, day_time, 3)
    const eaten = list.flatMap((row: CheckInRow) => row.list)
    const energy = (items: { burn_calorie?: number }[]) =>
      items.reduce((sum, { burn_calorie = 0 }) => sum + burn_calorie, 0)
    const planned = detail[day].meal_sport_list.filter(({ type }: { type: number }) => type !== 7)
    // The plan's own page and the daily list have to propose the same food for the same day.
    expect(energy(planned.flatMap((block: CheckInRow) => block.list))).toBe(energy(eaten))
    expect(Math.abs(energy(eaten) / data.recommend_calorie - 1)).toBeLessThan(0.04)
    // Turns the proposal into what the app would send, as if the person had eaten precisely that.
    const cen = list.flatMap((row: CheckInRow) =>
      row.list.map(item => ({
        type: row.type,
        cen_id: 'food_id' in item && item.food_id,
        quantity: 'quantity' in item && item.quantity,
      })),
    )
    await phone.post('/api/scale/diet/motion/record', { cen, day_time: String(day_time) })
    const analysis = (await phone.get(`/api/scale/get/clock/analyse/v2?time=${day_time}`)).body.list
    const verdicts = ['能量摄入', '蛋白质', '脂肪'].map(
      title => analysis.find((item: { title: string }) => item.title === title).name,
    )
    expect(verdicts, `day ${day}`).toEqual(['达标', '达标', '达标'])
  }
})

test('four hours of running are too much, and nobody thin or young has eaten too much or moved too little', async () => {
  const phone = await phoneOf().as(NEW)
  const verdictsOf = async (more: object) => {
    await phone.post('/api/scale/refine/information', { ...profile, initial_weight: 150, goal_weight: 0, ...more })
    const cen = [
      { type: 7, cen_id: 1, quantity: 600 },
      { type: 2, cen_id: 1001, quantity: 3000 },
    ]
    await phone.post('/api/scale/diet/motion/record', { cen, day_time: String(Date.now()) })
    const { list } = (await phone.get(`/api/scale/get/clock/analyse/v2?time=${Date.now()}`)).body
    return Object.fromEntries(list.map((item: { title: string; name: string }) => [item.title, item.name]))
  }
  expect(await verdictsOf({})).toMatchObject({ 运动消耗: '超标', 能量摄入: '超标' })
  // At 50 kg and 176 cm the same meal is no longer judged as too much, because this person should
  // not lose weight.
  expect(await verdictsOf({ initial_weight: 100 })).toMatchObject({ 能量摄入: '达标' })
  // 12 times 366 days is a little over twelve years, so this is a child whatever leap years fall
  // in between.
  expect(await verdictsOf({ birthday: Date.now() - 12 * 366 * DAY })).toMatchObject({ 能量摄入: '达标' })

  // The child's profile still holds. Nothing was eaten, so the food topics are left out, and so is
  // movement, of which a child needs none here.
  const { list } = (await phone.get(`/api/scale/get/clock/analyse/v2?time=${Date.now() - DAY}`)).body
  expect(list.map(({ title }: { title: string }) => title)).toEqual(['三餐记录', '饮水'])
})

test('a day of a plan begins with its recipe, until something is recorded', async () => {
  const phone = await phoneOf().as(ON_PLAN)
  const { data, list } = await dayOf(phone, Date.now(), 3)
  // The recipe is only a proposal: it is listed but doesn't count as eaten.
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
  // The target of 2500 was set by the edit above; storing a drink ignores day_value. So 200 and
  // 300 ml make 500, which is 20 percent.
  await phone.post('/api/scale/water/record/store', { day_time, water_value: 300, day_value: 2500 })
  // The second mood replaces the first, as a day has only one.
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
  // Two drinks on one day still mark it once.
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
  // One egg leaves lunch and dinner missing and the protein short; since the day is over, that is
  // a verdict. Today's topics below keep an empty name instead.
  expect(await verdicts(yesterday)).toMatchObject({ 三餐记录: '没记全', 蛋白质: '不足', 运动消耗: '不足' })
  expect(await verdicts(Date.now())).toMatchObject({ 三餐记录: '', 蛋白质: '', 饮水: '' })
})
