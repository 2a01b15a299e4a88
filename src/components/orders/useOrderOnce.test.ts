/*
 * Runs `useOrderOnce` on a mounted page against a small server in memory. `made` is its order
 * list, `opened` collects the orders whose pay page was reached, and `troubles` holds the failures
 * still to come at each place. The tests tap, lose or refuse answers, hide and show the page, and
 * then compare the two lists.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { CreatedOrder } from '@/api/orders'
import { forgetCalls } from '@/common/retryQueue'
import { toast } from '@/kit/feedback'
import { PageFailure } from '@/kit/pages'
import { inFront } from '@/kit/testing'
import { useStore } from '@/store'
import { useOrderOnce } from './useOrderOnce'

const NO_ANSWER = { error_code: 'NO_ANSWER', error_msg: '' }
const REFUSED = { error_code: 'REFUSED', error_msg: '商品库存不足', status: 400 }

let made: CreatedOrder[]
let opened: number[]
/** What fails next, and how. */
let troubles: Record<'list' | 'send' | 'find' | 'leave', unknown[]>

beforeEach(() => {
  made = []
  opened = []
  troubles = { list: [], send: [], find: [], leave: [] }
})

const meet = async (place: keyof typeof troubles) => {
  // Taken out of the queue, a failure strikes once and the next try gets through.
  const trouble = troubles[place].shift()
  if (trouble) throw trouble
}

function open() {
  let ordering!: ReturnType<typeof useOrderOnce<CreatedOrder>>
  const page = inFront({
    setup() {
      ordering = useOrderOnce(
        async ({ order_id }) => {
          await meet('leave')
          opened.push(order_id)
        },
        {
          finder: {
            async read() {
              await meet('list')
              return made.map(({ order_id }) => order_id)
            },
            async find(before) {
              await meet('find')
              return made.find(({ order_id }) => !before.includes(order_id))
            },
          },
        },
      )
      return () => null
    },
  })
  const { create, afterTap } = ordering
  const order = async () => {
    // A refusal leaves no order behind, whereas a lost answer is thrown only after the order was
    // added, so it exists although its sender hears of a failure.
    if (troubles.send[0] === REFUSED) return meet('send') as Promise<never>
    made.push({ order_id: made.length + 1 })
    await meet('send')
    return made.at(-1)!
  }
  const lookAway = () => {
    page.hide()
    page.show()
  }
  return { tap: () => create(order), create, afterTap, lookAway }
}

test.each([
  ['is answered', {}],
  ['got no answer', { send: [NO_ANSWER] }],
  ['got no answer, nor did the look for it', { send: [NO_ANSWER], find: [NO_ANSWER] }],
  ['opened no pay page', { leave: [new PageFailure()] }],
])('an order that %s is made once, however often one taps before its pay page opens', async (_what, met) => {
  Object.assign(troubles, met)
  made = [{ order_id: 1 }]
  const { tap, lookAway } = open()
  await Promise.all([tap(), tap()])
  // What is in the list by now may be his.
  lookAway()
  // Where the look failed too, this tap finds order 2, since the tap still remembers [1] as what
  // was there before.
  if (!opened.length) await tap()
  expect([made.length, opened]).toEqual([2, [2]])
  // From then on it is one like any other.
  lookAway()
  // With the tap settled, showing the page read the list anew as [1, 2], so this one makes order
  // 3.
  await tap()
  expect(opened).toEqual([2, 3])
})

test('where nobody knows what was there before, no order is taken for the one without an answer', async () => {
  made = [{ order_id: 1 }]
  // Without a list the tap has no `before`, so `find` isn't called and the buyer gets a message
  // instead.
  Object.assign(troubles, { list: [NO_ANSWER], send: [NO_ANSWER] })
  const { tap } = open()
  await tap()
  expect(opened).toEqual([])
  expect(toast.value?.title).toContain('没有收到下单结果')
})

test('what was refused is ordered anew at the next tap', async () => {
  const { tap } = open()
  troubles.send = [REFUSED]
  await tap()
  expect(opened).toEqual([])
  await tap()
  expect(opened).toEqual([1])
})

test('no price is asked for while an answer is on its way, nor where the order turns out to be there', async () => {
  const { tap, afterTap } = open()
  Object.assign(troubles, { send: [NO_ANSWER], find: [NO_ANSWER] })
  const ask = vi.fn(async () => 100)
  const tapped = tap()
  // Not awaited, because it never settles: it waits for the tap, then finds order 1 itself and
  // leaves for its pay page.
  void afterTap(ask)
  await tapped
  await expect.poll(() => opened).toEqual([1])
  expect(ask).not.toHaveBeenCalled()
  expect(await afterTap(ask)).toBe(100)
})

test("an order whose answer comes in somebody else's login is neither looked for nor paid there", async () => {
  const store = useStore()
  store.GET_STATUS({ is_user: 1, user_id: 7 })
  let end = () => {}
  const send = vi.fn(() => new Promise<never>((_, reject) => (end = () => reject(NO_ANSWER))))
  const ordered = open().create(send)
  // Until `send` has run, `end` is still the empty function and would reject nothing.
  await expect.poll(() => send).toHaveBeenCalled()
  forgetCalls()
  store.GET_STATUS({ is_user: 1, user_id: 8 })
  // It could be his own.
  made.push({ order_id: 1 })
  toast.value = undefined
  end()
  await ordered
  expect([opened, toast.value]).toEqual([[], undefined])
})
