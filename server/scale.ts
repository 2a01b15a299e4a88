import type { BodyProfile, HealthData, PlanStatus, ScaleHistory } from '../src/api/scale'
import type { IndicatorName, ScaleRecord } from '../src/rules/bodyData'
import { SERVICE_NAMES } from './bodyData'
import { bodyIndicators, type Body } from './bodyIndicators'
import {
  body,
  DAY,
  dayOf,
  nextId,
  ok,
  okList,
  Refusal,
  replaceOrAdd,
  startOfDay,
  state,
  subject,
  text,
  user,
  type Call,
} from './frame'
import { people, type Person } from './people'
import { picture } from './pictureAddress'
import { regionName } from './regions'
import { part } from './world'

/** Weights in kg, as everywhere but on the rulers of the profile page. */
interface Profile {
  user_id: number
  sex: number
  /** A day such as 1998-05-03. */
  birthday: string
  height: number
  initial_weight: number
  goal_weight: number
  province_id: number
  city_id: number
  province: string
  city: string
}

interface StoredRecord extends ScaleHistory {
  user_id: number
}

const XIAOMAN = 10086

const ZHOU = 10020

const profiles = part('bodyProfiles', (): Profile[] => [
  {
    user_id: XIAOMAN,
    sex: 2,
    birthday: '1998-05-03',
    height: 165,
    initial_weight: 64.5,
    goal_weight: 55,
    province_id: 33,
    city_id: 3301,
    province: '浙江省',
    city: '杭州市',
  },
  {
    user_id: ZHOU,
    sex: 1,
    birthday: '1989-11-12',
    height: 174,
    initial_weight: 82,
    goal_weight: 72,
    province_id: 33,
    city_id: 3301,
    province: '浙江省',
    city: '杭州市',
  },
])

/** Five weeks of a morning weight that goes down the way weights do: two steps forward, one back. */
function weeksOfReadings(began: number): StoredRecord[] {
  const morning = startOfDay(dayOf(began)) - DAY + 7.5 * 3_600_000
  return Array.from({ length: 34 }, (_, place) => {
    const daysAgo = 33 - place
    const weight = Number((60.5 + daysAgo * 0.115 + Math.sin(place * 1.6) * 0.35 * Math.min(1, daysAgo / 3)).toFixed(2))
    const impedance = 480 + Math.round(Math.sin(place * 2.3) * Math.min(6, daysAgo))
    const record: StoredRecord = {
      id: place + 1,
      user_id: XIAOMAN,
      created_at: morning - daysAgo * DAY,
      impedance: String(impedance),
      weight: String(weight),
      sex: 2,
      age: 28,
      height: 165,
    }
    for (const [name, { value, grade }] of Object.entries(gradingOf(record))) {
      record[name as IndicatorName] = String(value)
      record[`${name as IndicatorName}_type`] = grade
    }
    return record
  })
}

/** Whom a stored reading found: the person as he was that day. */
export const personOn = ({ weight, impedance, sex, age, height }: ScaleHistory): Body => ({
  weight: Number(weight),
  impedance: Number(impedance),
  height,
  age,
  isMale: sex !== 2,
})

/** What graded a stored reading, with the limits of its grades. */
export const gradingOf = (record: ScaleHistory) => bodyIndicators(personOn(record))

export const records = part('scaleRecords', weeksOfReadings, 3)

const BADGES = [
  { key: 'first', title: '初次上秤', emoji: 'sparkles', isEarned: (mine: StoredRecord[]) => mine.length > 0 },
  { key: 'week', title: '连续七天', emoji: 'calendar', isEarned: (mine: StoredRecord[]) => daysInARow(mine) >= 7 },
  { key: 'month', title: '坚持三十天', emoji: 'trophy', isEarned: (mine: StoredRecord[]) => daysInARow(mine) >= 30 },
  { key: 'two', title: '减重4斤', emoji: 'balloon', isEarned: (mine: StoredRecord[]) => lost(mine) >= 2 },
  { key: 'five', title: '减重10斤', emoji: 'party-popper', isEarned: (mine: StoredRecord[]) => lost(mine) >= 5 },
]

