import { shallowRef } from 'vue'
import type { ScaleSdk } from './scale'
import type { TapeSdk } from './tape'

export type Platform = 'android' | 'ios'

/** What the app may do. Which permissions of the system that takes, if any, is for the shell to know. */
export type Permission =
  /** Let the user choose photos and films, and put pictures among them. */
  | 'choosePictures'
  /** Take photos and films. */
  | 'takePictures'
  /** Look for scale and tape by Bluetooth. */
  | 'findDevices'
  | 'recordSound'
  | 'call'
  /** Let the web pages that it shows have photos. */
  | 'givePictures'

/** "granted": may be used. "ask": the system will ask. "refused": the system no longer asks. */
export type PermissionState = 'granted' | 'ask' | 'refused'

/** "refused": the app may not use it. */
export type BluetoothState = 'on' | 'off' | 'refused'

/** All measures in px as styles know them. */
export interface SystemInfo {
  platform: Platform
  /** How much of the web view time and battery cover; 0 where it begins below them. */
  statusBarHeight: number
  /** How much all of the phone's own bars cover. */
  safeAreaInsets: { top: number; bottom: number }
  /** The part that they leave free, measured from the web view's top. */
  safeArea: { top: number; bottom: number }
  windowWidth: number
  windowHeight: number
  screenHeight: number
  brand: string
  /** Whatever else the phone says about itself. */
  [field: string]: unknown
}

export interface PushMessage {
  /** Somebody has tapped it, or it came while the app was in front. */
  type: 'click' | 'receive'
  title?: string
  content?: string
  /**
   * As it was sent, a record as a record and not as its JSON text. `url` is a page of the app with its query,
   * "/order/detail?order_id=7" for instance: it is opened.
   */
  payload?: { url?: string } | string
}

export interface ShareRecord {
  /** The messaging platform. */
  provider: 'weixin'
  /** 2 is a picture, 5 a mini-program card. */
  type: number
  /** Into a chat, or among the posts that all friends see. */
  scene: 'WXSceneSession' | 'WXSceneTimeline'
  title?: string
  /** Its address; "blob:" begins that of one that the app has made, which only the page itself can fetch. May be empty. */
  imageUrl?: string
  /** `webUrl` is for those who can't open its page `path`. */
  miniProgram?: { id: string; path: string; type: number; webUrl: string }
  [field: string]: unknown
}

/** Somebody's profile on the messaging platform, with what proves to the server that it is the platform's. */
export interface MessengerProfile {
  encryptedData: string
  iv: string
  rawData: string
  signature: string
}

export interface Recording {
  /** Gives the address of the file, or nothing where there was no sound. */
  stop(): Promise<string>
}

/**
 * What a phone can do and a browser can't. A phone shell hands its own to the app as `window.phoneDevice`, which is there
 * before the page's first script runs. What it leaves out is done as in a browser, or the user reads that it can't be done.
 * Photos and films come from the web view's own file chooser, and the back key goes back in its history. Beside the
 * stand-in server the simulator plays the phone.
 *
 * The app also shows pages of strangers, which must neither pay nor install: a shell gives `phoneDevice` to the top frame
 * alone, and there only to the app's own origin, and it opens new windows in the system's browser.
 *
 * A link to a page of the app is loaded in the web view, also while the app runs: it starts anew with what the link says.
 * After the system has ended the web view, a shell restores the view's own state with its history, not the last address
 * alone: that lacks the page's query, and with it the record that was shown.
 */
export interface Device {
  systemInfo(): SystemInfo
  /** Number and name of the installed version. */
  appVersion(): { versionCode: number; version: string }
  /** How the app was opened, as the messaging platform numbers it; 1011 is a scanned code, 1154 a preview. */
  launchScene?(): number | undefined

  permission(id: Permission): PermissionState
  /** Shows the system's dialog where it still asks. "refused" is a refusal for good, "ask" one for this time. */
  requestPermission(id: Permission): Promise<PermissionState>
  openSettings(): void
  noticesAllowed(): boolean

  bluetooth(): BluetoothState
  /** Hears every change of it; gives back the function that stops listening. */
  watchBluetooth(listener: (state: BluetoothState) => void): () => void
  openBluetoothSettings(): void
  scale: ScaleSdk
  tape: TapeSdk

  /** Rejects when the share was cancelled or failed. */
  share(record: ShareRecord): Promise<{ code?: number }>
  /** Gives false where the messaging platform isn't installed; rejects when the mini program didn't open. */
  openMiniProgram(target: { id: string; path: string; type: number }): Promise<boolean>
  openCustomerChat(chat: { corpid: string; url: string }): Promise<void>
  /** The messaging platform asks the user, telling him the reason. Rejects when he refuses. */
  messengerProfile(reason: string): Promise<Partial<MessengerProfile>>
  /** A code that proves once to the server who uses the platform on this phone. Rejects when he refuses. */
  messengerCode(): Promise<string>
  /**
   * Hands the server's signed fields, or its signed text, to the payment service. Rejects with the message
   * "requestPayment:fail cancel" when the user has cancelled, and with another one for every failure. It settles however
   * he comes back, also by the task switcher: the app waits some seconds after his return, then asks the server.
   */
  pay(provider: 'wxpay' | 'alipay', order: Record<string, unknown> | string): Promise<void>

  /** What one of the cameras sees. Rejects where there is none. */
  camera(position: 'front' | 'back'): Promise<MediaStream>
  /** Records an mp3 file from the microphone until it is stopped. Rejects where the app may not. */
  record(options?: { sampleRate?: number }): Promise<Recording>
  /** Connects to the speech service, with the token in the header `X-NLS-Token`. */
  connectSpeech(address: string, token: string): Promise<WebSocket>

  /** Draws time and battery in white or in black. */
  setStatusBar(color: '#ffffff' | '#000000'): void
  dial(phone: string): void
  /** Puts a picture among the phone's photos. */
  saveToAlbum(picture: Blob): Promise<void>
  /** Shows a document, picture or film in the system's viewer. Rejects where the viewer didn't open. */
  openDocument(file: Blob): Promise<void>

  pushClientId(): Promise<string>
  /**
   * Hears of each push that is tapped, and of each that comes while the app is in front. The shell doesn't show the latter
   * by itself: the app asks for it by `showLocalNotice`. Gives back the function that stops listening.
   */
  listenToPush(listener: (message: PushMessage) => void): () => void
  /** Shows a push among the system's notices. A tap there reaches the listeners as a "click". */
  showLocalNotice(message: PushMessage): void
  setBadge(count: number): void

  /** Downloads and installs a new version of the app. */
  install(packageUrl: string, progress: (percent: number) => void): Promise<void>
}

declare global {
  interface Window {
    phoneDevice?: Partial<Device>
  }
}

const connected = shallowRef<Device>()

export function connectDevice(device: Device) {
  connected.value = device
}

export function device() {
  if (!connected.value) throw new Error('没有连接手机')
  return connected.value
}
