/** What the measuring tape says. A phone shell brings the tape maker's own; the simulator plays it in the browser. */

export interface FoundTape {
  name: string
  /** Its Bluetooth address. */
  macAddr: string
  /** How strongly it is heard, in dBm: -40 lies beside the phone, -70 in the next room. */
  rssi: number
}

/** A tape as its own reports name it. */
export type TapeDevice = Partial<FoundTape>

export interface TapeReading {
  distance_cm: number
  /** The final reading of a measurement; the tape repeats it as long as nobody moves it. */
  isStabilized?: boolean
}

/** Of use only to those who look for a fault. A skipping rope of the same maker reports here too. */
export const LOGGED_TAPE_EVENTS = [
  'onReceiveSkipData',
  'onNodeConnectionChanged',
  'onReceiveSkipNodeBattery',
  'onReceiveWeightHistoryData',
  'onReceiveUserInfo',
  'onReceiveDeviceInfo',
] as const

export interface TapeDelegate extends Record<
  (typeof LOGGED_TAPE_EVENTS)[number],
  (device: TapeDevice, data: unknown) => void
> {
  onDeviceConnectionChanged: (device: TapeDevice, state: unknown) => void
  onReceiveRulerData: (device: TapeDevice, data: TapeReading) => void
  /** What was measured while the tape was alone. */
  onReceiveRulerHistoryData: (device: TapeDevice, data: TapeReading) => void
}

export interface TapeSdk {
  DeviceConnectState: { Connected: unknown }
  /** One for the whole run. */
  TapeDeviceManager: {
    isInit(): boolean
    setBleStateCallback(changed: (state: unknown) => void): void
    init(done: (result: unknown) => void): void
    /** Reports a tape each time that it is heard. */
    scanDevice(found: (tape: FoundTape) => void): void
    stopScan(): void
    /**
     * Connects now and whenever the tape comes back. The delegate hears of it, also where the tape was connected before.
     */
    addDevice(address: string, done: (device: TapeDevice, code: number) => void): void
    removeDevice(address: string, done: (device: TapeDevice, code: number) => void): void
    /** The last one hears all that comes later. */
    setDelegate(delegate: TapeDelegate): void
  }
}
