import { watch } from 'vue'
import { BleAdv, CONNECTFAILED, type ScaleEvents, type ScaleModel, type ScaleReading, type ScaleSdk } from '@/kit/scale'
import { twoDigits } from '@/rules/time'
import { mayFindDevices, outside } from './outside'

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
const DONE_AFTER = 32
const SILENT_AFTER = 36

const handlers: { [Name in keyof ScaleEvents]?: Set<(payload: ScaleEvents[Name]) => void> } = {}

function emit<Name extends keyof ScaleEvents>(event: Name, payload: ScaleEvents[Name]) {
  handlers[event]?.forEach(handler => handler(payload))
}

let timer: ReturnType<typeof setTimeout> | undefined
/** How long somebody has been standing on it. */
let ticks = 0

function change(state: typeof outside.scaleState) {
  clearTimeout(timer)
  outside.scaleState = state
}

function dateStr(now = new Date()) {
  const day = [now.getFullYear(), twoDigits(now.getMonth() + 1), twoDigits(now.getDate())].join('-')
  return `${day} ${twoDigits(now.getHours())}:${twoDigits(now.getMinutes())}`
}

const reading = (weight: number, more: Partial<ScaleReading> = {}): ScaleReading => ({
  weight,
  isEnd: false,
  dateStr: dateStr(),
  ...more,
})

function scalesAround() {
  const { isInReach, hasNeighbour } = outside.scale
  if (!mayFindDevices()) return []
  return [...(hasNeighbour ? [NEIGHBOURS] : []), ...(isInReach ? [OURS] : [])]
}

function discover() {
  change('searching')
  timer = setTimeout(() => {
    const found = scalesAround()
    // The phone goes on looking until there is one.
    if (found.length) emit('devicesList', found)
    else discover()
  }, FOUND_AFTER)
}

/** No two measurements are quite alike. */
const VARIATION = [0, 1, -1, 2, -2]

const settledWeight = () => Math.round(outside.scale.weight * 100)

/** Somebody steps on the scale, with what the panel has set. */
export function stepOn() {
  if (outside.scaleState !== 'ready') return
  change('measuring')
  outside.weighings++
  ticks = 0
  measure()
}

function measure() {
  ticks++
  const weight = settledWeight()
  if (ticks < SETTLED_AFTER) {
    // The needle overshoots and comes to rest.
    const swing = Math.exp(-ticks / 5) * Math.cos(ticks / 1.6)
    emit('progressData', reading(Math.max(0, Math.round(weight * (1 - swing)))))
  } else if (ticks < DONE_AFTER) emit('progressData', reading(weight))
  else {
    const { isBarefoot, impedance } = outside.scale
    const resistance = isBarefoot ? impedance + VARIATION[outside.weighings % VARIATION.length]! : 0
    emit('lockData', reading(weight, { resistance, isEnd: true }))
  }
  // The app may have stopped the scale in answer.
  if (outside.scaleState !== 'measuring') return
  if (ticks < SILENT_AFTER) timer = setTimeout(measure, TICK)
  else change('ready')
}

/** He steps off before the scale is done. */
export function stepOff() {
  if (outside.scaleState !== 'measuring') return
  change('ready')
  emit('lockData', reading(ticks < SETTLED_AFTER ? 0 : settledWeight(), { isEnd: true }))
}

export function loseConnection() {
  if (outside.scaleState === 'off') return
  change('searching')
  emit('connectState', CONNECTFAILED)
}

watch(
  () => scalesAround().includes(OURS),
  isThere => {
    if (!isThere && outside.scaleState !== 'searching') loseConnection()
  },
)

export const simulatedScale: ScaleSdk = {
  Blue: {
    start: discover,
    stop: () => change('off'),
    disconnect(done) {
      if (outside.scaleState !== 'off') change('searching')
      setTimeout(() => done?.({ errCode: 0 }), 0)
    },
    startBluetoothDevicesDiscovery: discover,
    getDeviceModel: device => (device as Scale).model,
    setbroadcastDev(device) {
      if (!device) return discover()
      timer = setTimeout(() => {
        emit('devicesModel', (device as Scale).model)
        emit('deviceConnect', undefined)
      }, CONNECTED_AFTER)
    },
  },
  ScaleAction: { startDataProgress: () => change('ready') },
  bus: {
    subscribe(event, handler) {
      const listeners = (handlers[event] ??= new Set() as never) as Set<typeof handler>
      listeners.add(handler)
      return () => void listeners.delete(handler)
    },
  },
}
