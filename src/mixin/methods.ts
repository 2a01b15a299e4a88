import { bindShare, getUnreadMessages, getUser, getUserCode } from '@/api/app'
import { alert } from '@/common/alert'
import { cache } from '@/common/cache'
import { isTold } from '@/common/call'
import { events } from '@/common/events'
import { goAppSetting, requestPermissions, type PermissionId } from '@/common/jurisdiction'
import { url } from '@/common/jumps'
import { $config } from '@/config'
import { copyText } from '@/kit/clipboard'
import { device } from '@/kit/device'
import { showActionSheet, showModal, showToast } from '@/kit/feedback'
import { pageWindow, relaunch, topPage, type ShareRequest } from '@/kit/pages'
import { chooseImage, previewPictures, type PickerOptions } from '@/kit/pictures'
import { parseAnswer, saysNo } from '@/rules/answers'
import { profileTrouble } from '@/rules/bodyProfile'
import { useStore, type User } from '@/store'
import type { ApiResponse } from '@/store/services'

export { goAppSetting, requestPermissions }

const PERMISSION_FOR: Record<'album' | 'camera', PermissionId> = {
  album: 'WRITE_EXTERNAL_STORAGE',
  camera: 'CAMERA',
}

/** Lets the user take or pick pictures, once the app may. */
export async function handleChooseImage(options: PickerOptions = {}) {
  const sources = Array.isArray(options.sourceType) && options.sourceType.length ? options.sourceType : undefined
  let source = sources?.length === 1 ? sources[0] : undefined
  if (!source) {
    const choice = await showActionSheet(['拍摄', '从相册选择'])
    if (choice < 0) return
    source = choice === 0 ? 'camera' : 'album'
  }
  if (!(source in PERMISSION_FOR)) {
    return console.error('chooseImage 参数错误，期望值是：["album"]、["camera"]、["album","camera"]，得到：', sources)
  }
  await requestPermissions(PERMISSION_FOR[source], () => chooseImage({ ...options, sourceType: [source] }))
}

/** Shows a picture full-screen, among others where they are given. */
export const seeImg = (address: string, addresses: string[] = [address]) => previewPictures(addresses, address)

export interface ShareCard {
  imageUrl: string
  title: string
  /** The page of the mini program that the card opens, with its query. */
  path: string
  /** Runs after the card was shared. */
  callback?: () => void
  [field: string]: unknown
}

/** Shares a card of the maker's mini program into a chat. */
export function handleAppShare({ callback, ...card }: ShareCard) {
  if (!card.imageUrl) throw new Error('缺少分享图片：imageUrl')
  if (!card.title) throw new Error('缺少分享标题：title')
  if (!card.path) throw new Error('缺少页面路径：path')
  const miniProgram = { ...$config.miniProgram, path: card.path, type: 0 }
  device()
    .share({ provider: 'weixin', type: 5, scene: 'WXSceneSession', miniProgram, ...card })
    .then(
      result => {
        console.info('分享结果：', result)
        if (!result.code) callback?.()
      },
      error => console.info('分享结果：', error),
    )
}

/** Shares the page in front as it wants to be shared, from a button on it or from the platform's menu. */
export function sharePage(request: ShareRequest) {
  const content = topPage()?.sharing?.(request)
  if (!content) return
  const { path, ...card } = content
  const scene = request.to === 'friend' ? 'WXSceneSession' : 'WXSceneTimeline'
  device()
    .share({ provider: 'weixin', type: 5, scene, miniProgram: { ...$config.miniProgram, path, type: 0 }, ...card })
    .catch(error => console.info('分享结果：', error))
}

/** Opens the house's customer service in the messaging platform. */
export function openService() {
  device()
    .openCustomerChat($config.customerService)
    .catch(error => console.error('客服没有打开：', error))
}

/** Opens a page of a mini program; where it doesn't open, the user reads why. */
export async function openMiniProgram(id: string, path: string) {
  try {
    if (!(await device().openMiniProgram({ id, path, type: 0 }))) alert.message('请安装微信')
  } catch (reason) {
    const { code = '', message = '' } = reason as { code?: string | number; message?: string }
    void alert.info({ title: '跳转失败', content: `${code}-${message}` })
  }
}

