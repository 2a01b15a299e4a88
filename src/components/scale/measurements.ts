import { calculateBody, BodyDataRefusal } from '@/api/bodyData'
import { getBodyProfile, saveScaleRecord, type BodyProfile, type ScaleHistory } from '@/api/scale'
import { cache } from '@/common/cache'
import { isFinal } from '@/common/call'
import type { ScaleModel, ScaleReading } from '@/kit/scale'
import { scaleRecord, serviceInput, type ScaleRecord } from '@/rules/bodyData'
import { useStore } from '@/store'
import { globalData } from '@/store/globalData'

/** A measurement stays on the phone until the server has it. */
export interface Measurement {
  /** When it was taken. */
  id: number
  /** Whose it is: nobody else's login may send it. 0 while the login had ended: then whoever logs in on its page. */
  user_id: number
  reading: ScaleReading
  deviceModel?: ScaleModel
  /** What the scale maker's service made of it. */
  record?: ScaleRecord
}

const KEY = 'measurements'

const kept = (): Measurement[] => cache.get(KEY) || []

/** Known before the server has said anything in this run. */
const person = () => Number(useStore().status.user_id || cache.get('user_id')) || 0

const keep = (measurement: Measurement) =>
  cache.set(KEY, [...kept().filter(({ id }) => id !== measurement.id), measurement])
const drop = ({ id }: Measurement) =>
  cache.set(
    KEY,
    kept().filter(one => one.id !== id),
  )

const isWaiting = ({ user_id }: Measurement) => !person() || user_id === person()

/**
 * Measurements that the server lacks, of the person who is logged in; the latest is the last. After a login that has
 * ended they are still there: the next one tells whether their person is back.
 */
export const waitingMeasurements = () => kept().filter(isWaiting)

export function keepMeasurement({ deviceModel, ...reading }: ScaleReading & { deviceModel?: ScaleModel }) {
  const measurement: Measurement = { id: Date.now(), user_id: person(), reading, deviceModel }
  // One that nobody has logged in for makes way for the next.
  kept()
    .filter(({ user_id }) => !user_id)
    .forEach(drop)
  keep(measurement)
  return measurement
}

/**
 * What the result is about: the measurement just taken, or after a restart the last that the server lacks. Only there
 * somebody logs in for one that is nobody's yet.
 */
export function latestMeasurement(): Measurement | undefined {
  const { measurement = kept().findLast(one => !one.user_id || isWaiting(one)) } = globalData.lastData
  globalData.lastData = {}
  return measurement
}

const runs = new Map<number, Promise<ScaleHistory>>()

/** However often and from wherever it is asked for, one measurement makes one record. */
export function storeMeasurement(measurement: Measurement, profile: BodyProfile, isLoading = true) {
  const { id } = measurement
  const run = runs.get(id) ?? store(measurement, profile, isLoading)
  runs.set(id, run)
  run.catch(() => runs.delete(id))
  return run
}

async function store(measurement: Measurement, profile: BodyProfile, isLoading: boolean) {
  const { reading, deviceModel } = measurement
  // A profile that doesn't say whose it is belongs to who asked for it.
  const owner = profile.id || person()
  if (!measurement.user_id) {
    measurement.user_id = owner
    keep(measurement)
  }
  const { user_id } = measurement
  if (owner !== user_id) throw new BodyDataRefusal('这次测量是另一位用户的', true, false)
  try {
    measurement.record ??= scaleRecord(
      reading.resistance ?? 0,
      await calculateBody(deviceModel?.deviceCalcuteType, serviceInput(reading, profile)),
    )
  } catch (reason) {
    if (reason instanceof BodyDataRefusal && reason.isReadingWrong) drop(measurement)
    throw reason
  }
  // Somebody else may have logged in while it was calculated.
  if (person() !== user_id) throw new BodyDataRefusal('请重新登录后再试')
  const saved = await saveScaleRecord(measurement.record, isLoading).catch(refusal => {
    if (isFinal(refusal)) drop(measurement)
    throw refusal
  })
  drop(measurement)
  useStore().changeBodyData(true)
  return saved
}

/** Sends what an earlier run, or a lost connection, has left behind; the earliest goes first. */
export async function sendMeasurements(until = Date.now(), known?: BodyProfile) {
  const waiting = waitingMeasurements().filter(({ id }) => id < until)
  if (!waiting.length) return
  const profile = known ?? (await getBodyProfile(true))
  for (const measurement of waiting) await storeMeasurement(measurement, profile, false).catch(() => undefined)
}
