import { watch } from 'vue'
import { openPage, topPage } from '@/kit/pages'
import { useStore, type LoginStatus } from '@/store'
import { globalData } from '@/store/globalData'
import type { ApiResponse } from '@/store/services'
import { alert } from './alert'
import { cache } from './cache'
import { replaceParamVals } from './jumps'
import { endLogin, knownUserId, lastStatus, makeWayFor } from './loginStatus'
import { keptMeasurements, MEASUREMENTS, setMeasurements } from './keptMeasurements'
import { ajax, token } from './request'
import { forgetCalls } from './retryQueue'

/** Who is logged in, as the server says. */
export const session = {
  get status() {
    return lastStatus.record
  },
  set status(record: LoginStatus) {
    lastStatus.record = record
  },

  async check(): Promise<LoginStatus> {
    if (!token.get()) {
      lastStatus.needSync = false
      await token.init().catch(() => undefined)
    } else if (lastStatus.needSync) {
      lastStatus.needSync = false
      await session.getStatus()
    }
    return session.status
  },

  getStatus: () =>
    new Promise<LoginStatus & { result?: false }>(resolve => {
      ajax({
        url: '/api/status',
        // Only the server's own word ends a login.
        wantsRecord: true,
        successFun: ({ data = {} }: ApiResponse<LoginStatus>) => {
          makeWayFor(data)
          session.status = data
          useStore().GET_STATUS(data)
          cache.set('is_auth', data.is_auth)
          cache.set('user_id', data.user_id || 0)
          resolve(data)
        },
        errorFun: ({ error_code }) => {
          if (error_code !== 'ACCOUNT_ERROR') {
            alert.confirm('同步登陆状态失败！请再试一次', () => void session.getStatus())
          }
        },
        // Also when no answer came.
        completeFun: () => resolve({ result: false, is_user: 0 }),
      })
    }),

  /** Leads a guest to the login page and, after it, back to the page that he came from. */
  async goLogin() {
    if (useStore().status.is_user) return
    const page = topPage()
    const back = page ? replaceParamVals(page.query, `/${page.route}`) : ''
    await openPage(`/pages/login/login?callback=${encodeURIComponent(back)}`).catch(error =>
      console.error('登录页没有打开：', error),
    )
  },

  // Fixed names as well, though nothing here asks.
  isWeChat: () => false,
  wechatLogin: async () => undefined,
}

/**
 * Whether somebody is logged in. A page that a link has opened may be tapped before the server has said so; where it
 * doesn't, the user is told, and nothing follows.
 */
export async function hasLogin() {
  const store = useStore()
  if (store.status.is_user === undefined) {
    await new Promise<void>(resolve => {
      watch(
        () => store.status,
        () => resolve(),
        { once: true },
      )
      // What the start has asked may be lost.
      void session.getStatus()
    })
  }
  return Boolean(store.status.is_user)
}

/**
 * After a login or a registration. The server has bound the person to the token in use; the app learns who it is and
 * asks again for everything that depends on it.
 */
export function beginSession({ user_id, phone, userInfo }: { user_id: number; phone: string; userInfo?: object }) {
  forgetCalls()
  endLogin()
  makeWayFor({ is_user: 1, user_id })
  if (userInfo) cache.set('userInfo', JSON.stringify(userInfo))
  cache.set('user_id', user_id)
  cache.set('phone', phone)
  globalData.isShowPagePopup = true
  globalData.isHandleLogin = true
  Object.assign(lastStatus, { record: { is_user: 1, user_id }, needSync: true })
  useStore().GET_STATUS(session.status)
  void session.check()
}

const NEW_TOKEN_TRIES = 3

/** The shop, and weigh-ins that the server lacks: they go to nobody but their person. */
const STAYS = ['shop_code', 'logined', MEASUREMENTS]

/** What stays on the phone, by why its person goes. */
const KEPT = {
  logout: STAYS,
  /** He came by an invitation, which counts for the account that he makes now. */
  registration: [...STAYS, 'iv_code', 'share_from_link', 'qz'],
  /** Of a closed account nothing is left: only what waits for others. */
  cancellation: [MEASUREMENTS],
}

/**
 * After the server has logged somebody out or closed his account: forgets him on this phone and fetches a token of
 * nobody's. Goes on without a token when none can be had; the next call asks again.
 */
export async function endSession(reason: keyof typeof KEPT) {
  if (reason === 'cancellation') {
    const user_id = knownUserId()
    setMeasurements(keptMeasurements().filter(one => one.user_id !== user_id))
  }
  const kept = KEPT[reason].map(key => [key, cache.get(key)] as const)
  forgetCalls()
  endLogin()
  cache.delAll()
  for (const [key, value] of kept) if (value) cache.set(key, value)
  useStore().bottom_tabbar = []
  if (reason === 'logout') useStore().setAuthUserInfo()
  for (let tries = 0; tries < NEW_TOKEN_TRIES; tries++) {
    try {
      return await token.init()
    } catch (error) {
      console.error('获取签名失败', error)
    }
  }
}
