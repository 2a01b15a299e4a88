/*
 * Lets people put money into their balance. A top-up is stored first and then handed to the
 * payments by its id; through the two functions registered here they find it again and book it
 * once it is paid. Both the app's request and the QR code begin a new one.
 */
import type { PayRequest } from '../src/api/payments'
import { body, HOUR, ok, state, subject, user, within, type Call } from './frame'
import { KINDS, move } from './ledger'
import { methodsFor, orderIn, pay, payable, payableId, payCode, type Payable } from './payments'
import { part } from './world'

// Money that people put into their balance.

interface TopUp {
  id: number
  user_id: number
  /** In fen. */
  amount: number
  valid_time: number
  isPaid?: boolean
}

const topUps = part('topUps', (): TopUp[] => [])

const METHODS = { wechatpay: 1, alipay: 1, ysepay_bank_card: 1, ysepay_jspay: 1 }

/**
 * due falls to 0 with the payment: for a top-up of 1000 fen it is 1000 before and 0 after.
 */
const asPayable = ({ isPaid, amount, ...topUp }: TopUp): Payable => ({
  ...topUp,
  due: isPaid ? 0 : amount,
  subject: '余额充值',
  methods: METHODS,
})

payable('topUp', {
  find(c, id) {
    const topUp = state(c, topUps).find(one => one.id === id)
    return topUp && asPayable(topUp)
  },
  paid(c, id) {
    const topUp = state(c, topUps).find(one => one.id === id)!
    topUp.isPaid = true
    move(c, topUp.user_id, 'balance', topUp.amount, KINDS.topUp)
  },
})

const MOST = 5_000_000
const PATIENCE = 2 * HOUR

function begin(c: Call, amount: unknown) {
  const { id: user_id } = user(c)
  const all = state(c, topUps)
  const topUp: TopUp = {
    id: payableId(c),
    user_id,
    amount: Math.round(within(amount, 1, MOST, '充值金额在 0.01 元到 50000 元之间')),
    valid_time: Date.now() + PATIENCE,
  }
  // What nobody has paid in time is of no use to anybody.
  const living = all.filter(({ isPaid, valid_time }) => isPaid || valid_time > Date.now())
  // Changed in place, since all is the stored list itself and a new array would not be kept.
  all.splice(0, all.length, ...living, topUp)
  return topUp
}

export const topUpSubject = subject()

topUpSubject.get('/api/user/recharg/create', c => {
  const { id: user_id } = user(c)
  // Only the methods are wanted, so this top-up with id 0 is never stored.
  return c.json(ok({ pay_list: methodsFor(asPayable({ id: 0, user_id, amount: 0, valid_time: 0 })) }))
})

topUpSubject.post('/api/user/recharges', async c => {
  const form = await body<PayRequest & { amount: number }>(c)
  return c.json(ok(await pay(c, 'topUp', asPayable(begin(c, form.amount)), form)))
})

/**
 * A string, because query values are compared with it unconverted.
 */
const TOP_UP = '2'

/** For an order, or for money that goes into the balance. */
topUpSubject.get('/api/pay/qrcode', c => {
  const { type, amount } = c.req.query()
  return type === TOP_UP ? payCode(c, 'topUp', begin(c, amount).id) : payCode(c, ...orderIn(c.req.query()))
})
