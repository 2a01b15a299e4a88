import { calculateBody, BodyDataRefusal } from '@/api/bodyData'
import { getBodyProfile, saveScaleRecord, type BodyProfile, type ScaleHistory } from '@/api/scale'
import { getReadings } from '@/api/scaleHistory'
import { isFinal, isTold } from '@/common/call'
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
import type { ApiResponse } from '@/store/services'

/**
 * A weigh-in stays on the phone until the server has it, or won't ever take it.
 *
 * | what happens                     | what follows                                                              |
 * | -------------------------------- | ------------------------------------------------------------------------- |
 * | somebody was logged in           | it is his: no other login sends it                                        |
 * | nobody was                       | whoever logs in on the result page of one gets all of them                |
 * | they are still nobody's later on | once their day has passed, they go with the next weigh-in                 |
 * | several wait                     | they go one after the other, the earliest first                           |
 * | one is refused                   | the others go on; it has another try later, unless that would end alike   |
 * | no answer comes, a login ends    | all wait that are left, and the result page says why                      |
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
  login: number
  /** Who has told nothing about himself yet may have none. */
  profile: Partial<BodyProfile>
}

const isStill = (login: number) => useStore().login === login

const check = (isSamePerson: boolean) => {
  if (!isSamePerson) throw new BodyDataRefusal('请重新登录后再试')
}

/** A profile is that of whoever was logged in when it was asked for: its own `id` needn't be his. */
export async function getWeigher(quiet = false): Promise<Weigher> {
  const asking = knownUserId()
  const profile = (await getBodyProfile(quiet)) ?? {}
  const user_id = knownUserId()
  // At the start it may not have been known yet.
  check(!asking || asking === user_id)
  return { user_id, login: useStore().login, profile }
}

/** Whoever has logged in on the result page of one that is nobody's gets all of these. */
export function claimMeasurement(measurement: Measurement) {
  if (measurement.user_id || !useStore().login) return
  const user_id = (measurement.user_id = knownUserId())
  for (const one of measurementsOf(0)) change(one, { user_id })
}

/** Sends a measurement with all that wait. Gives nothing where its person doesn't want it any more. */
export async function storeMeasurement(measurement: Measurement, weigher: Weigher) {
  claimMeasurement(measurement)
  const { id, user_id } = measurement
  if (user_id !== weigher.user_id) throw new BodyDataRefusal('这次测量是另一位用户的', true, false)
  const failures = await sendAll(weigher, true)
  if (failures.has(id)) throw failures.get(id)
  return stored.get(id)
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

/** What the server has made of those that the phone doesn't keep any more. */
const stored = new Map<number, Stored>()

/** By id, why measurements weren't stored. */
type Failures = Map<number, unknown>

/** By login: those who ask while its measurements are on their way hear how that ends. */
const rounds = new Map<number, Promise<Failures>>()

function sendAll(weigher: Weigher, isLoading = false) {
  const { login } = weigher
  const round = rounds.get(login) ?? send(weigher, isLoading).finally(() => rounds.delete(login))
  rounds.set(login, round)
  return round
}

async function send({ user_id, login, profile }: Weigher, isLoading: boolean) {
  const failures: Failures = new Map()
  const left = () => measurementsOf(user_id).filter(({ id }) => !failures.has(id))
  const attempt = async (one: Measurement, step: (one: Measurement) => Promise<Stored | undefined>) => {
    try {
      const record = await step(one)
      if (record) finish(one, record)
    } catch (reason) {
      failures.set(one.id, reason)
      if (isTold(reason) || !isStill(login)) throw reason
    }
  }
  const moved: Measurement[] = []
  try {
    // Others may come meanwhile.
    while (left().length) {
      for (const one of left()) await attempt(one, findArrived)
      moved.push(...(await askAboutPast(left().filter(isPast), login)))
      for (const one of left()) if (!isPast(one)) await attempt(one, one => save(one, profile, login, isLoading))
    }
  } catch (reason) {
    for (const { id } of left()) failures.set(id, reason)
  }
  if (isStill(login)) tellUnsaved(moved, failures)
  return failures
}

function finish(measurement: Measurement, record: Stored) {
  stored.set(measurement.id, record)
  drop(measurement)
  useStore().changeBodyData(true)
  // The page in front may have been opened since the weigh-in.
  events.emit('changeEnded', 0)
}

async function save(measurement: Measurement, profile: Weigher['profile'], login: number, isLoading: boolean) {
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
  check(isStill(login))
  change(measurement, { record, sentAt: serverNow() })
  const saved: Stored | undefined = await saveScaleRecord(record, isLoading).catch(refusal => {
    if (isFinal(refusal)) drop(measurement)
    throw refusal
  })
  // Some servers only say that they have it.
  return saved ?? record
}

/** The phone's clock and the server's may show different days around midnight. */
const CLOCKS_DIFFER = 3 * 60_000

/** What was sent of a measurement, where that has arrived though its answer got lost. */
async function findArrived({ sentAt, record }: Measurement) {
  if (!sentAt || !record) return
  const { start, end } = spanOf(toDate(sentAt - CLOCKS_DIFFER), toDate(sentAt + CLOCKS_DIFFER))
  const { data = [] } = await getReadings(1, { start_time: start, end_time: end }, true)
  if (data.some(one => isSameReading(one, record))) return record
}

/** Who steps on the scale at midnight isn't asked. */
const JUST_TAKEN = 10 * 60_000

const isPast = ({ id, movedAt = id }: Measurement) =>
  !isSameDay(movedAt, serverNow()) && serverNow() - movedAt >= JUST_TAKEN

const describe = ({ id, reading }: Measurement) => `${date('m月d日 H:i', id)} 测得 ${kg2Jin(weightKg(reading))}斤`

/**
 * A record gets the time of its arrival: past its own day only its person can say whether it is to count. Gives those
 * that are to.
 */
async function askAboutPast(past: Measurement[], login: number) {
  if (!past.length) return []
  const isWanted = await showModal({
    title: `有${past.length > 1 ? past.length : '一'}次测量没有保存`,
    content: `${past.map(describe).join('\n')}。那天已经过去，只能算作今天的体重。`,
    confirmText: '算作今天',
    cancelText: '不要了',
  })
  check(isStill(login))
  for (const one of past) {
    if (isWanted) change(one, { movedAt: serverNow() })
    else drop(one)
  }
  return isWanted ? past : []
}

/** Who wanted them for today would take them for stored. */
function tellUnsaved(moved: Measurement[], failures: Failures) {
  const unsaved = moved.filter(({ id }) => failures.has(id))
  if (!unsaved.length) return
  const lines = unsaved.map(one => {
    const { error_msg } = (failures.get(one.id) ?? {}) as Partial<ApiResponse>
    return `${describe(one)}：${error_msg || '没有连接上'}`
  })
  if (unsaved.some(findMeasurement)) lines.push('手机会留着它，之后再试。')
  void showModal({ title: '测量没有保存', content: lines.join('\n'), showCancel: false })
}
