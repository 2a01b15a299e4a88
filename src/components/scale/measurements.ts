import { calculateBody, BodyDataRefusal } from '@/api/bodyData'
import { getBodyProfile, saveScaleRecord, type BodyProfile, type ScaleHistory } from '@/api/scale'
import { getReadings } from '@/api/scaleHistory'
import { isFinal } from '@/common/call'
import { events } from '@/common/events'
import { keptMeasurements, setMeasurements, type Measurement } from '@/common/keptMeasurements'
import { knownUserId } from '@/common/loginStatus'
import { withoutLoginPage } from '@/common/retryQueue'
import { showModal } from '@/kit/feedback'
import type { ScaleModel, ScaleReading } from '@/kit/scale'
import { serverNow } from '@/kit/serverClock'
import { kg2Jin } from '@/mixin/filters'
import { isSameReading, scaleRecord, serviceInput, weightKg, type IndicatorFields } from '@/rules/bodyData'
import { spanOf } from '@/rules/scaleHistory'
import { date, isSameDay, toDate } from '@/rules/time'
import { useStore } from '@/store'
import { globalData } from '@/store/globalData'

/**
 * A weigh-in stays on the phone until the server has it, or won't ever take it.
 *
 * | what happens                     | what follows                                                              |
 * | -------------------------------- | ------------------------------------------------------------------------- |
 * | somebody was logged in           | it is his: no other login sends it                                        |
 * | nobody was                       | whoever logs in on the result page of one gets all of them                |
 * | they are still nobody's later on | once their day has passed, they go with the next weigh-in                 |
 * | several wait                     | they go one after the other, the earliest first                           |
 * | one has to go on waiting         | so do all after it, and the result page says why                          |
 * | an answer got lost               | the history tells whether it has arrived, before anything is sent again   |
 * | its day has passed               | one question names all of these; a yes counts until that day has passed   |
 */

const change = ({ id }: Measurement, what: Partial<Measurement>) =>
  setMeasurements(keptMeasurements().map(one => (one.id === id ? { ...one, ...what } : one)))
const drop = ({ id }: Measurement) => setMeasurements(keptMeasurements().filter(one => one.id !== id))

/** What the phone still has of a measurement. */
export const findMeasurement = ({ id }: Pick<Measurement, 'id'>) => keptMeasurements().find(one => one.id === id)

const measurementsOf = (user_id: number) => keptMeasurements().filter(one => one.user_id === user_id)

export function keepMeasurement({ deviceModel, ...reading }: ScaleReading & { deviceModel?: ScaleModel }) {
  const measurement: Measurement = { id: serverNow(), user_id: knownUserId(), reading, deviceModel }
  setMeasurements([...keptMeasurements().filter(one => one.user_id || !isPast(one)), measurement])
  return measurement
}

/** What a result page is about: the measurement just taken, or after a restart the same one while the server lacks it. */
export function takeMeasurement(id: number): Measurement | undefined {
  const { measurement = findMeasurement({ id }) } = globalData.lastData
  globalData.lastData = {}
  return measurement
}

export interface Weigher {
  user_id: number
  /** Who has told nothing about himself yet may have none. */
  profile: Partial<BodyProfile>
}

const checkPerson = (user_id: number) => {
  if (knownUserId() !== user_id) throw new BodyDataRefusal('请重新登录后再试')
}

/** A profile is that of whoever was logged in when it was asked for: its own `id` needn't be his. */
export async function getWeigher(quiet = false): Promise<Weigher> {
  const asking = knownUserId()
  const profile = (await getBodyProfile(quiet)) ?? {}
  // At the start it may not have been known yet.
  if (asking) checkPerson(asking)
  return { user_id: knownUserId(), profile }
}

/** Sends a measurement after all that wait before it. Gives nothing where its person doesn't want it any more. */
export async function storeMeasurement(measurement: Measurement, weigher: Weigher) {
  const { user_id } = weigher
  if (!measurement.user_id) {
    for (const one of measurementsOf(0)) change(one, { user_id })
    measurement.user_id = user_id
  }
  if (measurement.user_id !== user_id) throw new BodyDataRefusal('这次测量是另一位用户的', true, false)
  await sendAll(weigher, true).catch(reason => {
    // Else it has ended already, and only one after it has to wait.
    if (findMeasurement(measurement)) throw reason
  })
  return ends.get(measurement.id)
}

