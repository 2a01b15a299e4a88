import { randomBytes, randomInt } from 'node:crypto'
import { ASKED_AGAIN, Refusal, state, type Call } from './frame'
import { part } from './world'

export interface Message {
  phone: string
  /** What the code is for, in the words of the message. */
  purpose: string
  code: string
  sent_at: number
  /** 0 once it was used, or tried too often. */
  tries_left: number
  used?: Use
}

/** Which phone has used a proof, and when. */
interface Use {
  token: string
  at: number
}

const useNow = (c: Call): Use => ({ token: c.var.token, at: Date.now() })

/** Whoever got no answer sends his proof again from the same phone. */
const isRepeated = (c: Call, used: Use | undefined) => used?.token === c.var.token && Date.now() - used.at < ASKED_AGAIN

export const messages = part('messages', (): Message[] => [])

/** No longer than the app counts. */
const PAUSE = 59_000
const LIFE = 5 * 60_000
/** So many reach a phone in that time when each waits for its turn. */
const MOST = Math.floor(LIFE / PAUSE)
const TRIES = 5
/** So many are there to read, however old they are. */
export const KEPT = 50

export const isMobile = (phone: string) => /^1\d{10}$/.test(phone)

function send(c: Call, message: Omit<Message, 'sent_at'>) {
  const all = state(c, messages)
  // Pause and tries hold until a code's time is over, however many others have asked since.
  const kept = all.filter(({ sent_at }, place) => place < KEPT - 1 || Date.now() - sent_at <= LIFE)
  all.splice(0, Infinity, { ...message, sent_at: Date.now() }, ...kept)
}

/** Sends something to read or to keep, an address or a voucher for instance. It proves nothing here. */
export const sendText = (c: Call, phone: string, purpose: string, text: string) =>
  send(c, { phone, purpose, code: text, tries_left: 0 })

/**
 * Sends a code to a phone; the simulator shows it. `mayHurry` is for what one mistypes: the next code comes at once, but
 * there are no more of them in all.
 */
export function sendCode(c: Call, phone: string, purpose: string, mayHurry = false) {
  if (!isMobile(phone)) throw new Refusal('请输入正确的手机号码')
  const all = state(c, messages)
  const earlier = all.filter(message => message.phone === phone && message.purpose === purpose)
  const [last] = earlier
  const isSoon = mayHurry
    ? Date.now() - (earlier[MOST - 1]?.sent_at ?? 0) < LIFE
    : Date.now() - (last?.sent_at ?? 0) < PAUSE
  if (isSoon) throw new Refusal('验证码发送太频繁，请稍后再试')
  // Only the newest code of a purpose counts.
  if (last) last.tries_left = 0
  send(c, { phone, purpose, code: String(randomInt(1_000_000)).padStart(6, '0'), tries_left: TRIES })
}

/** Refuses a wrong, used or old code. A right one has served with this, but for who sends it again at once. */
export function useCode(c: Call, phone: string, purpose: string, code: string) {
  const message = state(c, messages).find(one => one.phone === phone && one.purpose === purpose)
  if (message?.code === code.trim() && isRepeated(c, message.used)) return
  if (!message || !message.tries_left || Date.now() - message.sent_at > LIFE) {
    throw new Refusal('验证码已失效，请重新获取')
  }
  if (message.code !== code.trim()) {
    message.tries_left--
    throw new Refusal('验证码错误')
  }
  message.tries_left = 0
  message.used = useNow(c)
}

/** Whether this code went to this phone, however long ago. */
export const wasSent = (c: Call, phone: string, purpose: string, code: string) =>
  state(c, messages).some(one => one.phone === phone && one.purpose === purpose && one.code === code.trim())

interface Ticket {
  phone: string
  purpose: string
  until: number
  used?: Use
}

const tickets = part('tickets', (): Record<string, Ticket> => ({}))

const TICKET_LIFE = 10 * 60_000

/** Whoever has given a right code proves with this for a while that the phone is his. */
export function giveTicket(c: Call, phone: string, purpose: string) {
  const all = state(c, tickets)
  for (const [old, { until }] of Object.entries(all)) if (until < Date.now()) delete all[old]
  const ticket = randomBytes(20).toString('hex')
  all[ticket] = { phone, purpose, until: Date.now() + TICKET_LIFE }
  return ticket
}

/**
 * Does what the ticket allows, once, and again for who got no answer. A change that is refused leaves it for another try.
 */
export function useTicket<Result>(c: Call, ticket: string, phone: string, purpose: string, change: () => Result) {
  const all = state(c, tickets)
  const known = Object.hasOwn(all, ticket) ? all[ticket] : undefined
  const isValid = known?.phone === phone && known.purpose === purpose && known.until >= Date.now()
  if (!isValid || (known.used && !isRepeated(c, known.used))) throw new Refusal('验证已失效，请重新获取验证码')
  const result = change()
  known.used ??= useNow(c)
  return result
}
