import type { LedgerDay, Wallet } from '../src/api/wallet'
import { bankCardOf, payCardsOf } from './bankCards'
import { dayOf, HOUR, ok, okList, paged, Refusal, state, subject, user, type Call } from './frame'
import { balanceOf, historyOf, KINDS, type Account, type Entry } from './ledger'
import { tryPassword, wrongTries, type Tries } from './passwords'
import { XIAOMAN } from './people'
import { part } from './world'

/** Coins of the house, in hundredths, by person. */
const coins = part('coins', (): Record<number, number> => ({ [XIAOMAN]: 1200 }))

const WRONG_IN_A_ROW = 5
const PAUSE = 3 * HOUR

/** Wrong pay passwords in a row, by person. */
const wrongOnes = part('wrongPayPasswords', (): Tries => ({}))

/** Refuses a wrong pay password. After several in a row none serves for a while, unless a new one is set. */
export async function checkPayPassword(c: Call, digest: string) {
  const { id, pay_password } = user(c)
  if (!pay_password) throw new Refusal('请先设置支付密码')
  const all = state(c, wrongOnes)
  const failures = wrongTries(all, String(id), pay_password, PAUSE)
  if (failures >= WRONG_IN_A_ROW) throw new Refusal('支付密码错误次数过多，请3小时后再试，或重新设置支付密码')
  if (await tryPassword(all, String(id), pay_password, PAUSE, digest)) return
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
      education: balanceOf(c, person.id, 'education'),
      recent_benefit: historyOf(c, person.id, 'balance').find(({ kind }) => kind === KINDS.income)?.amount ?? 0,
      is_realname: person.legal_name ? 1 : 0,
      electronic_token: state(c, coins)[person.id] ?? 0,
      is_bankcard: bankCardOf(c) ? 1 : 0,
      is_yse_bankcard: payCardsOf(c).length ? 1 : 0,
    }),
  )
})

// What has moved

/** "12月21日 星期一", with its year when that is another. */
function headingOf(day: string) {
  const [year, month, date] = day.split('-').map(Number)
  const weekday = '日一二三四五六'[new Date(day).getUTCDay()]
  return `${day.slice(0, 4) === dayOf(Date.now()).slice(0, 4) ? '' : `${year}年`}${month}月${date}日 星期${weekday}`
}

function byDay(entries: Entry[]) {
  const days = new Map<string, LedgerDay>()
  for (const { id, kind, created_at, remark, amount } of entries) {
    const date = dayOf(created_at)
    if (!days.has(date)) days.set(date, { date: headingOf(date), list: [] })
    const line = { id, type_name: kind, created_at, remark, is_plus: Number(amount > 0), amount: Math.abs(amount) }
    days.get(date)!.list.push(line)
  }
  return [...days.values()]
}

/** The kinds by the numbers under which the app asks for them. */
const BY_NUMBER: Record<string, string | undefined> = {
  1: KINDS.topUp,
  2: KINDS.payment,
  3: KINDS.refund,
  4: KINDS.withdrawal,
  5: KINDS.withdrawalBack,
  6: KINDS.income,
  27: KINDS.ticketRefund,
  50: KINDS.exam,
  52: KINDS.ticket,
}

const showLedger = (account: Account) => (c: Call) => {
  const { type } = c.req.query()
  const entries = historyOf(c, user(c).id, account).filter(({ kind }) => !type || kind === BY_NUMBER[type])
  return c.json(okList({ list: paged(c, byDay(entries)) }))
}

wallet.get('/api/user/log/balances', showLedger('balance'))
wallet.get('/api/user/log/educations', showLedger('education'))
