/*
 * Pins how typed text becomes a number within limits, with 4 as the value that empty or unreadable
 * text must leave in place.
 */
import { expect, test } from 'vitest'
import { isFull, typedNumber } from './stepper'

test.each([
  ['2.3', { min: 1 }, 3],
  ['0', { min: 1 }, 1],
  ['9', { min: 1, max: 5 }, 5],
  ['9', { max: 0 }, 0],
  ['abc', { min: 1 }, 4],
  ['', { min: 1 }, 4],
])('typed "%s" within %j is %i', (typed, limits, value) => {
  expect(typedNumber(typed, 4, limits)).toBe(value)
})

test('an upper limit of 0 is a limit', () => {
  expect(isFull(0, { max: 0 })).toBe(true)
  expect(isFull(99, {})).toBe(false)
})
