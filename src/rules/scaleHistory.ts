import type { IndicatorFields } from './bodyData'
import { date, daysLater, startOfDay } from './time'

const ROWS = [
  { key: 'weight', name: '体重(斤)', kind: 'jin' },
  { key: 'bmi', name: 'BMI' },
  { key: 'fatamount', name: '体脂(斤)', kind: 'jin' },
  { key: 'fat', name: '体脂率(%)' },
  { key: 'visceralfat', name: '内脏脂肪指数' },
  { key: 'protein', name: '蛋白质率(%)' },
  { key: 'totalmuscle', name: '肌肉率(%)' },
  { key: 'muscle', name: '骨骼肌(%)' },
  { key: 'moisture', name: '水分率(%)' },
  { key: 'mbr', name: '参考基础代谢', kind: 'whole' },
  { key: 'bodyage', name: '身体年龄', kind: 'whole' },
] as const

/** Halves go up, also where the binary number lies a hair under its half. */
const toTenth = (value: number) => Math.round(Number((value * 10).toFixed(6))) / 10

/** Kilograms are rounded before they are doubled, so that both columns and their difference are of one grain. */
function shown(value: number, kind?: 'jin' | 'whole') {
  const tenth = toTenth(value)
  if (kind === 'whole') return String(Math.trunc(tenth))
  return (kind === 'jin' ? tenth * 2 : tenth).toFixed(1)
}

/** The first reading beside the latest, value by value. */
export function compareRows(first?: IndicatorFields, last: IndicatorFields = {}) {
  return ROWS.filter(({ key }) => first?.[key] !== undefined && last[key] !== undefined).map(row => {
    const { key, name } = row
    const kind = 'kind' in row ? row.kind : undefined
    const [before, after] = [Number(first![key]), Number(last[key])]
    const value = shown(Math.abs(after - before), kind)
    return {
      key,
      name,
      before: shown(before, kind),
      after: shown(after, kind),
      value: Number(value) ? value : '',
      is_up: after > before,
      before_tag: first![`${key}_type`] ?? '',
      after_tag: last[`${key}_type`] ?? '',
    }
  })
}

export const lostJin = (kg?: number | string) => (kg ? (Number(kg) * 2).toFixed(1) : '0')

const CHIPS: Record<string, string | undefined> = {
  偏重: '#CABB4F',
  偏低: '#CABB4F',
  偏大: '#CABB4F',
  不足: '#CABB4F',
  偏高: '#d4522b',
  正常: '#00D4CF',
  优秀: '#02C82D',
  年轻: '#02C82D',
  标准: '#02C82D',
  超高: '#FF1A1A',
}

export const chipColour = (grade: string) => CHIPS[grade] ?? 'transparent'

export const dayOfReading = (created_at: number | string) => date('Y年m月d日', created_at)
export const timeOfReading = (created_at: number | string) => date('H:i', created_at)

/** Readings under their days, both in the order in which they came. */
export function byDay<Reading extends { created_at: number | string }>(readings: Reading[]) {
  const days = new Map<string, Reading[]>()
  for (const reading of readings) {
    const day = dayOfReading(reading.created_at)
    days.set(day, [...(days.get(day) ?? []), reading])
  }
  return days
}

/** From the first moment of a day to the last second of another. */
export const spanOf = (from: Date, to: Date) => ({
  start: startOfDay(from).getTime(),
  end: startOfDay(daysLater(startOfDay(to), 1)).getTime() - 1000,
})

/** `month` from 1. */
export const monthSpan = (year: number, month: number) => spanOf(new Date(year, month - 1, 1), new Date(year, month, 0))
