import type { BankCard, Wallet } from '../src/api/payments'
import { mine, ok, Refusal, state, subject, user, type Call } from './frame'
import { balanceOf } from './ledger'
import { isPassword, XIAOMAN } from './people'
import { part } from './world'

/** Coins of the house, in hundredths, by person. */
const coins = part('coins', (): Record<number, number> => ({ [XIAOMAN]: 1200 }))

type StoredCard = BankCard & { user_id: number; phone: string }

/** Cards that may be charged, each with the phone that its bank sends codes to. */
const payCards = part('payCards', (): StoredCard[] => [
  {
    id: 1,
    user_id: XIAOMAN,
    bank_name: '中国银行',
    bank_no: '6217850000000008613',
    protocol_no: 'P20261108000001',
    phone: '13800138000',
  },
])

export const cardsOf = (c: Call) => mine(c, state(c, payCards))

const WRONG_IN_A_ROW = 5
const PAUSE = 3 * 3_600_000

/** Wrong pay passwords in a row, by person. */
const wrongOnes = part('wrongPayPasswords', (): Record<number, { count: number; last: number; of: string }> => ({}))

/** Refuses a wrong pay password. After several in a row none serves for a while, unless a new one is set. */
export function checkPayPassword(c: Call, digest: string) {
  const { id, pay_password } = user(c)
  if (!pay_password) throw new Refusal('请先设置支付密码')
  const all = state(c, wrongOnes)
  const known = all[id]
  const failures = known?.of === pay_password && Date.now() - known.last < PAUSE ? known.count : 0
  if (failures >= WRONG_IN_A_ROW) throw new Refusal('支付密码错误次数过多，请3小时后再试，或重新设置支付密码')
  if (isPassword(digest, pay_password)) return void delete all[id]
  all[id] = { count: failures + 1, last: Date.now(), of: pay_password }
  const left = WRONG_IN_A_ROW - failures - 1
  throw new Refusal(
    left ? `支付密码错误，还可以输入${left}次` : '支付密码错误次数过多，请3小时后再试，或重新设置支付密码',
  )
}

export const wallet = subject()

wallet.get('/api/user/paypasswords', c => {
  const person = user(c)
  return c.json(
    ok<Wallet>({
      is_exist_password: person.pay_password ? 1 : 0,
      balance: balanceOf(c, person.id, 'balance'),
      electronic_token: state(c, coins)[person.id] ?? 0,
      is_bankcard: 0,
      is_yse_bankcard: cardsOf(c).length ? 1 : 0,
    }),
  )
})

wallet.get('/api/yse/user/bankcards', c =>
  c.json(ok(cardsOf(c).map(({ user_id: _user, phone: _phone, ...card }): BankCard => card))),
)
