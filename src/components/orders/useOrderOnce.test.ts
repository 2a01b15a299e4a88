import { beforeEach, expect, test } from 'vitest'
import { modals } from '@/kit/feedback'
import { Page, PageFailure, pageStack } from '@/kit/pages'
import { inFront } from '@/kit/testing'
import { readAsPaid, useOrderOnce } from './useOrderOnce'

interface Wish {
  tea: number
  remark?: string
}

const NO_ANSWER = { error_code: 'NO_ANSWER', error_msg: '' }
const [WAITS, PAID, CANCELLED] = [0, 1, 7]

let lastId = 0
let orders: { id: number; status: number; created_at: number; order_goods: { goods_name: string; num: number }[] }[]
let cancelled: number[]
let paid: number[]

beforeEach(() => {
  orders = []
  cancelled = []
  paid = []
  modals.splice(0)
})

function add(goods_name: string, num: number, status = WAITS) {
  const id = ++lastId
  orders.unshift({ id, status, created_at: Date.now(), order_goods: [{ goods_name, num }] })
  return { id }
}

/** What the server does with an order: it knows one that waits. */
const send = async ({ tea }: Wish) =>
  orders.find(
    ({ status, order_goods: [line] }) => status === WAITS && line!.goods_name === '茶' && line!.num === tea,
  ) ?? add('茶', tea)

const payPage = (id: number) => new Page(`/order/pay/pay?order_id=${id}`, { window: {}, load: async () => ({}) })

/** A page that orders tea. */
function open() {
  let wish: Wish = { tea: 0 }
  let opens = true
  let ordering: ReturnType<typeof useOrderOnce<{ id: number }>>
  inFront({
    setup() {
      ordering = useOrderOnce<{ id: number }>(
        async ({ id }) => {
          if (!opens) throw new PageFailure()
          paid.push(id)
          pageStack.push(payPage(id))
        },
        {
          goods: () => [{ goods_name: '茶', num: wish.tea }],
          idOf: ({ id }) => id,
          newest: async () => orders,
          partsOf: async id => orders.filter(one => one.id === id),
          cancel: async id => {
            cancelled.push(id)
            orders.find(one => one.id === id)!.status = CANCELLED
          },
        },
      )
      return () => null
    },
  })
  return {
    giveUp: () => ordering.giveUp(),
    async order(wanted: Wish, { server = send, payPageOpens = true } = {}) {
      wish = wanted
      opens = payPageOpens
      await ordering.price({ tea: wanted.tea }, async () => wanted.tea * 100)
      await ordering.create(wanted, server)
    },
  }
}

const waiting = () =>
  orders
    .filter(({ status }) => status === WAITS)
    .map(({ order_goods: [line] }) => `${line!.goods_name}${line!.num}`)
    .reverse()
    .join(' ')

const lost = async (wish: Wish) => {
  await send(wish)
  throw NO_ANSWER
}
const neverArrived = () => Promise.reject(NO_ANSWER)

test.each([
  ['is known', 'stays', 1, '茶1'],
  ['is known', 'stays', 2, '茶2'],
  ['is known', 'has left', 1, '茶1'],
  ['is known', 'has left', 2, '茶1 茶2'],
  ['got no answer', 'stays', 1, '茶1'],
  ['got no answer', 'stays', 2, '茶2'],
  ['got no answer', 'has left', 1, '茶1'],
  ['got no answer', 'has left', 2, '茶1 茶2'],
  ['never arrived', 'stays', 1, '茶1'],
  ['never arrived', 'stays', 2, '茶2'],
] as const)('an order of one tea %s, its buyer %s and wants %i: %s', async (answer, where, tea, expected) => {
  await open().order({ tea: 5 })
  orders[0]!.status = PAID

  const page = open()
  const server = { 'is known': send, 'got no answer': lost, 'never arrived': neverArrived }[answer]
  await page.order({ tea: 1 }, { server, payPageOpens: where === 'has left' })
  await (where === 'has left' ? open() : page).order({ tea })
  expect(waiting()).toBe(expected)
  expect(paid.at(-1)).toBe(orders.find(({ status }) => status === WAITS)!.id)
})

test.each([
  ['waits', WAITS, '咖啡1 茶2'],
  ['is paid', PAID, '茶2'],
])('another order that %s is never taken for the one without an answer', async (_state, status, expected) => {
  const page = open()
  await page.order({ tea: 1 }, { server: neverArrived })
  add('咖啡', 1, status)
  await page.order({ tea: 2 })
  expect(waiting()).toBe(expected)
  expect(cancelled).toEqual([])
})

test('a page that was covered leaves alone what was ordered over it', async () => {
  const page = open()
  await page.order({ tea: 1 }, { server: neverArrived })
  await open().order({ tea: 1 })
  await page.order({ tea: 2 })
  expect(waiting()).toBe('茶1 茶2')
})

test('other words at the same price cost nobody his order, refused or not', async () => {
  const page = open()
  await page.order({ tea: 1 })
  await page.order(
    { tea: 1, remark: '?' },
    { server: () => Promise.reject({ error_msg: '请核对', error_code: 'X', status: 422 }) },
  )
  await page.order({ tea: 1, remark: '快点' })
  expect(cancelled).toEqual([])
  // Where the server makes another one of it, one of them stays.
  await page.order({ tea: 1, remark: '慢点' }, { server: async () => add('茶', 1) })
  expect(cancelled).toEqual([lastId - 1])
  expect(paid).toEqual([lastId - 1, lastId - 1, lastId])
})

test('two changes at once wait for one end of the order', async () => {
  const page = open()
  await page.order({ tea: 1 }, { server: lost })
  await Promise.all([page.giveUp(), page.giveUp()])
  expect(cancelled).toEqual([lastId])
})

test.each([
  ['got no answer to his order', async () => (add('茶', 1, PAID), Promise.reject(NO_ANSWER))],
  ['got no answer to his payment', send],
])('who %s hears that it is paid before he orders again, once', async (_what, server) => {
  await open().order({ tea: 1 }, { server })
  orders[0]!.status = PAID
  const again = open().order({ tea: 1 })
  await expect.poll(() => modals[0]?.options.content).toContain('刚才已经下单成功')
  expect(orders).toHaveLength(1)
  modals[0]!.answer(false)
  await again
  expect(orders).toHaveLength(2)
})

test('who has read that his order is paid orders the same again without a question', async () => {
  await open().order({ tea: 1 })
  orders[0]!.status = PAID
  readAsPaid(payPage(orders[0]!.id))
  await open().order({ tea: 1 })
  expect(modals).toEqual([])
  expect(orders).toHaveLength(2)
})

test('who goes to see the paid order isn’t told of it again', async () => {
  await open().order({ tea: 1 })
  orders[0]!.status = PAID
  const again = open().order({ tea: 1 })
  again.catch(() => undefined)
  await expect.poll(() => modals).toHaveLength(1)
  modals[0]!.answer(true)
  void open().order({ tea: 1 })
  await expect.poll(() => orders).toHaveLength(2)
})
