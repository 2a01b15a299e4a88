/*
 * Checks that opening a dialog rewrites the toast already showing but leaves a later one as given.
 */
import { expect, test } from 'vitest'
import { modals, showModal, showToast, toast } from './feedback'

test('what was said before a dialog makes room for it, what is said over it stands in the middle', () => {
  showToast({ title: '支付成功', mask: true })
  void showModal({ content: '去投票吗？' })
  expect(toast.value).toMatchObject({ title: '支付成功', high: true, mask: false })
  showToast({ title: '请先选择' })
  expect(toast.value).toEqual({ title: '请先选择' })
  // Answering takes the dialog off the module's shared queue.
  modals[0]!.answer(false)
})