const earned = part('badges', (): { user_id: number; key: string; told: boolean }[] =>
  ['first', 'week', 'month', 'two'].map(key => ({ user_id: XIAOMAN, key, told: true })),
)

function daysInARow(mine: StoredRecord[]) {
  const days = new Set(mine.map(record => dayOf(record.created_at)))
  let count = 0
  let day = startOfDay(dayOf(mine.at(-1)?.created_at ?? 0))
  while (days.has(dayOf(day))) {
    count++
    day -= DAY
  }
  return count
}

const lost = (mine: StoredRecord[]) => Number(mine[0]?.weight ?? 0) - Number(mine.at(-1)?.weight ?? 0)

/** Plans belong to a subject of their own; the body summary only tells how far somebody is. */
export const plans = part('plans', (began): { user_id: number; id: number; start_at: number; end_at: number }[] => {
  const start_at = startOfDay(dayOf(began)) - 5 * DAY
  return [{ user_id: ZHOU, id: 1, start_at, end_at: start_at + 20 * DAY }]
})

/** Pick-up orders that hold the goods which a plan needs. */
const planOrders = part('planOrders', () => [{ order_sn: '20261201000000000001', user_id: 10020 }])

/** The plan that can be begun, and the goods that it needs. */
const OFFER = { scale_fat_reduction_plan_id: 1, good_id: 1 }

export const profileOf = (c: Call, { id }: Person) => state(c, profiles).find(profile => profile.user_id === id)

const recordsOf = (c: Call, { id }: Person) => state(c, records).filter(record => record.user_id === id)

/** In kg: as last measured (before a moment, where one is given), else as the person once said. */
export const weightOf = (c: Call, person: Person, before = Infinity) =>
  Number(
    recordsOf(c, person).findLast(record => record.created_at < before)?.weight ??
      profileOf(c, person)?.initial_weight ??
      0,
  )

/** In kg, as measured on a day; 0 when it wasn't. */
export const weightOn = (c: Call, person: Person, day: string) =>
  Number(recordsOf(c, person).findLast(record => dayOf(record.created_at) === day)?.weight ?? 0)

/** What the need of energy follows from, beside the weight. */
export function bodyOf(c: Call, person: Person) {
  const profile = profileOf(c, person)
  return profile && { ...profile, age: Number(ageOf(profile)) }
}

function ageOn(birthday: string, today: string) {
  const years = Number(today.slice(0, 4)) - Number(birthday.slice(0, 4))
  return today.slice(5) < birthday.slice(5) ? years - 1 : years
}

const ageOf = (profile?: Profile) => (profile?.birthday ? ageOn(profile.birthday, dayOf(Date.now())) : '')

/** The person whom a call asks about: oneself, or a student of one's own. */
export function personAskedFor(c: Call): Person {
  const asking = user(c)
  const wanted = Number(c.req.query('user_id')) || asking.id
  const person = state(c, people).find(({ id }) => id === wanted)
  if (!person || (person.id !== asking.id && person.coach_id !== asking.id)) {
    throw new Refusal('只能查看自己或学员的数据', 'FORBIDDEN', 403)
  }
  return person
}

export const scale = subject()

const JIN = 2

scale.get('/api/scale/users', c => {
  const person = user(c)
  const profile = profileOf(c, person)
  const answer: BodyProfile = {
    id: person.id,
    username: person.username,
    headimg: person.headimg,
    sex: profile?.sex ?? 0,
    birthday: profile?.birthday ?? '',
    age: ageOf(profile),
    height: profile?.height ?? '',
    initial_weight: profile ? profile.initial_weight * JIN : '',
    goal_weight: profile ? profile.goal_weight * JIN : '',
    province_id: profile?.province_id ?? '',
    city_id: profile?.city_id ?? '',
    province: profile?.province ?? '',
    city: profile?.city ?? '',
  }
  return c.json(ok(answer))
})

