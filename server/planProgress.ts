/*
 * Turns a stored plan into the status, list row, summary and full report that are shown for it,
 * working them out anew at each call. The base is dayNumber, which places a moment within the
 * plan; planState, the weigh-ins and the lived days build on it, and results and planDetail draw
 * their figures from those. Only stopPlan changes a plan here, by marking it and moving its end to
 * the present. It is reached from a request or through endPlan, which is registered with orders
 * when the module loads.
 */
import type {
  Feeling as ShownFeeling,
  FeelingDay,
  HealthAnalysis,
  Nutrient,
  PlanData,
  PlanDetail,
  PlanList,
  PlanRow,
  Point,
} from '../src/api/plans'
import type { DaySummary } from '../src/api/checkIns'
import type { PlanStatus } from '../src/api/scale'
import { OF_AGE } from './bodyIndicators'
import { ageOf, profileOf } from './bodyProfile'
import { RIGHT } from './checkInAnalysis'
import { KINDS } from './checkInKinds'
import { recipeFor, workoutFor } from './content/checkInSeeds'
import { recommendationFor, rowsOf, summaryOf, targetOn } from './checkIns'
import { DAY, dayOf, HOUR, startOfDay, state, type Call } from './frame'
import { brings, ordersWith, whenOrderMoves, type StoredOrder } from './orders'
import { people, type Person } from './people'
import { drawing, picture, type Ground } from './pictureAddress'
import { feelings, PLAN_DAYS, plans, type StoredPlan } from './plans'
import { lossBetween, recordsOf, weightAdvice, weightOf } from './scale'

// How a plan goes: everything follows from what its person has recorded, and from the clock.

const SMALLEST = 105

/** What is sold with a plan. */
export const PLAN_GOODS = 98

const phase = (name: string, text: string) => `<div><dt>${name}</dt><dd>${text}</dd></div>`
const step = (name: string, emoji: string, ground: Ground) =>
  `<figure><img src="${picture(emoji, ground, [420, 218])}" alt="" width="420" height="218"><figcaption>${name}</figcaption></figure>`

/**
 * The numbers of days are written out in this text, so a change of PLAN_DAYS has to be made here
 * as well.
 */
export const PLAN_TEXT = `<h3>5+15减脂方案是什么</h3>
<p><img src="${drawing('plan-days')}" alt="一共20天" width="666" height="26"></p>
<dl>${phase('前5天 调整期', '少糖少油，肠胃慢慢适应')}${phase('后15天 燃脂期', '吃够蛋白质，每天动40分钟')}</dl>
<h3>每天要做的事</h3>
<div>${step('早上空腹上秤', 'body-fat-scale', 'sky')}${step('照着食谱吃', 'bento-box', 'peach')}${step('动满40分钟', 'running-shoe', 'mint')}</div>
<p>吃完记一笔，饮水2000毫升以上，23点前睡觉。</p>
<h3>开始之前</h3>
<p>方案创建后，从第二天零点开始计算。第21天早上再上一次秤，方案就完成了。</p>
<p>孕期、哺乳期、18岁以下，或者正在服药的朋友，请先问过医生。方案进行中身体不舒服，请停下来休息。</p>`

/** From 1 on; the day after the last one still waits for the last weigh-in and the last night. */
const dayNumber = ({ start_at }: StoredPlan, moment = Date.now()) => Math.floor((moment - start_at) / DAY) + 1

/**
 * Aims at the middle of the day, far from either midnight: day 1 is start_at plus half a DAY,
 * which falls on the date the plan begins.
 */
const dateOf = ({ start_at }: StoredPlan, day: number) => dayOf(start_at + (day - 0.5) * DAY)

/** The plan's weigh-ins, with that of the morning after its last day. */
function readingsOf(c: Call, person: Person, plan: StoredPlan) {
  // A stopped plan takes no weigh-in after the moment it was stopped; the others get one more day
  // for the closing one.
  const end = plan.is_stopped ? plan.end_at : plan.end_at + DAY
  // Keeps the order of recordsOf, which has to be oldest first: results takes the first reading as
  // before and the last as after.
  return recordsOf(c, person).filter(({ created_at }) => created_at >= plan.start_at && created_at < end)
}

