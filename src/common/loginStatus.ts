import { nextTick, watch } from 'vue'
import { forgetKept } from '@/kit/keptOnPages'
import { isOther, pageStack, startOver } from '@/kit/pages'
import { useStore, type LoginStatus } from '@/store'
import { globalData, personData } from '@/store/globalData'
import { cache } from './cache'
import { claimOnPages } from './keptMeasurements'
import { dropParkedChanges } from './parkedCalls'
import { currentLogin, forgetCalls } from './retryQueue'

/** The login status as the server last told it to `session`, which asks again where it needs to. */
export const lastStatus = { record: {} as LoginStatus, needSync: true }

/** Also before the server has said anything in this run; 0 for a guest. */
export const knownUserId = () => Number(useStore().status.user_id || cache.get('user_id')) || 0

/**
 * For what begins now and may end later. What it gives tells whether that may go on: not after a logout, nor in somebody
 * else's login. One that has only run out leaves everybody what he has begun.
 */
export function rememberPerson() {
  const [user_id, login] = [knownUserId(), currentLogin()]
  return () => login === currentLogin() || !user_id || user_id === knownUserId()
}

/** Waits until somebody is logged in, and gives whether it is this person. */
export async function isNextLogin(user_id: number) {
  const store = useStore()
  if (!store.login) {
    await new Promise<void>(resolve => {
      watch(
        () => store.login,
        () => resolve(),
        { once: true },
      )
    })
  }
  return user_id === knownUserId()
}

/** A login has ended: by the server's word, or since the next one begins. */
export function endLogin() {
  const store = useStore()
  const { is_user, user_id } = store.status
  if (is_user && user_id) for (const page of pageStack) page.owner = user_id
  lastStatus.record = {}
  store.forgetUser()
  store.GET_STATUS({ is_user: 0, user_id: 0 })
}

/**
 * What somebody else has left open would go on in the name of who is logged in now, with what was typed there: it ends,
 * and the home opens.
 */
export function endPagesOfOthers({ is_user, user_id }: LoginStatus) {
  forgetKept(is_user ? user_id : 0)
  if (!is_user || !pageStack.some(({ owner }) => isOther(owner, user_id))) return
  claimOnPages(pageStack, user_id)
  forgetCalls()
  dropParkedChanges()
  startOver().catch(error => console.error('首页没有打开：', error))
  // Also what they leave behind as they end, such as honours that nobody has seen.
  void nextTick(() => Object.assign(globalData, personData()))
}

/** Before the app's state names who is logged in, or that nobody is any more. */
export function makeWayFor(status: LoginStatus) {
  if (!status.is_user || isOther(useStore().status.user_id, status.user_id)) endLogin()
  endPagesOfOthers(status)
}

/** Applies a login status from the server to the whole app. */
export function setUserAuthInfo(status: LoginStatus = {}) {
  const store = useStore()
  makeWayFor(status)
  if (status.is_can_auth_login === 0 || status.is_can_auth_login === 1) {
    store.setIsShowWxLogin(status.is_can_auth_login === 1)
  }
  store.GET_STATUS({
    is_auth: status.is_auth || 0,
    is_bind: status.is_bind ? 1 : 0,
    is_user: status.is_user ? 1 : 0,
    user_id: status.user_id || 0,
  })
  if (status.is_user) cache.set('user_id', status.user_id || 0)
  cache.set('openid', status.openid || '')
  cache.set('is_bind_wechat', status.is_bind ? 1 : 0)
  cache.set('session_key', status.session_key || '')
}

/** Nobody is logged in any more: nothing of the person may reach the next one, not even a call that waits. */
export function forgetLogin() {
  lastStatus.needSync = true
  forgetCalls()
  setUserAuthInfo()
}
