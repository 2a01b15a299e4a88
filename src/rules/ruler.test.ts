/*
 * Checks the arithmetic of a ruler: from ticks to a value, where it rests when let go, and which
 * numbers it shows around a value.
 */
import { expect, test } from 'vitest'
import { numbersAround, restOf, valueAt } from './ruler'

const height = { scrollStart: 90, scrollEnd: 220 }
const tape = { scrollStart: 0, scrollEnd: 220, step: 0.1 }

test.each([
  [height, 0, 90],
  [height, 83.4, 173],
  [height, 83.6, 174],
  [height, -2, 90],
  [height, 9999, 220],
  [{ ...height, precision: 0.1 }, 2.5, 92.5],
  [tape, 723.2, 72.3],
  [tape, 3, 0.3],
])('the ruler %j moved by %d ticks shows %d', (ruler, ticks, value) => {
  expect(valueAt(ticks, ruler)).toBe(value)
})

const water = { scrollStart: 100, scrollEnd: 2000 }

// Flicked at 210 with 0.2: 100 + 110 + 0.2 * 800 is 370, which goes up to the next fifty, 400.
// Backwards it goes down.
test.each([
  ['held nearly still', 237, 0.01, 237],
  ['flicked', 210, 0.2, 400],
  ['flicked gently', 450, 0.06, 500],
  ['flicked back', 480, -0.1, 400],
])('a long ruler that is %s at %d comes to rest at a value that one may mean', (_, value, speed, rest) => {
  // With a step of 1, the ticks are the value less the 100 at which the ruler starts.
  expect(valueAt(restOf(value - 100, speed, water), water)).toBe(rest)
})

test.each([
  [height, 95, 20, [90, 100, 110]],
  [{ scrollStart: 95, scrollEnd: 105 }, 100, 50, [100]],
  [tape, 219.5, 20, [218, 219, 220]],
])('the ruler %j at %d carries its numbers', (ruler, value, around, numbers) => {
  expect(numbersAround(value, ruler, around)).toEqual(numbers)
})
