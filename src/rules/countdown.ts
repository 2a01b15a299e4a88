import { toDate, twoDigits } from '@/rules/time'

export type TimeType = 'datetime' | 'second' | 'timestamp'

const inSeconds = (milliseconds: number) => Math.floor(milliseconds / 1000)

/** Seconds from now until the end; an end that can't be read is over. */
export function secondsLeft(end: number, now = Date.now()) {
  return Math.max(0, end - inSeconds(now)) || 0
}

/** The end in whole seconds. "second" counts from now, the other kinds name a moment. */
export function endOf(time: string | number | Date, type: TimeType, now = Date.now()) {
  return type === 'second' ? inSeconds(now) + Math.trunc(Number(time)) : inSeconds(toDate(time).getTime())
}

/**
 * Such as 25:03:00. Hours are left out once there are none, seconds when the third text is null. With `wholeDays` it
 * says only the days as long as there are any; with `keepsHours` hours stand there as 00, too.
 */
export function countdownText(
  left: number,
  [hour, minute, second]: (string | null)[],
  wholeDays: boolean,
  keepsHours = false,
) {
  const days = Math.floor(left / 86400)
  if (wholeDays && days > 0) return `${twoDigits(days)}天`
  const hours = Math.floor(left / 3600)
  const minutes = twoDigits(Math.floor(left / 60) % 60)
  return [
    hours > 0 || keepsHours ? twoDigits(hours) + (hour ?? '') : '',
    minutes + (minute ?? ''),
    second === null ? '' : twoDigits(left % 60) + (second ?? ''),
  ].join('')
}
