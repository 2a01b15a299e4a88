/*
 * Runs `create` with mocked `send` and `leave` to see which step another try repeats, then reads
 * the shared `toast` after each kind of rejection.
 */
import { expect, test, vi } from 'vitest'
import { hideToast, toast } from '@/kit/feedback'
import { PageFailure } from '@/kit/pages'
import { useCreateOnce } from './useCreateOnce'

test('what was refused is sent again, what was created never', async () => {
  const leave = vi.fn().mockRejectedValueOnce(new PageFailure()).mockResolvedValue(undefined)
  const { create, isCreating } = useCreateOnce<number>(leave)
  const refusal = { error_msg: '库存不足' }
  const send = vi.fn().mockRejectedValueOnce(refusal).mockResolvedValue(7)
  // Checked inside the callback, since the flag must already be down when `refused` runs.
  const refused = vi.fn(() => expect(isCreating.value).toBe(false))

  await create(send, refused)
  expect(refused).toHaveBeenCalledExactlyOnceWith(refusal)
  expect(leave).not.toHaveBeenCalled()

  await create(send, refused)
  // The call before got 7 but couldn't leave, so its kept promise answers here: `send` stays at
  // two calls and `leave` gets 7 again.
  await create(send, refused)
  expect(send).toHaveBeenCalledTimes(2)
  expect(leave.mock.calls).toEqual([[7], [7]])
  expect(refused).toHaveBeenCalledOnce()
})

test.each([
  ['a fault of the code', new TypeError('x is undefined'), '没有成功，请再试一次'],
  ['a refusal without a reason', { error_msg: '', status: 422 }, '没有成功，请再试一次'],
  ['what the user has read', { error_msg: '库存不足' }, undefined],
  ['no answer', { error_code: 'NO_ANSWER', error_msg: '' }, undefined],
])('%s ends with a word, unless there was one', async (_what, reason, text) => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  // The toast outlives a case; one left from an earlier row would spoil those that expect
  // `undefined`.
  hideToast()
  await useCreateOnce(vi.fn()).create(() => Promise.reject(reason))
  expect(toast.value?.title).toBe(text)
})
