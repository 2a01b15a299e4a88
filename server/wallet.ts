import type { LedgerDay, Wallet } from '../src/api/wallet'
import { bankCardOf, payCardsOf } from './bankCards'
import { dayOf, ok, okList, paged, state, subject, user, type Call } from './frame'
import { balanceOf, earnings, historyOf, KINDS, type Account, type Entry } from './ledger'
import { currentOrders } from './orders'
import { XIAOMAN } from './people'
import { part } from './world'

/** Coins of the house, in hundredths, by person. */
const coins = part('coins', (): Record<number, number> => ({ [XIAOMAN]: 1200 }))

export const wallet = subject()

/** The last thing that others have brought him, as far as he still has it. */
const lastIncome = (c: Call, user_id: number) =>
  historyOf(c, user_id, 'balance')
    .filter(({ kind }) => kind === KINDS.income)
    .map(({ amount, order_sn, remark }) => Math.min(amount, earnings(c, user_id, order_sn ?? remark)))
    .find(amount => amount > 0)

wallet.get('/api/user/paypasswords', c => {
  const person = user(c)
  // What has run out has brought its money back.
  currentOrders(c)
  return c.json(
    ok<Wallet>({
      is_exist_password: person.pay_password ? 1 : 0,
      balance: balanceOf(c, person.id, 'balance'),
      education: balanceOf(c, person.id, 'education'),
      recent_benefit: lastIncome(c, person.id) ?? 0,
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
  currentOrders(c)
  const entries = historyOf(c, user(c).id, account).filter(({ kind }) => !type || kind === BY_NUMBER[type])
  return c.json(okList({ list: paged(c, byDay(entries)) }))
}

wallet.get('/api/user/log/balances', showLedger('balance'))
wallet.get('/api/user/log/educations', showLedger('education'))
