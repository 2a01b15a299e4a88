/*
 * Checks that what a page starts ends with it, that a page file which never comes is given up, and
 * that the open pages and the browser's history stay in step. The last group runs the module on a
 * stubbed history and compares the open routes with the position there. Its entries and the
 * module's stack outlast each test, so `begin` comes first and leads back to home.
 */
import { h, nextTick, ref } from 'vue'
import { describe, expect, test, vi } from 'vitest'
import { modals, showModal } from './feedback'
import { backPage, onShow, openPage, Page, pageStack, relaunch, startOver, startPages, useLater } from './pages'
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
  // The cleanup left the page's map when it ran, so hiding the page finds nothing to run twice.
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
  // The page is hidden but still on top when the time is up, so the jump is queued for its next
  // show.
  vi.advanceTimersByTime(1000)
  expect(jump).not.toHaveBeenCalled()
  page.show()
  expect(jump).toHaveBeenCalledTimes(1)

  later!(1000, jump)
  page.hide()
  inFront({ render: () => null })
  // With another page on top, the jump is dropped instead of queued.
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

describe('the back and forward keys', () => {
  /** As a browser's: a key takes a moment, and several may be pressed meanwhile. */
  const entries: unknown[] = ['another app', null]
  let at = 1
  let tell = (_: { state: unknown }) => {}
  const history = {
    get state() {
      return entries[at]
    },
    pushState: (state: unknown) => void entries.splice(++at, entries.length, state),
    replaceState: (state: unknown) => void (entries[at] = state),
    // The move and its event take a timer each, so a second key moves `at` before the first event
    // is told.
    go: (steps: number) =>
      void setTimeout(() => {
        if (!(at + steps in entries)) return
        at += steps
        setTimeout(() => tell({ state: history.state }))
      }),
  }
  const settle = () => vi.advanceTimersByTimeAsync(2000)
  const press = (...keys: number[]) => {
    keys.forEach(history.go)
    return settle()
  }
  const open = () => pageStack.map(({ route }) => route).join()

  async function begin() {
    vi.useFakeTimers()
    vi.stubGlobal('history', history)
    vi.stubGlobal('location', { pathname: '/', search: '' })
    vi.stubGlobal('addEventListener', (_: string, listener: typeof tell) => (tell = listener))
    // Home's state stands here once the app has started; starting again would add a second set of
    // watchers.
    if (entries[1]) {
      void relaunch('/home')
    } else {
      pageStack.length = 0
      const source = { window: {}, load: async () => ({}) }
      void startPages({
        entry: { route: 'home', source },
        loadTable: async () => () => source,
        user: () => 0,
      })
    }
    await settle()
    expect([open(), at]).toEqual(['home', 1])
  }

  test('two quick ones ask once whether a form is left, and lose no page below it', async () => {
    await begin()
    for (const address of ['/list', '/form']) {
      void openPage(address)
      await settle()
    }
    const asksToStay = vi.fn(() => true)
    pageStack.at(-1)!.asksToStay = asksToStay
    await press(-1, -1)
    // The first event already finds home, two entries back, so staying writes entries 2 and 3
    // anew. The second then finds history and stack level, and asks nothing.
    expect([asksToStay.mock.calls.length, open(), at]).toEqual([1, 'home,list,form', 3])
    void backPage()
    await settle()
    expect([open(), at]).toEqual(['home,list', 2])
    await press(-1)
    expect([open(), at]).toEqual(['home', 1])
    await press(1)
    expect([open(), at]).toEqual(['home,list', 2])
  })

  test('the home’s dialog keeps its place, and once it is answered the next back key leaves', async () => {
    await begin()
    void showModal({})
    await settle()
    await press(-1)
    expect([modals.length, at]).toEqual([1, 2])
    modals[0]!.answer(true)
    await settle()
    // The entry that the dialog added still lies ahead at 2. It holds the same page, so the
    // history is led back to 1.
    await press(1)
    expect([open(), at]).toEqual(['home', 1])
  })
})
