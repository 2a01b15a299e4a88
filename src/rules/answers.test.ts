import { expect, test } from 'vitest'
import { tidyAnswer } from './answers'

test.each([
  [
    'nothing is absent, but keeps its place in a list',
    { data: { a: null, days: [3, null, { b: null }] } },
    { data: { days: [3, null, {}] } },
  ],
  [
    'ids and flags are numbers',
    { data: { id: '7', goods_id: '12', is_open: '0', type: '8', is_show: true, status: '' } },
    { data: { id: 7, goods_id: 12, is_open: 0, type: 8, is_show: true, status: '' } },
  ],
  [
    'texts stay texts',
    { data: { phone: '13800138000', id: '007', chat_id: '12', user_id: '12345678901234567890', type: 'balancepay' } },
    { data: { phone: '13800138000', id: '007', chat_id: '12', user_id: '12345678901234567890', type: 'balancepay' } },
  ],
  ['a page without items is empty', { list: { current_page: 1, data: null } }, { list: { current_page: 1, data: [] } }],
])('%s', (_what, body, tidied) => {
  expect(tidyAnswer(body)).toEqual(tidied)
})
