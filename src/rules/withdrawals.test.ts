/*
 * Checks which rates are offered, why an amount is turned down and what fee is told, all from one
 * rate that each case alters.
 */
import { expect, test } from 'vitest'
import { handlingFee, usableRates, withdrawalTrouble } from './withdrawals'

const rate = (more: object) => ({
  id: 1,
  rate: 0,
  is_free: 0,
  residue_amount: 0,
  min_fee: 100,
  max_fee: 100_000,
  work_day: 1,
  ...more,
})

// Rate 1 is free with nothing left, so only level 3 still sees it.
test('a used-up quota is offered to regional dealers alone', () => {
  const rates = [rate({ is_free: 1 }), rate({ id: 2, is_free: 1, residue_amount: 500 }), rate({ id: 3, rate: 6 })]
  expect(usableRates(rates, 4).map(({ id }) => id)).toEqual([2, 3])
  expect(usableRates(rates, 3)).toHaveLength(3)
})

// 50.01 yuan are 5001 fen, one more than the free 5000.
test.each([
  ['', rate({}), '请输入提现金额'],
  ['50.01', rate({ is_free: 1, residue_amount: 5000 }), '剩余可免费提现额度不足'],
  ['0.1', rate({ rate: 6, min_fee: 150 }), '至少提现 1.5 元'],
  ['12.', rate({ rate: 6 }), undefined],
  ['1', undefined, undefined],
])('%s yuan by a rate: %s', (amount, by, trouble) => {
  expect(withdrawalTrouble(amount, by)).toBe(trouble)
})

// For 115 yuan at rate 3, 11500 * 3 / 1000 = 34.5 fen, rounded to 35.
test('the fee is told in yuan', () => {
  const fees = [['100', rate({ rate: 6 })], ['115', rate({ rate: 3 })], ['100'], ['', rate({})]] as const
  expect(fees.map(([amount, by]) => handlingFee(amount, by))).toEqual(['0.60', '0.35', '0', '0'])
})
