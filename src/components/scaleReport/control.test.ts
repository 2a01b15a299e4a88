import { expect, test } from 'vitest'
import { controlInJin } from './control'

test.each([
  ['is too light', 42, 8.4, '+16.80'],
  ['is too heavy', 70, -10, '-20'],
  // Servers may send what is to be lost without its sign.
  ['is too heavy', 70, 10, '20'],
  ['is right', 50.4, 0, '0'],
])('who %s at %f kg reads %f kg as "%s"', (_, value, control, expected) => {
  expect(controlInJin({ best_weight: 50.4, weight: { value } } as never, control)).toBe(expected)
})
