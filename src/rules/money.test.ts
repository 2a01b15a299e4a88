/*
 * Checks typed amounts, their change into fen, and the two ways a card number is written.
 */
import { expect, test } from 'vitest'
import { cleanAmount, fenOf, groupCard, hideCardNum } from './money'

// A point at the start is dropped, so .5 becomes 5; after a second point the digits run on, so
// 1.2.3 becomes 1.23.
test.each([
  ['12.', '12.'],
  ['12.345', '12.34'],
  ['1.2.3', '1.23'],
  ['.5', '5'],
  ['0.001', '0.00'],
  ['-3a', '3'],
  ['1..2', '1.2'],
])('the typed amount %s becomes %s', (typed, clean) => {
  expect(cleanAmount(typed)).toBe(clean)
})

// 0.29 * 100 comes out just below 29, so fen are rounded, not cut.
test('yuan become whole fen, and card numbers stand in groups or show their ends', () => {
  expect([fenOf('0.29'), fenOf('12.')]).toEqual([29, 1200])
  expect(groupCard('6222021202000123456')).toBe('6222 0212 0200 0123 456')
  expect(hideCardNum('6222021202000123456')).toBe('6222 **** **** **** 456')
})
