/*
 * Checks how a line of goods is shown for different order types, and how far one model of a pack
 * may rise. Each row adds only what differs from one shared line, so a price it leaves out falls
 * back to that line's 1990.
 */
import { expect, test } from 'vitest'
import { mostOfModel, shownLine } from './goodsLine'

const LINE = { goods_name: '燕麦', goods_model_name: '原味', goods_sku_name: '500g', num: 2, goods_price: 1990 }

// In the points shop 20 whole points become 2000 hundredths, and the money comes from unit_price,
// not goods_price.
test.each([
  [1, {}, { fen: 1990, points: 0, chosen: '原味', count: undefined }],
  [1, { total_actual_price: 5000, integral_deduction: 300 }, { fen: 5000, points: 300 }],
  [2, { total_actual_price: 3980 }, { fen: 3980, count: 2 }],
  [3, {}, { chosen: '', count: undefined }],
  [4, { integral_price: 20, unit_price: 100 }, { points: 2000, fen: 100, chosen: '500g' }],
  [6, { items: [{}, {}], comb_num: 3 }, { chosen: '内含2件商品', count: 3 }],
])('a line of type %d with %j', (type, more, shown) => {
  // Only the fields that a row names are compared.
  expect(shownLine({ ...LINE, ...more }, type)).toMatchObject(shown)
})

test('a pack of three lets its last model rise to what is left', () => {
  const models = [1, 1, 0].map((num, id) => ({ id, num }))
  // Model 0 has 1 piece beside it and may rise to 3 - 1 = 2; the last one has 2 beside it, which
  // leaves 1.
  expect(models.map(({ id }) => mostOfModel(models, id))).toEqual([2, 2, 1])
})
