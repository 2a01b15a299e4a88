import { expect, test } from 'vitest'
import { placeOnBar } from './levels'

test.each([
  [9.25, 1 / 6],
  [18.5, 1 / 3],
  [32, 5 / 6],
  [-4, 0],
  [99, 1],
])('%d on a bar from 0 over 18.5 and 24 to 40 stands at %d', (value, place) => {
  expect(placeOnBar(value, [0, 18.5, 24, 40])).toBeCloseTo(place)
})
