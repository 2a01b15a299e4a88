import { openPage, topPage } from '@/kit/pages'
import { useStore, type LoginStatus, type User } from '@/store'
import { globalData } from '@/store/globalData'
import type { ApiResponse } from '@/store/services'
import { alert } from './alert'
import { cache } from './cache'
import { replaceParamVals } from './jumps'
import { forgetLogin, lastStatus } from './loginStatus'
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
        successFun: ({ data = {} }: ApiResponse<LoginStatus>) => {
          session.status = data
          const store = useStore()
          if (!data.is_user) store.forgetUser()
          store.GET_STATUS(data)
          cache.set('is_auth', data.is_auth)
          cache.set('user_id', data.user_id || 0)
          resolve(data)
        },
        errorFun: ({ error_code }) => {
          if (error_code !== 'ACCOUNT_ERROR') {
            void alert.info('同步登陆状态失败！请尝试刷新页面', () => void session.getStatus())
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

  isWeChat: () => false,
  wechatLogin: async () => undefined,
}

/**
 * After a login or a registration. The server has bound the person to the token in use; the app learns who it is and
 * asks again for everything that depends on it.
 */
export function beginSession({ user_id, user_info, phone }: { user_id: number; user_info?: User; phone: string }) {
  const store = useStore()
  forgetCalls()
  store.forgetUser()
  cache.set('userInfo', JSON.stringify(user_info ?? { user_id }))
  cache.set('user_id', user_id)
  cache.set('phone', phone)
  globalData.isShowPagePopup = true
  globalData.isHandleLogin = true
  Object.assign(lastStatus, { record: { is_user: 1, user_id }, needSync: true })
  store.GET_STATUS(session.status)
  void session.check()
}

const NEW_TOKEN_TRIES = 3

/**
 * After a logout or a cancelled account: forgets the person on this phone and fetches a token of nobody's. The shop
 * that the phone belongs to stays. Goes on without a token when none can be had; the next call asks again.
 */
export async function endSession() {
  const kept = ['shop_code', 'logined'].map(key => [key, cache.get(key)] as const)
  cache.delAll()
  for (const [key, value] of kept) if (value) cache.set(key, value)
  forgetLogin()
  for (let tries = 0; tries < NEW_TOKEN_TRIES; tries++) {
    try {
      return await token.init()
    } catch (error) {
      console.error('获取签名失败', error)
    }
  }
}
