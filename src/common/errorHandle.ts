import { showModal } from '@/kit/feedback'
import { pageStack, relaunch, topPage } from '@/kit/pages'
import type { ApiResponse } from '@/store/services'
import { url } from './jumps'
import { forgetLogin } from './loginStatus'
import { retryQueue, type Call } from './retryQueue'

/** What the handlers need of the request layer. */
export interface Renewal {
  /** Fetches a new token. */
  init: () => Promise<void>
  /** Learns who is logged in with it. */
  syncStatus: () => void
  /** Settles the app-wide promise of a first renewed token. */
  renewed: () => void
}

/** "refused" goes on to the screen that made the call; "resent" has not finished yet; "kept" stays here. */
type Outcome = 'refused' | 'resent' | 'kept'

type Handler = (call: Call, body: ApiResponse, renewal: Renewal) => Outcome

const LOGIN_PAGE = 'pages/login/login'
const HOME = '/pages/index/index'

// A server that refuses every new token would otherwise be asked for ever.
const MOST_RENEWALS = 2
const MOST_RESTARTS = 3
const RESTARTS_WITHIN = 60_000

let isRefreshingToken = false
let isShowResetLogin = false
const restarts: number[] = []

async function renew(renewal: Renewal, body: ApiResponse) {
  isRefreshingToken = true
  try {
    await renewal.init()
    isRefreshingToken = false
    for (const call of retryQueue.splice(0)) call.send()
    renewal.syncStatus()
    renewal.renewed()
  } catch {
    isRefreshingToken = false
    const waiting = retryQueue.filter(call => call.pending)
    for (const call of waiting) {
      retryQueue.splice(retryQueue.indexOf(call), 1)
      call.refuse(body)
    }
  }
}

/** The server's refusals that the whole app answers alike, whatever screen made the call. */
export const errorHandle: Record<string, Handler | undefined> = {
  AUTHORIZATION_INVALID(call, body, renewal) {
    if (call.options.url === '/api/init' || call.renewals >= MOST_RENEWALS) return 'refused'
    call.renewals++
    call.pending = true
    retryQueue.push(call)
    if (!isRefreshingToken) void renew(renewal, body)
    return 'resent'
  },

  'NO LOGIN'(call) {
    retryQueue.push(call)
    const top = topPage()
    if (isShowResetLogin || top?.route === LOGIN_PAGE || top?.route === 'pages/login/register') return 'kept'
    if (pageStack.length > 1 || !top) url.toUrl(`/${LOGIN_PAGE}`)
    else {
      const query = Object.entries(top.query).map(([key, value]) => `${key}=${value}`)
      url.toUrl(`/${LOGIN_PAGE}?callback=/${encodeURIComponent(`${top.route}?${query.join('&')}`)}`)
    }
    return 'kept'
  },

  ACCOUNT_ERROR(call, _body, renewal) {
    const now = Date.now()
    while (restarts.length && now - restarts[0]! > RESTARTS_WITHIN) restarts.shift()
    if (call.options.url === '/api/init' || restarts.length >= MOST_RESTARTS) return 'refused'
    restarts.push(now)
    retryQueue.push(call)
    renewal.init().then(
      () => url.reLaunch(HOME),
      () => undefined,
    )
    return 'kept'
  },

  'RESET LOGIN'(_call, body) {
    if (!isShowResetLogin) void askForNewLogin(body.error_msg)
    return 'kept'
  },
}

async function askForNewLogin(content: string) {
  isShowResetLogin = true
  const again = await showModal({ title: '提示', content, cancelText: '返回首页', confirmText: '重新登录' })
  forgetLogin()
  isShowResetLogin = false
  if (!again) await relaunch(HOME)
  else if (topPage()?.route !== LOGIN_PAGE) await relaunch(`/${LOGIN_PAGE}`)
}
