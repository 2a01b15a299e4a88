import type { HiddenId } from './world'

export const [WEIGH_IN, UPLOAD] = ['weigh-in', 'upload']

/** Where saved states name weigh-ins and uploads: the way to the id, whose it is, and how many names come from one. */
const PLACES: [way: RegExp, kind: string, names?: number][] = [
  [/^scaleRecords v4 \d+ id$/, WEIGH_IN],
  [/^contestSignUps \d+ record_id$/, WEIGH_IN],
  [/^stories \d+ (before|after) id$/, WEIGH_IN],
  [/^readMarks keys companion \d+ \d+$/, WEIGH_IN, 2],
  [/^uploads \d+ id$/, UPLOAD],
  [/ upload_id( \d+)?$/, UPLOAD],
  [/^stories \d+ (photos \d+|video) id$/, UPLOAD],
  [/^plans v2 \d+ photos \d+ id$/, UPLOAD],
  [/^articleMaterials \d+ imgs \d+ id$/, UPLOAD],
]

/** Weigh-ins and uploads used to be numbered in a row: those of a saved state get ids that nobody can guess. */
export function renewed<Value>(value: Value, hiddenId: HiddenId, way = ''): Value {
  if (value && typeof value === 'object') {
    const members = Object.entries(value).map(([name, one]) => [name, renewed(one, hiddenId, `${way} ${name}`.trim())])
    return (Array.isArray(value) ? members.map(([, one]) => one) : Object.fromEntries(members)) as Value
  }
  const number = Number(value)
  const place = number > 0 && PLACES.find(([wanted]) => wanted.test(way))
  if (!place) return value
  const [, kind, names = 1] = place
  return (hiddenId(kind, Math.floor(number / names)) * names + (number % names)) as Value
}
