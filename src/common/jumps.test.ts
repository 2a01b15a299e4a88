/*
 * Checks how parameters are set in a route or added to it. The value `$&` must arrive literally,
 * not as a replacement pattern of `String.replace`.
 */
import { expect, test } from 'vitest'
import { replaceParamVals } from './jumps'

test.each([
  ['/order/list?page=1&status=3', { page: 2 }, '/order/list?page=2&status=3'],
  ['/goods/detail?goods_id=5', { id: 7 }, '/goods/detail?goods_id=5&id=7'],
  ['/a?id=1&b=2&id=3', { id: '$&' }, '/a?id=$&&b=2&id=$&'],
  ['/a', { x: 1, y: '二' }, '/a?x=1&y=二'],
  ['/a', undefined, '/a'],
])('%s with %j', (route, params, built) => expect(replaceParamVals(params, route)).toBe(built))