function within(value: unknown, least: number, most: number, message: string) {
  const number = Number(value)
  if (!(number >= least && number <= most)) throw new Refusal(message)
  return number
}

/**
 * The app sends the day's midnight where the phone is. Further east, and in the summers of 1986 to 1991 in China too,
 * that is still the evening before.
 */
const birthdayOf = (midnight: number) => dayOf(midnight + 4 * 3_600_000)

scale.post('/api/scale/refine/information', async c => {
  const { id: user_id } = user(c)
  const form =
    await body<
      Record<'sex' | 'birthday' | 'height' | 'initial_weight' | 'goal_weight' | 'province_id' | 'city_id', number>
    >(c)
  const sex = within(form.sex, 1, 2, '请设置性别')
  const birthday = birthdayOf(within(form.birthday, startOfDay('1900-01-01'), Date.now(), '请选择生日'))
  const [province_id, city_id] = [Number(form.province_id), Number(form.city_id)]
  const [province, city] = [await regionName(province_id), await regionName(city_id)]
  if (!province || !city) throw new Refusal('请选择地址')
  const profile: Profile = {
    user_id,
    sex,
    birthday,
    height: within(form.height, 50, 250, '身高有误'),
    initial_weight: within(form.initial_weight, 10, 800, '初始体重有误') / JIN,
    goal_weight: within(form.goal_weight, 0, 800, '目标体重有误') / JIN,
    province_id,
    city_id,
    province,
    city,
  }
  replaceOrAdd(state(c, profiles), profile, 'user_id')
  return c.json(ok())
})

scale.get('/api/scale/activity/user/status', c => {
  const profile = profileOf(c, user(c))
  return c.json(ok({ is_perfect: profile ? 1 : 0, is_question: 0, is_answer: 0 }))
})

const OF_AGE = 18
const SMALLEST = 105

/** How far somebody is on the way to a plan. The order counts: the first that holds is the answer. */
function planStatus(c: Call, person: Person, profile?: Profile): PlanStatus {
  const now = Date.now()
  const plan = state(c, plans).find(one => one.user_id === person.id && one.end_at > now)
  const hasGoods = state(c, planOrders).some(order => order.user_id === person.id)
  const steps: [status: string, holds: boolean][] = [
    ['no_height', !profile?.height],
    ['no_birthday', !profile?.birthday],
    ['exist_no_start_scale_fat_reduction_plan', Boolean(plan && plan.start_at > now)],
    ['no_enough_height', Number(profile?.height) < SMALLEST],
    ['no_enough_age', Number(ageOf(profile)) < OF_AGE],
    ['exist_doing_scale_fat_reduction_plan', Boolean(plan)],
    ['no_goods', !hasGoods],
  ]
  const status = steps.find(([, holds]) => holds)?.[0] ?? 'exist_goods'
  return { ...OFFER, ...(plan && { scale_fat_reduction_plan_id: plan.id }), status }
}

/** The body fat that each figure of the app depicts. */
const FIGURES = { male: [8, 12, 15, 20, 25, 30, 35], female: [15, 20, 25, 30, 35, 40, 45] }

function figureFor(fat: number, sex: number) {
  const distances = FIGURES[sex === 1 ? 'male' : 'female'].map(depicted => Math.abs(depicted - fat))
  return distances.indexOf(Math.min(...distances))
}

scale.get('/api/scale/top/information', c => {
  const person = personAskedFor(c)
  const profile = profileOf(c, person)
  const last = recordsOf(c, person).at(-1)
  const latest = (field: IndicatorName) => (last ? Number(last[field]) : '')
  const summary: HealthData = {
    sex: profile?.sex ?? 0,
    fat_level: last && profile ? figureFor(Number(last.fat), profile.sex) : '',
    fat: latest('fat'),
    fat_type: last?.fat_type ?? '',
    score: latest('score'),
    latest_weight: latest('weight'),
    initial_weight: profile?.initial_weight ?? '',
    goal_weight: profile?.goal_weight ?? '',
    height: profile?.height ?? '',
    bmi: latest('bmi'),
    moisture: latest('moisture'),
    age: ageOf(profile),
    birthday: profile?.birthday ?? '',
    username: person.username,
    headimg: person.headimg,
    join_time: Math.floor((Date.now() - person.created_at) / DAY),
    is_show: 1,
    scale_fat_reduction_plan_arr: planStatus(c, person, profile),
  }
  return c.json(ok(summary))
})

