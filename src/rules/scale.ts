import type { ScaleReading } from '@/kit/scale'
import type { IndicatorFields } from './bodyData'

export const NO_DATA = '未接收到数据'

/** Why an ended measurement is no use; empty when it is. */
export function readingTrouble({ weight, resistance }: ScaleReading) {
  if (!weight) return NO_DATA
  return resistance ? '' : '未获取阻抗值'
}

/**
 * Tells the end of a measurement from its echoes: a scale goes on sending its last reading for a while, and each
 * measurement is to count once.
 */
export function endsOnce() {
  let last: ScaleReading | undefined
  return (reading: ScaleReading) => {
    const isEcho = last && last.weight === reading.weight && last.resistance === reading.resistance
    if (reading.isEnd) last = reading
    // Somebody stands on it again.
    else if (reading.weight) last = undefined
    return Boolean(reading.isEnd) && !isEcho
  }
}

/** What has changed since the last time, from the kilograms lost. */
export function sinceLast(weight_diff: number) {
  if (!weight_diff) return '和上次一样'
  return `比上次${weight_diff > 0 ? '减轻' : '增加'} ${(Math.abs(weight_diff) * 2).toFixed(2).replace('.00', '')}斤`
}

/** The rows of a result, in their order. */
const sortArr = [
  { key: 'fat_grade', name: '肥胖等级', unit: '' },
  { key: 'bmi', name: 'BMI', unit: '' },
  { key: 'fatamount', name: '体脂', unit: '斤' },
  { key: 'fat', name: '体脂率', unit: '%' },
  { key: 'visceralfat', name: '内脏脂肪指数', unit: '' },
  { key: 'protein', name: '蛋白质率', unit: '%' },
  { key: 'totalmuscle', name: '肌肉率', unit: '%' },
  { key: 'muscle', name: '骨骼肌', unit: '%' },
  { key: 'moisture', name: '水分率', unit: '%' },
  { key: 'mbr', name: '参考基础代谢', unit: '' },
  { key: 'bodyage', name: '身体年龄', unit: '岁' },
] as const

export function resultRows(record: IndicatorFields) {
  return sortArr
    .filter(({ key }) => key in record)
    .map(({ key, name, unit }) => {
      const label = record[`${key}_type`] ?? ''
      if (key === 'fat_grade') return { key, name, unit, value: label, label: '' }
      const value = unit === '斤' ? (Number(record[key]) * 2).toFixed(2) : String(record[key])
      return { key, name, unit, value, label }
    })
}

const NORMAL = '#00D4CF'
const colorArr: Record<string, string | undefined> = {
  偏重: '#CABB4F',
  偏低: '#CABB4F',
  偏大: '#CABB4F',
  不足: '#CABB4F',
  偏高: '#d4522b',
  正常: NORMAL,
  优秀: '#02C82D',
  年轻: '#13c886',
  标准: '#13c886',
  超高: '#FF1A1A',
}

export const gradeColor = (label: string) => colorArr[label] ?? NORMAL
