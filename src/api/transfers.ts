import { call, PAYMENT } from '@/common/call'
import { deleteObj } from '@/common/records'
import type { PayAnswer } from './payments'

// Where an order can also be paid by a transfer, which screenshots prove.

export type TransferMethod = 'wechatpay' | 'bank' | 'balance'

export interface PayConfig {
  is_open_wx_pay: number
  is_open_transfer_pay: number
  is_open_balance_pay: number
  /** The code that a transfer goes to. */
  transfer_pay_qrcode?: string
}

export interface ShopBalance {
  /** In fen. */
  balance: number
  is_exist_password: number
  shop_is_bank_pay: number
}

/** What a payment sends beside the thing that is paid. */
export interface TransferRequest {
  type: TransferMethod
  /** MD5, in lower case. */
  password?: string
  /** The ids of the screenshots, with commas between them. */
  bank_transfer?: string
}

export type SendTransfer = (request: TransferRequest) => Promise<PayAnswer>

export const getPayConfig = () => call<{ data: PayConfig }>('GET', '/api/get/pay/configs').then(({ data }) => data)

export const getShopBalance = () =>
  call<{ data: ShopBalance }>('GET', '/api/shop/user/balance').then(({ data }) => data)

/** What a reseller buys, as its page was opened with it. */
export interface DistributionPurchase {
  /** A list, as JSON. */
  goods: string
  /** In fen, as the buyer has seen it. */
  amount?: string
  is_next_level_distribution?: string
  distribution_replenish_order_id?: string
  /** That of the page that sends it. */
  request_no: string
}

/** Made and paid at once. */
export const payDistribution = (purchase: DistributionPurchase, request: TransferRequest) =>
  call<{ data?: PayAnswer }>(
    'POST',
    '/api/shop/order/create/pays',
    deleteObj({ ...purchase, callback: '/pages/index/index', pay_device: 'mp', distribution_act: 1, ...request }),
    PAYMENT,
  ).then(({ data }) => data ?? {})
