import { session } from '@/common/session'
import { forgetLogin } from '@/common/loginStatus'
import { token } from '@/common/request'
import { $config } from '@/config'
import { relaunch } from '@/kit/pages'

export interface SentMessage {
  phone: string
  purpose: string
  code: string
  sent_at: number
}

export interface SeededPerson {
  id: number
  username: string
  role: string
}

async function ask<Data>(path: string, data?: object): Promise<Data> {
  const answer = await fetch(`${$config.api.url}/simulator/${path}`, {
    method: data ? 'POST' : 'GET',
    headers: data && { 'Content-Type': 'application/json' },
    body: data && JSON.stringify(data),
  })
  return (await answer.json()).list
}

export const getMessages = () => ask<SentMessage[]>('messages')
export const getPeople = () => ask<SeededPerson[]>('people')

/** The server no longer knows the app's token. */
export const revokeToken = () => ask('revoke', { token: token.get() })

/** The phone changes hands without a password; 0 is a guest. */
export async function changePerson(user_id: number) {
  forgetLogin()
  await ask('person', { token: token.get(), user_id })
  await session.getStatus()
  await relaunch('/pages/index/index')
}

/** Server and phone are as on the first day. */
export async function startAfresh() {
  await ask('reset', {})
  for (const key of Object.keys(localStorage)) if (key.startsWith('molvi.')) localStorage.removeItem(key)
  location.replace('/')
}
