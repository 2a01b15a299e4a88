import { call, NOTHING, type CallOptions } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import { serverNow, today } from '@/kit/serverClock'
import type { CheckInKind, WATER } from '@/rules/checkInKinds'
import type { AmountEntry } from './foods'

/** The moment that stands for a day in a call: of today the present one, since no evening to come can hold a record. */
const momentOf = (day: number) => (day === today() ? serverNow() : day)
const ofDay = <Sent extends { day_time: number }>(sent: Sent) => ({ ...sent, day_time: momentOf(sent.day_time) })

/** What a person has recorded of a day. Energy in kcal, nutrients in grams. */
export interface DaySummary {
  /** Taken in with food, and burnt by sport. */
  inc_burn_calorie: number
  dec_burn_calorie: number
  inc_protein: number
  inc_fat: number
  inc_carbohydrate: number
  recommend_calorie: number
  recommend_protein: number
  recommend_fat: number
  recommend_carbs: number
  /** Truthy: recorded. */
  is_breakfast: number
  is_lunch: number
  is_dinner: number
  is_meal: number
  is_motion: number
  /** The day's weight in kg; 0 when there is none. */
  is_history: number
  /** In ml, and its share of the day's target in per cent. */
  already_total_water: number
  already_water_total_percentage: number
  /** Truthy: nothing has been drunk yet. */
  is_water: number
  /** How long the night's sleep was, in milliseconds; 0 when there is none. */
  is_sleep: number
  /** The mood's name; empty when there is none. */
  is_mood: string
  sleep: SleepSummary | null
  /** Truthy: the day follows the recipe of a plan, and diet or sport have been recorded. */
  is_fat_plan: number
  is_food_sport_clock: number
  recipe_id?: number
}

export interface SleepSummary {
  /** Milliseconds. */
  sleep_time: number
  wake_time: number
  /** How long falling asleep took, and how one woke up, in words. */
  time_name: string
  up_name: string
  review_name: string[]
  sleep_time_id: number
  sleep_awakening_id: number
}

/** A food or a sport of a day; one that a recipe proposes has no `id` yet. */
export interface CheckInEntry extends AmountEntry {
  picture: string
  quantity: number
  burn_calorie: number
  is_revise?: number
}

export interface Drink {
  id: number
  /** In ml. */
  water_value: number
  /** Milliseconds. */
  created_at: number
}

interface Row<Kind, Entry> {
  type: Kind
  type_name: string
  /** The sum of its entries: in kcal, that of water in ml. */
  burn_calorie: number
  list: Entry[]
}

export type WaterRow = Row<typeof WATER, Drink>
export type EnergyRow = Row<Exclude<CheckInKind, typeof WATER>, CheckInEntry>
export type CheckInRow = WaterRow | EnergyRow

export interface DayRecord {
  data: DaySummary
  list: CheckInRow[]
}

/** The sums of today. */
export const getToday = () =>
  call<{ data?: Partial<DaySummary> }>('GET', '/api/scale/get/daily', { is_type: 1 }).then(({ data = {} }) => data)

/** A day with its entries, for looking at it (2) or for recording diet and sport (3). */
export async function getDay(
  day: number,
  is_type: 2 | 3,
  options?: Pick<CallOptions, 'quiet' | 'isLoading'>,
): Promise<DayRecord> {
  const query = ofDay({ day_time: day, is_type })
  const { data, list } = await call<DayRecord>('GET', '/api/scale/get/daily', query, { isLoading: true, ...options })
  // Saving replaces the whole day: one that came without its entries must not pass for an empty one.
  if (!data || (data.is_food_sport_clock && !list)) throw NOTHING
  return { data, list: (list ?? []).map(row => completed(row, { list: [] })) }
}

export const DAYS_WITH = { dietAndSport: 1, mood: 2, water: 3, sleep: 4 }

/** The days on which something was recorded, as 2024/05/09. */
export const getRecordedDays = (type: number) =>
  call<{ data?: { list_date?: string[] } }>('GET', '/api/scale/get/time', { type }).then(
    ({ data }) => data?.list_date ?? [],
  )

