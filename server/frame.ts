import { createHash, randomInt } from 'node:crypto'
import { Hono, type Context } from 'hono'
import type { ApiResponse, PagedList } from '../src/store/services'
import { people, type Person } from './people'
import { codePicture } from './pictureAddress'
import { part, type Part, type World } from './world'

export { nextId } from './world'

export interface Env {
  Variables: { world: World; token: string }
}

export type Call = Context<Env>

/** The routes of one subject. */
export const subject = () => new Hono<Env>()

/** A subject's part of the state. */
export const state = <T extends object>(c: Call, part: Part<T>): T => c.var.world.get(part)

export const ok = <Data>(data?: Data): ApiResponse<Data> => ({ error_msg: 'ok', data })

export const okList = <List>(list: List): ApiResponse<undefined, List> => ({ error_msg: 'ok', list })

/** A refusal whose text the user reads. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 'REFUSED',
    readonly status: 400 | 401 | 403 = 400,
  ) {
    super(message)
  }
}

interface Session {
  /** 0 nobody. */
  user_id: number
  /** Why the server itself ended the login; said until somebody logs in again. */
  ended?: string
}

export const sessions = part('sessions', (): { tokens: Record<string, Session> } => ({ tokens: {} }))

/** Puts a person behind the token in use: a login brings no other. 0 puts nobody there. */
export function bind(c: Call, user_id: number) {
  state(c, sessions).tokens[c.var.token] = { user_id }
  const person = state(c, people).find(({ id }) => id === user_id)
  if (!person) return
  // Who comes back keeps his account.
  delete person.closes_at
  person.last_login_time = Date.now()
}

/** Ends a person's logins on all other phones. */
export function logOutElsewhere(c: Call, { id }: Person, reason: string) {
  for (const [token, session] of Object.entries(state(c, sessions).tokens)) {
    if (session.user_id === id && token !== c.var.token) Object.assign(session, { user_id: 0, ended: reason })
  }
}

/** The person behind the token in use, or nobody. */
export function visitor(c: Call): Person | undefined {
  const id = state(c, sessions).tokens[c.var.token]?.user_id
  if (!id) return undefined
  const person = state(c, people).find(person => person.id === id)
  if (!person) throw new Refusal('账号不存在或已注销', 'ACCOUNT_ERROR', 401)
  return person
}

/** All data of a person hang on this, never on an id that a call brings along. */
export function user(c: Call): Person {
  const person = visitor(c)
  if (person) return person
  const reason = state(c, sessions).tokens[c.var.token]?.ended
  throw reason ? new Refusal(reason, 'RESET LOGIN', 401) : new Refusal('请先登录', 'NO LOGIN', 401)
}

/** Those of the records that belong to the person who asks. */
export function mine<T extends { user_id: number }>(c: Call, records: T[]) {
  const { id } = user(c)
  return records.filter(({ user_id }) => user_id === id)
}

/** Puts a record in the place of the one that is the same in the given fields, or at the end. */
export function replaceOrAdd<T>(records: T[], record: T, ...fields: (keyof T)[]) {
  const place = records.findIndex(one => fields.every(field => one[field] === record[field]))
  records.splice(place < 0 ? records.length : place, 1, record)
}

/** The record that a path names, if it belongs to the person who asks. */
export function own<T extends { id: number; user_id: number }>(c: Call, records: T[], id = c.req.param('id')): T {
  const person = user(c)
  const record = records.find(one => one.id === Number(id) && one.user_id === person.id)
  if (!record) throw new Refusal('没有找到这条记录')
  return record
}

/** What the app sends, by the names of its own types; the values may be anything. */
export type Sent<Request> = Partial<Record<keyof Request, unknown>>

/** Refuses a name that every object has by itself, such as "constructor": each table would seem to hold it. */
export function refuseInherited(name: unknown) {
  if (typeof name === 'string' && name in Object.prototype) throw new Refusal('参数有误')
}

const readJson = (sent: string): unknown =>
  JSON.parse(sent, (name, value: unknown) => {
    refuseInherited(name)
    refuseInherited(value)
    return value
  })

