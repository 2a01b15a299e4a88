/*
 * Turns weigh-in records into rows of ready-made text for a poster, and works out from them what
 * the poster says besides. comparedRows and latestRows both walk ROWS but round and fill gaps
 * differently. totals then reads the numbers back out of such rows by their type, so a value has
 * to stay parseable as a number. The rest picks a grade's colour and checks the order of two
 * picked weigh-ins.
 */
import type { ShownRecord } from '@/api/posters'
import { daysBetween } from './time'

export interface PosterRow {
  title: string
  value: string
  /** The grade. */
  label: string
  /** Names the indicator to its analysis; the first row has none. */
  type?: number
  hideLabel?: boolean
}

type Field =
  | 'weight'
  | 'bmi'
  | 'fatamount'
  | 'fat'
  | 'visceralfat'
  | 'protein'
  | 'totalmuscle'
  | 'muscle'
  | 'moisture'
  | 'mbr'
  | 'bodyage'

/**
 * The order here is the order on the poster. totals looks up types 1 and 3, so those two must keep
 * their numbers.
 */
const ROWS: [field: Field, title: string, type: number][] = [
  ['weight', '体重(斤)', 1],
  ['bmi', 'BMI', 2],
  ['fatamount', '体脂(斤)', 3],
  ['fat', '体脂率(%)', 4],
  ['visceralfat', '内脏脂肪指数', 6],
  ['protein', '蛋白质率(%)', 7],
  ['totalmuscle', '肌肉率(%)', 8],
  ['muscle', '骨骼肌(%)', 9],
  ['moisture', '水分比率(%)', 10],
  ['mbr', '基础代谢', 11],
  ['bodyage', '身体年龄', 12],
]
/**
 * Doubled before they are shown, since a jin is half a kilogram: 60.2 becomes 120.4.
 */
const IN_JIN: Field[] = ['weight', 'fatamount']

/**
 * A missing value or the number 0 gives an empty text, not 0.0.
 */
const tenths = (value: unknown, factor = 1) => (value ? (Number(value) * factor).toFixed(1) : '')
const asSent = (value: unknown) => (Number(value) ? String(value) : '')

/** The rows of two weigh-ins beside each other: what has no grade says so. */
export const comparedRows = (record: ShownRecord): PosterRow[] => [
  { title: '肥胖等级', value: record.fat_grade_type || '--', label: '', hideLabel: true },
  ...ROWS.filter(([field]) => field !== 'bodyage').map(([field, title, type]) => ({
    title,
    type,
    value: IN_JIN.includes(field)
      ? tenths(record[field], 2)
      : ['fat', 'muscle'].includes(field)
        ? tenths(record[field])
        : String(record[field] ?? ''),
    label: record[`${field}_type`] || '--',
  })),
]

/**
 * Shown without rounding to a tenth; latestRows leaves them empty when they are zero or no number.
 */
const WHOLE: Field[] = ['visceralfat', 'mbr', 'bodyage']

/** The rows of one weigh-in. */
export const latestRows = (record: ShownRecord): PosterRow[] => [
  { title: '肥胖等级', value: record.fat_grade_type ?? '', label: '', hideLabel: true },
  ...ROWS.map(([field, title, type]) => ({
    title: field === 'mbr' ? '参考基础代谢' : title,
    type,
    value: IN_JIN.includes(field)
      ? tenths(record[field], 2)
      : WHOLE.includes(field)
        ? asSent(record[field])
        : tenths(record[field]),
    label: record[`${field}_type`] ?? '',
  })),
]

const COLOURS: [colour: string, ...grades: string[]][] = [
  ['#CABB4F', '偏重', '偏低', '偏大', '不足'],
  ['#d4522b', '偏高'],
  ['#00D4CF', '正常'],
  ['#02C82D', '优秀', '年轻'],
  ['#13c886', '标准'],
  ['#FF1A1A', '超高'],
]

/**
 * Undefined for a grade that isn't listed, such as the -- of comparedRows.
 */
export const posterColour = (grade: string) => COLOURS.find(([, ...grades]) => grades.includes(grade))?.[0]

const valueOf = (rows: PosterRow[], type: number) => Number(rows.find(row => row.type === type)?.value) || 0

/** What was lost between two weigh-ins, in jin; nothing where it became more. */
export function totals(before: PosterRow[], after: PosterRow[]) {
  // The types are in the order of the names: 3 is fat, 1 is weight. From 150.4 to 141.2 gives 9.2,
  // and no change gives 0.0.
  const [fat, weight] = [3, 1].map(type => valueOf(before, type) - valueOf(after, type)) as [number, number]
  return { fat: fat < 0 ? undefined : fat.toFixed(1), weight: weight < 0 ? undefined : weight.toFixed(1) }
}

export const daysApart = (first: number, last: number) => Math.abs(daysBetween(first, last))

/** Why a picked weigh-in can't stand on its side; empty when it can. */
export function orderTrouble(side: 'before' | 'after', picked: number, other?: number) {
  // With nothing picked on the other side yet, any moment will do. Two equal moments are refused
  // from either side.
  if (!other) return ''
  if (side === 'after') return picked > other ? '' : '选择的结束时间早于开始时间，请重新选择'
  return picked < other ? '' : '选择的开始时间晚于结束时间，请重新选择'
}
