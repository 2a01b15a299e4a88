/*
 * Drives storeMeasurement from the weigh-in to what reaches the server, with the API mocked, the
 * storage stubbed and the clock set by hand. A test keeps readings with `weigh`, stores one with
 * `store`, and mostly compares a pair: the weights handed to saveScaleRecord, and those still on
 * the phone. Questions to the user land in `modals`, where the test answers them. The clock gives
 * a measurement its id and decides whether its day has passed, so the order of weighing, logging
 * in and moving the time is what is being tested.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BodyDataRefusal, calculateBody } from '@/api/bodyData'
import { getBodyProfile, saveScaleRecord, type BodyProfile, type ScaleHistory } from '@/api/scale'
import { getReadings } from '@/api/scaleHistory'
import { cache } from '@/common/cache'
import type { Measurement } from '@/common/keptMeasurements'
import { setUserAuthInfo } from '@/common/loginStatus'
import { modals } from '@/kit/feedback'
import { stubStorage } from '@/kit/testing'
import type { ServiceIndicator } from '@/rules/bodyData'
import { noPage } from '@/store/services'
import { getWeigher, keepMeasurement, storeMeasurement } from './measurements'

vi.mock('@/api/scale')
vi.mock('@/api/scaleHistory')
// BodyDataRefusal stays the real class, since the code under test checks for it with `instanceof`;
// only the calculation is replaced.
vi.mock('@/api/bodyData', async original => ({ ...(await original<object>()), calculateBody: vi.fn() }))

const save = vi.mocked(saveScaleRecord)
const NO_ANSWER = { error_code: 'NO_ANSWER', error_msg: '' }

const logIn = (user_id: number) => setUserAuthInfo({ is_user: user_id ? 1 : 0, user_id })

const at = (time: string) => vi.setSystemTime(`2026-05-${time}`)

/** Somebody weighs so many kg. */
const weigh = (kg: number, time = '04T07:30') => {
  // Comes first because keepMeasurement takes the id from the clock. Two weigh-ins at the same
  // time would share an id, and be changed or dropped together.
  at(time)
  return keepMeasurement({ weight: 100 * kg, resistance: 480 })
}

/**
 * The weigher is asked for at the moment of storing, so it is whoever is logged in then, not who
 * weighed.
 */
const store = async (measurement: Measurement) => storeMeasurement(measurement, await getWeigher())

const waiting = () => (cache.get('measurements') || []).map(({ reading }: Measurement) => reading.weight / 100)

/**
 * Counts tries, not successes: a save that was rejected and then repeated appears twice.
 */
const sent = () => save.mock.calls.map(([{ weight }]) => Number(weight))

const serverHas = (...data: object[]) =>
  vi.mocked(getReadings).mockResolvedValue({ ...noPage(), data: data as ScaleHistory[] })

beforeEach(() => {
  // Only Date is faked. Real timers go on, so that vi.waitFor can poll for a question.
  vi.useFakeTimers({ toFake: ['Date'] })
  stubStorage()
  // The profile's number is not its person's.
  vi.mocked(getBodyProfile).mockResolvedValue({ id: 900, sex: 2, age: 28, height: 165 } as BodyProfile)
  vi.mocked(calculateBody).mockImplementation((_, { weightKg }) =>
    Promise.resolve([{ bodyParamKey: 'ppWeightKg', currentValue: Number(weightKg) } as ServiceIndicator]),
  )
  serverHas()
  // The reset also removes a lasting rejection that an earlier test has set.
  save.mockReset().mockResolvedValue({ id: 7 } as ScaleHistory)
  modals.length = 0
  logIn(1)
})
afterEach(() => vi.useRealTimers())

test('a measurement goes to its own person alone, and once', async () => {
  const measurement = weigh(60.5)
  logIn(2)
  await expect(store(measurement)).rejects.toMatchObject({ error_msg: '这次测量是另一位用户的' })
  expect([sent(), waiting()]).toEqual([[], [60.5]])

  logIn(1)
  // Both calls share one round, kept by login, so one save answers the two of them.
  expect(await Promise.all([store(measurement), store(measurement)])).toEqual([{ id: 7 }, { id: 7 }])
  expect([sent(), waiting()]).toEqual([[60.5], []])
})

