import type { ExchangeCode } from '../src/api/exchangeCodes'
import { body, ok, okList, pagedRows, Refusal, state, subject, text, user, type Call } from './frame'
import { goodsCard, storedGoods } from './goods'
import { KINDS, move } from './ledger'
import { part } from './world'

// Codes from leaflets: for certain goods, for one of several, or for money.

const ONE_GOODS = 1
const ONE_OF_SEVERAL = 2
const CASH = 3

interface StoredCode extends ExchangeCode {
  code: string
  used: boolean
  /** Who has used it. */
  user_id?: number
}

export const codes = part('exchangeCodes', (): StoredCode[] => [
  { code: 'MOLVI2026', type: ONE_GOODS, goods_ids: [46], amount: 0, used: false },
  { code: 'PICKONE', type: ONE_OF_SEVERAL, goods_ids: [14, 13, 38, 45], amount: 0, used: false },
  { code: 'CASH50', type: CASH, goods_ids: [], amount: 5000, used: false },
])

const WRONG_IN_A_ROW = 5
const PAUSE = 10 * 60_000

/** Wrong codes in a row, by person. A right one between them ends no row: whoever has one could guess on for ever. */
const guesses = part('wrongCodes', (): Record<number, { count: number; last: number }> => ({}))

/** A code that still serves. Whoever guesses has to wait. */
function readCode(c: Call, wanted: unknown) {
  const { id } = user(c)
  const all = state(c, guesses)
  const known = all[id]
  const failures = known && Date.now() - known.last < PAUSE ? known.count : 0
  if (failures >= WRONG_IN_A_ROW) throw new Refusal('兑换码错误次数过多，请10分钟后再试')
  const code = state(c, codes).find(one => one.code === text(wanted).trim())
  if (!code) {
    all[id] = { count: failures + 1, last: Date.now() }
    throw new Refusal('兑换码无效')
  }
  if (code.used) {
    // He may never have heard that it worked.
    const where = code.type === CASH ? '余额' : '订单'
    throw new Refusal(code.user_id === id ? `您已经用过这个兑换码，请在${where}里查看` : '兑换码已使用')
  }
  return code
}

export const useUp = (c: Call, code: StoredCode) => void Object.assign(code, { used: true, user_id: user(c).id })

/** A code that still serves for these goods. */
export function codeFor(c: Call, wanted: unknown, goods_id: number) {
  const code = readCode(c, wanted)
  if (!code.goods_ids.includes(goods_id)) throw new Refusal('兑换码不能兑换这件商品')
  return code
}

export const exchangeCodes = subject()

exchangeCodes.post('/api/ex_change/ex_change', async c => {
  const wanted = await body<{ goods_id: number; code: string }>(c)
  const { type, goods_ids, amount } = wanted.goods_id
    ? codeFor(c, wanted.code, Number(wanted.goods_id))
    : readCode(c, wanted.code)
  return c.json(ok<ExchangeCode>({ type, goods_ids, amount }))
})

exchangeCodes.post('/api/ex_change/ex_change/cash', async c => {
  const code = readCode(c, (await body<{ exchange_code: string }>(c)).exchange_code)
  if (code.type !== CASH) throw new Refusal('这个兑换码不能兑换余额')
  useUp(c, code)
  move(c, user(c).id, 'balance', code.amount, KINDS.topUp, '兑换码')
  return c.json(ok())
})

/** What can be had for a code. */
exchangeCodes.get('/api/shop/goods', c => {
  const { exchange_code } = c.req.query()
  const ids = exchange_code ? readCode(c, exchange_code).goods_ids : undefined
  const list = state(c, storedGoods).filter(({ id }) => !ids || ids.includes(id))
  return c.json(okList(pagedRows(c, list, goodsCard)))
})
