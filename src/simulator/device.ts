import { watch } from 'vue'
import { browserDevice } from '@/kit/browserDevice'
import type { Device, PermissionState, PushMessage } from '@/kit/device'
import { ask, describeShare, outside, tell } from './outside'
import { simulatedScale } from './scale'

/** From here on the phone stands in a frame beside the panel. */
export const WIDE = '(min-width: 900px)'

const NAMES: Record<string, string> = {
  ACCESS_COARSE_LOCATION: '获取此设备的位置信息',
  CAMERA: '拍摄照片和录制视频',
  WRITE_EXTERNAL_STORAGE: '访问照片和媒体内容',
  RECORD_AUDIO: '录制音频',
  CALL_PHONE: '拨打电话和管理通话',
}

const pushListeners = new Set<(message: PushMessage) => void>()

/** Somebody sends a push, or taps one that has arrived. */
export const push = (message: PushMessage) => pushListeners.forEach(listener => listener(message))

async function pay(order: Record<string, unknown>) {
  const answer = await ask({
    title: '确认付款',
    text: `${order.subject ?? order.body ?? '订单'} ${order.amount ? `¥${order.amount}` : ''}`.trim(),
    answers: [
      { label: '付款成功', value: 'paid', isMain: true },
      { label: '取消', value: 'cancel' },
      { label: '付款失败', value: 'failed' },
    ],
  })
  tell({ what: '付款', detail: { paid: '成功', cancel: '已取消', failed: '失败' }[answer] ?? '' })
  if (answer !== 'paid') throw new Error(`requestPayment:fail ${answer}`)
}

async function send(title: string, detail: string, picture?: string) {
  const answers = [
    { label: '发送', value: 'send', isMain: true },
    { label: '取消', value: 'cancel' },
  ]
  if ((await ask({ title, text: detail, picture, answers })) !== 'send') throw new Error('share:fail cancel')
}

/** The phone that the panel plays. */
export const simulatedDevice: Device = {
  ...browserDevice,

  systemInfo() {
    const isWide = matchMedia(WIDE).matches
    const info = browserDevice.systemInfo()
    const height = document.getElementById('app')!.clientHeight
    return {
      ...info,
      platform: outside.platform,
      brand: outside.platform === 'ios' ? 'apple' : 'molvi',
      ...(isWide && { windowWidth: outside.width, windowHeight: height, screenHeight: height }),
    }
  },
  appVersion: () =>
    outside.isOldVersion ? { versionCode: 90, version: '0.9.0' } : { versionCode: 100, version: '1.0.0' },

  permission: id => outside.permissions[id] ?? 'granted',
  async requestPermission(id) {
    const state = outside.permissions[id] ?? 'granted'
    if (state !== 'ask') return state
    const isIos = outside.platform === 'ios'
    const answer = await ask({
      title: `允许“Molvi减脂”${NAMES[id] ?? id}吗？`,
      answers: isIos
        ? [
            { label: '不允许', value: 'refused' },
            { label: '好', value: 'granted', isMain: true },
          ]
        : [
            { label: '仅在使用中允许', value: 'granted', isMain: true },
            { label: '本次拒绝', value: 'ask' },
            { label: '拒绝，不再询问', value: 'refused' },
          ],
    })
    return (outside.permissions[id] = answer as PermissionState)
  },
  openSettings: () => tell({ what: '系统设置', detail: '打开了应用的权限设置，请在这里调整' }),
  noticesAllowed: () => outside.notices,

  bluetooth: () => outside.bluetooth,
  watchBluetooth: listener => watch(() => outside.bluetooth, listener),
  openBluetoothSettings: () => tell({ what: '系统设置', detail: '打开了蓝牙设置，请在这里打开蓝牙' }),
  scale: simulatedScale,

  async share(record) {
    const event = describeShare(record)
    await send('发送给朋友', event.what === '图片' ? '一张图片' : event.detail, record.imageUrl)
    tell(event)
    return {}
  },
  async openMiniProgram({ path }) {
    tell({ what: '小程序', detail: path })
  },
  async openCustomerChat({ url }) {
    tell({ what: '客服会话', detail: url })
  },
  pay: (_provider, order) => pay(order),
  dial: phone => tell({ what: '拨打电话', detail: phone }),

  pushClientId: async () => 'simulated-phone',
  listenToPush(listener) {
    pushListeners.add(listener)
    return () => void pushListeners.delete(listener)
  },
  showLocalNotice: message => void (outside.notice = message),
  setBadge: count => void (outside.badge = count),

  async install(packageUrl, progress) {
    for (let percent = 0; percent <= 100; percent += 10) {
      progress(percent)
      await new Promise(resolve => setTimeout(resolve, 150))
    }
    outside.isOldVersion = false
    tell({ what: '安装新版本', detail: packageUrl })
  },
}
