import { nextTick } from 'vue'
import { addVisitor, getHoverButton, reportUpdate } from './api/app'
import { cache } from './common/cache'
import { $isResolve } from './common/launched'
import { learnPushCid } from './common/pushClient'
import { readLaunchParams } from './common/shareLink'
import { device, type PushMessage } from './kit/device'
import { openPage, type Query } from './kit/pages'
import { offerUpdate } from '@/components/settings/offerUpdate'
import { useStore } from './store'
import { globalData } from './store/globalData'

const UPDATE_CHECK_AFTER = 5000
const PUSH_OPENS_AFTER = 1000

// The user has been told by then, or needn't know.
const logged = (what: string) => (error: unknown) => console.error(what, error)

/** Runs once, before the first page. */
export function launch() {
  const phone = device()
  phone.listenToPush(receivePush)
  learnPushCid()
  globalData.systemInfo = phone.systemInfo()
  globalData.curPlatform = globalData.systemInfo.platform!
  globalData.supportSkyline = false
  cache.set('app_init', 1)
  cache.del('need_sys')
  if (!cache.get('openScreen')) cache.set('openScreen', 1)
  void nextTick(() =>
    setTimeout(() => offerUpdate({ cid: globalData.pushCid }).catch(logged('版本信息2：')), UPDATE_CHECK_AFTER),
  )
  getHoverButton().then(button => button && useStore().SET_HORVER_BTN(button), logged('悬浮按钮：'))
  useStore().GET_CART_NUM()
}

let taken: Query | undefined

/** Runs after the launch and whenever the user comes back to the app, with the query that it was opened with. */
export function show(query: Query) {
  // One link is one visit and one inviter, however often the user comes back to the app.
  const isNew = query !== taken
  taken = query
  if (isNew) takeOver(query)
  try {
    device().setBadge(0)
  } catch (error) {
    console.error('清除角标异常', error)
  }
  useStore().GET_RENOVATION()
  $isResolve()
  if (isNew) recordVisit(query)
  reportStoredUpdate().catch(logged('更新记录：'))
}

function takeOver(query: Query) {
  globalData.launchParams = readLaunchParams(query, device().launchScene?.())
  if (!query.user_id_code) return
  globalData.user_id_code = query.user_id_code
  globalData.app_user_id = query.app_user_id
}

function recordVisit({ share_source, iv_code, id }: Query) {
  if (!share_source) return
  addVisitor({ share_from: iv_code, scene_id: id || undefined, type: share_source }).catch(logged('访问记录：'))
}

/** The update page leaves behind what it installed; the server hears of it as soon as it can be reached. */
async function reportStoredUpdate() {
  const stored = cache.get('update_version_json')
  if (!stored) return
  const record = JSON.parse(stored)
  await reportUpdate({ ...record, device_information: JSON.stringify(record.device_information) })
  cache.set('update_version_json', '')
}

function receivePush(message: PushMessage) {
  const { type, payload } = message
  const address = typeof payload === 'object' ? payload.url : undefined
  if (address) setTimeout(() => openPage(address).catch(logged('点击推送消息：')), PUSH_OPENS_AFTER)
  if (type === 'receive' && payload !== 'LocalMSG') device().showLocalNotice(message)
}
