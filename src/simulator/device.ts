/*
 * Plays a phone for the app by taking over the browser's device and replacing what depends on a
 * system, a messenger or a person. The state it shares with its surroundings is `outside`, read at
 * the moment of each call, so a changed setting counts from the next call on. Where somebody has
 * to decide, a method waits for `ask`; a refusal becomes a rejected promise, and what was done is
 * reported through `tell`. Pushes take a path of their own: straight to the listeners, or by way
 * of a notice that reaches them when it is opened.
 */
import { watch } from 'vue'
import { browserDevice } from '@/kit/browserDevice'
import type { Device, PermissionState, PushMessage, ShareRecord } from '@/kit/device'
import { showToast } from '@/kit/feedback'
import { openPage } from '@/kit/pages'
import { pause } from '@/kit/pause'
import { simulatedCamera } from './camera'
import { simulatedRecorder } from './microphone'
import { ask, isAway, outside, tell, type Question } from './outside'
import { readPayment } from './payment'
import { simulatedScale } from './scale'
import { messengerCode, messengerProfile, payFor } from './server'
import { simulatedTape } from './tape'

/** From here on the phone stands in a frame beside the panel. */
export const WIDE = '(min-width: 900px)'

const HOUSE = 'Molvi减脂'
const MESSENGER = '微信'

/** What the system says that a permission is for, on Android and on iOS. */
const WANTED: Record<string, [onAndroid: string, onIos: string]> = {
  findDevices: ['获取此设备的位置信息', '使用你的位置'],
  takePictures: ['拍摄照片和录制视频', '访问你的相机'],
  choosePictures: ['访问照片和媒体内容', '访问你的照片'],
  recordSound: ['录制音频', '访问你的麦克风'],
  call: ['拨打电话和管理通话', '拨打电话'],
}

/**
 * The value of the chosen answer is stored as the new permission state, so it must be a valid one.
 * An id without an entry in `WANTED` throws here.
 */
function permissionQuestion(id: string): Omit<Question, 'answer'> {
  const [onAndroid, onIos] = WANTED[id]!
  if (outside.platform === 'ios') {
    return {
      title: `“${HOUSE}”\n想要${onIos}`,
      answers: [
        { label: '不允许', value: 'refused' },
        { label: '允许', value: 'granted', isMain: true },
      ],
    }
  }
  return {
    title: `允许“${HOUSE}”\n${onAndroid}吗？`,
    answers: [
      { label: '仅在使用中允许', value: 'granted', isMain: true },
      { label: '本次拒绝', value: 'ask' },
      { label: '拒绝，不再询问', value: 'refused' },
    ],
  }
}

/**
 * A set, so a function that is added twice is called once, and one removal is enough to silence
 * it.
 */
const pushListeners = new Set<(message: PushMessage) => void>()

const handOver = (message: PushMessage) => pushListeners.forEach(listener => listener(message))

/** The system shows a message, and tells the app when somebody taps it. */
function showNotice(message: PushMessage) {
  // With notices off the message is dropped, not kept for later.
  if (!outside.notices) return
  const { title = HOUSE, content = '' } = message
  // There is one place for a notice, so a newer one replaces the last. `type` comes after the
  // spread to turn 'receive' into 'click'.
  outside.notice = { title, content, open: () => handOver({ ...message, type: 'click' }) }
}

/** Somebody sends a push: the app in front gets it itself, in its absence the system shows a notice. */
export function push(message: Omit<PushMessage, 'type'>) {
  if (isAway()) remind(message)
  else handOver({ ...message, type: 'receive' })
}

/** A push that the system shows itself, whatever is in front: the app hears of it only when somebody taps it. */
export function remind(message: Omit<PushMessage, 'type'>) {
  // Counted only while the app is away and notices are allowed; a message in front of the open app
  // leaves the badge alone.
  if (isAway() && outside.notices) outside.badge++
  showNotice({ ...message, type: 'receive' })
}

/** Rejects when the person says no. */
async function agree(what: string, yes: string, question: Omit<Question, 'answer' | 'answers'>) {
  const answers = [
    { label: yes, value: 'yes', isMain: true },
    { label: '取消', value: 'no' },
  ]
  // Whatever isn't 'yes' rejects, with a message such as "share:fail cancel".
  if ((await ask({ ...question, answers })) !== 'yes') throw new Error(`${what}:fail cancel`)
}

/** The messaging platform asks whether it may tell the app something. */
async function grant(what: string, title: string, text: string) {
  // Checked before anything is asked, so that a missing messenger fails with "not installed" and
  // not with "cancel".
  if (!outside.hasMessenger) {
    showToast({ title: '请先安装微信' })
    throw new Error(`${what}:fail not installed`)
  }
  await agree(what, '允许', { app: MESSENGER, title, text })
}

/**
 * Type 2 is told as a picture; any other type is told as a mini program card.
 */
const describeShare = ({ type, scene, title = '', imageUrl, miniProgram }: ShareRecord) =>
  type === 2
    ? { what: '图片', detail: scene === 'WXSceneTimeline' ? '发到了朋友圈' : '发给了朋友', picture: imageUrl }
    : { what: '小程序卡片', detail: title, picture: imageUrl, link: miniProgram?.path }

const PACKAGE_PARTS = 12
const PART_MILLISECONDS = 120

