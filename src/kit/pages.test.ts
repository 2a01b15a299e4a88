import { h, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { onShow, Page, pageStack, startOver, useLater } from './pages'
import { inFront } from './testing'

test('what a component started ends with it, though its page stays in front', async () => {
  const stop = vi.fn()
  const isThere = ref(true)
  const Tab = {
    setup() {
      onShow(() => stop)
      return () => null
    },
  }
  const page = inFront({ render: () => (isThere.value ? h(Tab) : null) })
  isThere.value = false
  await nextTick()
  expect(stop).toHaveBeenCalledTimes(1)
  page.hide()
  expect(stop).toHaveBeenCalledTimes(1)
})

test('a delayed jump waits for a user who looks at another app, and not for one who left the page', () => {
  vi.useFakeTimers()
  const jump = vi.fn()
  let later: ReturnType<typeof useLater>
  const page = inFront({
    setup() {
      later = useLater()
      return () => null
    },
  })
  later!(1000, jump)
  page.hide()
  vi.advanceTimersByTime(1000)
  expect(jump).not.toHaveBeenCalled()
  page.show()
  expect(jump).toHaveBeenCalledTimes(1)

  later!(1000, jump)
  page.hide()
  inFront({ render: () => null })
  vi.advanceTimersByTime(1000)
  pageStack.pop()
  page.show()
  expect(jump).toHaveBeenCalledTimes(1)
})

test('a page whose file never comes gives way after a while, and to another person at once', async () => {
  vi.useFakeTimers()
  const open = () => {
    const opening = new Page('/order/list', { window: {}, load: () => new Promise(() => undefined) }).wake()
    return expect(opening).rejects.toThrow('order/list')
  }
  const failed = open()
  await vi.advanceTimersByTimeAsync(10_000)
  await failed

  const givenUp = open()
  // There is no home in this test.
  await startOver().catch(() => undefined)
  await givenUp
})
