import { url } from '@/common/jumps'
import { showActionSheet } from '@/kit/feedback'

/** 1 breakfast, 2 lunch, 3 dinner, 4 to 6 what is eaten between and after them, 7 sport, 8 water. */
const SPORT = 7
const WATER = 8
const FIRST_EXTRA = 4
const EXTRA_MEALS = ['早加餐', '午加餐', '晚加餐']

/** Which of the extra meals somebody means he says himself; nothing when he thinks better of it. */
export async function exactKind(kind: number) {
  if (kind < FIRST_EXTRA || kind >= SPORT) return kind
  const choice = await showActionSheet(EXTRA_MEALS)
  return choice < 0 ? undefined : FIRST_EXTRA + choice
}

/** Opens the foods, the sports or the water; what is chosen there joins the day's record. */
export async function recordKind(kind: number, time: number) {
  const type = await exactKind(kind)
  if (type === SPORT) url.toUrl('/health/clock/sportList', { time, goType: 1, isRecord: 1 })
  else if (type === WATER) url.toUrl('/health/clock/drinkingRecord', { time })
  else if (type) url.toUrl('/health/larder/larder', { type, time, eatType: 1, isRecord: 1 })
}