/** Shares one picture into a chat. */
export function handleAppShareFriend(imageUrl: string) {
  device()
    .share({ provider: 'weixin', scene: 'WXSceneSession', type: 2, imageUrl })
    .then(
      result => console.info('分享成功:', result),
      error => console.info('分享失败:', error),
    )
}

/** The title that a share link names its page by; without a route that of the page in front. */
export function getCurrentPageTitle(route = topPage()?.route ?? '') {
  const window = pageWindow(route)
  return window ? (window.title ?? '') : 'Molvi减脂'
}

/** Reads the user's record afresh. Settles only for somebody who is logged in. */
export async function asyncGetUserInfo(_first?: unknown, _second?: unknown, flag: unknown = false) {
  const user = ((await getUser()) ?? {}) as User
  // The login may have ended while the answer was on its way: the phone must not remember him again.
  if (!useStore().login) return { ...user, flag }
  cache.set('userInfo', JSON.stringify(user))
  // What this answer leaves out is known from an earlier one.
  const known = { phone: user.phone, user_id: user.id, level: user.level_id }
  for (const [key, value] of Object.entries(known)) if (value !== undefined) cache.set(key, value)
  return { ...user, flag }
}

/** The user's record as it was last read; an empty one when there is none. */
export function getStorageUserInfo(): Partial<User> {
  try {
    return parseAnswer(cache.get('userInfo'))
  } catch {
    return {}
  }
}

/** After somebody has proven that a phone number is his. */
export function rememberPhone(phone: string) {
  cache.set('phone', phone)
  const user = getStorageUserInfo()
  if (user.id) cache.set('userInfo', JSON.stringify({ ...user, phone }))
}

/** Whom the phone remembers, as long as the server hasn't said that nobody is logged in. */
export function knownUser(): Partial<User> {
  const { is_user, user_id } = useStore().status
  if (saysNo(is_user)) return {}
  const user = getStorageUserInfo()
  // The answer to a login may say nothing of him but who he is.
  return user.id || !user_id ? user : { ...user, id: user_id }
}

/** A code for the companion mini program. It rejects when there is none: the user has been told why. */
export const setUserCode = () =>
  getUserCode().catch((refusal: ApiResponse) => {
    const content = `跳转失败：${refusal.error_msg}`
    if (!isTold(refusal)) void showModal({ title: '温馨提示', content, showCancel: false })
    throw refusal
  })

/** Binds the user to the one whose share link he followed. */
export function shareBind(sharer?: string) {
  if (!sharer) return
  bindShare(sharer).then(
    () => console.info('分享绑定成功'),
    error => console.info('分享绑定失败', error),
  )
}

/** Counts the unread messages for the bottom bar. */
export async function getChatNum() {
  const unread = await getUnreadMessages().catch(() => undefined)
  if (!unread) return
  const isRed = Boolean(unread.message_count || unread.system_notice_count)
  cache.set('chatInfo', { ...unread, isRed, isshowTips: isRed })
  events.emit('cacheChanged', 'chatInfo')
}

/**
 * Whether height (cm) or age can't be right; the user is then led to the page where he can mend them. `type` says what
 * follows there: the scale, unless the caller wants something else.
 */
export function checkUserInfo(height?: number | string, age?: number | string, type = 4) {
  const content = profileTrouble(height, age)
  if (!content) return false
  void showModal({ title: '提示', content, cancelText: '取消', confirmText: '去修改' }).then(
    agreed => agreed && url.toUrl('/health/improve-info', { type }),
  )
  return true
}

/** From here on the app stands in somebody's small shop, until its user goes back to the whole one. */
export function enterSmallShop(code: string, link = '/personal/small_shop/index') {
  cache.set('shop_code', code)
  useStore().GET_RENOVATION()
  return relaunch(`${link}?shop_code=${code}`)
}

/** Back to the whole shop, which has a front of its own. */
export function leaveSmallShop() {
  const store = useStore()
  cache.del('shop_code')
  store.bottom_tabbar = []
  store.GET_RENOVATION()
}

/** Copies a text; without callbacks the user reads how it went. */
export function handleClipboard(text: string, _event?: unknown, success?: () => void, failure?: () => void) {
  copyText(text).then(
    success ?? (() => showToast({ title: '复制成功' })),
    failure ?? (() => showToast({ title: '复制失败' })),
  )
}
