/*
 * Checks that values are placed by equally wide parts, whatever span each part covers.
 */
import { expect, test } from 'vitest'
import { placeOnBar } from './levels'

test.each([
  [9.25, 6.67],
  [18.5, 13.2],
  [21, 19.2],
  [30, 31.87],
  [-4, 0],
  [99, 40],
])('%d on a bar from 0 over 18.5 and 24 to 40 stands where an even one has %d', (value, place) => {
  // 21 lies 2.5 / 5.5 = 0.45 into the second part: 0.33 + 0.45 / 3 = 0.48, which is 19.2 of 40.
  expect(placeOnBar(value, [0, 18.5, 24, 40]) * 40).toBeCloseTo(place, 2)
})

// The last bound that 10 reaches is the second 10, so it stands where the third part begins, at 2
// / 3.
test('a part without width still has a place', () => expect(placeOnBar(10, [0, 10, 10, 20])).toBe(0.67))
