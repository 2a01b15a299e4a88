import { url } from '@/common/jumps'
import { showActionSheet } from '@/kit/feedback'
import { today } from '@/kit/serverClock'
import { EXTRA_MEALS, KIND_NAMES, SPORT, WATER } from '@/rules/checkInKinds'
import { dayQuery } from '@/composables/usePageDay'

/** Which of the extra meals somebody means he says himself; nothing when he thinks better of it. */
export async function exactKind(kind: number) {
  if (!EXTRA_MEALS.some(extra => extra === kind)) return kind
  return EXTRA_MEALS[await showActionSheet(EXTRA_MEALS.map(extra => KIND_NAMES[extra]))]
}

/** Opens the foods, the sports or the water; what is chosen there joins the day's record. */
export async function recordKind(kind: number, day = today()) {
  const type = await exactKind(kind)
  const time = dayQuery(day)
  if (type === SPORT) url.toUrl('/health/clock/sportList', { ...time, goType: 1, isRecord: 1 })
  else if (type === WATER) url.toUrl('/health/clock/drinkingRecord', time)
  else if (type) url.toUrl('/health/larder/larder', { type, ...time, eatType: 1, isRecord: 1 })
}
