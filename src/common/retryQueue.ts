import type { HttpAnswer } from '@/kit/http'
import type { AjaxOptions, ApiResponse } from '@/store/services'

/** A call on its way, remembered so that it can go out again just as it was made. */
export interface Call {
  options: Pick<
    AjaxOptions,
    'url' | 'checkLogin' | 'showModal' | 'wantsRecord' | 'successFun' | 'errorFun' | 'completeFun'
  >
  /** Asks the server, an upload with its file. */
  request: () => Promise<HttpAnswer>
  hideSpinner: () => void
  /** The login that it was made under. */
  login: number
  /** Somebody was logged in: the answer is for nobody else. */
  isPersonal: boolean
  /** How often it was refused for its token. */
  renewals: number
  /** It was refused because nobody was logged in. */
  neededLogin?: boolean
  /** How often the login page had been opened by then. */
  loginPages: number
  /** The page that made it came back by itself: it doesn't lead a guest away again. */
  staysHere: boolean
  /** Its caller still waits for the answer. */
  pending: boolean
  send: () => void
  /** Ends it without another try. */
  refuse: (body: ApiResponse) => void
  /** Ends it without a word: it belonged to an earlier login. */
  drop: () => void
}

/** Calls that the server refused for their token or login. They go out again with the next new token. */
export const retryQueue: Call[] = []

/** How often a refused call has opened the login page, and whether it may now. */
export const loginPage = { openings: 0, staysClosed: false }

/** Who has declined to log in is asked by none of the pages to which he goes back. */
export function withoutLoginPage(ask: () => unknown) {
  loginPage.staysClosed = true
  try {
    ask()
  } finally {
    loginPage.staysClosed = false
  }
}

let login = 0

export const currentLogin = () => login

/** At a login and a logout: what one person asked for must not go out in the next one's name. */
export function forgetCalls() {
  login++
  for (const call of retryQueue.splice(0)) if (call.pending) call.drop()
}
