/*
 * Checks the choice of a model and what follows from it: which values stay open, which SKU and
 * prices are meant, and how many pieces may be bought. The tests share one shirt, of which only
 * red S and blue M are in stock. They vary it by spreading it into a new object, so no test sees
 * the changes of another.
 */
import { expect, test } from 'vitest'
import type { Goods, Sku } from '@/api/goods'
import {
  canChoose,
  choose,
  chosenNames,
  chosenSku,
  flashPrice,
  isOutOfStock,
  presetChoice,
  priceRange,
  purchaseLimits,
} from './skus'

const RED = 11
const BLUE = 12
const S = 21
const M = 22
/**
 * The tens of a value's id give its property: 11 belongs to property 1, 22 to property 2.
 */
const value = (id: number, name: string) => ({
  sku_property_value_id: id,
  sku_property_id: Math.floor(id / 10),
  sku_property_value_name: name,
})
const sku = (id: number, values: number[], stock: number, sale_price = 1990) =>
  ({ id, value_id_array: values, stock, sale_price }) as Sku

const shirt = {
  is_sku: 1,
  type: 2,
  can_buy_num: -1,
  minimum_purchase: 1,
  property: [
    { sku_property_id: 1, sku_property_name: '颜色', sku_property_value: [value(RED, '红'), value(BLUE, '蓝')] },
    { sku_property_id: 2, sku_property_name: '尺码', sku_property_value: [value(S, 'S'), value(M, 'M')] },
  ],
  // Servers name the values in any order.
  sku: [sku(1, [RED, S], 5), sku(2, [M, RED], 0), sku(3, [BLUE, S], 0), sku(4, [BLUE, M], 3, 2990)],
} as unknown as Goods

test('what can be had can be chosen, whatever was chosen before', () => {
  expect([S, M].map(id => canChoose(shirt, {}, 2, id))).toEqual([true, true])
  // Red M is sold out, so M closes once red is chosen; without a colour, blue M keeps it open.
  expect([S, M].map(id => canChoose(shirt, { 1: RED }, 2, id))).toEqual([true, false])
  // A red S doesn't keep anybody from the blue ones: the size gives way.
  expect(canChoose(shirt, { 1: RED, 2: S }, 1, BLUE)).toBe(true)
  expect(choose(shirt, { 1: RED, 2: S }, 1, BLUE)).toEqual({ 1: BLUE })
  expect(choose(shirt, { 1: BLUE }, 2, M)).toEqual({ 1: BLUE, 2: M })
  // What is made to order has no stock, and never runs out.
  expect(canChoose({ ...shirt, type: 1 }, { 1: RED }, 2, M)).toBe(true)
})

// Blue alone leaves the size open, so no SKU is meant yet. Its price is already 2990, since the
// sold-out blue S at 1990 doesn't count while blue M is in stock.
test.each([
  [{}, undefined, [], [1990, 2990]],
  [{ 1: BLUE }, undefined, ['蓝'], [2990, 2990]],
  [{ 2: M, 1: BLUE }, 4, ['蓝', 'M'], [2990, 2990]],
])('%j means the SKU %s', (choice, id, names, [lowest, highest]) => {
  expect(chosenSku(shirt, choice)?.id).toBe(id)
  expect(chosenNames(shirt, choice)).toEqual(names)
  expect(priceRange(shirt, choice)).toEqual({ lowest, highest })
})

test('what the shop has chosen in advance is chosen', () => {
  const [colour, size] = shirt.property
  const preset = presetChoice({ ...shirt, property: [{ ...colour!, default: { id: BLUE } }, size!] })
  expect(chosenNames(shirt, preset)).toEqual(['蓝'])
})

const sale = (status: number, limit_num: number) => ({ seckill: { seckill: { status, limit_num } } }) as Partial<Goods>

// Without a chosen SKU the largest of 5, 0, 0 and 3 counts. A running sale is asked first, so its
// 2 holds although `can_buy_num` is 1; with status 2 the usual rules give 5.
test.each<[string, Partial<Goods>, Sku | undefined, number, string]>([
  ['the stock of the chosen one', {}, shirt.sku[3], 3, ''],
  ['the largest stock as long as none is chosen', {}, undefined, 5, ''],
  ['what the user may still buy', { can_buy_num: 2 }, shirt.sku[0], 2, '商品限购，当前还可购买2件'],
  ['nothing, for what is made to order', { type: 1 }, undefined, Number.MAX_SAFE_INTEGER, ''],
  ['one for each order from abroad', { type: 3 }, undefined, 1, '每单仅限一件，如需购买更多请再次下单'],
  ['the flash sale that runs', { ...sale(1, 2), can_buy_num: 1 }, undefined, 2, '秒杀商品限购2件'],
  ['not the flash sale that has yet to come', sale(2, 2), undefined, 5, ''],
])('a purchase is limited by %s', (_, more, chosen, max, tips) => {
  expect(purchaseLimits({ ...shirt, ...more }, chosen)).toEqual({ min: 1, max, tips })
})

test('goods are out of stock when nothing of them is left, and before they are sold', () => {
  expect(isOutOfStock(shirt)).toBe(false)
  // The shirt still has 8 pieces here: being announced is enough.
  expect(isOutOfStock({ ...shirt, is_presell: true })).toBe(true)
  expect(isOutOfStock({ ...shirt, sku: [shirt.sku[1]!, shirt.sku[2]!] })).toBe(true)
})

test('the price of a flash sale holds while it runs', () => {
  // `sale` builds no `seckill_sku`, from whose first entry the price is read, so it is added here.
  const inSale = (status: number) => ({
    seckill: { ...sale(status, 0).seckill!, seckill_sku: [{ price: { member_price: 990 } }] },
  })
  expect([1, 2, 3].map(status => flashPrice(inSale(status)))).toEqual([990, undefined, undefined])
})
