/*
 * Checks the arithmetic of packages: starting numbers, what is missing to a group's least price,
 * the lines that are sent, and the time of sale. Numbers are kept under keys of item id and model
 * id, such as "1 7", with model 0 for goods without models.
 */
import { expect, test } from 'vitest'
import { chosenLines, firstNumbers, numberOf, saleState, shortfall } from './packages'

const goods = (id: number, sale_price: number, more = {}) => ({
  id,
  goods_name: '',
  goods_cover: '',
  sale_price,
  ...more,
})
/**
 * Two models with a least number of 1 make two pieces from the start.
 */
const shake = goods(1, 1000, {
  min_num: 1,
  goods_models: [
    { id: 7, name: '' },
    { id: 8, name: '' },
  ],
})
const oats = goods(2, 2750, { goods_models: [] })
const groups = [
  { id: 1, min_buy_price: 5000, item: [oats, shake] },
  { id: 2, subtotal_price: 0, item: [goods(3, 900)] },
]

test('each model begins with the least number, and what is chosen is sent with the models first', () => {
  const numbers = firstNumbers(groups)
  expect(numberOf(shake, numbers)).toBe(2)
  // 5000 less two shakes at 1000; the oats begin at none.
  expect(shortfall(groups[0]!, numbers)).toBe(3000)
  // Exactly enough is enough, and more is no debt.
  expect(shortfall(groups[0]!, { ...numbers, '1 7': 4 })).toBe(0)
  // Nine and one make 10000, which is over the 5000 and still gives 0, not a negative number.
  expect(shortfall(groups[0]!, { ...numbers, '1 7': 9 })).toBe(0)
  Object.assign(numbers, { '2 0': 1, '1 8': 0 })
  // The model set to 0 is left out, and the shake precedes the oats although its group lists it
  // second.
  expect(chosenLines(groups, numbers)).toEqual([
    { item_id: 1, model_id: 7, num: 1 },
    { item_id: 2, model_id: 0, num: 1 },
  ])
})

// Both ends belong to the sale: 100 and 200 are still open.
test.each([
  [99, '活动未开始'],
  [100, ''],
  [200, ''],
  [201, '活动已结束'],
])('at %i a package that is sold from 100 to 200 says "%s"', (now, says) => {
  expect(saleState({ opening_start_time: 100, opening_end_time: 200 }, now)).toBe(says)
})
