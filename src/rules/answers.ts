/**
 * How the names of texts end that may look like a number: what people wrote, and signs. All else either is a figure or
 * never consists of digits alone.
 */
const TEXTS = new RegExp(
  `(${[
    'name|name_array|title|text|desc|content|context|comment|answer|remarks?|reason|cause|cause_many|message|msg',
    'tips|label|author|consignee|address|(^|_)size|unit',
    'phone|mobile|account|password|code|cvv|key|uuid|version|ticket|(^|edit_.+_)token|idcard|bankcard|sn|no',
    '(card|express)_num|(chat|conversation|transaction)_id|short_img',
  ].join('|')})$`,
  'i',
)
const FLAG = /^(is|has|can)_/
/** Fields of one record each. Where there is none, servers also write an empty text, list or record. */
const RECORD = new RegExp(
  `^(${[
    'user|user_info|user_coach|real_name|self_mention|return_address|default_address|detail|sleep|update_info',
    'seckill|group_booking|shop_goods|order_split|express|benefit|coupon|coupon_selected|user_coupon|jump_param',
    'fat_ago|fat_after|scale_first|scale_last|new_(chat|shop|companion_assistant|business_experience)_message',
  ].join('|')})$`,
)
const NUMBER = /^-?(0|[1-9]\d*)(\.\d+)?$/

/**
 * A server's answer in one shape, whatever server wrote it: what it says nothing of is absent and never `null`, so that
 * defaults hold; figures are numbers and texts are texts, yes and no are 1 and 0; a list that comes in pages has its items.
 */
export function tidyAnswer<Body>(body: Body): Body {
  const answer = tidy(body) as { list?: unknown }
  if (isRecord(answer) && isRecord(answer.list)) answer.list = { data: [], ...answer.list }
  return answer as Body
}

/** The same for records that travel as a text, within an answer or by another way. */
export const parseAnswer = (text: string) => tidyAnswer(JSON.parse(text))

/** Completes the files that a server names by their path alone: they lie with it, not where the app came from. */
export const completeFiles = (text: string, server: string) =>
  text.replace(/(^|["'(])(\\*\/files\\*\/)/g, `$1${server}$2`)

/**
 * A server's answer, with files by their whole address. What goes back to the server stays as it came: the address
 * stands beside it.
 */
export const parseAnswerFrom = (server: string, text: string) =>
  tidyAnswer(
    JSON.parse(text, function (this: object, name: string, value: unknown) {
      const goesBack = name.endsWith('_short_img') || `domain_${name}` in this
      return typeof value === 'string' && !goesBack ? completeFiles(value, server) : value
    }),
  )

/** Whether a flag says no. One that isn't there says nothing. */
export const saysNo = (flag?: boolean | number) => flag !== undefined && !flag

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** `name` is that of the field which holds the value, or the list with it. */
function tidy(value: unknown, name = ''): unknown {
  // Here `null` keeps its place: a day without a value still is a day.
  if (Array.isArray(value)) return value.map(item => tidy(item, name))
  if (typeof value === 'boolean') return Number(value)
  if (typeof value === 'number') return isText(name) ? String(value) : value
  if (typeof value === 'string') return isNumber(value) && !isText(name) ? Number(value) : value
  // With other types in it, it wouldn't fit its signature any more.
  if (!isRecord(value) || value.sign || value.paySign) return value
  const members = Object.entries(value).filter(([field, member]) => !isNothing(field, member))
  return Object.fromEntries(members.map(([field, member]) => [field, tidy(member, field)]))
}

const isNothing = (name: string, value: unknown) =>
  value === null || (RECORD.test(name) && (typeof value === 'object' ? !Object.keys(value).length : value === ''))

const isText = (name: string) => TEXTS.test(name) && !FLAG.test(name)

/** What a number couldn't hold, a very long id for instance, stays text. */
const isNumber = (text: string) => NUMBER.test(text) && Math.abs(Number(text)) <= Number.MAX_SAFE_INTEGER
