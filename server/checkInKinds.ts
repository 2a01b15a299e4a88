import type { EnergyRow } from '../src/api/checkIns'

export const BREAKFAST = 1
export const LUNCH = 2
export const DINNER = 3
export const EXTRA_MEALS = [4, 5, 6]
export const SPORT = 7
export const WATER = 8

/** What is eaten and done, in the order of a day. */
export const KINDS: [type: EnergyRow['type'], name: string][] = [
  [BREAKFAST, '早餐'],
  [4, '早加餐'],
  [LUNCH, '午餐'],
  [5, '午加餐'],
  [DINNER, '晚餐'],
  [6, '晚加餐'],
  [SPORT, '运动'],
]
