import { beforeEach, expect, test, vi } from 'vitest'
import type { CreatedOrder } from '@/api/orders'
import { PageFailure } from '@/kit/pages'
import { inFront } from '@/kit/testing'
import { useOrderOnce } from './useOrderOnce'

const NO_ANSWER = { error_code: 'NO_ANSWER', error_msg: '' }
const REFUSED = { error_code: 'REFUSED', error_msg: '商品库存不足', status: 400 }

let made: CreatedOrder[]
let opened: number[]
/** What fails next, and how. */
let troubles: Record<'send' | 'find' | 'leave', unknown[]>

beforeEach(() => {
  made = []
  opened = []
  troubles = { send: [], find: [], leave: [] }
})

const meet = async (place: keyof typeof troubles) => {
  const trouble = troubles[place].shift()
  if (trouble) throw trouble
}

function open() {
  let ordering!: ReturnType<typeof useOrderOnce<CreatedOrder>>
  inFront({
    setup() {
      ordering = useOrderOnce(
        async ({ order_id }) => {
          await meet('leave')
          opened.push(order_id)
        },
        {
          goods: () => [{ goods_name: '茶', num: 1 }],
          async find() {
            await meet('find')
            return made.at(-1)
          },
        },
      )
      return () => null
    },
  })
  const { create, afterTap } = ordering
  const order = async () => {
    if (troubles.send[0] === REFUSED) return meet('send') as Promise<never>
    made.push({ order_id: made.length + 1 })
    await meet('send')
    return made.at(-1)!
  }
  return { tap: () => create(order), afterTap }
}

test.each([
  ['is answered', {}],
  ['got no answer', { send: [NO_ANSWER] }],
  ['got no answer, nor did the look for it', { send: [NO_ANSWER], find: [NO_ANSWER] }],
  ['opened no pay page', { leave: [new PageFailure(), new PageFailure()] }],
])('an order that %s is made once, however often one taps before its pay page opens', async (_what, met) => {
  Object.assign(troubles, met)
  const { tap } = open()
  await Promise.all([tap(), tap()])
  if (!opened.length) await tap()
  expect([made.length, opened]).toEqual([1, [1]])
  // From then on it is one like any other.
  await tap()
  expect(opened).toEqual([1, 2])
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
  void afterTap(ask)
  await tapped
  await expect.poll(() => opened).toEqual([1])
  expect(ask).not.toHaveBeenCalled()
  expect(await afterTap(ask)).toBe(100)
})