test('who logs in for one that was taken while nobody was logged in gets all of them', async () => {
  logIn(0)
  // Nobody has done so for this one on its day.
  weigh(71.5, '03T07:30')
  // Keeping this one throws out the 71.5 of the day before, which is past and still nobody's.
  const first = weigh(60.5, '04T07:31')
  weigh(60.4, '04T07:32')
  logIn(1)
  await store(first)
  expect([sent(), waiting()]).toEqual([[60.5, 60.4], []])
})

test('the first without an answer keeps back all after it, and none overtakes it', async () => {
  weigh(60.5, '04T07:33')
  weigh(60.4, '04T07:34')
  const last = weigh(60.3, '04T07:35')
  save.mockRejectedValueOnce(NO_ANSWER)
  await expect(store(last)).rejects.toBe(NO_ANSWER)
  expect([sent(), waiting()]).toEqual([[60.5], [60.5, 60.4, 60.3]])
  // The first one was sent before, so the history is asked for it; that is empty, and 60.5 goes
  // out a second time.
  await store(last)
  expect([sent(), waiting()]).toEqual([[60.5, 60.5, 60.4, 60.3], []])
})

const FAULT = { status: 500, error_msg: '抱歉！系统出了点小问题' }

test.each([
  ['the server', () => save.mockRejectedValueOnce(FAULT)],
  ['the scale maker', () => vi.mocked(calculateBody).mockRejectedValueOnce(new BodyDataRefusal('出错了'))],
  [
    'the history',
    async (first: Measurement) => {
      // Only a measurement that was sent once is looked up in the history, so its first answer has
      // to get lost before the history can fail.
      save.mockRejectedValueOnce(NO_ANSWER)
      await store(first).catch(() => undefined)
      vi.mocked(getReadings).mockRejectedValueOnce(FAULT)
    },
  ],
])('what %s refuses of one measurement holds back no other, nor one taken meanwhile', async (_, refuse) => {
  const first = weigh(60.5, '04T08:00')
  await refuse(first)
  const end = store(weigh(60.4, '04T08:01'))
  // The call above still waits for its weigher here, so its round takes this one along unasked.
  weigh(60.3, '04T08:02')
  expect(await end).toEqual({ id: 7 })
  expect(waiting()).toEqual([60.5])
  await store(first)
  // The last three only: in two of the rows 60.5 was already sent once before.
  expect([sent().slice(-3), waiting()]).toEqual([[60.4, 60.3, 60.5], []])
})

test('a server that only says that it has a measurement gets it once, and the result is what was sent', async () => {
  save.mockResolvedValue(undefined)
  expect(await store(weigh(58.7, '04T07:36'))).toEqual({ impedance: '480', weight: '58.7', weight_type: undefined })
  expect([sent(), waiting()]).toEqual([[58.7], []])
})

// The number is what stays on the phone. Saving drops a measurement only where isFinal holds for
// the refusal, here for the 400 alone.
test.each([
  ['a refusal of the reading itself', { status: 400, error_code: 'REFUSED', error_msg: '体重有误' }, 0],
  ['a gateway that is busy', { status: 429, error_msg: '' }, 1],
  ['a server in trouble', { status: 500, error_code: 'FAULT', error_msg: '' }, 1],
  ['a login that has ended', { status: 401, error_code: 'NO LOGIN', error_msg: '' }, 1],
])('after %s %o the number of measurements that wait for another try is %d', async (_, refusal, left) => {
  save.mockRejectedValueOnce(refusal)
  await expect(store(weigh(5))).rejects.toBe(refusal)
  expect(waiting()).toHaveLength(left)
})

const ARRIVED = { weight: '58.70', impedance: '480' }

