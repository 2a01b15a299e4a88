import { nextTick, shallowRef, watch } from 'vue'
import { forgetLogin } from '@/common/loginStatus'
import { token } from '@/common/request'
import { session } from '@/common/session'
import { $config } from '@/config'
import type { MessengerProfile } from '@/kit/device'
import { relaunch } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { useStore } from '@/store'
import { forgetApp, outside } from './outside'

export interface SentMessage {
  phone: string
  purpose: string
  code: string
  sent_at: number
}

export interface Person {
  id: number
  username: string
  role: string
}

async function call<Data>(path: string, data?: object): Promise<Data> {
  const answer = await fetch(`${$config.api.url}/simulator/${path}`, {
    method: data ? 'POST' : 'GET',
    headers: data && { 'Content-Type': 'application/json' },
    body: data && JSON.stringify(data),
  })
  const { list, data: record } = await answer.json()
  return list ?? record
}

/** Text messages, newest first; nothing until they have been read. */
export const messages = shallowRef<SentMessage[]>()
/** Everybody whom the server knows. */
export const people = shallowRef<Person[]>([])

async function follow<Item>(list: { value?: Item[] }, path: string) {
  try {
    list.value = await call<Item[]>(path)
  } catch (error) {
    console.error('模拟器：', error)
  }
}

/** Keeps the lists up to date: only what the app asks for changes them. */
export function followServer() {
  // Another phone may have let days pass.
  call<{ days: number }>('clock').then(({ days }) => followClock(days), console.error)
  watch(
    () => [outside.requests, useStore().status.user_id],
    () => {
      void follow(messages, 'messages')
      void followDesks()
    },
    { immediate: true },
  )
  watch(
    () => useStore().status.user_id,
    () => follow(people, 'people'),
    { immediate: true },
  )
}

export const messengerProfile = () => call<MessengerProfile>('messenger/profile', {})
export const messengerCode = () => call<string>('messenger/code', {})

/** The reminders that the server sends in a minute of the day. */
export const remindersAt = (minute: number) =>
  call<{ title: string; content: string; url: string }[]>(`reminders?token=${token.get()}&minute=${minute}`)

export interface PayCode {
  out_trade_no: string
  subject: string
  amount: number
  /** Where it leads who scans it. */
  link: string
}

/** Pictures that somebody could scan to pay, newest first. */
export const payCodes = shallowRef<PayCode[]>()

/** The payment service says that it has the money. */
export async function payFor(out_trade_no: string) {
  await call('payment', { out_trade_no })
  await followDesks()
}

/** What waits for the people behind the app: sellers, reviewers, banks. */
export interface Desk {
  kind: string
  title: string
  jobs: { id: number; name: string; state?: string; actions: [name: string, action: string][] }[]
}

export const desks = shallowRef<Desk[]>([])

const followDesks = () => Promise.all([follow(payCodes, 'codes'), follow(desks, `desks?token=${token.get()}`)])

export async function decide(kind: string, id: number, action: string) {
  await call(`desks/${kind}/${id}`, { action })
  await followDesks()
}

/** The house gives the person in the app more detections. */
export const giveDetections = () => call('tongue', { token: token.get() })

/** What photos of a tongue can show, and which of it the next ones do. */
export const tongues = shallowRef<{ names: string[]; shown: number }>({ names: [], shown: 0 })
export const readTongues = async () => (tongues.value = await call(`tongues?token=${token.get()}`))
export async function showTongue(shown: number) {
  await call('tongues', { token: token.get(), shown })
  tongues.value = { ...tongues.value, shown }
}

/** What a photo of a report can show. */
export const getReports = () =>
  call<{ reports: { id: string; name: string }[]; shown: string }>(`reports?token=${token.get()}`)
export const showReport = (report: string) => call('reports', { token: token.get(), report })

/** The server no longer knows the app's token. */
export const revokeToken = () => call('revoke', { token: token.get() })

/** The phone changes hands without a password; 0 is a guest. */
export async function changePerson(user_id: number) {
  forgetLogin()
  await call('person', { token: token.get(), user_id })
  await session.getStatus()
  await relaunch('/pages/index/index')
}

/** The phone starts anew, since what it shows belongs to the day before. */
async function followClock(days: number) {
  if (days === outside.days) return
  outside.days = days
  // What is set here is kept with the next tick.
  await nextTick()
  location.reload()
}

/** Days pass for server and phone. */
export async function passDays(days: number) {
  await call('clock', { days: outside.days + days })
  await followClock(outside.days + days)
}

/** Server and phone are as on the first day. */
export async function startAfresh() {
  await call('reset', {})
  forgetApp()
  outside.days = 0
  await nextTick()
  storage.clear()
  location.replace('/')
}
