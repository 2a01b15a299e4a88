import { BleAdv, CONNECTFAILED, type ScaleEvents, type ScaleModel, type ScaleReading, type ScaleSdk } from '@/kit/scale'
import { outside } from './outside'

// A body-fat scale as it behaves on a bathroom floor: it is found after a moment, its weight runs and settles, then it
// measures the impedance, and it goes on sending its last reading for a while.

interface Scale {
  name: string
  model: ScaleModel
}

const OURS: Scale = {
  name: 'Molvi体脂秤',
  model: { deviceConnectType: BleAdv, deviceCalcuteType: 2, deviceName: 'Molvi-CF568' },
}
const NEIGHBOURS: Scale = {
  name: '邻居的秤',
  model: { deviceConnectType: 'Connect', deviceCalcuteType: 1, deviceName: 'CF-390' },
}

const FOUND_AFTER = 700
const CONNECTED_AFTER = 300
const TICK = 120
const SETTLED_AFTER = 20
const IMPEDANCE_AFTER = 12
const STILL_SENDS = 4

const handlers: { [Name in keyof ScaleEvents]?: Set<(payload: ScaleEvents[Name]) => void> } = {}

function emit<Name extends keyof ScaleEvents>(event: Name, payload: ScaleEvents[Name]) {
  handlers[event]?.forEach(handler => handler(payload))
}

let isRunning = false
let followed: Scale | undefined
let isMeasuring = false
let ticker: ReturnType<typeof setInterval> | undefined
let search: ReturnType<typeof setTimeout> | undefined

const two = (value: number) => String(value).padStart(2, '0')

function dateStr(now = new Date()) {
  const day = [now.getFullYear(), two(now.getMonth() + 1), two(now.getDate())].join('-')
  return `${day} ${two(now.getHours())}:${two(now.getMinutes())}`
}

const reading = (more: Partial<ScaleReading>): ScaleReading => ({
  weight: 0,
  isEnd: false,
  dateStr: dateStr(),
  ...more,
})

function discover() {
  clearTimeout(search)
  outside.scaleState = 'searching'
  search = setTimeout(() => {
    if (!isRunning) return
    // Out of reach or without Bluetooth nothing is found; the phone goes on looking.
    if (!outside.scale.isInReach || outside.bluetooth !== 'on') return discover()
    emit('devicesList', outside.scale.hasNeighbour ? [NEIGHBOURS, OURS] : [OURS])
  }, FOUND_AFTER)
}

function stopMeasuring() {
  clearInterval(ticker)
  if (isRunning && followed) outside.scaleState = 'ready'
}

/** Somebody steps on the scale, with what the panel has set. */
export function stepOn() {
  if (outside.scaleState !== 'ready' || !isMeasuring) return
  outside.scaleState = 'measuring'
  const { weight, impedance, isBarefoot } = outside.scale
  const settled = Math.round(weight * 100)
  let ticks = 0
  clearInterval(ticker)
  ticker = setInterval(() => {
    ticks++
    if (ticks < SETTLED_AFTER) {
      // The needle overshoots and comes to rest.
      const swing = Math.exp(-ticks / 5) * Math.cos(ticks / 1.6)
      return emit('progressData', reading({ weight: Math.max(0, Math.round(settled * (1 - swing))) }))
    }
    if (ticks < SETTLED_AFTER + IMPEDANCE_AFTER) return emit('progressData', reading({ weight: settled }))
    emit('lockData', reading({ weight: settled, resistance: isBarefoot ? impedance : 0, isEnd: true }))
    if (ticks >= SETTLED_AFTER + IMPEDANCE_AFTER + STILL_SENDS) stopMeasuring()
  }, TICK)
}

/** He steps off before the scale is done. */
export function stepOff() {
  if (outside.scaleState !== 'measuring') return
  stopMeasuring()
  emit('progressData', reading({}))
  emit('lockData', reading({ isEnd: true }))
}

export function loseConnection() {
  if (!isRunning) return
  stopMeasuring()
  followed = undefined
  isMeasuring = false
  outside.scaleState = 'searching'
  emit('connectState', CONNECTFAILED)
}

export const simulatedScale: ScaleSdk = {
  Blue: {
    start() {
      isRunning = true
      discover()
    },
    stop() {
      isRunning = false
      isMeasuring = false
      followed = undefined
      clearTimeout(search)
      clearInterval(ticker)
      outside.scaleState = 'off'
    },
    disconnect(done) {
      stopMeasuring()
      followed = undefined
      isMeasuring = false
      setTimeout(() => done?.({ errCode: 0 }), 0)
    },
    startBluetoothDevicesDiscovery: discover,
    getDeviceModel: device => (device as Scale).model,
    setbroadcastDev(device) {
      followed = device as Scale | undefined
      if (!followed) return discover()
      setTimeout(() => {
        if (!isRunning || !followed) return
        emit('devicesModel', followed.model)
        emit('deviceConnect', undefined)
      }, CONNECTED_AFTER)
    },
  },
  ScaleAction: {
    startDataProgress() {
      isMeasuring = true
      outside.scaleState = 'ready'
    },
  },
  bus: {
    subscribe(event, handler) {
      const listeners = (handlers[event] ??= new Set() as never) as Set<typeof handler>
      listeners.add(handler)
      return () => void listeners.delete(handler)
    },
  },
}
