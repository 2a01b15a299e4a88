import { modals, showModal } from '@/kit/feedback'
import { openPage, relaunch, topPage } from '@/kit/pages'
import { useStore } from '@/store'
import type { ApiResponse } from '@/store/services'
import { tokenRenewed } from './launched'
import { endLogin, forgetLogin } from './loginStatus'
import { loginPage, retryQueue, type Call } from './retryQueue'

/** What the handlers need of the request layer. */
export interface Renewal {
  /** Fetches a new token. */
  init: () => Promise<void>
  /** Learns who is logged in with it. */
  syncStatus: () => void
}

/** "refused" goes on to the screen that made the call, "kept" stays here. */
type Handler = (call: Call, body: ApiResponse, renewal: Renewal) => 'refused' | 'kept'

const LOGIN_PAGE = 'pages/login/login'
const REGISTER_PAGE = 'pages/login/register'
const HOME = '/pages/index/index'

// A server that refuses every new token would otherwise be asked for ever.
const MOST_RENEWALS = 2
const MOST_RESTARTS = 3
const RESTARTS_WITHIN = 60_000

let isRefreshingToken = false
let isRestarting = false
let isOpeningLogin = false
let restarts: number[] = []

/** The server's refusals that the whole app answers alike, whatever screen made the call. */
export const errorHandle: Record<string, Handler | undefined> = {
  AUTHORIZATION_INVALID(call, body, renewal) {
    if (call.options.url === '/api/init' || call.renewals >= MOST_RENEWALS) return 'refused'
    call.renewals++
    call.pending = true
    retryQueue.push(call)
    if (!isRefreshingToken) void renewToken(body, renewal)
    return 'kept'
  },

  'NO LOGIN'(call) {
    if (useStore().login) endLogin()
    // Sent again with a new token, it has nobody waiting for it any more; and who has just left the login page for
    // another call isn't led there again by a late answer.
    const isFirst = !call.neededLogin && !call.staysHere && call.loginPages === loginPage.openings
    call.neededLogin = true
    retryQueue.push(call)
    if (isFirst && !isAskingForLogin() && !isOpeningLogin) void openLogin()
    return 'kept'
  },

  ACCOUNT_ERROR(call, _body, renewal) {
    if (call.options.url === '/api/init') return 'refused'
    if (!isRestarting) {
      restarts = restarts.filter(time => time > Date.now() - RESTARTS_WITHIN)
      if (restarts.length >= MOST_RESTARTS) return 'refused'
      void restart(renewal)
    }
    retryQueue.push(call)
    return 'kept'
  },

  'RESET LOGIN'(_call, body) {
    if (!isAskingForLogin()) void askForNewLogin(body.error_msg)
    return 'kept'
  },
}

/** Over the refused page, which is there again after the login with all that was done on it. */
export async function openLogin() {
  const top = topPage()
  if (top?.route === LOGIN_PAGE || top?.route === REGISTER_PAGE) return
  isOpeningLogin = true
  loginPage.openings++
  await openPage(`/${LOGIN_PAGE}?isBack=true`).catch(error => console.error('登录页没有打开：', error))
  isOpeningLogin = false
}

async function renewToken(refusal: ApiResponse, renewal: Renewal) {
  isRefreshingToken = true
  const hasToken = await renewal.init().then(
    () => true,
    () => false,
  )
  isRefreshingToken = false
  for (const call of retryQueue.splice(0)) {
    if (hasToken) call.send()
    else if (call.pending) call.refuse(refusal)
    else retryQueue.push(call)
  }
  if (!hasToken) return
  renewal.syncStatus()
  tokenRenewed()
}

/** With a new token the app starts again at its home. */
async function restart(renewal: Renewal) {
  isRestarting = true
  restarts.push(Date.now())
  try {
    await renewal.init()
    renewal.syncStatus()
    await relaunch(HOME)
  } catch {
    // Without a token the app stays where it is.
  }
  isRestarting = false
}

const LOG_IN_AGAIN = '重新登录'

/** The question ends without an answer when somebody else takes the phone. */
const isAskingForLogin = () => modals.some(({ options }) => options.confirmText === LOG_IN_AGAIN)

async function askForNewLogin(content: string) {
  const again = await showModal({ title: '提示', content, cancelText: '返回首页', confirmText: LOG_IN_AGAIN })
  forgetLogin()
  if (!again) await relaunch(HOME)
  else if (topPage()?.route !== LOGIN_PAGE) await relaunch(`/${LOGIN_PAGE}`)
}
