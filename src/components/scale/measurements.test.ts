import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { calculateBody } from '@/api/bodyData'
import { getBodyProfile, saveScaleRecord, type BodyProfile, type ScaleHistory } from '@/api/scale'
import { getReadings } from '@/api/scaleHistory'
import { modals } from '@/kit/feedback'
import type { ServiceIndicator } from '@/rules/bodyData'
import { useStore } from '@/store'
import { noPage } from '@/store/services'
import { keepMeasurement, sendMeasurements, storeMeasurement, waitingMeasurements } from './measurements'

vi.mock('@/api/scale')
vi.mock('@/api/scaleHistory')
vi.mock('@/api/bodyData', async original => ({ ...(await original<object>()), calculateBody: vi.fn() }))

const logIn = (user_id: number) => {
  useStore().GET_STATUS({ is_user: 1, user_id })
  vi.mocked(getBodyProfile).mockResolvedValue({ id: user_id, sex: 2, age: 28, height: 165 } as BodyProfile)
}

beforeEach(() => {
  const kept = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  })
  vi.mocked(calculateBody).mockResolvedValue([])
  vi.mocked(getReadings).mockResolvedValue(noPage())
  vi.mocked(saveScaleRecord).mockReset()
})
afterEach(() => vi.useRealTimers())

test('a measurement waits for its own person, and until the server has it', async () => {
  const save = vi.mocked(saveScaleRecord)
  logIn(1)
  keepMeasurement({ weight: 6050, resistance: 480 })
  const soon = Date.now() + 1

  logIn(2)
  await sendMeasurements(soon)
  expect(save).not.toHaveBeenCalled()

  logIn(1)
  save.mockRejectedValueOnce({ error_msg: '' })
  await sendMeasurements(soon)
  expect(waitingMeasurements()).toHaveLength(1)
  useStore().GET_STATUS({ is_user: 0 })
  expect(waitingMeasurements()).toHaveLength(1)

  logIn(1)
  save.mockResolvedValue({ id: 7 } as ScaleHistory)
  await Promise.all([sendMeasurements(soon), sendMeasurements(soon)])
  expect(save).toHaveBeenCalledTimes(2)
  expect(waitingMeasurements()).toEqual([])
})

test('a measurement that the server has taken without a word about it is found in the history', async () => {
  logIn(5)
  vi.mocked(calculateBody).mockResolvedValue([{ bodyParamKey: 'ppWeightKg', currentValue: 58.7 } as ServiceIndicator])
  vi.mocked(saveScaleRecord).mockResolvedValueOnce(undefined)
  const stored = { id: 9, weight: '58.70', impedance: '480' } as ScaleHistory
  vi.mocked(getReadings).mockResolvedValue({ ...noPage(), data: [stored] })
  const measurement = keepMeasurement({ weight: 5870, resistance: 480 })
  expect(await storeMeasurement(measurement, await getBodyProfile())).toBe(stored)
})

test.each([
  ['a refusal of the reading itself', { status: 400, error_code: 'REFUSED', error_msg: '体重有误' }, 0],
  ['a gateway that is busy', { status: 429, error_msg: '' }, 1],
  ['a server in trouble', { status: 500, error_code: 'FAULT', error_msg: '' }, 1],
  ['a login that has ended', { status: 401, error_code: 'NO LOGIN', error_msg: '' }, 1],
])('after %s %o the number of measurements that wait for another try is %d', async (_, refusal, waiting) => {
  logIn(3)
  keepMeasurement({ weight: 500, resistance: 480 })
  vi.mocked(saveScaleRecord).mockRejectedValueOnce(refusal)
  await sendMeasurements(Date.now() + 1)
  expect(waitingMeasurements()).toHaveLength(waiting)
})

const at = (time: string) => vi.setSystemTime(`2026-05-${time}`)

test.each([
  ['is there', '04T07:30', '05T07:30', true, undefined, 0],
  ['is there since the same morning', '04T07:29', '04T07:31', true, undefined, 0],
  ['can go out again on its day', '04T07:28', '04T22:00', false, undefined, 1],
  ['was taken at midnight', '04T23:55', '05T00:01', false, undefined, 1],
  ['is wanted for today', '04T07:31', '05T07:30', false, true, 1],
  ['is not wanted any more', '04T07:32', '05T07:30', false, false, 0],
])('a measurement whose answer got lost %s', async (_, taken, later, hasArrived, answer, sent) => {
  vi.useFakeTimers({ toFake: ['Date'] })
  at(taken)
  logIn(4)
  vi.mocked(calculateBody).mockResolvedValue([{ bodyParamKey: 'ppWeightKg', currentValue: 58.7 } as ServiceIndicator])
  keepMeasurement({ weight: 5870, resistance: 480 })
  const save = vi.mocked(saveScaleRecord).mockRejectedValueOnce({ error_msg: '' })
  await sendMeasurements()

  at(later)
  save.mockClear().mockResolvedValue({ id: 8 } as ScaleHistory)
  const others = { weight: '58.7', impedance: '490' }
  const data = [others, ...(hasArrived ? [{ weight: '58.70', impedance: '480' }] : [])] as ScaleHistory[]
  vi.mocked(getReadings).mockResolvedValue({ ...noPage(), data })
  const end = sendMeasurements()
  if (answer !== undefined) {
    await vi.waitFor(() => expect(modals[0]?.options.content).toMatch(/^05月04日 07:3. 测得 117.40斤/))
    modals[0]!.answer(answer)
  }
  await end
  const { start_time, end_time } = vi.mocked(getReadings).mock.lastCall![1]!
  expect([start_time, end_time]).toEqual([+new Date('2026-05-04T00:00'), +new Date('2026-05-04T23:59:59')])
  expect([save.mock.calls.length, waitingMeasurements(), modals.length]).toEqual([sent, [], 0])
})