const isWeighed = (c: Call, person: Person, plan: StoredPlan, day: number) =>
  readingsOf(c, person, plan).some(({ created_at }) => dayNumber(plan, created_at) === day)

/** The night after a day is recorded in the morning. */
const isSlept = (c: Call, person: Person, plan: StoredPlan, day: number) =>
  Boolean(summaryOf(c, person, dateOf(plan, day + 1)).is_sleep)

const AFTER = PLAN_DAYS + 1
/**
 * These are places in STATES, and they are also sent out as status ids, so both lists must keep
 * the same order.
 */
const [TO_COME, RUNNING, FINISHED, STOPPED] = [0, 1, 2, 3]
export const STATES = ['未开始', '进行中', '已完成', '已终止']

export function planState(c: Call, person: Person, plan: StoredPlan) {
  if (plan.is_stopped) return STOPPED
  // On the afternoon before the start the difference is a negative part of a day, floor makes it
  // -1, and the day is 0: still to come.
  const day = dayNumber(plan)
  if (day < 1) return TO_COME
  if (day <= PLAN_DAYS) return RUNNING
  // With 20 days, day 21 stays running until both the weigh-in and the night of day 20 are there.
  // From day 22 on the plan is finished, with or without them.
  const isWhole = isWeighed(c, person, plan, AFTER) && isSlept(c, person, plan, PLAN_DAYS)
  return day === AFTER && !isWhole ? RUNNING : FINISHED
}

/** When a plan came to its end: with the last weigh-in and night, or else once the day for them was over. */
export function finishedAt(c: Call, person: Person, plan: StoredPlan) {
  if (planState(c, person, plan) !== FINISHED) return undefined
  const last = readingsOf(c, person, plan).find(({ created_at }) => dayNumber(plan, created_at) === AFTER)
  // The time of the weigh-in counts even if the night was recorded later. If either is missing,
  // the end is the midnight that closes the extra day.
  return last && isSlept(c, person, plan, PLAN_DAYS) ? last.created_at : plan.end_at + DAY
}

export const plansOf = (c: Call, { id }: Person) => state(c, plans).filter(({ user_id }) => user_id === id)

/** Where the plan can still be changed by what one does today. */
export const isOpen = (c: Call, person: Person, plan: StoredPlan) =>
  [TO_COME, RUNNING].includes(planState(c, person, plan))

/**
 * Creating a plan is refused while one is open, so the first one found is the one that counts.
 */
export const openPlan = (c: Call, person: Person) => plansOf(c, person).find(plan => isOpen(c, person, plan))

/**
 * Call it only for an open plan, since it overwrites end_at. Before the first day the new end lies
 * ahead of start_at, which is how isUsed knows that the order is free again.
 */
export function stopPlan(plan: StoredPlan) {
  plan.is_stopped = true
  plan.end_at = Date.now()
}

/** Each order is good for one plan; one that was stopped before its first day doesn't count. */
export const isUsed = (c: Call, order_sn: string) =>
  state(c, plans).some(plan => plan.order_sn === order_sn && plan.end_at > plan.start_at)

export const unusedOrder = (c: Call, { id }: Person) =>
  ordersWith(c, id, PLAN_GOODS).find(({ order_sn }) => !isUsed(c, order_sn))

/** Who has got his money back for what a plan came with follows it no longer. */
export function endPlan(c: Call, order: StoredOrder) {
  // As long as the order still brings the goods there is nothing to end.
  if (brings(order, PLAN_GOODS)) return
  const person = state(c, people).find(({ id }) => id === order.user_id)
  const plan = person && openPlan(c, person)
  // A plan that rests on another order goes on. Without a person or an open plan the left side is
  // undefined and nothing is stopped.
  if (plan?.order_sn === order.order_sn) stopPlan(plan)
}

// Runs when this module is loaded; until something imports it, endPlan isn't registered.
whenOrderMoves('plans', endPlan)

