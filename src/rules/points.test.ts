/*
 * Checks the rules for goods that are exchanged for points: how many one may take, which values
 * can still be chosen, and how a falling price is told. Small builders fill in the fields that a
 * case doesn't care about. The test of the values passes the result of `choosable` on to
 * `propertyRows`, so it covers how the two fit together.
 */
import { expect, test } from 'vitest'
import type { PointsGoods, PointsSku } from '@/api/points'
import { choosable, exchangeAmounts, priceSteps } from './points'
import { propertyRows } from './skus'

const sku = (id: number, value_id_array: number[], allow_stock: number, stock: number) =>
  ({ id, value_id_array, allow_stock, stock }) as PointsSku
/**
 * `more` is spread last, so a case overrides just what it names. Limits of 0 stand for no limit.
 */
const goods = (more: Partial<PointsGoods>) =>
  ({ purchase_limit_min: 0, purchase_limit_max: 0, ladder_price: [], is_sku: 1, property: [], ...more }) as PointsGoods
const sale = (status: number) =>
  [{ seckill_id: 1, cost_price: 1, is_sku: 0, seckills: [{ status, is_limit_num: 1, limit_num: 2 }] }] as never

// The sku has 10 open to exchange but 3 in stock, so 3 is the most wherever no lower limit holds.
// A sale's limit of 2 counts with status 1 and not with 2.
test.each([
  ['as many as are open to exchange', {}, { min: 1, max: 3 }],
  ['a least number alone is only told', { purchase_limit_min: 2 }, { min: 1, max: 3 }],
  ['the limits of one order', { purchase_limit_min: 1, purchase_limit_max: 2 }, { min: 1, max: 2 }],
  ['no more than there are', { purchase_limit_min: 2, purchase_limit_max: 5 }, { min: 2, max: 3 }],
  ['those of a sale that runs', { seckill_info: sale(1) }, { min: 1, max: 2 }],
  ['not yet those of a later one', { seckill_info: sale(2) }, { min: 1, max: 3 }],
])('how many one may take: %s', (_, more, amounts) => {
  expect(exchangeAmounts(goods(more), sku(1, [], 10, 3))).toMatchObject(amounts)
})

// With neither number there is nothing to take, so the stock is 0 and not undefined.
test('where a server tells one of the two numbers, that one counts', () => {
  const shelf = [{ id: 1, stock: 5 }, { id: 2, allow_stock: 4 }, { id: 3 }] as never
  expect(choosable(goods({ skus: shelf })).sku.map(({ stock }) => stock)).toEqual([5, 4, 0])
})

test('a value can be chosen as long as anything with it is left, on the shelf and to exchange', () => {
  const property = [
    {
      sku_property_id: 1,
      sku_property_name: '颜色',
      sku_property_value: [1, 2, 3].map(id => ({
        sku_property_value_id: id,
        sku_property_id: 1,
        sku_property_value_name: `${id}`,
      })),
    },
  ]
  // Value 1 stays open through its first sku, though its second is used up. Value 2 has nothing
  // left to exchange and value 3 nothing on the shelf.
  const skus = [sku(1, [1, 8], 5, 5), sku(2, [1, 9], 0, 0), sku(3, [2, 8], 0, 5), sku(4, [3, 8], 5, 0)]
  const [row] = propertyRows(choosable(goods({ property, skus })), {})
  expect(row!.options.map(({ disabled }) => disabled)).toEqual([false, true, true])
})

test('the steps of a falling price are one sentence', () => {
  const ladder_price = [
    { num: 2, price: 990 },
    { num: 5, price: 800 },
  ]
  // Joined by nothing, so the commas and the full stop must come from the steps. Prices are in
  // hundredths: 990 is told as 9.90.
  expect(priceSteps(goods({ ladder_price })).join('')).toBe(
    '当已抢数量≥2,商品价格为9.90元，当已抢数量≥5,商品价格为8.00元。',
  )
})