/** A reading beside what the same person weighed before. */
export function withDifference(all: StoredRecord[], record: StoredRecord): ScaleHistory {
  const before = all.findLast(one => one.user_id === record.user_id && one.id < record.id)
  return before
    ? { ...record, weight_diff: Number((Number(before.weight) - Number(record.weight)).toFixed(2)) }
    : record
}

scale.post('/api/scale/historys', async c => {
  const person = user(c)
  const user_id = person.id
  const sent = await body<ScaleRecord>(c)
  within(sent.weight, 10, 200, '体重有误，没有保存')
  const values: ScaleRecord = { impedance: text(sent.impedance, 20) }
  for (const field of Object.keys(SERVICE_NAMES) as IndicatorName[]) {
    for (const name of [field, `${field}_type`] as const) {
      if (sent[name] !== undefined) values[name] = text(sent[name], 20)
    }
  }

  const all = state(c, records)
  // The app sends a record again when it didn't hear that the first one had arrived.
  const same = all.find(
    record =>
      record.user_id === user_id &&
      dayOf(record.created_at) === dayOf(Date.now()) &&
      Object.entries(values).every(([name, value]) => record[name as keyof ScaleRecord] === value),
  )
  if (same) return c.json(ok(withDifference(all, same)))

  const profile = profileOf(c, person)
  const record: StoredRecord = {
    ...values,
    id: nextId(all),
    user_id,
    created_at: Date.now(),
    sex: profile?.sex ?? 0,
    age: Number(ageOf(profile)),
    height: profile?.height ?? 0,
  }
  all.push(record)
  const badges = state(c, earned)
  const mine = all.filter(one => one.user_id === user_id)
  for (const { key, isEarned } of BADGES) {
    const has = badges.some(badge => badge.user_id === user_id && badge.key === key)
    if (!has && isEarned(mine)) badges.push({ user_id, key, told: false })
  }
  return c.json(ok(withDifference(all, record)))
})

scale.get('/api/badge/get/new/badge', c => {
  const { id } = user(c)
  const fresh = state(c, earned).filter(badge => badge.user_id === id && !badge.told)
  for (const badge of fresh) badge.told = true
  return c.json(
    okList(
      fresh.map(({ key }) => {
        const { title, emoji } = BADGES.find(badge => badge.key === key)!
        return { title, style: picture(emoji, 'lemon') }
      }),
    ),
  )
})

const failureLog = part(
  'bluetoothFailures',
  (): { at: number; user_id: string; data: string; msg_data: string }[] => [],
)

scale.post('/api/scale/add/log/record', async c => {
  const { user_id, data, msg_data } = await body<Record<string, string>>(c)
  const log = state(c, failureLog)
  log.push({ at: Date.now(), user_id: text(user_id, 20), data: text(data, 4000), msg_data: text(msg_data, 1000) })
  log.splice(0, log.length - 200)
  return c.json(ok())
})

scale.get('/api/scale/fat/reduction/plan/check/order', c => {
  user(c)
  const isKnown = state(c, planOrders).some(order => order.order_sn === c.req.query('order_sn'))
  if (!isKnown) throw new Refusal('订单不存在或没有减脂方案商品')
  return c.json(ok())
})

scale.get('/api/ai/plan/current/list', c => c.json(okList([])))

scale.get('/api/get/entrance/button/display/configuration', c =>
  c.json(
    ok({
      ai_entrance_button: 1,
      tongue_diagnosis_entrance_button: 1,
      evaluation_entrance_button: 1,
      body_circumference_entrance_button: 1,
    }),
  ),
)