/** Why somebody can't have a plan; nothing when he can. */
export function planObstacle(c: Call, person: Person) {
  // The first obstacle found is the one told, so missing data comes before limits that are checked
  // against it. Somebody exactly at SMALLEST or OF_AGE passes, and without any weight advice
  // nobody counts as too thin.
  const profile = profileOf(c, person)
  if (!profile?.height) return 'no_height'
  if (!profile.birthday) return 'no_birthday'
  if (profile.height < SMALLEST) return 'no_enough_height'
  if (Number(ageOf(profile)) < OF_AGE) return 'no_enough_age'
  if (weightAdvice(c, person)?.isThin) return 'no_enough_weight'
  return undefined
}

function runningStatus(c: Call, person: Person, plan: StoredPlan): PlanStatus {
  const day = dayNumber(plan)
  const isRunning = planState(c, person, plan) === RUNNING
  // The start is given in seconds here, while planDetail gives milliseconds under the same name.
  // Before the first day isRunning is false, and spreading false adds none of the daily fields.
  return {
    status: isRunning ? 'exist_doing_scale_fat_reduction_plan' : 'exist_no_start_scale_fat_reduction_plan',
    scale_fat_reduction_plan_id: plan.id,
    good_id: PLAN_GOODS,
    config: PLAN_TEXT,
    scale_fat_reduction_plan_start_at: plan.start_at / 1000,
    ...(isRunning && {
      is_first_weight: readingsOf(c, person, plan).length > 0,
      is_today_weight: isWeighed(c, person, plan, day),
      is_21th_day: day === AFTER,
      is_20th_day_sleep: isSlept(c, person, plan, PLAN_DAYS),
    }),
  }
}

/** How far somebody is on the way to a plan. */
export function planSummary(c: Call, person: Person): PlanStatus {
  const obstacle = planObstacle(c, person)
  // Who has become too thin on the way still sees his plan, and can stop it.
  const plan = !obstacle || obstacle === 'no_enough_weight' ? openPlan(c, person) : undefined
  // An open plan goes before everything else, so its order or a low weight no longer decides the
  // status.
  if (plan) return runningStatus(c, person, plan)
  const status = obstacle ?? (unusedOrder(c, person) ? 'exist_goods' : 'no_goods')
  return { status, scale_fat_reduction_plan_id: '', good_id: PLAN_GOODS, config: PLAN_TEXT }
}

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)
/**
 * To one decimal: 7, 8 and 8 give 7.7. An empty list gives 0 instead of a division by zero.
 */
const average = (values: number[]) => (values.length ? Math.round((sum(values) / values.length) * 10) / 10 : 0)
const rounded = (value: number) => Math.round(value * 100) / 100

/**
 * One day of the plan, with the night that followed it in place of the night before.
 */
interface LivedDay extends DaySummary {
  day: number
  midnight: number
  isRecorded: boolean
  waterTarget: number
}

/** The plan's days until today. */
function livedDays(c: Call, person: Person, plan: StoredPlan): LivedDay[] {
  // The last millisecond before end_at still belongs to the last day; end_at itself would already
  // count as the next. For a plan stopped before its start the number of days comes out as 0.
  const end = Math.min(Date.now(), plan.end_at - 1)
  const days = Math.max(0, Math.min(PLAN_DAYS, dayNumber(plan, end)))
  // One date more than there are days, because each day takes its night from the next summary. On
  // day 3 four dates are read and three days returned.
  const dates = Array.from({ length: days + 1 }, (_, place) => dateOf(plan, place + 1))
  const summaries = dates.map(date => summaryOf(c, person, date))
  return summaries.slice(0, -1).map((summary, place) => {
    const date = dates[place]!
    // This is_sleep is the night recorded on the day itself. It shows that something was recorded
    // that day, while the value returned below is that of the following night.
    const { is_history, is_food_sport_clock, already_total_water, is_mood, is_sleep } = summary
    // The night after it is recorded on the next morning.
    const night = summaries[place + 1]!
    // The night's fields must come after the spread, or the summary's own would win.
    return {
      ...summary,
      sleep: night.sleep,
      is_sleep: night.is_sleep,
      day: place + 1,
      midnight: startOfDay(date),
      isRecorded: Boolean(is_history || is_food_sport_clock || already_total_water || is_mood || is_sleep),
      waterTarget: targetOn(c, person, date),
    }
  })
}

