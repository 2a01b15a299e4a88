/*
 * Checks the search rules from what is typed to what the server is asked for: yuan to fen, two
 * prices to one text of bounds, an order to its name or field, and the history of words.
 */
import { expect, test } from 'vitest'
import { orderField, orderName, priceBounds, rememberWord, yuanToFen } from './goodsSearch'

// 19.99 * 100 comes out just below 1999, so it has to be rounded to four decimals before the cut;
// 12.345 gives 1234.5 and is cut to 1234.
test.each([
  ['19.99', 1999],
  ['12.345', 1234],
  ['.5', 50],
  ['十', 0],
  ['', 0],
])('%s yuan are %i fen', (text, fen) => expect(yuanToFen(text)).toBe(fen))

// An open lower end becomes 1 and an open upper end the highest price, but with both open no
// bounds are sent.
test.each([
  ['0', '50', '1,5000'],
  ['9.9', '', '990,99999999'],
  ['', '', ''],
])('prices from "%s" to "%s" are asked for as "%s"', (low, high, bounds) => expect(priceBounds(low, high)).toBe(bounds))

test('both pages name the same orders in their own way', () => {
  expect([{ key: 'new' }, { key: 'sale', order: 'asc' } as const].map(orderName)).toEqual(['new', 'sale_asc'])
  expect(orderField({ key: 'price', order: 'desc' })).toEqual({ sale_price: 1 })
  expect(orderField({ key: 'comprehensive' })).toEqual({})
})

test('a word that is searched again comes first, once', () => {
  const history = [{ title: '燕麦' }, { title: '酸奶' }]
  expect(rememberWord(history, '酸奶')).toEqual([{ title: '酸奶' }, { title: '燕麦' }])
  // toBe asks for the very same array, not an equal copy.
  expect(rememberWord(history, '')).toBe(history)
})