// The columns after the name: when it was taken, when it is stored again, what the history holds,
// the answer to the question (undefined where none may come), and how often it is then sent. At
// midnight 23:55 to 00:01 is another day but only six minutes, less than the ten after which a
// measurement counts as past, so nobody is asked.
test.each([
  ['is there', '04T07:30', '05T07:30', ARRIVED, undefined, 0],
  ['is there, in a list without impedances', '04T07:30', '05T07:30', { weight: 58.7 }, undefined, 0],
  ['is there since the same morning', '04T07:29', '04T07:31', ARRIVED, undefined, 0],
  ['can go out again on its day', '04T07:28', '04T22:00', undefined, undefined, 1],
  ['was taken at midnight', '04T23:55', '05T00:01', undefined, undefined, 1],
  ['is wanted for today', '04T07:31', '05T07:30', undefined, true, 1],
  ['is not wanted any more', '04T07:32', '05T07:30', undefined, false, 0],
])('a measurement whose answer got lost %s', async (_, taken, later, arrived, answer, times) => {
  const measurement = weigh(58.7, taken)
  save.mockRejectedValueOnce(NO_ANSWER)
  await expect(store(measurement)).rejects.toBe(NO_ANSWER)

  at(later)
  // Forgets the lost try but keeps the default answer, so that only the second try is counted.
  save.mockClear()
  // The reading with 490 is always there and must not be taken for the one sent with 480, though
  // the weights agree.
  serverHas({ weight: '58.7', impedance: '490' }, ...(arrived ? [arrived] : []))
  const end = store(measurement)
  if (answer !== undefined) {
    await vi.waitFor(() => expect(modals[0]?.options.content).toMatch(/^05月04日 07:3. 测得 117.40斤/))
    modals[0]!.answer(answer)
  }
  await end
  const { start_time, end_time } = vi.mocked(getReadings).mock.lastCall![1]!
  // The span reaches three minutes to either side of the sending, which even at 23:55 stays within
  // the 4th.
  expect([start_time, end_time]).toEqual([+new Date('2026-05-04T00:00'), +new Date('2026-05-04T23:59:59')])
  expect([sent().length, waiting(), modals.length]).toEqual([times, [], 0])
})

test('the question about past days names only what has not arrived, and its yes counts for that day alone', async () => {
  const first = weigh(58.7, '04T07:40')
  save.mockRejectedValueOnce(NO_ANSWER)
  await store(first).catch(() => undefined)
  const last = weigh(58.5, '04T07:41')
  save.mockRejectedValue(NO_ANSWER)
  // Matches the 58.7 alone, so that one is dropped as arrived and the question is left with 58.5.
  serverHas(ARRIVED)
  // The yes of the 5th moves the measurement to that day, so on the 6th it is past again and the
  // question returns.
  for (const day of ['05', '06']) {
    at(`${day}T07:30`)
    const end = store(last)
    await vi.waitFor(() => expect(modals[0]?.options.title).toBe('有一次测量没有保存'))
    expect(modals[0]!.options.content).toMatch(/^05月04日 07:41 测得 117斤。/)
    modals[0]!.answer(true)
    await expect(end).rejects.toBe(NO_ANSWER)
    // This is the notice that follows the failed save, no longer the question. NO_ANSWER has an
    // empty message, hence the fallback text.
    expect(modals[0]!.options.content).toMatch(/^05月04日 07:41 测得 117斤：没有连接上/)
    modals[0]!.answer(true)
    // Nobody is asked twice on one day.
    await expect(store(last)).rejects.toBe(NO_ANSWER)
  }
  expect(waiting()).toEqual([58.5])
})

test('a question that ends with its login throws nothing away, and comes again with the next one', async () => {
  const measurement = weigh(58.7, '04T07:42')
  at('05T07:30')
  const first = store(measurement)
  await vi.waitFor(() => expect(modals).toHaveLength(1))
  // Who takes the phone doesn't see it any more.
  const [question] = modals.splice(0)
  // The same person comes back, but under a new login: the old round no longer counts, and the
  // next store starts its own with a new question.
  logIn(2)
  logIn(1)
  void store(measurement)
  await vi.waitFor(() => expect(modals).toHaveLength(1))
  // A no would drop the measurement, but the login is checked before the answer is acted on.
  question!.answer(false)
  await expect(first).rejects.toMatchObject({ error_msg: '请重新登录后再试' })
  expect(waiting()).toEqual([58.7])
})
