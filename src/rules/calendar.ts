import { date, twoDigits } from './time'

export interface DayCell {
  year: number
  /** Month and day with two digits. */
  month: string
  day: string
  /** Not a day but the room before the 1st or after the last. */
  isBlank: boolean
}

const WEEKDAYS = ['日', '一', '二', '三', '四', '五', '六']

/** A week's days by their characters, from the given one on: 0 is Sunday. */
export const weekFrom = (weekstart: number) => WEEKDAYS.map((_, column) => WEEKDAYS[(column + weekstart) % 7]!)

export const weekdayName = (day: Date) => `星期${WEEKDAYS[day.getDay()]}`

/** How days are told apart here: 2024/03/05. */
export const dayText = (value: number | Date) => date('Y/m/d', value)

export const textOf = ({ year, month, day }: DayCell) => `${year}/${month}/${day}`

/** A month in rows of seven, the 1st under its weekday. At least one blank ends it, be it a whole row. */
export function monthDay(year: number, month: number, weekstart = 0) {
  const days = new Date(year, month, 0).getDate()
  const before = (new Date(year, month - 1, 1).getDay() - (weekstart % 7) + 7) % 7
  const cells = before + days + 7 - ((before + days) % 7)
  return Array.from({ length: cells }, (_, position): DayCell => {
    const day = position - before + 1
    const isBlank = day < 1 || day > days
    return { year, month: twoDigits(month), day: isBlank ? '' : twoDigits(day), isBlank }
  })
}

export interface DayLimits {
  /** Days to come can't be picked. */
  disabledBefore?: boolean
  /** Today and the past can't. */
  disabledAfter?: boolean
  /** Of those, days without a record can't. */
  disableNoData?: boolean
}

export function canPick(day: string, recorded: string[], today: string, limits: DayLimits) {
  if (day > today) return !limits.disabledBefore
  return !limits.disabledAfter && (!limits.disableNoData || recorded.includes(day))
}
