import { expect, test } from 'vitest'
import { valueAt } from './ruler'

test.each([
  [0, 90],
  [80 * 8, 170],
  [83.4 * 8, 173],
  [83.6 * 8, 174],
  [-20, 90],
  [99999, 220],
])('a ruler moved by %i px shows %i', (offset, value) => {
  expect(valueAt(offset, 8, { scrollStart: 90, scrollEnd: 220 })).toBe(value)
})
