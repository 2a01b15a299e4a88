/*
 * Checks the order of goods on a shop's home page, how they are split into two columns, and the
 * page to which a card leads. The list that shopHomeGoods returns goes straight into twoColumns.
 */
import { expect, test } from 'vitest'
import { goodsRoute, shopHomeGoods, twoColumns } from './goods'

const goods = (id: number, more = {}) => ({ id, name: `商品${id}`, ...more })

test('first-order goods and packages stand ahead of the goods', () => {
  const list = { data: [goods(1), goods(2)], current_page: 2, last_page: 2, total: 4, per_page: 2 }
  // A single object is wrapped into a list as it is, while items in an array take their picture
  // from cover and their price from cost_price.
  const data = {
    first_order_goods: goods(9),
    combination_package: [goods(8, { cover: 'box.png', cost_price: 9900, sale_price: 1 })],
  }
  const shown = shopHomeGoods({ list, data }, [goods(5)])
  expect(shown.map(({ id }) => id)).toEqual([9, 8, 5, 1, 2])
  expect(shown[1]).toMatchObject({ main_image: 'box.png', sale_price: 9900 })
  expect(twoColumns(shown).map(column => column.map(({ id }) => id))).toEqual([
    [9, 5, 2],
    [8, 1],
  ])
})

// The first-order mark is asked before the package mark, so a card with both leads to the
// first-order page.
test.each([
  [goods(3, { goods_id: 7 }), false, '/shop/goods?id=7'],
  [goods(3, { goods_id: 7 }), true, '/shop/goods?id=3'],
  [goods(3, { is_combination_package: 1 }), false, '/shop/discount_goods?is_comb=3'],
  [goods(3, { is_combination_package: 1, is_first_order_discount_goods: 1 }), false, '/shop/discount_goods?is_first=1'],
])('%j leads to its page (small shop: %s)', (card, inSmallShop, route) => {
  expect(goodsRoute(card, inSmallShop)).toBe(route)
})
