/*
 * Answers questions about stored weigh-ins: first against last, a paged list, a curve, and the
 * removal of one. The routes share the record list that scale.ts fills, and sort copies of it by
 * time. Whose readings are used depends on the route: the comparison and the list also serve a
 * coach, while the curve takes the caller's own.
 */
import type { PosterUser } from '../src/api/posters'
import type { ScaleHistory } from '../src/api/scale'
import type { Comparison, Trend, TrendValue } from '../src/api/scaleHistory'
import { profileOf } from './bodyProfile'
import { posterUser, shownRecord } from './posters'
import {
  DAY,
  dayOf,
  mine,
  ok,
  okList,
  own,
  paged,
  Refusal,
  startOfDay,
  state,
  subject,
  visitor,
  type Call,
} from './frame'
import { personAskedFor, records } from './scale'

/** Weigh-ins over time: compared, listed, drawn as curves, deleted. */
export const scaleHistory = subject()

/**
 * Sorts a copy: code in scale.ts takes the last entry of the stored list as the latest, so that
 * list must keep its order.
 */
const oldestFirst = <Reading extends ScaleHistory>(readings: Reading[]) =>
  readings.toSorted((one, other) => one.created_at - other.created_at)

/**
 * Positive when something was lost; rounding removes float tails, as in 62.1 - 60.5 =
 * 1.6000000000000014.
 */
const lostBetween = (field: 'weight' | 'fatamount', first: ScaleHistory, last: ScaleHistory) =>
  Number((Number(first[field]) - Number(last[field])).toFixed(2))

scaleHistory.get('/api/scale/compare/data', c => {
  const wanted = Number(c.req.query('id'))
  const owner = Number(c.req.query('user_id'))
  if (wanted && owner) {
    const shared = state(c, records).find(({ id, user_id }) => id === wanted && user_id === owner)
    if (!shared) throw new Refusal('分享的内容不存在或已删除')
    // Whoever was sent a certain weigh-in sees that one, also of a stranger.
    if (visitor(c)?.id !== owner) {
      return c.json(ok({ user_info: posterUser(c, owner), scale_last: shownRecord(shared) }))
    }
  }
  const person = personAskedFor(c)
  const all = oldestFirst(state(c, records).filter(({ user_id }) => user_id === person.id))
  // An id that isn't among this person's readings leaves last undefined, and the answer then
  // carries no data. With a single reading both ends are the same one and the differences are 0.
  const [first, last] = [all[0], wanted ? all.find(({ id }) => id === wanted) : all.at(-1)]
  if (!first || !last) return c.json(ok())
  const answer: Comparison & { user_info?: PosterUser } = {
    user_info: posterUser(c, person.id),
    scale_first: first,
    scale_last: last,
    lose_weight: lostBetween('weight', first, last),
    fat_loss: lostBetween('fatamount', first, last),
    goal_weight: profileOf(c, person)?.goal_weight,
    unavailable: (startOfDay(dayOf(last.created_at)) - startOfDay(dayOf(first.created_at))) / DAY,
  }
  return c.json(ok(answer))
})

function inSpan(c: Call) {
  // A missing bound becomes 0 or Infinity, so a call without a span keeps all readings.
  const [from, to] = [Number(c.req.query('start_time')) || 0, Number(c.req.query('end_time')) || Infinity]
  // The last second counts to its end.
  return ({ created_at }: ScaleHistory) => created_at >= from && created_at < to + 1000
}

scaleHistory.get('/api/scale/history/data', c => {
  const { id } = personAskedFor(c)
  const readings = state(c, records).filter(({ user_id }) => user_id === id)
  return c.json(okList(paged(c, oldestFirst(readings.filter(inSpan(c))).reverse())))
})

scaleHistory.delete('/api/scale/history/delete/:id', c => {
  const all = state(c, records)
  // indexOf compares by identity, so own has to hand back the stored object itself; a copy would
  // give -1, and splice would then remove the last record.
  all.splice(all.indexOf(own(c, all)), 1)
  return c.json(ok())
})

const VALUES: Record<string, TrendValue | undefined> = { 1: 'weight', 2: 'fat', 3: 'bmi' }

scaleHistory.get('/api/scale/history/trends', c => {
  const value = VALUES[c.req.query('type') ?? ''] ?? 'weight'
  // Counts readings, not calendar days: 7 readings taken every third day reach back 18 days.
  // Without it, slice(-0) keeps the whole list.
  const days = Number(c.req.query('days')) || 0
  const points = oldestFirst(mine(c, state(c, records)).filter(inSpan(c)))
    .slice(-days)
    .map(record => ({ record_time: record.created_at, [value]: Number(record[value]) }))
  // Latest minus earliest, so a loss is negative here: from 61.2 to 60.5 gives -0.7, the opposite
  // sign of lostBetween.
  const ends = [points.at(-1)?.[value] ?? 0, points[0]?.[value] ?? 0] as const
  const answer: Trend = {
    [`${value}_trends`]: points,
    count: points.length,
    change: Number((ends[0] - ends[1]).toFixed(2)),
  }
  return c.json(ok(answer))
})
