/*
 * Checks the popup in which a model is chosen: what is chosen when it opens, which buttons it
 * offers and how many pieces can be bought. Goods pass through `choosable` first, since
 * `chosenSku` and `firstChoice` read a SKU's values from `value_id_array`, not from `comb`.
 */
import { expect, test } from 'vitest'
import {
  choosable,
  firstChoice,
  popupButtons,
  purchaseAmounts,
  type PopupButton,
  type PopupGoods,
  type SkuParam,
} from './skuPopup'
import { chosenSku } from './skus'

/** As group buys write it: the values of a SKU stand in `comb`. */
const info = {
  id: 7,
  is_sku: 1,
  sku_property_comb: [
    {
      property: { property_id: 1, name: '颜色' },
      property_value: [
        { property_value_id: 11, name: '红' },
        { property_value_id: 12, name: '蓝' },
      ],
    },
  ],
  sku: [
    { id: 71, stock: 0, comb: [{ goods_sku_property_value_id: 11 }] },
    { id: 72, stock: 4, comb: [{ goods_sku_property_value_id: 12 }], max_buy_num: 2 },
  ],
} as PopupGoods

// Red (11) is sold out, yet a page may name it, and `selectProperty` goes before `ids`. A named
// SKU without stock isn't replaced by blue: the choice stays empty, so no SKU is found.
test.each<[string, Partial<SkuParam>, number | undefined]>([
  ['what can be had', {}, 72],
  ['what the page names', { ids: [11] }, 71],
  ['what was chosen earlier', { ids: [12], selectProperty: [{ goods_sku_property_value_id: 11 }] }, 71],
  ['nothing, when the named SKU is sold out', { sku_id: 71 }, undefined],
])('the choice begins with %s', (_, param, id) => {
  const goods = choosable(info)
  expect(chosenSku(goods, firstChoice(goods, { info, ...param }))?.id).toBe(id)
})

const texts = (buttons: PopupButton[]) => buttons.map(({ text, act }) => `${text}:${act ?? ''}`).join(' ')

// The rows rely on the order of the checks: mode 10 answers before goods count as off sale, and
// mode 11 before an incomplete choice would give `tell`.
test.each<[object, string]>([
  [{}, '加入购物车:cart 立即购买:buy'],
  [{ isComplete: false }, '加入购物车:tell 立即购买:tell'],
  [{ offersCart: false }, '立即购买:buy'],
  [{ stock: 0 }, '商品已售罄:'],
  [{ info: { is_bracket: 0 } }, '商品已下架:'],
  [{ info: { is_bracket: 0 }, type: 10 }, '确定:sure'],
  [{ type: 2 }, '确认修改:edit'],
  [{ type: 4 }, '确认选择:buy'],
  [{ type: 6 }, '立即购买:buy'],
  [{ type: 11, isComplete: false }, '立即购买:group'],
  [{ isExchange: true, type: 11 }, '立即兑换:redeem'],
  [{ info: { none: 1 }, isComplete: false }, '确定:sure'],
  [{ isCloud: true, skuType: 1 }, '立即购买:buy'],
  [{ isCloud: true, info: { seckill_info: [{}] }, isComplete: false }, '立即购买:buy'],
])('%j offers %s', (state, expected) => {
  // A row replaces whole fields of this state, so its `info` holds nothing but what it names.
  const usual = {
    info: {},
    stock: 3,
    isComplete: true,
    isExchange: false,
    isCloud: false,
    offersCart: true,
    skuType: 0,
  }
  expect(texts(popupButtons({ ...usual, ...state }))).toBe(expected)
})

test('the page that opens the choice may set its own bounds', () => {
  const limit = { min_len: 2, max_len: 9, num: 2 }
  // Blue has 4 in stock, but the page's limit goes before that. Without one the 4 holds, and the
  // flash sale below lowers it to 3.
  expect(purchaseAmounts({ info, limit }, choosable(info).sku[1])).toMatchObject({ min: 2, max: 9 })
  expect(purchaseAmounts({ info }, choosable(info).sku[1])).toMatchObject({ min: 1, max: 4 })
  const seckill_info = [{ seckill_id: 1, seckills: [{ status: 1, is_limit_num: 1, limit_num: 3 }] }]
  expect(purchaseAmounts({ info: { ...info, seckill_info } }, choosable(info).sku[1])).toMatchObject({ max: 3 })
})
