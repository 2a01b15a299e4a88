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

const PHOTOS = 7

/** A quiz that somebody has begun is one text, as the app wrote it. */
function renewedDraft(text: string, hiddenId: HiddenId, way: string) {
  try {
    const questions = JSON.parse(text) as { type: number; myAnswer: unknown }[]
    const answered = questions.map(question =>
      question.type === PHOTOS && Array.isArray(question.myAnswer)
        ? { ...question, myAnswer: question.myAnswer.map(id => hiddenId(UPLOAD, Number(id))) }
        : question,
    )
    return JSON.stringify(renewed(answered, hiddenId, way))
  } catch {
    return text
  }
}

/** Weigh-ins and uploads used to be numbered in a row: those of a saved state get ids that nobody can guess. */
export function renewed<Value>(value: Value, hiddenId: HiddenId, way = ''): Value {
  if (value && typeof value === 'object') {
    const members = Object.entries(value).map(([name, one]) => [name, renewed(one, hiddenId, `${way} ${name}`.trim())])
    return (Array.isArray(value) ? members.map(([, one]) => one) : Object.fromEntries(members)) as Value
  }
  if (/^answerDrafts \d+ value$/.test(way)) return renewedDraft(String(value), hiddenId, way) as Value
  const number = Number(value)
  const place = number > 0 && PLACES.find(([wanted]) => wanted.test(way))
  if (!place) return value
  const [, kind, names = 1] = place
  return (hiddenId(kind, Math.floor(number / names)) * names + (number % names)) as Value
}
