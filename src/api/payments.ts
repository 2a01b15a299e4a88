import { call, QUIET_LOOK, PAYMENT } from '@/common/call'
import { replaceParamVals } from '@/common/jumps'
import { completed, deleteObj } from '@/common/records'
import { recordedPayment, type PaidState } from '@/rules/payments'
import type { OrderKey, OrderRequest, ShopOrder } from './orders'

/** Where something is paid, and what follows: back to who opened it, or on to another page. */
export interface PayPage {
  order_id: number
  /** 1: the id is a main order's. */
  ismain?: number
  /** One of the orders that a main order consists of: its record tells how it stands. */
  part_id?: number
  type?: number | string
  canBack?: boolean
  callbackUrl?: string
  refresh?: boolean
  tongue_diagnosis_id?: string
}

/** The address of the page that pays an order. */
export const payRoute = ({ callbackUrl, ...page }: PayPage) =>
  replaceParamVals(
    deleteObj({ ...page, callbackUrl: callbackUrl && encodeURIComponent(callbackUrl) }),
    '/order/pay/pay',
  )

/** One way to pay in instalments; amounts in fen for each of them. */
export interface Instalments {
  num: number
  /** Of the fee, what the seller bears; 100 costs the buyer nothing. */
  seller_percent: number
  service_fee: number
  total_each_fee: number
}

/** The methods that are offered, by their keys and in no order that means anything. */
export type PayMethodFlags = Record<string, number | string | boolean | { switch: number; fq: Instalments[] }>

export interface PayRecord {
  order: {
    /** In seconds. */
    valid_time: number
    /** What is due now, in fen. */
    actual_price: number
  }
  pay_methods: PayMethodFlags
  is_rir_activity_popup: number
}

/** What follows depends on what it holds; with nothing of these it is paid. */
export interface PayAnswer {
  /** A picture to be scanned. */
  qrcode?: string
  /** What the payment service wants to see: fields, or one text. */
  sign?: Record<string, unknown> | string
  provider?: 'wxpay' | 'alipay'
  /** The card's payment waits for a code that was sent to its phone. */
  bizResponseJson?: { paygateBizSn: string }
}

/** What a payment sends beside the thing that is paid. */
export interface PayRequest {
  type: string
  /** MD5, in lower case. */
  pay_password?: string
  hb_fq_num?: number
  protocol_no?: string
}

const DEVICE = { device: 'app' }

/** Who asks says himself why there is none: the order may be paid. */
export const getPayRecord = (order: OrderKey) =>
  call<{ data: PayRecord }>('GET', '/api/shop/order/pay', { ...DEVICE, ...order }, { quiet: true }).then(({ data }) =>
    data?.order ? completed(data, { pay_methods: {} }) : undefined,
  )

export const lookAtOrder = (id: string | number) =>
  call<{ data?: ShopOrder }>('GET', `/api/shop/orders/${id}`, undefined, QUIET_LOOK).then(({ data }): PaidState =>
    data ? recordedPayment(data) : 'unknown',
  )

export const payOrder = (
  order: OrderKey,
  request: PayRequest,
  more: Pick<OrderRequest, 'tongue_diagnosis_id' | 'is_tongue_diagnosis'> = {},
) =>
  call<{ data?: PayAnswer }>('POST', '/api/shop/order/pay', { ...DEVICE, ...order, ...request, ...more }, PAYMENT).then(
    ({ data }) => data ?? {},
  )

export const resendCardCode = (paygate_biz_sn: string) =>
  call('POST', '/api/yse/pay/sms/resend', { paygate_biz_sn }, { isLoading: true })

export const confirmCardPayment = (paygate_biz_sn: string, code: string) =>
  call('POST', '/api/yse/pay/confirm', { paygate_biz_sn, code }, PAYMENT)

const REPLACE = '/api/shop/order/replace/pay'

/** What somebody else's order costs, by the code that he has shared. In fen. */
export const getSharedAmount = (code: string) =>
  call<{ data: { amount: number } }>('GET', REPLACE, { code }).then(({ data }) => data?.amount)

export const payForOther = (code: string) =>
  call<{ data?: PayAnswer }>('POST', `${REPLACE}?code=${encodeURIComponent(code)}`, undefined, PAYMENT).then(
    ({ data }) => data ?? {},
  )

/** A picture by which anybody can pay. */
export interface CodeToScan {
  qrcode: string
  /** How long it lives, in minutes. */
  code_expire_time?: number
}

/** For an order, or for money that goes into the balance; that amount is in fen. */
type CodeRequest = { user_id: number | string } & (({ type: 1 } & OrderKey) | { type: 2; amount: number })

const getCode = (request: CodeRequest) =>
  call<{ data: CodeToScan }>('GET', '/api/pay/qrcode', { ...DEVICE, ...request }, { isLoading: true }).then(
    ({ data }) => data,
  )

export const getPayCode = (order: OrderKey, user_id: number | string) => getCode({ type: 1, user_id, ...order })

export const getTopUpCode = (amount: number, user_id: number | string) => getCode({ type: 2, amount, user_id })