/** The fields of a call's body. */
export async function body<T extends object>(c: Call): Promise<Sent<T>> {
  const value = await c.req
    .text()
    .then(readJson)
    .catch(reason => {
      if (reason instanceof Refusal) throw reason
    })
  return value && typeof value === 'object' && !Array.isArray(value) ? value : {}
}

/** The same where it is a form, which may bring a file along. */
export async function formBody(c: Call) {
  const form = await c.req.parseBody().catch(() => {
    throw new Refusal('内容没有传完，请再试一次')
  })
  Object.values(form).forEach(refuseInherited)
  return form
}

/** The entries of a list that was sent; one that is no record has no fields. */
export const entries = <T extends object>(value: unknown): Sent<T>[] =>
  (Array.isArray(value) ? value : []).map((one: unknown) => (one && typeof one === 'object' ? one : {}))

export const text = (value: unknown, longest = 200) =>
  typeof value === 'string' || typeof value === 'number' ? String(value).slice(0, longest) : ''

/** Ids that were sent as a list, or as a text with commas. */
export const ids = (value: unknown) =>
  [value]
    .flat()
    .flatMap(part => text(part, 2000).split(','))
    .filter(Boolean)
    .map(Number)

/** What was sent as 1 or 0; some pages say true or false. */
export const flag = (value: unknown) => value === true || ['1', 'true'].includes(text(value))

/** A number that was sent, where it lies between two limits; else the call is refused. */
export function within(value: unknown, least: number, most: number, message: string) {
  const number = text(value) ? Number(value) : NaN
  if (!(number >= least && number <= most)) throw new Refusal(message)
  return number
}

/** The same for what is counted: pieces, fen, minutes. */
export function whole(value: unknown, least: number, most: number, message: string) {
  const number = within(value, least, most, message)
  if (!Number.isSafeInteger(number)) throw new Refusal(message)
  return number
}

/** The address of a square code that opens a page of the app. */
export const pageCode = (c: Call, page: string) => codePicture(new URL(page, c.req.url).href)

export function paged<Item>(c: Call, items: Item[], per_page = 10): PagedList<Item> {
  const current_page = Math.max(1, Math.floor(Number(c.req.query('page')) || 1))
  const last_page = Math.ceil(items.length / per_page)
  return {
    data: items.slice((current_page - 1) * per_page, current_page * per_page),
    current_page,
    last_page,
    next_page_url: current_page < last_page ? `${c.req.path}?page=${current_page + 1}` : null,
    total: items.length,
    per_page,
  }
}

/** The same for rows that take long to work out: only those of the page that was asked for are. */
export function pagedRows<Item, Row>(c: Call, items: Item[], row: (item: Item) => Row, per_page?: number) {
  const page = paged(c, items, per_page)
  return { ...page, data: page.data.map(row) }
}

/** For so long the same request may mean the same thing: phones wait a minute for an answer before they ask again. */
export const ASKED_AGAIN = 90_000

/** The same for the same request. */
export const fingerprint = (form: object) => createHash('sha256').update(JSON.stringify(form)).digest('hex')

export const HOUR = 3_600_000
export const DAY = 24 * HOUR
const SHANGHAI = 8 * HOUR

/** The people's day, whatever the server's clock is set to. */
export const dayOf = (moment: number) => new Date(moment + SHANGHAI).toISOString().slice(0, 10)

/** A moment as people read it, such as "2026-12-23 07:32". */
export const minuteOf = (moment: number) => new Date(moment + SHANGHAI).toISOString().slice(0, 16).replace('T', ' ')

/** What orders, payments and agreements are called by outside: the minute, then chance. */
export const serialNumber = (now: number) =>
  `${minuteOf(now).replace(/\D/g, '')}${String(randomInt(1e8)).padStart(8, '0')}`

/** When a day begins in Shanghai. */
export const startOfDay = (day: string) => Date.parse(`${day}T00:00:00Z`) - SHANGHAI
