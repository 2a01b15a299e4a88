import type { Instalments, PayAnswer, PayMethodFlags } from '@/api/payments'
import type { PayConfig, ShopBalance, TransferMethod } from '@/api/transfers'
import type { Wallet } from '@/api/wallet'
import type { ShopOrder } from '@/api/orders'
import { canPay, isClosed } from './orders'

/** As the table of all methods has it. */
export interface PayMethod {
  value: string
  /** Style class of the method's picture. */
  icon: string
  method: string
  sort: number
  /** The user's balance for display; the pay page fills it in. */
  balance?: number | string
  /** The instalments that the server offers. */
  list?: unknown[]
}

export interface OfferedMethod extends PayMethod {
  /** The instalments to choose from. */
  fq: Instalments[]
}

const QUICK = ['ysepay_jspay', 'ysepay_bank_card']

/** The methods that are offered, in the table's order. */
export const methodsIn = (flags: PayMethodFlags, table: Record<string, PayMethod>) =>
  Object.entries(flags)
    .flatMap(([key, flag]): OfferedMethod[] => {
      const method = table[key]
      if (!flag || !method) return []
      if (typeof flag !== 'object') return Number(flag) ? [{ ...method, fq: [] }] : []
      return key === 'alipay_hbfq' && flag.switch ? [{ ...method, fq: flag.fq ?? [] }] : []
    })
    .sort((one, other) => one.sort - other.sort)

/** Where there is a quick one, the others wait behind it. */
export function offeredMethods(flags: PayMethodFlags, table: Record<string, PayMethod>) {
  const offered = methodsIn(flags, table)
  const quick = offered.filter(({ method }) => QUICK.includes(method))
  const others = offered.filter(({ method }) => !QUICK.includes(method))
  return quick.length ? { main: quick, others } : { main: offered, others: [] }
}

/** The payment service of a method, where the answer names none. */
export const serviceOf = (type: string) => (type.startsWith('alipay') ? 'alipay' : 'wxpay')

const BY_WECHAT = ['wechatpay', 'yeepay_wechat_qrcode']

/** What the payment service wants to see. WeChat's fields may be the whole answer, whose `sign` is one of them then. */
export function signedFields(type: string, answer: PayAnswer): PayAnswer['sign'] {
  const isWhole = BY_WECHAT.includes(type) && (!answer.sign || typeof answer.sign === 'string')
  if (!isWhole) return answer.sign
  return Object.keys(answer).length ? { ...answer } : undefined
}

/**
 * Nobody knows how a payment stands whose record can't be read; some things have no record to ask ("none"). What is closed
 * can't be paid any more: money that still comes goes back.
 */
export type PaidState = 'paid' | 'unpaid' | 'closed' | 'unknown'
export type Recorded = PaidState | 'none'

/** What the record of an order says. Of a group's order that is the deposit first, and later the rest. */
export const recordedPayment = (order: Parameters<typeof canPay>[0] & Pick<ShopOrder, 'pay_time'>): PaidState =>
  isClosed(order) && !order.pay_time ? 'closed' : canPay(order) ? 'unpaid' : 'paid'

/** What counts where there is no record. */
const WITHOUT_RECORD = {
  /** The payment service says that it has the money. */
  success: 'paid',
  /** It says nothing, and may still have it. */
  silent: 'unknown',
  /** The server's answer asks for nothing more. */
  done: 'paid',
  /** The server's answer got lost. */
  lost: 'unknown',
  /** It never got as far as the payment service. */
  unopened: 'unpaid',
  /** It says so. */
  failed: 'unpaid',
  cancelled: 'unpaid',
} as const

/** What was heard last of a payment. */
export type Heard = keyof typeof WITHOUT_RECORD

/** Whether something is paid, by what was heard of it and what its record says. */
export function paidState(heard: Heard, recorded: Recorded): PaidState {
  const alone = WITHOUT_RECORD[heard]
  if (recorded === 'closed') return alone === 'unpaid' ? alone : recorded
  if (recorded === 'paid') return recorded
  // The server may hear of it later than the phone.
  return recorded === 'none' || heard === 'success' || heard === 'silent' ? alone : recorded
}

/** With these the server's answer is the payment itself, or that a transfer was handed in. */
export const isPaidAtOnce = (type: string) => ['balancepay', 'balance', 'bank'].includes(type)

/** What these ways answer leads to the next step: before that nothing is paid. */
export const hasNextStep = (type: string) => [...BY_WECHAT, 'alipay', 'ysepay_bank_card'].includes(type)

const TICKETS = '99'
const EXCHANGED = '9'

/** Where the pay page leads when it is done; nothing stands for the page below. */
export function afterPayment(
  {
    order_id,
    type = '',
    canBack,
    callbackUrl,
  }: { order_id?: string; type?: string; canBack?: string; callbackUrl?: string },
  is_rir_activity_popup = 0,
) {
  if (type === TICKETS) return '/subPackages/myTickets/myTickets'
  if (type === EXCHANGED) return `/order/detail?order_id=${order_id}`
  if (canBack) return undefined
  if (callbackUrl) return callbackUrl
  const kind = Number(type) ? `&type=${type}` : ''
  return `/order/list?is_rir_activity_popup=${is_rir_activity_popup}${kind}`
}

/**
 * The pages of the cards that one pays with. Somebody who has a card to withdraw to, and none of these yet, is offered
 * to take over its data (0).
 */
export const payCardRoute = (
  page: 'mine' | 'add',
  { is_bankcard, is_yse_bankcard }: Partial<Pick<Wallet, 'is_bankcard' | 'is_yse_bankcard'>> = {},
) => `/service/xy_bank_card/${page}?has_card=${is_bankcard && !is_yse_bankcard ? 0 : 1}`

const NAMES: Record<TransferMethod, [name: string, icon: string]> = {
  wechatpay: ['微信支付', 'wechat-icon'],
  bank: ['转账截图', 'bank-icon'],
  balance: ['余额支付', 'balance-icon'],
}

const FIRST = 1

/**
 * The ways to pay where a transfer may be one of them. What is offered first isn't offered in a small shop; the rest
 * only stands in for a transfer that isn't.
 */
export function transferMethods(
  config: PayConfig,
  wallet?: Pick<ShopBalance, 'shop_is_bank_pay'>,
  inSmallShop = false,
) {
  const { is_open_wx_pay: weChat, is_open_transfer_pay: transfer, is_open_balance_pay: balance } = config
  const offered: [id: TransferMethod, isOffered: boolean][] = [
    ['wechatpay', weChat === FIRST ? !inSmallShop : Boolean(weChat) && transfer !== FIRST],
    ['bank', transfer === FIRST ? !inSmallShop : wallet?.shop_is_bank_pay === 1],
    ['balance', balance === FIRST && !inSmallShop],
  ]
  return offered.filter(([, isOffered]) => isOffered).map(([id]) => ({ id, name: NAMES[id][0], icon: NAMES[id][1] }))
}
