import { toString as drawCode } from 'qrcode'
import type { CodeToScan, Instalments, PayAnswer, PayMethodFlags, PayRecord, PayRequest } from '../src/api/payments'
import {
  body,
  ok,
  okList,
  pageCode,
  Refusal,
  serialNumber,
  state,
  subject,
  text,
  user,
  type Call,
  type Sent,
} from './frame'
import { KINDS, move } from './ledger'
import { sendCode, useCode } from './sms'
import { payCardsOf } from './bankCards'
import { checkPayPassword } from './payPasswords'
import { RUNNING, voteStatus } from './votes'
import { part } from './world'

// What can be paid

const numbers = part('payableNumbers', () => ({ last: 1000 }))

/** One counter numbers everything that can be paid, so that no id names two things. */
export const payableId = (c: Call) => ++state(c, numbers).last

export interface Payable {
  id: number
  user_id: number
  /** What is to be paid now, in fen; 0 once nothing is. */
  due: number
  /** Until when, in ms. */
  valid_time: number
  /** What the payment service shows. */
  subject: string
  /** Goods from abroad are paid by other houses. */
  isFromAbroad?: boolean
  /** Where only some methods serve. */
  methods?: PayMethodFlags
}

interface Kind {
  find: (c: Call, id: number) => Payable | undefined
  /** Called once, by the notice that a payment has arrived. */
  paid: (c: Call, id: number, payment: Payment) => void
}

const kinds = new Map<string, Kind>()

/** Names a kind of thing that can be paid. */
export const payable = (kind: string, what: Kind) => void kinds.set(kind, what)

/** One try to pay for something. */
export interface Payment {
  out_trade_no: string
  kind: string
  id: number
  user_id: number
  /** The method's key. */
  type: string
  /** The method as orders name it. */
  pay_method: number
  amount: number
  subject: string
  /** A returned one arrived when there was nothing left to pay for. */
  state: 'open' | 'paid' | 'closed' | 'returned'
  created_at: number
  /** Until when its picture can be scanned. */
  until?: number
  /** Where the card's code went. */
  phone?: string
}

const payments = part('payments', (): Payment[] => [])

const wanted = (c: Call, kind: string, id: number) => {
  const found = kinds.get(kind)?.find(c, id)
  if (!found) throw new Refusal('没有找到这笔订单')
  return found
}

/** What the person who asks has not paid, also when its time is over. */
function unpaidFor(c: Call, kind: string, id: number) {
  const found = wanted(c, kind, id)
  if (found.user_id !== user(c).id) throw new Refusal('没有找到这笔订单')
  if (!found.due) throw new Refusal('订单不需要付款')
  return found
}

export function payableFor(c: Call, kind: string, id: number) {
  const found = unpaidFor(c, kind, id)
  if (found.valid_time <= Date.now()) throw new Refusal('当前订单已过期')
  return found
}

/**
 * The payment service says that the money is there. This alone makes something paid; money that nothing is left to be
 * paid with goes back.
 */
function arrive(c: Call, payment: Payment) {
  if (payment.state !== 'open') return
  const { id, kind, amount } = payment
  const thing = kinds.get(kind)?.find(c, id)
  if (thing?.due !== amount || thing.valid_time <= Date.now()) return void (payment.state = 'returned')
  payment.state = 'paid'
  for (const other of state(c, payments)) {
    if (other.kind === kind && other.id === id && other.state === 'open') other.state = 'closed'
  }
  kinds.get(kind)!.paid(c, id, payment)
}

/** Money from outside. Where something fails, nothing has arrived, and the payment service says it again. */
function receive(c: Call, payment: Payment) {
  c.var.world.wholly(() => arrive(c, payment))
  return payment.state
}

// The methods

/** By their keys, with the numbers that orders name them by. */
const METHODS: Record<string, number> = {
  balancepay: 0,
  alipay: 1,
  wechatpay: 3,
  yeepay_wechat_qrcode: 6,
  yeepay_alipay_qrcode: 8,
  alipay_hbfq: 10,
  ysepay_jspay: 11,
  ysepay_bank_card: 13,
}

/** What each number of instalments costs; the house bears the shortest. */
const INSTALMENTS: [num: number, percent: number, seller_percent: number][] = [
  [3, 2.3, 100],
  [6, 4.5, 0],
  [12, 7.5, 0],
]

const instalmentsFor = (amount: number): Instalments[] =>
  INSTALMENTS.map(([num, percent, seller_percent]) => {
    const service_fee = seller_percent ? 0 : Math.round((amount * percent) / 100 / num)
    return { num, seller_percent, service_fee, total_each_fee: Math.round(amount / num) + service_fee }
  })

