import type { EntranceFlags } from '@/api/health'
import type { HealthAnalysis, Nutrient, PlanData, PlanList, Point } from '@/api/plans'
import type { PlanStatus } from '@/api/scale'
import { saysNo } from './answers'
import { DAY, HOUR, inChina, twoDigits } from './time'

/** What a tap on the plan button does, by the plan status of the body summary. */
export type PlanStep =
  { open: string; query?: Record<string, unknown>; creates?: boolean } | { say: string } | { ask: 'order' } | undefined

export function planStep(status: string | undefined, planId?: number | string): PlanStep {
  switch (status) {
    // Of whom the server knows nothing yet, it doesn't know the height either.
    case undefined:
    case 'no_height':
    case 'no_birthday':
      return { open: '/health/improve-info' }
    case 'exist_no_start_scale_fat_reduction_plan':
      return { open: '/subPackages/fat-plan/noStart' }
    case 'no_enough_height':
    case 'no_enough_age':
      return { say: '未成年人或身高不足105cm的用户请咨询营养师' }
    case 'no_enough_weight':
      return { say: '体重偏低，不适合减脂，请咨询医生' }
    case 'exist_doing_scale_fat_reduction_plan':
      return planId ? { open: '/subPackages/fat-plan/detail', query: { id: planId } } : undefined
    case 'no_goods':
      return { ask: 'order' }
    case 'exist_goods':
      return { open: '/subPackages/fat-plan/createFat', query: { id: planId }, creates: true }
  }
}

/** The order number that unlocks a plan has exactly 20 characters, however it was spaced. */
export const orderNumber = (typed: string) => typed.replace(/\s/g, '')

export const isOrderNumber = (typed: string) => orderNumber(typed).length === 20

const ENTRIES = [
  { key: 'ai_entrance_button', title: 'Tazu', route: '/subPackages/health-aide/health-aide' },
  { key: 'tongue_diagnosis_entrance_button', title: '舌诊', route: '/subPackages/tongue/start' },
  { key: 'evaluation_entrance_button', title: '趣味测评', route: '/subPackages/examination/index' },
  { key: 'body_circumference_entrance_button', title: '体围尺', route: '/subPackages/body-round/index' },
] as const

export const shownEntries = (flags: EntranceFlags) => ENTRIES.filter(({ key }) => flags[key] === 1)

export interface PlanCell {
  /** Of the plan's day, from 0; outside the plan less than 0, or the number of its days and more. */
  id: number
  /** Of the month. */
  day: number
}

/** The weeks from Sunday to Saturday that hold a plan. */
export function planWeeks(start: number, days: number): PlanCell[][] {
  const first = inChina(start).getUTCDay()
  const weeks = Math.ceil((first + days) / 7)
  return Array.from({ length: weeks }, (_, week) =>
    Array.from({ length: 7 }, (_, column) => {
      const id = week * 7 + column - first
      return { id, day: inChina(start + id * DAY).getUTCDate() }
    }),
  )
}

/** Milliseconds in hours with one decimal, rounded up. */
export const hoursUp = (time = 0) => Math.ceil((time / HOUR) * 10) / 10

export interface PlanReminder {
  text: string[]
  button: string
  opens: string
  /** It can be put off. */
  isOptional?: boolean
}

const WEIGH_IN = '/health/fat-scale/body-data/auto-link'
const LAST_STEP = '距离晚完成5+15减脂方案还差最后一步啦！'

export const FIRST_WEIGH_IN: PlanReminder = { text: ['请先完成上秤打卡！'], button: '去上秤', opens: WEIGH_IN }

/** What a running plan still waits for today. Flags that the server leaves out ask for nothing. */
export function planReminder(plan: Partial<PlanStatus>): PlanReminder | undefined {
  const lacksWeight = saysNo(plan.is_today_weight)
  const lacksSleep = saysNo(plan.is_20th_day_sleep)
  if (plan.is_21th_day && lacksWeight && lacksSleep) {
    return { text: [LAST_STEP, '请先完成上秤打卡以及睡眠打卡'], button: '去打卡', opens: '/health/clock/record' }
  }
  if (plan.is_21th_day && lacksWeight)
    return { text: [LAST_STEP, '请先完成上秤打卡'], button: '去打卡', opens: WEIGH_IN }
  if (plan.is_21th_day && lacksSleep) {
    return { text: [LAST_STEP, '请先完成睡眠打卡'], button: '去打卡', opens: '/health/clock/sleep' }
  }
  if (lacksWeight) return { text: ['今日未完成上秤打卡哦！'], button: '去上秤', opens: WEIGH_IN, isOptional: true }
  return undefined
}

const PLAN_DAYS = 20

type Readings = Pick<PlanData, 'fat_reduction_before_weight_list' | 'fat_reduction_behind_weight_list'>

/** Whether somebody has stood on his scale in a plan. */
export const hasReading = (plan: Readings) =>
  [plan.fat_reduction_before_weight_list, plan.fat_reduction_behind_weight_list].some(record => record && record.id)

