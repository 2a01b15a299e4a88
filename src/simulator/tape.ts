import { ref, watch } from 'vue'
import type { FoundTape, TapeDelegate, TapeSdk } from '@/kit/tape'
import { mayFindDevices, outside } from './outside'

// A measuring tape: it calls out as long as its display is lit, connects to the phone that asks for it, sends its length
// while it is pulled, and repeats the steady one until somebody moves it again. What it measures alone it tells later.

const OURS = { name: 'Molvi体围尺', macAddr: 'A4:C1:38:6E:21:0B' }
const NEIGHBOURS: FoundTape[] = [
  { name: 'Molvi体围尺', macAddr: 'A4:C1:38:52:7D:94', rssi: -47 },
  { name: '隔壁的体围尺', macAddr: 'A4:C1:38:1F:E0:33', rssi: -66 },
]
const STRENGTH = { near: -41, far: -63 }

const HEARD_EVERY = 600
const CONNECTED_AFTER = 700
const BACK_AFTER = 3000
const TICK = 150
const PULLED_AFTER = 10
const SILENT_AFTER = 40

const DONE = 0
const REFUSED = 1

const DeviceConnectState = { Connected: 2, Disconnected: 0 }

let isInit = false
let delegate: TapeDelegate | undefined
/** The address of the tape that the app has added. */
const added = ref<string>()
let scan: ReturnType<typeof setInterval> | undefined
let connecting: ReturnType<typeof setTimeout> | undefined
let measuring: ReturnType<typeof setInterval> | undefined
/** How far it is pulled out, in cm. */
let length = 0
/** What it measured while no phone was connected, in cm. */
let alone: number[] = []

const isConnected = () => outside.tapeState === 'connected' || outside.tapeState === 'measuring'

function rest() {
  clearTimeout(connecting)
  clearInterval(measuring)
  outside.tapeState = scan ? 'searching' : added.value ? 'connecting' : 'off'
}

function tellConnection() {
  const { Connected, Disconnected } = DeviceConnectState
  delegate?.onDeviceConnectionChanged(OURS, isConnected() ? Connected : Disconnected)
}

const answers = () => {
  const { place, isRefusing } = outside.tape
  return added.value === OURS.macAddr && outside.bluetooth === 'on' && place !== 'dark' && !isRefusing
}

function connect(milliseconds = CONNECTED_AFTER) {
  rest()
  connecting = setTimeout(() => {
    if (!answers()) return
    outside.tapeState = 'connected'
    tellConnection()
    for (const distance_cm of alone) delegate?.onReceiveRulerHistoryData(OURS, { distance_cm })
    alone = []
  }, milliseconds)
}

/** The connection breaks; the tape comes back by itself after a while. */
export function loseTape(backAfter = BACK_AFTER) {
  connect(backAfter)
  tellConnection()
}

watch(answers, isThere => {
  if (isThere) connect()
  else if (isConnected()) loseTape()
})

/** Somebody pulls the tape out, or lets it roll in, to the length that the panel has set. */
export function pullTape(target = outside.tape.length) {
  if (!isConnected()) {
    if (target) alone.push(target)
    return
  }
  clearInterval(measuring)
  outside.tapeState = 'measuring'
  const from = length
  let ticks = 0
  measuring = setInterval(() => {
    const { isSteady, isSilent } = outside.tape
    ticks++
    const isPulled = ticks >= PULLED_AFTER
    // A hand that isn't steady lets it slip to and fro.
    const slip = isSteady ? 0 : Math.sin(ticks) * 0.4
    length = isPulled ? Math.max(0, target + slip) : from + (target - from) * Math.sin((ticks / PULLED_AFTER) * 1.57)
    const distance_cm = Number(length.toFixed(1))
    if (!isSilent) delegate?.onReceiveRulerData(OURS, { distance_cm, isStabilized: isPulled && isSteady })
    if (ticks < SILENT_AFTER || !isSteady) return
    clearInterval(measuring)
    outside.tapeState = 'connected'
  }, TICK)
}

export const simulatedTape: TapeSdk = {
  DeviceConnectState,
  TapeDeviceManager: {
    isInit: () => isInit,
    setBleStateCallback: () => undefined,
    init(done) {
      isInit = true
      done(DONE)
    },
    scanDevice(found) {
      clearInterval(scan)
      scan = setInterval(() => {
        const { place, hasNeighbours } = outside.tape
        if (!mayFindDevices()) return
        if (hasNeighbours) NEIGHBOURS.forEach(found)
        if (place !== 'dark') found({ ...OURS, rssi: STRENGTH[place] })
      }, HEARD_EVERY)
      if (!isConnected()) outside.tapeState = 'searching'
    },
    stopScan() {
      clearInterval(scan)
      scan = undefined
      if (!isConnected()) rest()
    },
    addDevice(address, done) {
      added.value = address
      if (isConnected()) tellConnection()
      else connect()
      setTimeout(() => done(OURS, answers() ? DONE : REFUSED), CONNECTED_AFTER)
    },
    removeDevice(address, done) {
      if (outside.tape.isSilent) return
      if (address === added.value) {
        added.value = undefined
        rest()
        tellConnection()
      }
      setTimeout(() => done(OURS, DONE), 0)
    },
    setDelegate: one => void (delegate = one),
  },
}