export const methodsFor = ({ due, isFromAbroad, methods }: Payable): PayMethodFlags =>
  methods ??
  (isFromAbroad
    ? { ysepay_jspay: 1, ysepay_bank_card: 1, balancepay: 1 }
    : {
        balancepay: 1,
        wechatpay: 1,
        alipay: 1,
        alipay_hbfq: { switch: 1, fq: instalmentsFor(due) },
        ysepay_bank_card: 0,
        yeepay_alipay_qrcode: 1,
      })

const CARD = '银行卡付款'
const CODE_LIFE = 30

/** Whoever scans the house's own code pays in the app; the others lead to the payment service. */
const scannedLink = ({ type, out_trade_no }: Payment) =>
  type === 'ysepay_jspay'
    ? `/subPackages/pay-behalf/pay-behalf?scene=${encodeURIComponent(`pay_from=${out_trade_no}`)}`
    : `/pay/${out_trade_no}`

function isOffered(thing: Payable, type: string) {
  const flag = Object.hasOwn(METHODS, type) && methodsFor(thing)[type]
  return Boolean(typeof flag === 'object' ? flag.switch : flag)
}

function beginPayment(
  c: Call,
  kind: string,
  { id, user_id, due, subject }: Payable,
  type: string,
  more: Partial<Payment> = {},
) {
  const now = Date.now()
  const payment: Payment = {
    out_trade_no: serialNumber(now),
    kind,
    id,
    user_id,
    type,
    pay_method: METHODS[type]!,
    amount: due,
    subject,
    state: 'open',
    created_at: now,
    ...more,
  }
  state(c, payments).push(payment)
  return payment
}

/** The service itself knows these of an order; the one beside the phone has to be told. */
const toldToService = ({ out_trade_no, amount, subject }: Payment) => ({
  out_trade_no,
  total_fee: amount,
  body: subject,
})

/** Begins to pay for something. Only the balance pays at once. */
export async function pay(
  c: Call,
  kind: string,
  thing: Payable,
  form: Sent<PayRequest>,
): Promise<PayAnswer | undefined> {
  const type = text(form.type)
  if (!isOffered(thing, type)) throw new Refusal('请选择支付方式')
  const { user_id, due, subject } = thing
  const begin = (more?: Partial<Payment>) => beginPayment(c, kind, thing, type, more)

  switch (type) {
    case 'balancepay': {
      await checkPayPassword(c, text(form.pay_password))
      c.var.world.wholly(() => {
        move(c, user_id, 'balance', -due, KINDS.payment, subject)
        const payment = begin()
        arrive(c, payment)
        // While the password was looked at, its time may have run out.
        if (payment.state !== 'paid') throw new Refusal('订单状态已变化，请刷新后再试')
      })
      return undefined
    }
    case 'alipay':
    case 'alipay_hbfq': {
      const plan = instalmentsFor(due).find(({ num }) => num === Number(form.hb_fq_num))
      if (type === 'alipay_hbfq' && !plan) throw new Refusal('请选择花呗期数')
      const { out_trade_no } = begin()
      const biz_content = JSON.stringify({ subject, out_trade_no, total_amount: (due / 100).toFixed(2) })
      return {
        sign: new URLSearchParams({ method: 'alipay.trade.app.pay', biz_content }).toString(),
        provider: 'alipay',
      }
    }
    case 'wechatpay': {
      const payment = begin()
      const { out_trade_no } = payment
      const sign = {
        appid: 'wx0000000000000000',
        partnerid: '1900000000',
        prepayid: `wx${out_trade_no}`,
        package: 'Sign=WXPay',
        noncestr: out_trade_no.slice(-8),
        timestamp: String(Math.floor(Date.now() / 1000)),
        sign: '',
        ...toldToService(payment),
      }
      return { sign, provider: 'wxpay' }
    }
    case 'ysepay_bank_card': {
      const card = payCardsOf(c).find(({ protocol_no }) => protocol_no === form.protocol_no)
      if (!card) throw new Refusal('请选择银行卡')
      const payment = begin({ phone: card.phone })
      sendCode(c, card.phone, `${CARD} ${payment.out_trade_no}`)
      return { bizResponseJson: { paygateBizSn: payment.out_trade_no } }
    }
    default: {
      const link = scannedLink(begin({ until: Date.now() + CODE_LIFE * 60_000 }))
      return { qrcode: pageCode(c, link) }
    }
  }
}

// Orders of the shop

/** A main order is named by its own key, so that a part of it can't be taken for the whole. */
export const orderIn = ({ order_id, main_order_id }: Record<string, unknown>): [kind: string, id: number] =>
  main_order_id ? ['mainOrder', Number(main_order_id)] : ['order', Number(order_id)]

export const paymentSubject = subject()

