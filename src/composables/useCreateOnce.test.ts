import { expect, test, vi } from 'vitest'
import { useCreateOnce } from './useCreateOnce'

test('what was refused is sent again, what was created never', async () => {
  const leave = vi.fn().mockRejectedValueOnce(new Error('页面没有打开')).mockResolvedValue(undefined)
  const { create, isCreating } = useCreateOnce<number>(leave)
  const refusal = { error_msg: '库存不足' }
  const send = vi.fn().mockRejectedValueOnce(refusal).mockResolvedValue(7)
  const refused = vi.fn(() => expect(isCreating.value).toBe(false))

  await create(send, refused)
  expect(refused).toHaveBeenCalledExactlyOnceWith(refusal)
  expect(leave).not.toHaveBeenCalled()

  await create(send, refused)
  await create(send, refused)
  expect(send).toHaveBeenCalledTimes(2)
  expect(leave.mock.calls).toEqual([[7], [7]])
  expect(refused).toHaveBeenCalledOnce()
})
