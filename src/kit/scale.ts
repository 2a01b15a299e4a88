/** What the body-fat scale says. A phone shell brings the scale maker's own; the simulator plays it in the browser. */

/** One reading; what else the scale sends travels on unread. */
export interface ScaleReading {
  /** Whole hundredths of a kilogram. */
  weight: number
  /** The impedance; missing or 0 when none was measured. */
  resistance?: number
  /** The measurement is over. */
  isEnd?: boolean
  /** The time as people read it. */
  dateStr?: string
  [field: string]: unknown
}

export interface ScaleModel {
  deviceConnectType: string
  /** 1 to 4: which calculation fits the scale. */
  deviceCalcuteType: number
  [field: string]: unknown
}

/** A found scale; only the SDK looks into it. */
export type FoundScale = object

/** A scale that sends its readings to whoever listens. */
export const BleAdv = 'BleAdv'

export const CONNECTFAILED = 'CONNECTFAILED'

/** Of use only to those who look for a fault. */
export const LOGGED_EVENTS = [
  'syncDeviceSetting',
  'snData',
  'domainChange',
  'syncDeviceTimeSuccess',
  'syncDeviceHistorySuccess',
  'deleteDeviceHistoryDataSuccess',
  'onBLECharacteristicValueChange',
] as const

export interface ScaleEvents extends Record<(typeof LOGGED_EVENTS)[number], unknown> {
  devicesList: FoundScale[]
  devicesModel: ScaleModel
  deviceConnect: undefined
  deviceWillDisconnect: undefined
  progressData: ScaleReading
  lockData: ScaleReading
  connectState: string
}

export interface ScaleSdk {
  Blue: {
    /** Scans and reports; the list is that of known scales. */
    start(devices: FoundScale[]): void
    stop(): void
    /** `errCode` 0 means done. */
    disconnect(done?: (result: { errCode: number }) => void): void
    startBluetoothDevicesDiscovery(): void
    getDeviceModel(device: FoundScale): ScaleModel
    /** The scale to follow. */
    setbroadcastDev(device?: FoundScale): void
  }
  ScaleAction: { startDataProgress(): void }
  bus: {
    /** Gives back the function that ends the subscription. */
    subscribe<Name extends keyof ScaleEvents>(event: Name, handler: (payload: ScaleEvents[Name]) => void): () => void
  }
}
