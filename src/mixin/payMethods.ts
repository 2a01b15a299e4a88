import type { PayMethod } from '@/rules/payments'

/** Label, icon and the two orders in which pay pages show the methods. */
const METHODS: Record<string, [value: string, icon: string, sort: number, newSort: number]> = {
  balancepay: ['余额支付', 'balance-icon', 1, 50],
  wechatpay: ['微信支付', 'wechat-icon', 2, 51],
  yeepay_wechat_qrcode: ['易宝微信支付', 'yeb-wechat-icon', 3, 52],
  yee_wechat_replace: ['易宝微信二维码支付', 'yeb-wechat-icon', 3, 52],
  yeepay: ['易宝快捷支付', 'yeb-icon', 4, 53],
  alipay: ['支付宝二维码支付', 'alipay-icon', 5, 54],
  ysepay_bank_card: ['银行卡快捷支付', 'bank-icon', 5, 49],
  ysepay_jspay: ['二维码支付', 'qrcode-icon', 5, 48],
  alipay_hbfq: ['花呗分期', 'fq-icon', 6, 55],
  payeco: ['易联支付', 'yeb-icon', 7, 56],
  yeepay_alipay_qrcode: ['易宝支付宝二维码支付', 'yeb-alipay-icon', 8, 57],
}

function table(order: 'old' | 'new'): Record<string, PayMethod> {
  return Object.fromEntries(
    Object.entries(METHODS).map(([method, [value, icon, sort, newSort]]) => [
      method,
      {
        value,
        icon,
        method,
        sort: order === 'new' ? newSort : sort,
        ...(method === 'balancepay' && { balance: 0 }),
        ...(method === 'alipay_hbfq' && { list: [] }),
      },
    ]),
  )
}

/** A copy for whoever asks: pay pages write into theirs. */
export const allPayMethods = () => table('old')

/** The same methods with the bank card and the code ahead of the balance. */
export const newAllPayMethods = () => table('new')
