import { beforeEach, expect, test, vi } from 'vitest'
import { calculateBody } from '@/api/bodyData'
import { getBodyProfile, saveScaleRecord, type BodyProfile, type ScaleHistory } from '@/api/scale'
import { useStore } from '@/store'
import { keepMeasurement, sendMeasurements, waitingMeasurements } from './measurements'

vi.mock('@/api/scale')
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
})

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
