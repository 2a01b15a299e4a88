/*
 * Pins down the payment rules by inputs and expected results: which methods are offered, what the
 * payment service gets to see, what state a payment is in, and where one goes next. The inputs are
 * plain objects built on the spot, so the tests share no state.
 */
import { expect, test } from 'vitest'
import { afterPayment, offeredMethods, paidState, signedFields, transferMethods, type PayMethod } from './payments'

test('quick ways to pay go first and hide the others', () => {
  // The place in this list becomes `sort`, so balancepay (2) precedes wechatpay (3) whatever the
  // order of the flags.
  const table = Object.fromEntries(
    ['ysepay_jspay', 'ysepay_bank_card', 'balancepay', 'wechatpay', 'alipay_hbfq'].map(
      (method, sort): [string, PayMethod] => [method, { method, sort, value: '', icon: '' }],
    ),
  )
  const names = (flags: Parameters<typeof offeredMethods>[0]) => {
    const { main, others } = offeredMethods(flags, table)
    return [main, others].map(list => list.map(({ method }) => method).join(' '))
  }
  const fq = [{ num: 3, seller_percent: 100, service_fee: 0, total_each_fee: 1 }]
  // `true` and '1' count as on, 0 doesn't, and a key that the table lacks is dropped.
  expect(names({ wechatpay: true, balancepay: '1', ysepay_bank_card: 0, unknown: 1 })).toEqual([
    'balancepay wechatpay',
    '',
  ])
  expect(names({ wechatpay: 1, ysepay_bank_card: 1, balancepay: 1 })).toEqual([
    'ysepay_bank_card',
    'balancepay wechatpay',
  ])
  expect(names({ alipay_hbfq: { switch: 0, fq } })).toEqual(['', ''])
  expect(names({ alipay_hbfq: { switch: 1, fq } })).toEqual(['alipay_hbfq', ''])
})

// For WeChat an object in `sign` is unwrapped; with a textual or missing one the whole answer
// counts, unless it is empty.
test.each<[string, object, unknown]>([
  ['wechatpay', { sign: { prepayid: '1' } }, { prepayid: '1' }],
  ['wechatpay', { prepayid: '1' }, { prepayid: '1' }],
  ['yeepay_wechat_qrcode', { prepayid: '1', sign: 'F0' }, { prepayid: '1', sign: 'F0' }],
  ['alipay', { sign: 'a=1' }, 'a=1'],
  ['balancepay', {}, undefined],
  ['wechatpay', {}, undefined],
])('by %s, of %j the payment service sees %j', (type, answer, signed) => {
  expect(signedFields(type, answer)).toEqual(signed)
})

// A closed record outweighs success, but a cancelled payment stays unpaid. An unpaid record yields
// to success, as it may lag behind.
test.each([
  ['success', 'unpaid', 'paid'],
  ['success', 'closed', 'closed'],
  ['silent', 'unpaid', 'unknown'],
  ['silent', 'none', 'unknown'],
  ['cancelled', 'paid', 'paid'],
  ['cancelled', 'closed', 'unpaid'],
  ['cancelled', 'unknown', 'unknown'],
  ['lost', 'unpaid', 'unpaid'],
  ['lost', 'none', 'unknown'],
  ['done', 'none', 'paid'],
  ['done', 'unpaid', 'unpaid'],
] as const)('heard of a payment: %s, its record: %s; so it is %s', (heard, recorded, state) => {
  expect(paidState(heard, recorded)).toBe(state)
})

// The type is looked at first, so '99' wins over canBack, which in turn wins over callbackUrl.
test.each([
  [{ type: '99', canBack: 'true' }, '/subPackages/myTickets/myTickets'],
  [{ type: '9', order_id: '7' }, '/order/detail?order_id=7'],
  [{ canBack: 'true', callbackUrl: '/a' }, undefined],
  [{ callbackUrl: '/a' }, '/a'],
  [{ type: '0' }, '/order/list?is_rir_activity_popup=1'],
  [{ type: '4' }, '/order/list?is_rir_activity_popup=1&type=4'],
])('after a payment opened with %j one goes on to %s', (query, next) => {
  expect(afterPayment(query, 1)).toBe(next)
})

// In the second row the transfer is 1, so a small shop hides it even though shop_is_bank_pay is 1.
test.each([
  ['all of them', [1, 1, 1], 1, false, ['wechatpay', 'bank', 'balance']],
  ['none in a small shop', [1, 1, 1], 1, true, []],
  ['a transfer that only this shop takes', [0, 0, 0], 1, true, ['bank']],
  ['WeChat behind the others', [2, 0, 1], 0, false, ['wechatpay', 'balance']],
] as const)('ways to pay: %s', (_, [wx, transfer, balance], shop_is_bank_pay, inSmallShop, expected) => {
  const config = { is_open_wx_pay: wx, is_open_transfer_pay: transfer, is_open_balance_pay: balance }
  expect(transferMethods(config, { shop_is_bank_pay }, inSmallShop).map(({ id }) => id)).toEqual(expected)
})
