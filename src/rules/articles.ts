import { twoDigits } from './time'

/** How often something was read, as articles show it. */
export const calcReadNum = (count = 0) => (count > 10_000 ? `${(count / 10_000).toFixed(1)}w` : String(count))

/** A playing time in seconds as minutes and seconds; an hour is sixty minutes more. */
export function sToHs(seconds: number) {
  const whole = Math.floor(Math.floor(seconds * 1000) / 1000)
  return `${twoDigits(Math.floor(whole / 60))}:${twoDigits(whole % 60)}`
}

/** A code that may travel in a header of every later call. */
export const isInviteCode = (code?: string): code is string => /^[\w-]{1,64}$/.test(code ?? '')
