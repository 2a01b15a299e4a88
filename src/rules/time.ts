export const twoDigits = (value: number) => String(value).padStart(2, '0')

function ordinal(day: number) {
  const endings = ['th', 'st', 'nd', 'rd']
  return (day > 10 && day < 14 ? undefined : endings[day % 10]) ?? 'th'
}

const letters: Record<string, (date: Date) => string | number> = {
  Y: date => date.getFullYear(),
  m: date => twoDigits(date.getMonth() + 1),
  d: date => twoDigits(date.getDate()),
  H: date => twoDigits(date.getHours()),
  i: date => twoDigits(date.getMinutes()),
  s: date => twoDigits(date.getSeconds()),
  l: date => date.toLocaleDateString('en', { weekday: 'long' }),
  F: date => date.toLocaleDateString('en', { month: 'long' }),
  S: date => ordinal(date.getDate()),
}

/** Ten digits are seconds; other numbers are milliseconds, other texts dates as people write them. */
export function toDate(value: number | string | Date) {
  if (value instanceof Date) return value
  const text = String(value).trim()
  if (/^\d{10}$/.test(text)) return new Date(Number(text) * 1000)
  if (/^-?\d+$/.test(text)) return new Date(Number(text))
  // A date without a time would be read as midnight in London.
  return new Date(/^\d{4}-\d{1,2}-\d{1,2}( |$)/.test(text) ? text.replace(/-/g, '/') : text)
}

/** Formats a time by letters such as "Y-m-d H:i:s"; a backslash keeps the letter behind it. */
export function date(format: string, value?: number | string | Date | null) {
  if (!value) return ''
  const moment = toDate(value)
  if (Number.isNaN(moment.getTime())) return ''
  return format.replace(/\\?([a-zA-Z])/g, (found, letter: string) =>
    found.length > 1 ? letter : String(letters[letter]?.(moment) ?? letter),
  )
}

export function startOfDay(value: number | string | Date) {
  const moment = toDate(value)
  return new Date(moment.getFullYear(), moment.getMonth(), moment.getDate())
}

export const isSameDay = (one: number | string | Date, other: number | string | Date) =>
  startOfDay(one).getTime() === startOfDay(other).getTime()

export const HOUR = 3_600_000
export const DAY = 24 * HOUR

/** Days are China's, as the server counts them. The UTC fields of this are those of the clock there. */
export const inChina = (moment: number) => new Date(moment + 8 * HOUR)

/** Each day is known by a moment that has its date from Hawaii to New Zealand. */
const TIME_OF_DAYS = 10 * HOUR

export const dayOf = (moment: number) => inChina(moment).setUTCHours(0, 0, 0, 0) + TIME_OF_DAYS

/** The day that a text such as 2024/03/05 names. */
export function dayFrom(text: string) {
  const [year, month, day] = text.split('/').map(Number)
  return Date.UTC(year!, month! - 1, day) + TIME_OF_DAYS
}

/** Such as 3月5日. */
export function monthAndDay(time?: number) {
  if (!time) return ''
  const day = inChina(time)
  return `${day.getUTCMonth() + 1}月${day.getUTCDate()}日`
}

/** The same time of day, so many days later; fewer than none go back. */
export function daysLater(value: number | string | Date, days: number) {
  const moment = new Date(toDate(value))
  moment.setDate(moment.getDate() + days)
  return moment
}

/** How many midnights lie between two moments. */
export const daysBetween = (from: number | string | Date, to: number | string | Date) =>
  // A day on which the clocks change is an hour shorter or longer.
  Math.round((startOfDay(to).getTime() - startOfDay(from).getTime()) / DAY)