/** Days without a gap until the last; one that wasn't lived to its end breaks nothing. */
function streakOf(days: LivedDay[], isFinished: boolean) {
  const until = isFinished || days.at(-1)?.isRecorded ? days : days.slice(0, -1)
  // Counts what follows the last gap: recorded, gap, recorded, recorded gives 4 - 1 - 1 = 2.
  // Without a gap the index is -1 and the whole length counts; an empty list gives 0.
  return until.length - 1 - until.findLastIndex(({ isRecorded }) => !isRecorded)
}

function results(c: Call, person: Person, plan: StoredPlan, days: LivedDay[]) {
  const readings = readingsOf(c, person, plan)
  // One weigh-in makes only a before. The latest then falls back to it, so the loss is taken
  // between a reading and itself.
  const [before, after] = [readings[0], readings.length > 1 ? readings.at(-1) : undefined]
  const weight = (record?: { weight?: string | number }) => Number(record?.weight ?? 0)
  const latest = after ?? before
  const lost = before && latest ? lossBetween(before, latest) : { less_weight: 0, less_fat: 0 }
  return {
    readings,
    total_clock_days: days.filter(({ isRecorded }) => isRecorded).length,
    continuity_clock_days: streakOf(days, planState(c, person, plan) === FINISHED),
    fat_reduction_before_weight: weight(before),
    fat_reduction_behind_weight: weight(latest),
    // Who has put on weight has lost none.
    fat_reduction_weight: Math.max(0, lost.less_weight),
    body_fat_reduce: Math.max(0, lost.less_fat),
    fat_reduction_before_weight_list: before ?? ('' as const),
    fat_reduction_behind_weight_list: after ?? ('' as const),
  }
}

/** What a list says of a plan. */
export function planRow(c: Call, person: Person, plan: StoredPlan): PlanRow {
  const status = planState(c, person, plan)
  const { fat_reduction_before_weight, fat_reduction_weight, total_clock_days, continuity_clock_days } = results(
    c,
    person,
    plan,
    livedDays(c, person, plan),
  )
  // The shown end is the last millisecond of the last day, not the midnight after it. A plan
  // stopped before it began would end ahead of its start, so the start is shown instead.
  return {
    id: plan.id,
    status,
    status_name: STATES[status]!,
    start_at: plan.start_at,
    end_at: Math.max(plan.start_at, plan.end_at - 1),
    fat_reduction_before_weight,
    fat_reduction_weight,
    total_clock_days,
    continuity_clock_days,
  }
}

const SHORT_NIGHT = 6

/**
 * The value is a length of time in the unit of HOUR, though its name sounds like a yes or no.
 */
const hoursOf = ({ is_sleep }: LivedDay) => is_sleep / HOUR
const isShort = (day: LivedDay) => hoursOf(day) < SHORT_NIGHT
/**
 * Late means after 23:00 of the day itself, so half past midnight counts too, at 24.5 hours.
 * Without a bedtime the number is NaN, the comparison fails and the night isn't late.
 */
const isLate = ({ sleep, midnight }: LivedDay) => Number(sleep?.sleep_time) > midnight + (23 / 24) * DAY

const NUTRIENTS = {
  calorie: ['inc_burn_calorie', 'recommend_calorie'],
  protein: ['inc_protein', 'recommend_protein'],
  fat: ['inc_fat', 'recommend_fat'],
  carbohydrate: ['inc_carbohydrate', 'recommend_carbs'],
} as const

const isOver = (nutrient: Nutrient) => (day: LivedDay) => {
  const [eaten, wanted] = NUTRIENTS[nutrient]
  // The limit is a factor of the recommended amount. A day exactly on it is not over, just as one
  // exactly on the lower limit isn't under.
  return day[eaten] > day[wanted] * RIGHT[nutrient].tooMuch
}

const isUnder = (nutrient: Nutrient) => (day: LivedDay) => {
  const [eaten, wanted] = NUTRIENTS[nutrient]
  return day[eaten] < day[wanted] * RIGHT[nutrient].enough
}

interface Kinds {
  eaten: LivedDay[]
  drunk: LivedDay[]
  slept: LivedDay[]
}