/** Sends by itself what a page that was left, an earlier run or a lost connection has left behind. */
export function sendLeftMeasurements() {
  if (!useStore().login || !measurementsOf(knownUserId()).length) return
  withoutLoginPage(() =>
    getWeigher(true)
      .then(sendAll)
      .catch(() => undefined),
  )
}

type Stored = IndicatorFields & Pick<ScaleHistory, 'weight_diff'>

/** How each measurement has ended that the phone doesn't keep any more. */
const ends = new Map<number, Promise<Stored>>()

/** Those who ask while somebody's measurements are on their way hear how that ends. */
const rounds = new Map<number, Promise<void>>()

function sendAll(weigher: Weigher, isLoading = false) {
  const { user_id } = weigher
  const round = rounds.get(user_id) ?? send(weigher, isLoading).finally(() => rounds.delete(user_id))
  rounds.set(user_id, round)
  return round
}

async function send({ user_id, profile }: Weigher, isLoading: boolean) {
  for (const one of measurementsOf(user_id)) if (await hasArrived(one)) finish(one, Promise.resolve(one.record!))
  await askAboutPast(measurementsOf(user_id).filter(isPast))
  const next = () => measurementsOf(user_id)[0]
  for (let one = next(); one; one = next()) {
    const end = save(one, profile, isLoading)
    try {
      await end
    } catch (reason) {
      if (findMeasurement(one)) throw reason
      ends.set(one.id, end)
      continue
    }
    finish(one, end)
  }
}

function finish(measurement: Measurement, end: Promise<Stored>) {
  ends.set(measurement.id, end)
  drop(measurement)
  useStore().changeBodyData(true)
  // The page in front may have been opened since the weigh-in.
  events.emit('changeEnded', 0)
}

async function save(measurement: Measurement, profile: Weigher['profile'], isLoading: boolean): Promise<Stored> {
  const { reading, deviceModel } = measurement
  let { record } = measurement
  try {
    record ??= scaleRecord(
      reading.resistance ?? 0,
      await calculateBody(deviceModel?.deviceCalcuteType, serviceInput(reading, profile)),
    )
  } catch (reason) {
    if (reason instanceof BodyDataRefusal && reason.isReadingWrong) drop(measurement)
    throw reason
  }
  checkPerson(measurement.user_id)
  change(measurement, { record, sentAt: serverNow() })
  const saved = await saveScaleRecord(record, isLoading).catch(refusal => {
    if (isFinal(refusal)) drop(measurement)
    throw refusal
  })
  // Some servers only say that they have it.
  return saved ?? record
}

/** The phone's clock and the server's may show different days around midnight. */
const CLOCKS_DIFFER = 3 * 60_000

async function hasArrived({ user_id, sentAt, record }: Measurement) {
  if (!sentAt || !record) return false
  const { start, end } = spanOf(toDate(sentAt - CLOCKS_DIFFER), toDate(sentAt + CLOCKS_DIFFER))
  const { data = [] } = await getReadings(1, { start_time: start, end_time: end }, true)
  checkPerson(user_id)
  return data.some(one => isSameReading(one, record))
}

/** Who steps on the scale at midnight isn't asked. */
const JUST_TAKEN = 10 * 60_000

const isPast = ({ id, movedAt = id }: Measurement) =>
  !isSameDay(movedAt, serverNow()) && serverNow() - movedAt >= JUST_TAKEN

/** A record gets the time of its arrival: past its own day only its person can say whether it is to count. */
async function askAboutPast(past: Measurement[]) {
  if (!past.length) return
  const lines = past.map(({ id, reading }) => `${date('m月d日 H:i', id)} 测得 ${kg2Jin(weightKg(reading))}斤`)
  const isWanted = await showModal({
    title: `有${past.length > 1 ? past.length : '一'}次测量没有保存`,
    content: `${lines.join('\n')}。那天已经过去，只能算作今天的体重。`,
    confirmText: '算作今天',
    cancelText: '不要了',
  })
  checkPerson(past[0]!.user_id)
  for (const one of past) {
    if (isWanted) change(one, { movedAt: serverNow() })
    else drop(one)
  }
}
