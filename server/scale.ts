import type { ScaleHistory } from '../src/api/scale'
import type { IndicatorName, ScaleRecord } from '../src/rules/bodyData'
import { AUTHORS } from './content/authors'
import { awardBadges } from './badges'
import { SERVICE_NAMES } from './bodyData'
import { bodyIndicators, healthyWeights, OF_AGE, type Body } from './bodyIndicators'
import { ageOf, bodyOf, profileOf } from './bodyProfile'
import { body, DAY, dayOf, HOUR, ok, Refusal, startOfDay, state, subject, text, user, within, type Call } from './frame'
import { welcome } from './ledger'
import { WEIGH_IN } from './olderIds'
import { XIAOMAN, ZHOU, people, type Person } from './people'
import { newHiddenId, part, type HiddenId } from './world'

export interface StoredRecord extends ScaleHistory {
  user_id: number
}

/** A reading with the indicators that follow from it. */
export function graded(record: StoredRecord) {
  for (const [name, { value, grade }] of Object.entries(gradingOf(record))) {
    record[name as IndicatorName] = String(value)
    record[`${name as IndicatorName}_type`] = grade
  }
  return record
}

/** Who stood on his scale on how many days in a row, or on every so many of them; `pace` in kg a day. */
const WEIGHED = [
  { user_id: XIAOMAN, days: 34, every: 1, latest: 60.5, pace: 0.115, impedance: 480, sex: 2, age: 28, height: 165 },
  { user_id: ZHOU, days: 5, every: 1, latest: 79.4, pace: 0.115, impedance: 455, sex: 1, age: 37, height: 174 },
  ...AUTHORS.map(({ id, sex, age, height, before, after, days }) => ({
    ...{ user_id: id, days: 9, every: 3, latest: after, pace: (before - after) / days },
    ...{ impedance: sex === 1 ? 460 : 520, sex, age, height },
  })),
]

/** Morning weights until yesterday that go down the way weights do: two steps forward, one back. */
function weeksOfReadings(began: number, hiddenId: HiddenId): StoredRecord[] {
  const morning = startOfDay(dayOf(began)) - DAY + 7.5 * HOUR
  const readings = WEIGHED.flatMap(({ days, every, ...person }) =>
    Array.from({ length: days }, (_, place) => ({ ...person, place, daysAgo: (days - 1 - place) * every })),
  )
  return readings.map(({ place, daysAgo, latest, pace, impedance, ...person }, number) => {
    const weight = latest + daysAgo * pace + Math.sin(place * 1.6) * 0.35 * Math.min(1, daysAgo / 3)
    return graded({
      id: hiddenId(WEIGH_IN, number + 1),
      created_at: morning - daysAgo * DAY,
      impedance: String(impedance + Math.round(Math.sin(place * 2.3) * Math.min(6, daysAgo))),
      weight: String(Number(weight.toFixed(2))),
      ...person,
    })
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

export const records = part('scaleRecords', weeksOfReadings, 4)

const kg = (value: number) => Math.round(value * 100) / 100

/** What somebody has lost between two readings, in kg; where one of them holds no fat, none of that. */
export const lossBetween = (first: ScaleHistory, last: ScaleHistory) => ({
  less_weight: kg(Number(first.weight) - Number(last.weight)),
  less_fat: first.fatamount && last.fatamount ? kg(Number(first.fatamount) - Number(last.fatamount)) : 0,
  less_fatratio: Number(last.fat ?? 0),
})

export const recordsOf = (c: Call, { id }: Person) => state(c, records).filter(record => record.user_id === id)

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

/** What may be advised about somebody's weight; nothing while it or the person isn't known. */
export function weightAdvice(c: Call, person: Person, before = Infinity) {
  const profile = bodyOf(c, person)
  const weight = weightOf(c, person, before)
  if (!profile?.height || !weight) return undefined
  const { age, height, goal_weight } = profile
  const isMale = profile.sex === 1
  const { least, most } = healthyWeights({ age, height, isMale })
  const isThin = Number(weight.toFixed(1)) < least
  const isChild = age < OF_AGE
  const mayLose = !isThin && !isChild
  /** In kg; 0 where there is none, or none that does him good. */
  const goal = mayLose && goal_weight >= least ? goal_weight : 0
  return { age, height, isMale, weight, least, most, isThin, isChild, mayLose, goal }
}

/** Nobody whom it would harm joins what rewards losing weight. */
export function refuseWhoMustNotLose(c: Call, person: Person) {
  if (weightAdvice(c, person)?.mayLose === false) throw new Refusal('未满18岁或体重偏低，不适合减脂，请咨询医生')
}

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

/** A reading beside what the same person weighed before. */
export function withDifference(all: StoredRecord[], record: StoredRecord): ScaleHistory {
  const before = all.slice(0, all.indexOf(record)).findLast(({ user_id }) => user_id === record.user_id)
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
    id: newHiddenId(),
    user_id,
    created_at: Date.now(),
    sex: profile?.sex ?? 0,
    age: Number(ageOf(profile)),
    height: profile?.height ?? 0,
  }
  all.push(record)
  awardBadges(c, person, recordsOf(c, person))
  welcome(c, user_id)
  return c.json(ok(withDifference(all, record)))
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