/** In per cent of all days of a plan, so that they can be told as days. */
const share = (days: LivedDay[]) => Math.round((days.length / PLAN_DAYS) * 100)

/**
 * The share of right days is what remains of the recorded ones, so the three add up. Of 20 days, 8
 * with food, 2 of them under and 1 over, give 40 - 10 - 5 = 25.
 */
function healthAnalysis({ eaten, drunk, slept }: Kinds): HealthAnalysis {
  const nutrients = (Object.keys(NUTRIENTS) as Nutrient[]).flatMap(nutrient => {
    const [low, high] = [eaten.filter(isUnder(nutrient)), eaten.filter(isOver(nutrient))]
    return [
      [`${nutrient}_precent`, share(eaten) - share(low) - share(high)],
      [`low_${nutrient}_precent`, share(low)],
      [`high_${nutrient}_precent`, share(high)],
    ]
  })
  // An empty list has length 0, and spreading 0 adds no field, so the key is absent rather than
  // zero.
  return {
    ...Object.fromEntries(nutrients),
    // Of what nobody has recorded nothing can be said.
    ...(drunk.length && { water_average: Math.round(average(drunk.map(day => day.already_total_water))) }),
    ...(slept.length && {
      sleep_time_precent: share(slept.filter(isLate)),
      sleep_duration_precent: share(slept.filter(isShort)),
    }),
  }
}

/** What was written and what the scale said, the latest day first. */
function timeline(c: Call, plan: StoredPlan, readings: ReturnType<typeof readingsOf>): FeelingDay[] {
  const days = new Map<string, ShownFeeling[]>()
  const add = (moment: number, line: ShownFeeling) => {
    const day = dayOf(moment)
    days.set(day, [...(days.get(day) ?? []), line])
  }
  // Weigh-ins are added before the feelings, so they stand first within their day.
  for (const [place, { id, created_at, weight }] of readings.entries()) {
    const jin = (kg: number) => rounded(kg * 2)
    // Compared with the first weigh-in, in jin: from 60 to 58.35 kg is 120 - 116.7 = 3.3. The
    // first reading itself, or a gain, gets no such addition.
    const lost = jin(Number(readings[0]!.weight) - Number(weight))
    const also = place && lost > 0 ? `，比第一天轻了${lost}斤` : ''
    // The id is negated to keep it apart from the feelings in the same list: weigh-in 7 becomes -7
    // beside feeling 7. The strong mark is what the story's diary filters by.
    add(created_at, { id: -id, content: `上秤${jin(Number(weight))}斤${also}`, strong: 'true' })
  }
  for (const { id, content, created_at } of state(c, feelings).filter(({ plan_id }) => plan_id === plan.id)) {
    add(created_at, { id, content, strong: 'false' })
  }
  // Sorts by the text of the date, which works as long as dayOf writes the year first and pads its
  // numbers.
  return [...days]
    .sort(([one], [other]) => other.localeCompare(one))
    .map(([day, list]) => ({ record_time: startOfDay(day), list }))
}

/** What a plan asks for, day by day. */
function prescription(c: Call, person: Person, plan: StoredPlan): PlanList['meal_sport_all_list'] {
  // One weight serves the workouts of the whole plan, while the needs behind the recipes are asked
  // for anew at each date.
  const weight = weightOf(c, person, plan.start_at + DAY)
  return Array.from({ length: PLAN_DAYS }, (_, place) => {
    const needs = recommendationFor(c, person, dateOf(plan, place + 1))
    const rows = rowsOf([...recipeFor(place, needs).proposed, ...workoutFor(place, weight)])
    // A kind without any rows stays in with an empty list, so that the ones after it keep their
    // place. The sort works on a copy and leaves KINDS as it is.
    return {
      record_time: plan.start_at + place * DAY,
      // By their numbers: the app finds some of them by their place.
      meal_sport_list: KINDS.toSorted(([one], [other]) => one - other).map(([type]) => ({
        type,
        list: (rows.find(row => row.type === type)?.list ?? []).map(
          ({ food_id, name, picture, quantity, unit = '', burn_calorie }) => ({
            ...(food_id && { food_id }),
            name,
            picture,
            quantity,
            unit,
            burn_calorie,
          }),
        ),
      })),
    }
  })
}