/** Per cent of a plan's days. */
export const planShare = (days: number) => Math.min(100, Math.round((100 * days) / PLAN_DAYS))

export type SeriesKey = 'weight_analysis' | 'diet_motion_analysis' | 'water_analysis' | 'sleep_analysis'

const UNITS: Record<SeriesKey, string> = {
  weight_analysis: '斤',
  diet_motion_analysis: 'kcal',
  water_analysis: 'ml',
  sleep_analysis: 'h',
}

export interface PlanChart {
  categories: string[]
  lines: number[][]
  unit: string
  /** Where the value axis begins. */
  from: number
}

/** The points of a plan's chart; nothing where there are none. */
export function planChart(series: PlanList[SeriesKey] | undefined, dataKey: SeriesKey, valueKey: 'y' = 'y') {
  const lists: Point[][] = !series
    ? []
    : Array.isArray(series)
      ? [series]
      : [series.calorie_consume ?? [], series.calorie_intake ?? []]
  const days = lists.find(list => list.length)
  if (!days) return undefined
  const lowest = Math.min(...lists.flat().map(point => point[valueKey]))
  const chart: PlanChart = {
    categories: days.map(({ x }) => (x ? twoDigits(inChina(x).getUTCDate()) : '')),
    lines: lists.map(list => list.map(point => point[valueKey])),
    unit: UNITS[dataKey],
    from: lowest || 0,
  }
  return chart
}

/** A share of the plan's days as days. */
const daysOf = (precent = 0) => Math.round((precent * PLAN_DAYS) / 100)

export interface Advice {
  head: string
  text: string
}

/** What the report says about water. */
export function waterAdvice(average?: number | ''): Advice | undefined {
  if (average === undefined) return undefined
  const water = average || 0
  return water < 2000
    ? {
        head: '饮水（日饮水量＜2000ml）',
        text: `您平均日饮水量 ${water} ml，要学会倾听身体口渴的信号，建议小口多次有规律饮水，每日2000ml以上。`,
      }
    : {
        head: '饮水（日饮水量≥2000ml）',
        text: `您平均日饮水量 ${water} ml，非常棒！充足的水分，更好促进机体代谢、助力燃脂。请继续保持哦。`,
      }
}

const MANY = 30
const LATE =
  '23点到凌晨2点是身体脂肪高代谢环境，晚睡会影响到瘦素分泌，导致新陈代谢速度下降，增加肥胖几率；建议在这之前入睡哦。'

/** What the report says about sleep: of late nights, of short ones and of both together. */
export function sleepAdvice({ sleep_time_precent: late, sleep_duration_precent: short }: HealthAnalysis): Advice[] {
  const advice: Advice[] = []
  if (Number(late) >= MANY) {
    advice.push({
      head: '睡眠（入睡时间晚于23点的天数占比≥30%）',
      text: `20天中您有70%的时间能保证每天至少6小时的睡眠时长，非常棒！但有${daysOf(late)}天23点后睡觉，${LATE}`,
    })
  }
  if (Number(short) >= MANY) {
    advice.push({
      head: '睡眠（睡眠时长小于6小时的天数占比≥30%）',
      text: `20天中您有70%的时间能保证23点前睡觉，非常棒！但有${daysOf(short)}天睡眠时长不到6小时，睡的过少会影响夜间脂肪代谢，每天保证6-8个小时的高质量睡眠，可以恢复身体机能，在白天美出新高度哦~`,
    })
  }
  if (late === undefined || short === undefined) return advice
  return [
    ...advice,
    late + short >= MANY
      ? {
          head: '睡眠（入睡时间晚于23点的天数+睡眠时长小于6小时的天数占比≥30%）',
          text: `20天中您有${daysOf(late)}天23点后睡觉，${daysOf(short)}天睡眠时长小于6小时。睡眠不足是减脂路上拦路虎。\n${LATE}`,
        }
      : {
          head: '睡眠（入睡时间晚于23点的天数+睡眠时长小于6小时的天数占比＜30%）',
          text: '20天中您有70%的时间都能保证23点前睡觉，并且有6-8小时的睡眠时间，为您点赞！继续保持，健康加倍！',
        },
  ]
}

const NUTRIENTS: [nutrient: Nutrient, name: string][] = [
  ['calorie', '能量'],
  ['protein', '蛋白质'],
  ['fat', '脂肪'],
  ['carbohydrate', '碳水化合物'],
]

/** How often each nutrient was right, too little and too much. */
export const nutrientShares = (analysis: HealthAnalysis) =>
  NUTRIENTS.map(([nutrient, name]) => ({
    nutrient,
    name,
    right: analysis[`${nutrient}_precent`] || 0,
    low: analysis[`low_${nutrient}_precent`] || 0,
    high: analysis[`high_${nutrient}_precent`] || 0,
  }))
