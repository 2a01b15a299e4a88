import { calculateBody, BodyDataRefusal } from '@/api/bodyData'
import { getBodyProfile, saveScaleRecord, type BodyProfile, type ScaleHistory } from '@/api/scale'
import { getReadings } from '@/api/scaleHistory'
import { cache } from '@/common/cache'
import { isFinal } from '@/common/call'
import { events } from '@/common/events'
import { withoutLoginPage } from '@/common/retryQueue'
import { showModal } from '@/kit/feedback'
import type { ScaleModel, ScaleReading } from '@/kit/scale'
import { serverNow } from '@/kit/serverClock'
import { kg2Jin } from '@/mixin/filters'
import { isSameReading, scaleRecord, serviceInput, weightKg, type ScaleRecord } from '@/rules/bodyData'
import { spanOf } from '@/rules/scaleHistory'
import { date, isSameDay, toDate } from '@/rules/time'
import { useStore } from '@/store'
import { globalData } from '@/store/globalData'

/** A measurement stays on the phone until the server has it. */
export interface Measurement {
  /** When it was taken, by the server's clock. */
  id: number
  /** Whose it is: nobody else's login may send it. 0 while the login had ended: then whoever logs in on its page. */
  user_id: number
  reading: ScaleReading
  deviceModel?: ScaleModel
  /** What the scale maker's service made of it. */
  record?: ScaleRecord
  /** When it was last sent. Without an answer it may have arrived all the same. */
  sentAt?: number
  /** When its person took it for that day's, since its own had passed. */
  movedAt?: number
  /** What he has said of it, together with others. */
  isWanted?: boolean
}

const KEY = 'measurements'

const kept = (): Measurement[] => cache.get(KEY) || []

/** Known before the server has said anything in this run. */
const person = () => Number(useStore().status.user_id || cache.get('user_id')) || 0

const keep = (measurement: Measurement) =>
  cache.set(
    KEY,
    [...kept().filter(({ id }) => id !== measurement.id), measurement].sort((one, other) => one.id - other.id),
  )
const drop = ({ id }: Measurement) =>
  cache.set(
    KEY,
    kept().filter(one => one.id !== id),
  )

/** What another try has found out about it holds for this one, too. */
const refresh = (measurement: Measurement) =>
  Object.assign(
    measurement,
    kept().find(({ id }) => id === measurement.id),
  )

const isWaiting = ({ user_id }: Measurement) => !person() || user_id === person()

/**
 * Measurements that the server lacks, of the person who is logged in; the latest is the last. After a login that has
 * ended they are still there: the next one tells whether their person is back.
 */
export const waitingMeasurements = () => kept().filter(isWaiting)

export function keepMeasurement({ deviceModel, ...reading }: ScaleReading & { deviceModel?: ScaleModel }) {
  const measurement: Measurement = { id: serverNow(), user_id: person(), reading, deviceModel }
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

const runs = new Map<number, Promise<ScaleHistory | undefined>>()

/**
 * However often and from wherever it is asked for, one measurement makes one record. It makes none where its day has
 * passed and its person doesn't want it for today's.
 */
export function storeMeasurement(measurement: Measurement, profile: BodyProfile, isLoading = true) {
  const { id } = measurement
  const run = runs.get(id) ?? store(refresh(measurement), profile, isLoading)
  runs.set(id, run)
  run.catch(() => runs.delete(id))
  return run.finally(() => refresh(measurement))
}

async function store(
  measurement: Measurement,
  profile: BodyProfile,
  isLoading: boolean,
): Promise<ScaleHistory | undefined> {
  const { reading, deviceModel } = measurement
  // A profile that doesn't say whose it is belongs to who asked for it.
  const owner = profile.id || person()
  if (!measurement.user_id) {
    measurement.user_id = owner
    keep(measurement)
  }
  const { user_id } = measurement
  if (owner !== user_id) throw new BodyDataRefusal('这次测量是另一位用户的', true, false)
  /** Somebody else may log in while one waits. */
  const checkPerson = () => {
    if (person() !== user_id) throw new BodyDataRefusal('请重新登录后再试')
  }

  let saved = await findRecord(measurement)
  checkPerson()
  if (!saved) {
    if (!(await countsToday(measurement))) return void drop(measurement)
    try {
      measurement.record ??= scaleRecord(
        reading.resistance ?? 0,
        await calculateBody(deviceModel?.deviceCalcuteType, serviceInput(reading, profile)),
      )
    } catch (reason) {
      if (reason instanceof BodyDataRefusal && reason.isReadingWrong) drop(measurement)
      throw reason
    }
    checkPerson()
    measurement.sentAt = serverNow()
    keep(measurement)
    saved = await saveScaleRecord(measurement.record, isLoading).catch(refusal => {
      if (isFinal(refusal)) drop(measurement)
      throw refusal
    })
    // Some servers only say that they have it.
    saved ??= await findRecord(measurement)
  }
  drop(measurement)
  useStore().changeBodyData(true)
  // The page in front may have been opened since the weigh-in.
  events.emit('changeEnded', 0)
  return saved
}

const LONGEST_WAY = 60_000

/** What of a measurement has arrived without an answer: it lies under the day of its arrival. */
async function findRecord({ id, movedAt = id, sentAt, record }: Measurement) {
  if (!sentAt || !record) return
  const { start, end } = spanOf(toDate(movedAt), toDate(sentAt + LONGEST_WAY))
  const { data = [] } = await getReadings(1, { start_time: start, end_time: end }, true)
  return data.find(one => isSameReading(one, record))
}

/** Who steps on the scale at midnight isn't asked. */
const JUST_TAKEN = 10 * 60_000

const isPast = ({ id, movedAt = id }: Measurement) =>
  !isSameDay(movedAt, serverNow()) && serverNow() - movedAt >= JUST_TAKEN

/**
 * A record gets the time of its arrival: past its own day only its person can say whether it is to count. He is asked
 * once, however many there are.
 */
async function countsToday(measurement: Measurement) {
  if (!isPast(measurement)) return true
  if (measurement.isWanted === undefined) {
    const all = waitingMeasurements().filter(isPast)
    const lines = all.map(({ id, reading }) => `${date('m月d日 H:i', id)} 测得 ${kg2Jin(weightKg(reading))}斤`)
    const isWanted = await showModal({
      title: `有${all.length > 1 ? all.length : '一'}次测量没有保存`,
      content: `${lines.join('\n')}。那天已经过去，只能算作今天的体重。`,
      confirmText: '算作今天',
      cancelText: '不要了',
    })
    for (const one of kept()) if (all.some(({ id }) => id === one.id)) keep({ ...one, isWanted })
    measurement.isWanted = isWanted
  }
  if (!measurement.isWanted) return false
  Object.assign(measurement, { movedAt: serverNow(), isWanted: undefined })
  keep(measurement)
  return true
}

/** Sends what the server lacks of who is logged in; the earliest goes first. */
export async function sendMeasurements(until = Infinity, known?: BodyProfile) {
  const waiting = waitingMeasurements().filter(({ id }) => id < until)
  if (!waiting.length) return
  const profile = known ?? (await getBodyProfile(true))
  for (const measurement of waiting) await storeMeasurement(measurement, profile, false).catch(() => undefined)
}

/** Sends by itself what a page that was left, an earlier run or a lost connection has left behind. */
export function sendLeftMeasurements() {
  if (useStore().login) withoutLoginPage(() => sendMeasurements().catch(() => undefined))
}