export function planDetail(c: Call, person: Person, plan: StoredPlan): PlanDetail {
  const days = livedDays(c, person, plan)
  // The readings are taken out here so that the spread into data below carries only the figures.
  const { readings, ...numbers } = results(c, person, plan, days)
  const kinds: Kinds = {
    eaten: days.filter(({ inc_burn_calorie }) => inc_burn_calorie),
    drunk: days.filter(({ already_total_water }) => already_total_water),
    slept: days.filter(({ is_sleep }) => is_sleep),
  }
  const { eaten, drunk, slept } = kinds
  // Eating or moving is enough. Burning is averaged over these days but intake only over those
  // with food: 1800 on one of two active days stays 1800, not 900.
  const active = days.filter(day => day.inc_burn_calorie || day.dec_burn_calorie)
  // Each day is measured against its own target, and reaching it exactly is enough.
  const enough = drunk.filter(day => day.already_total_water >= day.waterTarget)
  // The morning after the last day still belongs to it; what is over stays as it ended.
  const latest = Math.min(Date.now(), plan.end_at + (plan.is_stopped ? 0 : DAY) - 1)
  // Shows a single day: today while the plan runs, afterwards the extra day, or the day of
  // stopping for a stopped one.
  const { is_history, is_mood, already_total_water, is_sleep } = summaryOf(c, person, dayOf(latest))
  const [before, after] = plan.photos
  const series = (chosen: LivedDay[], value: (day: LivedDay) => number): Point[] =>
    chosen.map(day => ({ x: day.midnight, y: rounded(value(day)) }))

  // The day is held between 1 and AFTER, so a plan that hasn't begun shows day 1 and one long over
  // stays at the last. The story flag starts at 0 and is set by detailOf.
  const data: PlanData = {
    today: Math.max(1, Math.min(AFTER, dayNumber(plan))),
    scale_fat_reduction_plan_start_at: plan.start_at,
    ...numbers,
    fat_reduction_before_img: before?.url ?? '',
    fat_reduction_behind_img: after?.url ?? '',
    fat_reduction_before_short_img: String(before?.id ?? ''),
    fat_reduction_behind_short_img: String(after?.id ?? ''),
    diet_motion_data: { is_history, is_mood, already_total_water, is_sleep },
    username: person.username,
    user_headimg: person.headimg,
    burn_calorie_average_consume: Math.round(average(active.map(day => day.dec_burn_calorie))),
    burn_calorie_average_intake: Math.round(average(eaten.map(day => day.inc_burn_calorie))),
    burn_calorie_out_of_range: eaten.filter(isOver('calorie')).length,
    water_average_value: Math.round(average(drunk.map(day => day.already_total_water))),
    water_success_range: enough.length,
    water_error_range: drunk.length - enough.length,
    sleep_average_value: average(slept.map(hoursOf)),
    sleep_success_range: slept.filter(day => !isShort(day)).length,
    sleep_error_range: slept.filter(isShort).length,
    is_same_fat_article: 0,
  }
  // For weights the Map keeps one point per midnight, and a later reading of the same day replaces
  // the earlier one. Both calorie series run over the active days, so their points share the same
  // dates, with 0 where nothing was eaten or burnt.
  return {
    data,
    list: {
      meal_sport_all_list: prescription(c, person, plan),
      scale_fat_reduction_plan_today_feel_list: timeline(c, plan, readings),
      // With the last weigh-in, on the morning after.
      weight_analysis: [
        ...new Map(readings.map(({ created_at, weight }) => [startOfDay(dayOf(created_at)), Number(weight)])),
      ].map(([x, y]) => ({ x, y })),
      diet_motion_analysis: {
        calorie_consume: series(active, day => day.dec_burn_calorie),
        calorie_intake: series(active, day => day.inc_burn_calorie),
      },
      water_analysis: series(drunk, day => day.already_total_water),
      sleep_analysis: series(slept, hoursOf),
      health_analysis: healthAnalysis(kinds),
    },
  }
}