/** Who spends that much at once is shown the photo vote, while it runs. */
const BIG_ORDER = 50_000

paymentSubject.get('/api/shop/order/pay', c => {
  const thing = unpaidFor(c, ...orderIn(c.req.query()))
  return c.json(
    ok<PayRecord>({
      order: { valid_time: Math.floor(thing.valid_time / 1000), actual_price: thing.due },
      pay_methods: methodsFor(thing),
      is_rir_activity_popup: Number(thing.due >= BIG_ORDER && voteStatus(c) === RUNNING),
    }),
  )
})

paymentSubject.post('/api/shop/order/pay', async c => {
  const form = await body<PayRequest & { order_id: number; main_order_id: number }>(c)
  const [kind, id] = orderIn(form)
  return c.json(ok(await pay(c, kind, payableFor(c, kind, id), form)))
})

/** A picture by which anybody can pay for something. */
export const payCode = async (c: Call, kind: string, id: number) => {
  const { qrcode } = (await pay(c, kind, payableFor(c, kind, id), { type: 'ysepay_jspay' }))!
  return c.json(ok<CodeToScan>({ qrcode: qrcode!, code_expire_time: CODE_LIFE }))
}

/** What the buyer's code stands for: anybody may pay that, also who isn't logged in. */
function sharedPayment(c: Call) {
  const code = c.req.query('code')
  const shared = state(c, payments).find(({ out_trade_no, type }) => out_trade_no === code && type === 'ysepay_jspay')
  if (!shared) throw new Refusal('付款码无效，请让好友重新分享')
  const thing = wanted(c, shared.kind, shared.id)
  if (!thing.due) throw new Refusal('这笔订单已经不需要付款')
  if (Math.min(shared.until!, thing.valid_time) <= Date.now()) throw new Refusal('付款码已失效，请让好友重新分享')
  return { kind: shared.kind, thing }
}

paymentSubject.get('/api/shop/order/replace/pay', c => c.json(ok({ amount: sharedPayment(c).thing.due })))

paymentSubject.post('/api/shop/order/replace/pay', c => {
  const { kind, thing } = sharedPayment(c)
  const payment = beginPayment(c, kind, thing, 'yeepay_wechat_qrcode')
  const sign = {
    timeStamp: String(Math.floor(Date.now() / 1000)),
    nonceStr: payment.out_trade_no.slice(-8),
    package: `prepay_id=wx${payment.out_trade_no}`,
    signType: 'RSA',
    paySign: '',
    ...toldToService(payment),
  }
  return c.json(ok({ sign }))
})

async function cardPayment(c: Call) {
  const form = await body<{ paygate_biz_sn: string; code: string }>(c)
  const payment = state(c, payments).find(({ out_trade_no }) => out_trade_no === form.paygate_biz_sn)
  if (!payment?.phone || payment.user_id !== user(c).id) throw new Refusal('没有找到这笔付款')
  return { payment, phone: payment.phone, purpose: `${CARD} ${payment.out_trade_no}`, code: text(form.code) }
}

paymentSubject.post('/api/yse/pay/sms/resend', async c => {
  const { phone, purpose } = await cardPayment(c)
  sendCode(c, phone, purpose)
  return c.json(ok())
})

paymentSubject.post('/api/yse/pay/confirm', async c => {
  const { payment, phone, purpose, code } = await cardPayment(c)
  if (payment.state !== 'open') throw new Refusal('这笔付款已经结束，请重新付款')
  useCode(c, phone, purpose, code)
  if (receive(c, payment) === 'returned') throw new Refusal('订单已经不能付款，扣款会原路退回')
  return c.json(ok())
})

paymentSubject.get('/files/code.svg', async c => {
  const svg = await drawCode(c.req.query('text') || ' ', { type: 'svg', margin: 1 })
  return c.body(svg, 200, { 'Content-Type': 'image/svg+xml; charset=utf-8' })
})

// The payment services beside the phone: what they say can't be said by the app.

/** Codes that somebody could scan now, newest first. */
paymentSubject.get('/simulator/codes', c =>
  c.json(
    okList(
      state(c, payments)
        .filter(({ state, until }) => state === 'open' && Number(until) > Date.now())
        .map(payment => ({
          out_trade_no: payment.out_trade_no,
          subject: payment.subject,
          amount: payment.amount,
          link: scannedLink(payment),
        }))
        .reverse(),
    ),
  ),
)

paymentSubject.post('/simulator/payment', async c => {
  const { out_trade_no } = await body<{ out_trade_no: string }>(c)
  const payment = state(c, payments).find(one => one.out_trade_no === out_trade_no)
  if (!payment || (payment.until && payment.until < Date.now())) throw new Refusal('付款已失效')
  return c.json(ok({ state: receive(c, payment) }))
})
