import { expect, test } from 'vitest'
import { transferMethods } from './payments'

test.each([
  ['all of them', [1, 1, 1], 1, false, ['wechatpay', 'bank', 'balance']],
  ['none in a small shop', [1, 1, 1], 1, true, []],
  ['a transfer that only this shop takes', [0, 0, 0], 1, true, ['bank']],
  ['WeChat behind the others', [2, 0, 1], 0, false, ['wechatpay', 'balance']],
] as const)('ways to pay: %s', (_, [wx, transfer, balance], shop_is_bank_pay, inSmallShop, expected) => {
  const config = { is_open_wx_pay: wx, is_open_transfer_pay: transfer, is_open_balance_pay: balance }
  expect(transferMethods(config, { shop_is_bank_pay }, inSmallShop).map(({ id }) => id)).toEqual(expected)
})
