/** Texts though their names end like those of numbers. */
const TEXTS = ['conversation_id', 'chat_id', 'transaction_id']
const ID_OR_FLAG = /^(is|has|can)_|(^|_)(id|type|status|state|source|sex|position|condition|switch|button)$/

/**
 * A server's answer in one shape, whatever server wrote it: what it says nothing of is absent and never `null`, so that
 * defaults hold; ids and flags are numbers, so that they can be compared; a list that comes in pages has its items.
 */
export function tidyAnswer<Body>(body: Body): Body {
  const answer = tidy(body) as { list?: unknown }
  if (isRecord(answer) && isRecord(answer.list)) answer.list = { data: [], ...answer.list }
  return answer as Body
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

function tidy(value: unknown): unknown {
  // Here `null` keeps its place: a day without a value still is a day.
  if (Array.isArray(value)) return value.map(tidy)
  if (!isRecord(value)) return value
  const members = Object.entries(value).filter(([, member]) => member !== null)
  return Object.fromEntries(members.map(([name, member]) => [name, isNumber(name, member) ? +member : tidy(member)]))
}

/** What a number couldn't hold, a very long id for instance, stays text. */
const isNumber = (name: string, value: unknown): value is string =>
  typeof value === 'string' &&
  ID_OR_FLAG.test(name) &&
  !TEXTS.includes(name) &&
  String(+value) === value &&
  value !== 'NaN'
