/*
 * Takes withdrawals from a balance to a bank card and plays the bank that pays them out or returns
 * them. A request is checked against the card, the rate and the balance, then booked in the ledger
 * and stored as waiting. The desk lists what waits and moves each withdrawal once, to paid or sent
 * back. The free quota is worked out from the same stored list, so status changes there also
 * change what the next request may take.
 */
import type { WithdrawalRate, WithdrawalSettings } from '../src/api/wallet'
import { bankCardOf, maskCard } from './bankCards'
import { desk } from './desks'
import {
  ASKED_AGAIN,
  body,
  dayOf,
  mine,
  nextId,
  ok,
  okList,
  Refusal,
  state,
  subject,
  user,
  visitor,
  within,
  type Call,
} from './frame'
import { balanceOf, KINDS, move } from './ledger'
import { currentOrders } from './orders'
import { checkPayPassword } from './payPasswords'
import { part } from './world'

// Money that goes from a balance to its owner's bank.

const WAITING = 0
const PAID = 1
/**
 * Such a withdrawal no longer uses up the quota, nor does it block a second one of the same
 * amount.
 */
const SENT_BACK = 2

interface Withdrawal {
  id: number
  user_id: number
  /** In fen; the fee is kept of it. */
  amount: number
  fee: number
  rate_id: number
  /** The end of the card's number. */
  card: string
  created_at: number
  status: number
}

export const withdrawals = part('withdrawals', (): Withdrawal[] => [])

/**
 * The rate counts in thousandths. Despite their names, `min_fee` and `max_fee` bound the amount of
 * one withdrawal in fen, not its fee.
 */
const RATES: (Omit<WithdrawalRate, 'residue_amount'> & {
  /** Without a fee in each month, in fen. */ quota: number
})[] = [
  { id: 1, rate: 0, is_free: 1, quota: 100_000, min_fee: 100, max_fee: 100_000, work_day: 3 },
  { id: 2, rate: 6, is_free: 0, quota: 0, min_fee: 1000, max_fee: 5_000_000, work_day: 1 },
  { id: 3, rate: 3, is_free: 0, quota: 0, min_fee: 1000, max_fee: 5_000_000, work_day: 5 },
]

const monthOf = (moment: number) => dayOf(moment).slice(0, 7)

/**
 * Counted afresh on each call, so nothing needs resetting when a month begins. With 30,000 fen
 * waiting and 20,000 sent back this month, 70,000 of the 100,000 remain free.
 */
const ratesOf = (c: Call) =>
  RATES.map(({ quota, ...rate }): WithdrawalRate => {
    const used = mine(c, state(c, withdrawals))
      .filter(one => one.rate_id === rate.id && one.status !== SENT_BACK)
      .filter(one => monthOf(one.created_at) === monthOf(Date.now()))
      .reduce((sum, { amount }) => sum + amount, 0)
    // Rates without a quota would fall below zero once used.
    return { ...rate, residue_amount: Math.max(0, quota - used) }
  })

export const withdrawalSubject = subject()

withdrawalSubject.get('/api/user/withdraw/configs', c => {
  const card = bankCardOf(c)
  // Has to come before the balance is read, since orders that have run out bring their money back.
  currentOrders(c)
  return c.json(
    ok<WithdrawalSettings>({
      balance: balanceOf(c, user(c).id, 'balance'),
      bank: card && {
        name: card.name,
        card_num: maskCard(card.card_num),
        sub_branch: card.sub_branch,
        bank_type: 1,
      },
      rates: ratesOf(c),
    }),
  )
})

withdrawalSubject.get('/api/bank/type', c => c.json(okList([{ id: 1, name: '储蓄卡' }])))

withdrawalSubject.post('/api/user/withdraws', async c => {
  const { id: user_id, legal_name } = user(c)
  const form = await body<{ pay_password: string; amount: number; rate_id: number }>(c)
  // Runs twice: first to refuse early, then again after the password check, because the state can
  // change during that wait.
  const terms = () => {
    const card = bankCardOf(c)
    const rate = ratesOf(c).find(({ id }) => id === Number(form.rate_id))
    if (!legal_name) throw new Refusal('请先完成实名认证')
    if (!card) throw new Refusal('请先绑定银行卡')
    if (!rate) throw new Refusal('请选择提现方式')
    return { card, rate }
  }
  terms()
  await checkPayPassword(c, String(form.pay_password ?? ''))
  // Another withdrawal may have used up what is free of charge.
  const { card, rate } = terms()
  // Nothing is awaited from here to the push, so no other request can slip in between the checks
  // and the booking.
  const all = state(c, withdrawals)
  const amount = Math.round(Number(form.amount))
  const now = Date.now()
  // Catches a form that was sent twice, by the same amount and rate within a short time.
  const isKnown = mine(c, all).some(
    one =>
      one.amount === amount &&
      one.rate_id === rate.id &&
      one.status !== SENT_BACK &&
      now - one.created_at < ASKED_AGAIN,
  )
  // The wait is spelled out in this text, so it must change together with `ASKED_AGAIN`.
  if (isKnown) throw new Refusal('同样金额的提现刚刚已经提交，如需再提一笔，请两分钟后再试')
  within(amount, rate.min_fee, Infinity, `至少提现 ${rate.min_fee / 100} 元`)
  within(amount, 0, rate.max_fee, `单次最多提现 ${rate.max_fee / 100} 元`)
  // Rates with a fee have a remainder of 0 and would be refused every time without the first
  // condition.
  if (rate.is_free && amount > rate.residue_amount) throw new Refusal('剩余可免费提现额度不足')
  if (amount > balanceOf(c, user_id, 'balance')) throw new Refusal('可提现余额不足')
  const ending = card.card_num.slice(-4)
  // The whole amount leaves the balance; the fee is part of it and not charged on top.
  move(c, user_id, 'balance', -amount, KINDS.withdrawal, `${card.bank_name} 尾号 ${ending}`)
  // For 12,345 fen at rate 6 this is 74.07, rounded to 74; at rate 0 it is 0.
  const fee = Math.round((amount * rate.rate) / 1000)
  all.push({ id: nextId(all), user_id, amount, fee, rate_id: rate.id, card: ending, created_at: now, status: WAITING })
  return c.json(ok())
})

desk('withdrawals', {
  title: '银行打款',
  // Without a visitor the comparison is with undefined, and the list is empty. An amount of 10,000
  // with a fee of 60 shows as 99.40.
  jobs: c =>
    state(c, withdrawals)
      .filter(({ user_id, status }) => user_id === visitor(c)?.id && status === WAITING)
      .map(({ id, amount, fee, card }) => ({
        id,
        name: `打款 ${((amount - fee) / 100).toFixed(2)} 元到尾号 ${card}`,
        state: fee ? `手续费 ${(fee / 100).toFixed(2)} 元` : '免手续费',
        actions: [
          ['到账', 'pay'],
          ['退回', 'sendBack'],
        ],
      })),
  act(c, id, action) {
    const withdrawal = state(c, withdrawals).find(one => one.id === id)
    // Also refuses an unknown id, whose status is undefined. Without this a second click could
    // return the same money twice.
    if (withdrawal?.status !== WAITING) throw new Refusal('这笔提现已经处理')
    withdrawal.status = action === 'pay' ? PAID : SENT_BACK
    // Returns the full amount, fee included, as that is what was taken.
    if (action !== 'pay') move(c, withdrawal.user_id, 'balance', withdrawal.amount, KINDS.withdrawalBack, '银行退回')
  },
})
