import { healthyWeights, OF_AGE } from './bodyIndicators'
import { DAY, dayOf, okList, startOfDay, state, subject, user, type Call } from './frame'
import { XIAOMAN, type Person } from './people'
import { picture } from './pictureAddress'
import type { StoredRecord } from './scale'
import { part } from './world'

const BADGES = [
  { key: 'first', title: '初次上秤', emoji: 'sparkles', isEarned: (mine: StoredRecord[]) => mine.length > 0 },
  { key: 'week', title: '连续七天', emoji: 'calendar', isEarned: (mine: StoredRecord[]) => daysInARow(mine) >= 7 },
  { key: 'month', title: '坚持三十天', emoji: 'trophy', isEarned: (mine: StoredRecord[]) => daysInARow(mine) >= 30 },
  { key: 'two', title: '减重4斤', emoji: 'balloon', isEarned: (mine: StoredRecord[]) => lost(mine) >= 2 },
  { key: 'five', title: '减重10斤', emoji: 'party-popper', isEarned: (mine: StoredRecord[]) => lost(mine) >= 5 },
]

const earned = part('badges', (): { user_id: number; key: string; told: boolean }[] =>
  ['first', 'week', 'month', 'two'].map(key => ({ user_id: XIAOMAN, key, told: true })),
)

function daysInARow(mine: StoredRecord[]) {
  const days = new Set(mine.map(record => dayOf(record.created_at)))
  let count = 0
  let day = startOfDay(dayOf(mine.at(-1)?.created_at ?? 0))
  while (days.has(dayOf(day))) {
    count++
    day -= DAY
  }
  return count
}

/** In kg. Children and thin people have nothing to lose. */
function lost(mine: StoredRecord[]) {
  const [first, last] = [mine[0], mine.at(-1)]
  if (!first || !last || last.age < OF_AGE) return 0
  const { least } = healthyWeights({ ...last, isMale: last.sex !== 2 })
  return Number(last.weight) < least ? 0 : Number(first.weight) - Number(last.weight)
}

/** Gives somebody the badges that his weigh-ins have earned by now. */
export function awardBadges(c: Call, { id: user_id }: Person, mine: StoredRecord[]) {
  const badges = state(c, earned)
  for (const { key, isEarned } of BADGES) {
    const has = badges.some(badge => badge.user_id === user_id && badge.key === key)
    if (!has && isEarned(mine)) badges.push({ user_id, key, told: false })
  }
}

const DESCRIPTIONS: Record<string, string> = {
  first: '第一次站上体脂秤',
  week: '连续上秤7天',
  month: '连续上秤30天',
  two: '累计减重4斤',
  five: '累计减重10斤',
}

/** All that there are, with those that somebody has. */
export const allBadges = (c: Call, { id }: Person) =>
  BADGES.map(({ key }) => ({
    ...drawn(key),
    desc: DESCRIPTIONS[key]!,
    is_own: Number(state(c, earned).some(badge => badge.user_id === id && badge.key === key)),
  }))

const drawn = (key: string) => {
  const { title, emoji } = BADGES.find(badge => badge.key === key)!
  return { title, style: picture(emoji, 'lemon') }
}

export const badgesOf = (c: Call, { id }: Person) =>
  state(c, earned)
    .filter(({ user_id }) => user_id === id)
    .map(({ key }) => drawn(key))

export const badges = subject()

badges.get('/api/badge/get/new/badge', c => {
  const { id } = user(c)
  const fresh = state(c, earned).filter(badge => badge.user_id === id && !badge.told)
  for (const badge of fresh) badge.told = true
  return c.json(okList(fresh.map(({ key }) => drawn(key))))
})
