import { call } from '@/common/call'
import { saysNo } from '@/rules/answers'
import type { User } from '@/store'

/** Settles for everybody: who isn't logged in is led to the login page. */
export const getProfile = () => call<{ data?: User }>('GET', '/api/users').then(answer => answer.data ?? { id: 0 })

export const hasPayPassword = () =>
  call<{ data?: { is_exist_password?: number } }>('GET', '/api/user/paypasswords').then(
    answer => answer.data?.is_exist_password ?? 0,
  )

/** Whether the user may still say who recommended the app to him. */
export const canBindReferrer = () =>
  call<{ data?: { can_bind?: number } }>('GET', '/api/user/can-binds').then(answer => !saysNo(answer.data?.can_bind))

interface ProfileChange {
  username?: string
  /** The id of an uploaded picture. */
  headimg?: number
  area_id?: number
}

/** Nothing covers the page meanwhile, so these two are given up in time for another try; sent twice, they do no harm. */
const LONGEST_SAVE = 20_000

/** The screen itself says what went wrong. */
export const saveProfile = (change: ProfileChange) =>
  call('PUT', '/api/users', change, { quiet: true, timeout: LONGEST_SAVE })

export const bindReferrer = (phone: string) => call('POST', '/api/user/binds', { phone }, { timeout: LONGEST_SAVE })

/** Asks the server to close the account. For 15 days a login takes that back. */
export const closeAccount = () => call('POST', '/api/log-off', undefined, { isLoading: true })
