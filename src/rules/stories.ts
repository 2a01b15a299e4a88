import type { Story, StoryReading } from '@/api/stories'

/** Shown indicators in their order; the unit decides how a value is written. */
const ROWS = [
  ['weight', '体重(斤)', '斤'],
  ['bmi', 'BMI', ''],
  ['fatamount', '体脂(斤)', '斤'],
  ['fat', '体脂率(%)', '%'],
  ['visceralfat', '内脏脂肪指数', '%'],
  ['protein', '蛋白质率(%)', '%'],
  ['totalmuscle', '肌肉率(%)', '%'],
  ['muscle', '骨骼肌(%)', '%'],
  ['moisture', '水分率(%)', '%'],
  ['mbr', '参考基础代谢', 'kcal'],
] as const

export interface DiffRow {
  key: string
  name: string
  unit: string
  before: string
  after: string
  /** How much it has changed, whichever way. */
  value: string
  is_up: boolean
  before_tag: string
  after_tag: string
}

/** Kilograms are rounded before they become jin: a pound is never half of one. */
function written(value: number, unit: string) {
  const rounded = value.toFixed(1)
  if (unit === '斤') return (Number(rounded) * 2).toFixed(2)
  return unit === 'kcal' ? String(Math.floor(Number(rounded))) : rounded
}

/** Two weigh-ins beside each other, indicator by indicator; those that the first lacks are left out. */
export function getDiffData(before?: StoryReading, after?: StoryReading): DiffRow[] {
  if (!before || !after) return []
  return ROWS.filter(([key]) => (before[key] ?? '') !== '').map(([key, name, unit]) => {
    const [first, last] = [Number(before[key]) || 0, Number(after[key]) || 0]
    return {
      key,
      name,
      unit,
      before: written(first, unit),
      after: written(last, unit),
      value: written(Math.abs(last - first), unit),
      is_up: last > first,
      before_tag: before[`${key}_type`] ?? '',
      after_tag: after[`${key}_type`] ?? '',
    }
  })
}

const GRADES: [colour: string, ...grades: string[]][] = [
  ['#CABB4F', '偏重', '偏低', '偏大', '不足'],
  ['#d4522b', '偏高'],
  ['#00D4CF', '正常'],
  ['#02C82D', '优秀', '年轻', '标准'],
  ['#FF1A1A', '超高'],
]

/** On which a grade stands; an unknown one stands on nothing. */
export const gradeColour = (grade: string) => GRADES.find(([, ...grades]) => grades.includes(grade))?.[0]

/** Kilograms of body fat that are gone between a story's two weigh-ins. */
export const fatLost = ({ fat_ago, fat_after }: Pick<Story, 'fat_ago' | 'fat_after'>) =>
  (fat_ago && fat_after && Number(fat_ago.fatamount) - Number(fat_after.fatamount)) || 0

export const weightLost = ({ fat_ago, fat_after }: Pick<Story, 'fat_ago' | 'fat_after'>) =>
  (fat_ago && fat_after && Number(fat_ago.weight) - Number(fat_after.weight)) || 0

/** In jin, to a tenth of a kilogram and in its shortest form, as the lists of stories write it. */
export const roughJin = (kg: number) => Number((Number(kg.toFixed(1)) * 2).toFixed(1))

/** What a photo was taken at, in jin and not rounded. */
export const plainJin = (kg?: string | number) => Number((Number(kg) * 2).toFixed(4)) || 0