/** The phone that the panel plays. */
export const simulatedDevice: Device = {
  ...browserDevice,

  // A function, so that switching the platform shows in the next call. The overrides have to
  // follow the spread to win.
  systemInfo: () => ({
    ...browserDevice.systemInfo(),
    platform: outside.platform,
    brand: outside.platform === 'ios' ? 'apple' : 'molvi',
  }),
  appVersion: () =>
    outside.isOldVersion ? { versionCode: 90, version: '1.0.0' } : { versionCode: 100, version: '1.1.0' },
  launchScene: () => outside.launchScene || undefined,

  // An id without a stored state counts as granted.
  permission: id => outside.permissions[id] ?? 'granted',
  async requestPermission(id) {
    // Only 'ask' brings up the question. Being refused for this once stores 'ask' again, so the
    // next request repeats it, while 'granted' and 'refused' are returned without asking.
    if (outside.permissions[id] === 'ask') {
      outside.permissions[id] = (await ask(permissionQuestion(id))) as PermissionState
    }
    return outside.permissions[id] ?? 'granted'
  },
  openSettings: () => void (outside.front = 'settings'),
  noticesAllowed: () => outside.notices,

  bluetooth: () => outside.bluetooth,
  // Hands back Vue's stop function; the listener hears of changes, not of the state at the start.
  watchBluetooth: listener => watch(() => outside.bluetooth, listener),
  openBluetoothSettings: () => void (outside.front = 'settings'),
  scale: simulatedScale,
  tape: simulatedTape,

  async share(record) {
    const title = record.scene === 'WXSceneTimeline' ? '分享到朋友圈' : '发送给朋友'
    const question = { app: MESSENGER, title, text: record.title, picture: record.imageUrl }
    await agree('share', '发送', question)
    tell(describeShare(record))
    return {}
  },
  async openMiniProgram({ path }) {
    // A missing messenger is answered with false, whereas cancelling the question below rejects.
    if (!outside.hasMessenger) return false
    // The house's own mini program has this page, too.
    if (path.startsWith('/subPackages/tongue/index')) {
      await openPage(path)
      return true
    }
    await agree('launchMiniProgram', '用完了，返回', { app: MESSENGER, title: '小程序', text: path })
    tell({ what: '小程序', detail: path })
    return true
  },
  async openCustomerChat({ url }) {
    await agree('openCustomerServiceChat', '聊完了，返回', { app: MESSENGER, title: '客服会话', text: url })
    tell({ what: '客服会话', detail: url })
  },
  async messengerProfile(reason) {
    await grant('getUserProfile', `${HOUSE} 申请获取你的昵称、头像`, reason)
    return messengerProfile()
  },
  async messengerCode() {
    await grant('login', `${HOUSE} 申请使用你的微信登录`, '不会得到你的微信密码')
    return messengerCode()
  },
  async pay(provider, order) {
    const { subject, number, price } = readPayment(order)
    const answer = await ask({
      app: provider === 'alipay' ? '支付宝' : '微信支付',
      title: subject || '订单付款',
      text: number && `订单 ${number}`,
      price,
      answers: [
        { label: '付款成功', value: 'ok', isMain: true },
        { label: '取消', value: 'cancel' },
        { label: '失败', value: 'error' },
      ],
    })
    // The service tells the house before it tells the phone.
    if (answer === 'ok' && number) await payFor(number)
    // An 'error' has no entry in the lookup and falls back to 失败. This is told before the throw,
    // so that failed and cancelled payments are reported, too.
    tell({ what: '付款', detail: `${price && `¥${price} `}${{ ok: '成功', cancel: '已取消' }[answer] ?? '失败'}` })
    if (answer !== 'ok') throw new Error(`requestPayment:fail ${answer}`)
  },
  camera: simulatedCamera,
  async record() {
    // Any state but 'granted' ends here, including 'ask' after a refusal for this once.
    if ((await simulatedDevice.requestPermission('recordSound')) !== 'granted') throw new Error('record:fail auth deny')
    return simulatedRecorder()
  },
  async connectSpeech(address, token) {
    // Both network states fail before a connection is tried; in the others the browser's own
    // device connects.
    if (outside.network === 'offline' || outside.network === 'refused') throw new Error('connectSocket:fail')
    return browserDevice.connectSpeech(address, token)
  },
  saveToAlbum: async picture => tell({ what: '相册', detail: '保存了一张图片', picture: URL.createObjectURL(picture) }),
  setStatusBar: color => void (outside.statusBar = color),
  dial(phone) {
    // `dial` returns nothing to wait for, so a cancelled call is swallowed here; otherwise it
    // would surface as an unhandled rejection.
    agree('makePhoneCall', '拨打', { app: '电话', title: phone }).then(
      () => tell({ what: '拨打电话', detail: phone }),
      () => undefined,
    )
  },

  pushClientId: async () => 'simulated-phone',
  listenToPush(listener) {
    pushListeners.add(listener)
    // Twelve parts of 120 ms take about 1.4 seconds, or 7.2 on a slow network, where each pause is
    // five times as long.
    return () => void pushListeners.delete(listener)
  },
  showLocalNotice: showNotice,
  setBadge: count => void (outside.badge = count),

  async install(packageUrl, progress) {
    // Counting from 1 makes the first report about 8.3 and the last exactly 100.
    for (let part = 1; part <= PACKAGE_PARTS; part++) {
      await pause(PART_MILLISECONDS * (outside.network === 'slow' ? 5 : 1))
      // Looked at after each pause, so losing the network halfway breaks the download off.
      if (outside.network === 'offline' || outside.network === 'refused') throw new Error('download:fail')
      progress((part / PACKAGE_PARTS) * 100)
    }
    // Cancelling rejects here, before the version changes, so the phone stays on the old one.
    await agree('install', '安装', { title: `要更新“${HOUSE}”吗？`, text: '现有数据会保留。' })
    outside.isOldVersion = false
    tell({ what: '安装新版本', detail: packageUrl })
  },
}
