import { Hono, type Context } from 'hono'
import type { ApiResponse, PagedList } from '../src/store/services'
import { people, type Person } from './people'
import type { Part, World } from './world'

export interface Env {
  Variables: { world: World; token: string }
}

export type Call = Context<Env>

/** The routes of one subject. */
export const subject = () => new Hono<Env>()

/** A subject's part of the state. */
export const state = <T>(c: Call, part: Part<T>): T => c.var.world.get(part)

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

/** The person behind the token in use, or nobody. */
export function visitor(c: Call): Person | undefined {
  const { tokens } = state(c, sessions)
  const id = tokens[c.var.token]?.user_id
  return id ? state(c, people).find(person => person.id === id) : undefined
}

/** All data of a person hang on this, never on an id that a call brings along. */
export function user(c: Call): Person {
  const person = visitor(c)
  if (!person) throw new Refusal('请先登录', 'NO LOGIN', 401)
  return person
}

/** The record that a path names, if it belongs to the person who asks. */
export function own<T extends { id: number; user_id: number }>(c: Call, records: T[], id = c.req.param('id')): T {
  const record = records.find(one => one.id === Number(id) && one.user_id === user(c).id)
  if (!record) throw new Refusal('没有找到这条记录')
  return record
}

export interface Sessions {
  tokens: Record<string, { user_id: number; created: number }>
}

export const sessions: Part<Sessions> = { name: 'sessions', seed: () => ({ tokens: {} }) }

/** The wanted fields of a call's body; what else it holds is not looked at. */
export async function body<T extends object>(c: Call): Promise<Partial<T>> {
  const value: unknown = await c.req.json().catch(() => ({}))
  return value && typeof value === 'object' && !Array.isArray(value) ? value : {}
}

export const text = (value: unknown, longest = 200) =>
  typeof value === 'string' || typeof value === 'number' ? String(value).slice(0, longest) : ''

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

export const nextId = (records: { id: number }[]) => Math.max(0, ...records.map(({ id }) => id)) + 1

const SHANGHAI = 8 * 3_600_000
export const DAY = 86_400_000

/** The people's day, whatever the server's clock is set to. */
export const dayOf = (moment: number) => new Date(moment + SHANGHAI).toISOString().slice(0, 10)

/** When a day begins in Shanghai. */
export const startOfDay = (day: string) => Date.parse(`${day}T00:00:00Z`) - SHANGHAI