export interface DietAndSport {
  recipe_id?: number
  cen: { type: number | string; cen_id?: number; quantity?: number; is_revise?: number }[]
  /** Milliseconds, as text. */
  day_time: string
}

/** Puts these entries in the place of all that the day had. */
export const saveDietAndSport = (day: number, record: Omit<DietAndSport, 'day_time'>) =>
  call(
    'POST',
    '/api/scale/diet/motion/record',
    deleteObj<DietAndSport>({ ...record, day_time: String(momentOf(day)) }),
    { quiet: true },
  )

export const deleteEntry = (id: number) => call('POST', '/api/scale/diet/motion/del', { id }, { isLoading: true })

export interface Tip {
  /** Rich text in which "$goods_name" stands for the goods. */
  content: string
  goods_name: string
  /** The page that it leads to; it may be empty. */
  path: string
}

export interface AnalysisItem {
  /** What it is about; without it the item isn't shown. */
  type: number
  title: string
  /** The verdict: "达标", or what is wrong. */
  name: string
  value: string
  goods_value: Tip[]
}

/** What was good on a day, and what is missing. */
export const getAnalysis = (day: number) =>
  call<{ list: AnalysisItem[] }>('GET', `/api/scale/get/clock/analyse/v2?time=${momentOf(day)}`, undefined, {
    isLoading: true,
    quiet: true,
  }).then(({ list = [] }) => list)

/** One of several that can be chosen. */
export interface Choice {
  id: number
  name: string
  /** 1 on the one that is chosen. */
  is_select: number
}

export interface Mood extends Choice {
  picture: string
  select_picture: string
}

export const getMoods = (day: number) =>
  call<{ list: Mood[] }>('GET', '/api/scale/mood/status/list', ofDay({ day_time: day }), { isLoading: true }).then(
    ({ list = [] }) => list,
  )

export const saveMood = (mood: { mood_type_id: number; day_time: number }) =>
  call('POST', '/api/scale/mood/status/preserve', ofDay(mood), { isLoading: true })

export interface SleepRecord {
  /** Milliseconds; empty when nothing was recorded. */
  data: { sleep_time: number | ''; wake_time: number | '' }
  /** How one woke up, and how long falling asleep took. */
  list: { sleep_awakening: Choice[]; sleep_time: Choice[] }
}

export const getSleep = (day: number) =>
  call<Partial<SleepRecord>>('GET', '/api/scale/sleep/type/list', ofDay({ day_time: day }), { isLoading: true }).then(
    // A night that nobody has recorded has times to choose from all the same.
    ({ data, list }): SleepRecord | undefined =>
      list && {
        data: { sleep_time: '', wake_time: '', ...data },
        list: completed(list, { sleep_awakening: [], sleep_time: [] }),
      },
  )

export interface SleepForm {
  sleep_awakening_id: number
  sleep_time_id: number
  /** Milliseconds, as are all three. */
  wake_time: number
  sleep_time: number
  day_time: number
}

export const saveSleep = (sleep: SleepForm) =>
  call('POST', '/api/scale/sleep/record/preserve', ofDay(sleep), { isLoading: true })

export const getDrinks = (day: number) =>
  call<{ list?: { data: Drink[] } }>('GET', '/api/scale/water/record/list', ofDay({ day_time: day }), {
    isLoading: true,
  }).then(({ list }) => list?.data ?? [])

/** In ml; 0 when the day has none. */
export const getWaterTarget = (day: number) =>
  call<{ data?: { day_value?: number } }>('GET', '/api/scale/water/record/show', ofDay({ day_time: day })).then(
    answer => Number(answer.data?.day_value) || 0,
  )

/** `day_value` is the day's target as it was loaded. */
export const saveDrink = (drink: { day_time: number; water_value: number; day_value: number }) =>
  call('POST', '/api/scale/water/record/store', ofDay(drink), { isLoading: true })

export const saveWaterTarget = (target: { day_time: number; day_value: number }) =>
  call('POST', '/api/scale/water/record/edit', ofDay(target), { isLoading: true })
