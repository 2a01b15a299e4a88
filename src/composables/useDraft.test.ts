/*
 * Plays restarts and changes of login against a stubbed storage, to show how long a draft lasts
 * and who gets to see it. `open` mounts a form on a page, and `restart` opens one again under the
 * same key with the storage carried over.
 */
import { nextTick } from 'vue'
import { beforeEach, expect, test } from 'vitest'
import { endLogin } from '@/common/loginStatus'
import { forgetKept } from '@/kit/keptOnPages'
import { Page, pageStack } from '@/kit/pages'
import { inFront, stubStorage } from '@/kit/testing'
import { useStore } from '@/store'
import { useDraft, type Draft } from './useDraft'

beforeEach(async () => {
  stubStorage()
  pageStack.length = 0
  await nextTick()
  logIn(0)
})

const logIn = (user_id: number) => useStore().GET_STATUS({ is_user: user_id ? 1 : 0, user_id })

/** A form on a page; with a key it is the one that a restart finds in the history. */
function open(key?: number) {
  let text!: Draft<{ words: string }>
  const page = inFront(
    {
      setup() {
        text = useDraft('text', { words: '' })
        return () => null
      },
    },
    key,
  )
  return { page, text }
}

async function restart({ key }: Page) {
  // The stack goes with the run, without anybody having left a page.
  const stored = { ...localStorage }
  pageStack.length = 0
  await nextTick()
  // Put back only after the stack was emptied, so that nothing this did to the storage counts.
  stubStorage(stored)
  return open(key)
}

test('what somebody writes outlasts a restart, and goes when he leaves the page', async () => {
  logIn(7)
  const { page, text } = open()
  text.value.words = '第一个月'
  // The draft's watcher writes on the next tick; without the wait the restart would copy a storage
  // that lacks the words.
  await nextTick()
  const again = await restart(page)
  expect([again.text.value.words, again.text.cameBack]).toEqual(['第一个月', true])

  pageStack.pop()
  await nextTick()
  // The watcher's scope is detached and still runs after the page has gone, yet this must not turn
  // up under the old key.
  text.value.words = 'an answer that comes late'
  await nextTick()
  expect(open(page.key).text.value.words).toBe('')
})

test('it stays its writer’s when his login ends, and nobody else sees it', async () => {
  logIn(7)
  const { page, text } = open()
  text.value.words = '我的'
  await nextTick()
  endLogin()
  const asGuest = await restart(page)
  expect([asGuest.text.value.words, asGuest.page.owner]).toEqual(['我的', 7])
  logIn(8)
  const asOther = await restart(page)
  expect(asOther.text.value.words).toBe('')
  forgetKept(8)
  // What user 7 wrote has to be gone by now as well.
  expect(Object.keys(localStorage).filter(key => key.startsWith('molvi.page:'))).toEqual([])
})
