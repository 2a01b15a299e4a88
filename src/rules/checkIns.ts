import { daysLater, startOfDay } from './time'

const at = (day: Date, hour: number) => new Date(day).setHours(hour)

/** Until now, or until the day ends. */
const untilNow = (day: Date, now: number) => Math.min(daysLater(day, 1).getTime() - 1, now)

/** When somebody can have gone to bed for the night before a day, and when people usually do. */
export function bedtimes(time: number, now: number) {
  const day = startOfDay(time)
  const before = daysLater(day, -1)
  return { from: before.getTime(), to: untilNow(day, now), usual: at(before, 22) }
}

/** When somebody can have risen on a day, and when people usually do. */
export function wakeTimes(time: number, now: number) {
  const day = startOfDay(time)
  const to = untilNow(day, now)
  return { from: day.getTime(), to, usual: Math.min(at(day, 8), to) }
}

/** How far the water of a day has come: as a share of its target, and in words. Without a target it is all done. */
export function waterProgress(drunk: number, target: number) {
  if (drunk >= target) return { share: 1, text: '100%' }
  return { share: drunk / target, text: `${(Math.round((drunk * 1000) / target) / 10).toFixed(1)}%` }
}

/** How much of the day's energy has been eaten, in per cent, with the colour that says whether it was too much. */
export function energyRing(eaten: number | string = 0, recommended: number | string = 0) {
  const share = Number(eaten) / Number(recommended)
  if (share >= 1) return { percent: 100, color: '#ff4e00' }
  return share > 0 ? { percent: share * 100, color: '#1db688' } : { percent: 0, color: '#f0f0f0' }
}
