import type { AjaxOptions, ApiResponse } from '@/store/services'

/** A call on its way, remembered so that it can be sent again just as it was made. */
export interface Call {
  options: Pick<AjaxOptions, 'url' | 'errorFun'>
  /** The login that it was made under. */
  login: number
  /** How often it has been sent again with a new token. */
  renewals: number
  /** Its caller waits for the answer to the next sending. */
  pending: boolean
  send: () => void
  refuse: (body: ApiResponse) => void
}

/** Calls that the server refused for their token or login. They go out again with the next new token. */
export const retryQueue: Call[] = []

let login = 0

export const currentLogin = () => login

/** At a login and a logout: what one person asked for must not go out in the next one's name. */
export function forgetCalls() {
  login++
  retryQueue.length = 0
}
