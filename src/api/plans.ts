import { call, NOTHING } from '@/common/call'
import { deleteObj } from '@/common/records'
import type { PagedList } from '@/store/services'
import type { ScaleHistory } from './scale'

/** One plan in a list; weights in kg. */
export interface PlanRow {
  id: number
  /** 0 not started, 1 running, 2 finished, 3 stopped. */
  status: number
  status_name: string
  start_at: number
  end_at: number
  fat_reduction_before_weight: number
  fat_reduction_weight: number
  total_clock_days: number
  continuity_clock_days: number
}

export interface PlanTab {
  id: number
  name: string
}

export interface PlanItem {
  /** Of meals alone. */
  food_id?: number
  name: string
  picture: string
  quantity: number
  unit: string
  burn_calorie: number
}

/** Breakfast, lunch, dinner, the three snacks, sport. */
export interface PlanBlock {
  type: number
  list: PlanItem[]
}

export interface PlanDay {
  record_time: number
  meal_sport_list: PlanBlock[]
}

export interface Feeling {
  id: number
  content: string
  /** "true" for what the server says, "false" for what the person wrote. */
  strong: string
}

export interface FeelingDay {
  record_time: number
  list: Feeling[]
}

export interface Point {
  x: number
  y: number
}

export type Nutrient = 'calorie' | 'protein' | 'fat' | 'carbohydrate'
type Precent = `${'' | 'low_' | 'high_'}${Nutrient}_precent`

/** Shares of the plan's days in per cent. */
export type HealthAnalysis = Record<Precent, number> & {
  water_average?: number
  sleep_time_precent?: number
  sleep_duration_precent?: number
}

/** A weigh-in, or nothing. */
export type PlanReading = ScaleHistory | ''

export interface PlanData {
  today: number
  /** In milliseconds, here and below. */
  scale_fat_reduction_plan_start_at: number
  total_clock_days: number
  continuity_clock_days: number
  fat_reduction_before_weight: number
  fat_reduction_behind_weight: number
  fat_reduction_weight: number
  body_fat_reduce: number
  fat_reduction_before_weight_list: PlanReading
  fat_reduction_behind_weight_list: PlanReading
  fat_reduction_before_img: string
  fat_reduction_behind_img: string
  /** What a form sends to name the same photo. */
  fat_reduction_before_short_img: string
  fat_reduction_behind_short_img: string
  diet_motion_data: { is_history: number; is_mood: string; already_total_water: number; is_sleep: number }
  username: string
  user_headimg: string
  burn_calorie_average_consume: number
  burn_calorie_average_intake: number
  burn_calorie_out_of_range: number
  water_average_value: number
  water_success_range: number
  water_error_range: number
  sleep_average_value: number
  sleep_success_range: number
  sleep_error_range: number
  is_same_fat_article: number
  /** Opens the report to whoever gets it with a link; only the plan's owner is told. */
  ticket?: string
  label?: string[]
}

export interface PlanList {
  meal_sport_all_list: PlanDay[]
  scale_fat_reduction_plan_today_feel_list: FeelingDay[]
  weight_analysis: Point[]
  diet_motion_analysis: { calorie_consume: Point[]; calorie_intake: Point[] }
  water_analysis: Point[]
  sleep_analysis: Point[]
  health_analysis: HealthAnalysis
}

export interface PlanDetail {
  data: PlanData
  list: PlanList
}

const PLAN = '/api/scale/fat/reduction/plan'
/** The screens say themselves what went wrong. */
const quiet = { quiet: true }
const saving = { quiet: true, isLoading: true }

export const getPlanNotice = () =>
  call<{ data?: string }>('GET', `${PLAN}/get/config/desc`).then(({ data = '' }) => data)

export const createPlan = (order_sn?: string) =>
  call('POST', `${PLAN}/create`, order_sn ? { order_sn } : undefined, saving)

export const getPlans = (page: number, status?: number, user_id?: number | string) =>
  call<{ list: PagedList<PlanRow>; data: { status: PlanTab[] } }>(
    'GET',
    `${PLAN}/list`,
    deleteObj({ page, status, user_id }),
  )

export const stopPlan = (id: number) => call('GET', `${PLAN}/stop`, { id }, saving)

/** Whose plan it is, where it isn't one's own, and which days the report is to cover. */
export type PlanQuery = Partial<Record<'user_id' | 'day' | 'day_start_time' | 'day_end_time', string>>

/** Of a plan whose days or diary don't come along, the rest is shown. */
function withLists({ data, list }: Partial<PlanDetail>) {
  if (!data) throw NOTHING
  const all = { meal_sport_all_list: [], scale_fat_reduction_plan_today_feel_list: [], ...list } as PlanList
  return { data, list: all }
}

export const getPlan = (id: number | string, query: PlanQuery = {}) =>
  call<Partial<PlanDetail>>('GET', `${PLAN}/detail/${encodeURIComponent(id)}`, deleteObj({ ...query }), quiet).then(
    withLists,
  )

export const getSharedPlan = (id: string, ticket?: string) =>
  call<Partial<PlanDetail>>('GET', `${PLAN}/share/detail/${encodeURIComponent(id)}`, deleteObj({ ticket }), quiet).then(
    withLists,
  )

export const addFeeling = (content: string, fat_reduction_plan_id: string) =>
  call('POST', `${PLAN}/today/feel`, { content, fat_reduction_plan_id }, saving)

export const changeFeeling = (id: number, content: string) =>
  call('PUT', `${PLAN}/today/feel/${id}`, { id, content }, saving)

export const deleteFeeling = (id: number) => call('DELETE', `${PLAN}/today/feel/${id}`, undefined, saving)

/** 1 the photo from before, 2 the one from after. */
export const savePlanPhoto = (img_use_type: 1 | 2, image: number, id: string) =>
  call('POST', `${PLAN}/upload/image`, { img_use_type, image, id }, saving)

export const publishPlan = (id: string) =>
  call('POST', `${PLAN}/same/fat/article`, { id, type: 2 }, { isLoading: true })
