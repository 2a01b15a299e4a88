/*
 * Checks that shortfalls add up per goods id: of 7, one model lacks 5 - 2 = 3 and the other
 * nothing; an absent stock counts as 0.
 */
import { expect, test } from 'vitest'
import { missingStock } from './supplies'

test('what an order lacks is summed up by its goods', () => {
  const line = (goods_id: number, goods_model_name: string, num: number, now_stock_num?: number) => ({
    goods_id,
    goods_name: '奶昔',
    goods_model_name,
    num,
    now_stock_num,
  })
  expect(missingStock([line(7, '燕麦', 5, 2), line(7, '红豆', 3, 4), line(9, '', 1, 6), line(10, '', 2)])).toEqual({
    7: { id: 7, num: 3, names: ['奶昔 燕麦'] },
    9: { id: 9, num: 0, names: [] },
    10: { id: 10, num: 2, names: ['奶昔'] },
  })
})
