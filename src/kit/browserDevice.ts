import type { Device } from './device'
import { showToast } from './feedback'

const heightOf = (variable: string) => {
  const ruler = document.createElement('div')
  ruler.style.cssText = `position:fixed;height:var(${variable})`
  document.body.append(ruler)
  const { height } = ruler.getBoundingClientRect()
  ruler.remove()
  return height
}

function lacking(what: string) {
  showToast({ title: window.phoneDevice ? `这个版本还不能${what}` : `浏览器里不能${what}，请在手机应用中使用` })
  return new Error(`browser:fail ${what}`)
}

/** A browser without a phone around it: what it can't do it says, instead of pretending. */
export const browserDevice: Device = {
  systemInfo() {
    const top = heightOf('--status-bar')
    const bottom = heightOf('--safe-bottom')
    // On a wide window the app is narrower than the window.
    const { clientWidth, clientHeight } = document.getElementById('app')!
    return {
      platform: /iPhone|iPad|iPod|Macintosh/.test(navigator.userAgent) ? 'ios' : 'android',
      statusBarHeight: top,
      safeAreaInsets: { top, bottom },
      safeArea: { top, bottom: clientHeight - bottom },
      windowWidth: clientWidth,
      windowHeight: clientHeight,
      screenHeight: clientHeight,
      brand: '',
      devicePixelRatio,
      ua: navigator.userAgent,
    }
  },
  appVersion: () => ({ versionCode: 100, version: '1.0.0' }),

  // The browser asks by itself, as soon as a page uses what it guards.
  permission: () => 'granted',
  requestPermission: async () => 'granted',
  openSettings: () => void lacking('打开系统设置'),
  noticesAllowed: () => true,

  bluetooth: () => 'off',
  watchBluetooth: () => () => undefined,
  openBluetoothSettings: () => void lacking('打开蓝牙设置'),
  scale: {
    Blue: {
      start: () => undefined,
      stop: () => undefined,
      disconnect: done => done?.({ errCode: 0 }),
      startBluetoothDevicesDiscovery: () => undefined,
      getDeviceModel: () => ({ deviceConnectType: '', deviceCalcuteType: 0 }),
      setbroadcastDev: () => undefined,
    },
    ScaleAction: { startDataProgress: () => undefined },
    bus: { subscribe: () => () => undefined },
  },
  tape: {
    DeviceConnectState: { Connected: 'connected' },
    TapeDeviceManager: {
      isInit: () => true,
      setBleStateCallback: () => undefined,
      init: () => undefined,
      scanDevice: () => undefined,
      stopScan: () => undefined,
      addDevice: () => undefined,
      removeDevice: (_, done) => done({}, 0),
      setDelegate: () => undefined,
    },
  },

  share: async () => {
    throw lacking('分享给好友')
  },
  openMiniProgram: async () => {
    throw lacking('打开小程序')
  },
  openCustomerChat: async () => {
    throw lacking('打开客服会话')
  },
  messengerProfile: async () => {
    throw lacking('读取微信资料')
  },
  messengerCode: async () => {
    throw lacking('用微信登录')
  },
  pay: async () => {
    throw lacking('付款')
  },

  dial: phone => void (location.href = `tel:${phone}`),
  setStatusBar: () => undefined,
  camera: position =>
    navigator.mediaDevices.getUserMedia({
      video: { facingMode: position === 'front' ? 'user' : 'environment', width: { ideal: 1280 } },
    }),
  record: async () => {
    throw lacking('录音')
  },
  // A browser sends no headers of its own with a socket; the service takes the token from the address as well.
  connectSpeech: async (address, token) => new WebSocket(`${address}?token=${encodeURIComponent(token)}`),
  async saveToAlbum(picture) {
    const link = document.createElement('a')
    link.href = URL.createObjectURL(picture)
    link.download = `Molvi减脂-${Date.now()}.${picture.type.split('/')[1]?.split('+')[0] ?? 'jpg'}`
    link.click()
    setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
  },
  async openDocument(file) {
    // Some seconds after a tap the browser opens no more windows, and doesn't say so.
    if (navigator.userActivation?.isActive === false) throw new Error('openDocument:fail no tap')
    open(URL.createObjectURL(file), '_blank', 'noopener')
  },

  pushClientId: async () => '',
  listenToPush: () => () => undefined,
  showLocalNotice: () => undefined,
  setBadge: () => undefined,

  install: async () => {
    throw lacking('安装新版本')
  },
}
