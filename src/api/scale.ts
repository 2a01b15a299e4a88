import { call } from '@/common/call'
import type { IndicatorFields, ScaleRecord } from '@/rules/bodyData'

/** Weights of the profile are in jin, as its rulers show them; everything else speaks of kilograms. */
export interface BodyProfile {
  id: number
  username: string
  headimg: string
  /** 1 male, 2 female; 0 not given. */
  sex: number
  birthday: string
  age: number | ''
  /** In cm. */
  height: number | ''
  initial_weight: number | ''
  goal_weight: number | ''
  province_id: number | ''
  city_id: number | ''
  province: string
  city: string
}

export const getBodyProfile = (quiet = false) =>
  call<{ data: BodyProfile }>('GET', '/api/scale/users', undefined, { quiet }).then(answer => answer.data)

export interface ProfileForm {
  sex: number
  /** Milliseconds at the beginning of the day. */
  birthday: number
  height: number
  initial_weight: number
  goal_weight: number
  province_id: number
  city_id: number
}

export const saveBodyProfile = (form: ProfileForm) =>
  call('POST', '/api/scale/refine/information', form, { isLoading: true })

export interface CampStatus {
  is_perfect?: number
  /** The health questionnaire is done. */
  is_question?: number
  /** Its answers can be read back. */
  is_answer?: number
}

export const getCampStatus = () =>
  call<{ data?: CampStatus }>('GET', '/api/scale/activity/user/status').then(({ data = {} }) => data)

/** How far the person is on the way to a plan, or with it. */
export interface PlanStatus {
  status: string
  /** Of the plan that is to come or running; else empty. */
  scale_fat_reduction_plan_id: number | ''
  /** The goods that a plan comes with. */
  good_id: number
  /** What the plan is, as HTML. */
  config: string
  /** In seconds. */
  scale_fat_reduction_plan_start_at?: number
  /** What a running plan still waits for. */
  is_first_weight?: boolean
  is_today_weight?: boolean
  is_21th_day?: boolean
  is_20th_day_sleep?: boolean
}

/** The person's latest reading beside his profile; weights in kg. */
export interface HealthData {
  sex: number
  /** 0 to 6: which figure is drawn. */
  fat_level: number | ''
  fat: number | ''
  /** The grade of `fat`. */
  fat_type: string
  score: number | ''
  latest_weight: number | ''
  initial_weight: number | ''
  goal_weight: number | ''
  height: number | ''
  bmi: number | ''
  moisture: number | ''
  age: number | ''
  birthday: string
  username: string
  headimg: string
  /** Days since he joined. */
  join_time: number
  is_show: number
  scale_fat_reduction_plan_arr: PlanStatus
}

/** It holds nothing for whoever has not told anything about himself yet. */
export const getBodySummary = () =>
  call<{ data?: Partial<HealthData> }>('GET', '/api/scale/top/information').then(({ data = {} }) => data)

/** A stored reading with the person as he was that day. */
export interface ScaleHistory extends IndicatorFields {
  id: number
  /** Milliseconds. */
  created_at: number
  impedance: string | number
  /** 1 male, 2 female. */
  sex: number
  age: number
  /** In cm. */
  height: number
  /** Kilograms lost since the reading before; the first one has none. */
  weight_diff?: number
}

const LONGEST_SAVE = 20_000

/** The server knows a record that it has got already, so this save may be given up and tried again. */
export const saveScaleRecord = (record: ScaleRecord, isLoading: boolean) =>
  call<{ data?: ScaleHistory }>('POST', '/api/scale/historys', record, {
    isLoading,
    quiet: true,
    timeout: LONGEST_SAVE,
  }).then(answer => answer.data)

export interface Badge {
  title: string
  style: string
}

/** Badges that were earned since the last time somebody asked. */
export const getNewBadges = () =>
  call<{ list?: Badge[] }>('GET', '/api/badge/get/new/badge').then(answer => answer.list ?? [])

/** What helps to find out why a phone's Bluetooth doesn't open. */
const PHONE_FIELDS = [
  'appVersion',
  'appVersionCode',
  'appWgtVersion',
  'brand',
  'deviceId',
  'deviceModel',
  'devicePixelRatio',
  'deviceType',
  'model',
  'osName',
  'osTheme',
  'osVersion',
  'platform',
  'system',
  'ua',
  'kitCompileVersion',
  'kitPlatform',
  'kitRuntimeVersion',
  'version',
  'windowBottom',
  'windowHeight',
  'windowTop',
  'windowWidth',
]

/** Tells the makers that the Bluetooth of a phone didn't open; the user hears nothing of it. */
export function recordBlueFail(user_id: string, phone: Record<string, unknown>, failure: { errMsg: string }) {
  const data = Object.fromEntries(PHONE_FIELDS.map(field => [field, phone[field] ?? '']))
  const record = { user_id, data: JSON.stringify(data), msg_data: JSON.stringify(failure) }
  call('POST', '/api/scale/add/log/record', record, { quiet: true }).catch(() => undefined)
}
