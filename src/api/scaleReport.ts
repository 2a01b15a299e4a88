import { call } from '@/common/call'
import { completed } from '@/common/records'
import { zbList, type IndicatorBarName } from '@/rules/scaleReport'

export interface ReportIndicator {
  value: number
  name: string
  /** "kg" marks a mass, which people read in jin. */
  unit: string
  /** The names of three grades, the person's own among them. */
  level_desc: string[]
  /** Which of the three it is. */
  level_num: number
  /** What to make of it. */
  text: string
  /** The lower end, the two bounds between the grades, the upper end. */
  arr_range: number[]
}

interface Findings {
  id: number
  /** Such as "2026-12-23 07:32". */
  record_date: string
  score: number
  /** The grade of `score`. */
  score_lev: string
  /** Kilograms lost since the reading before; the first one has none. */
  weight_diff: number
  /** Its share of the weight. */
  bone: { value: number; unit: string }
  // Kilograms; what is to be lost is negative.
  best_weight: number
  weight_control: number
  fatamount: number
  fatamount_control: number
  muscleamount: number
  moistureamount: number
  proteinamount: number
  boneamount: number
  /** All that isn't fat. */
  ffm: number
  totalmuscleamount_control: number
  /** Percent. */
  subcutis_fat_rate: number
  bodyage: number
  /** Kilocalories a day. */
  total_burn_energy: number
  /** How fat the person is, 0 thin to 5: by BMI and by body fat. */
  bmi_grade: number
  pbf_grade: number
  /** 0 to 8, place in `diagnosisList`. */
  body_type: number
  /** What is to be said about nutrition, weight and fat. */
  all_appraise: { level: string; name: string }[][]
}

/** The server's report of a reading. Older scales measure less, and without a reading there is nothing in it. */
export type MeasurementReport = Partial<Findings & Record<IndicatorBarName, ReportIndicator>>

/** Without grades there is a value, but nothing to compare it with. */
const whole = (indicator: ReportIndicator) => completed(indicator, { level_desc: [], arr_range: [] })

/** Of the latest reading of the person who is logged in. */
export const getMeasurementReport = () =>
  call<{ data?: MeasurementReport }>('GET', '/api/scale/measure/reports', undefined, { isLoading: true }).then(
    ({ data = {} }) => {
      for (const name of zbList) if (data[name]) data[name] = whole(data[name])
      return data
    },
  )
