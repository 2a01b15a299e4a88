/*
 * Checks the chart geometry with worked numbers: the ends and line count of the value axis, the
 * categories that get a label, and the corner at which a tip is placed beside its curve.
 */
import { expect, test } from 'vitest'
import { exactAxis, isLabelled, tipPlace } from './charts'

test.each([
  [[141.2, 128.6, 135], { min: 128.6, max: 141.2, lines: 5 }],
  // Labels have one decimal: more lines would repeat them.
  [[23.1, 23.3], { min: 23.1, max: 23.3, lines: 3 }],
  [[60], { min: 59, max: 61, lines: 3 }],
])('the value axis of %j runs exactly from end to end', (values, { min, max, lines }) => {
  const axis = exactAxis(values)
  expect(axis).toMatchObject({ min, max })
  // Lines are one more than the steps between them. The steps are fractions such as 12.6 / 4, so
  // the count is compared loosely.
  expect((max - min) / axis.interval + 1).toBeCloseTo(lines)
})

// For 60 categories the steps are 59 / 4 = 14.75 apart, so 14.75, 29.5 and 44.25 round to 15, 30
// and 44.
test.each([
  [1, [0]],
  [7, [0, 1, 2, 3, 4, 5, 6]],
  [60, [0, 15, 30, 44, 59]],
])('of %i categories these are named: %j', (count, named) => {
  expect(Array.from({ length: count }, (_, index) => index).filter(index => isLabelled(index, count))).toEqual(named)
})

// In the falling curve the tip spans 60 to 100. The curve is at 50 where x is 60, its highest
// point there, so the top is 50 - 10 - 20 = 20. At height 5 that would give -25, so the tip goes
// under, at 5 + 10.
test.each<[string, [number, number][], { left: number; top: number }]>([
  [
    'falls: over its last stretch, inside the edge',
    [
      [0, 20],
      [80, 60],
      [100, 90],
    ],
    { left: 60, top: 20 },
  ],
  [
    'is flat at the top: under it',
    [
      [0, 5],
      [100, 5],
    ],
    { left: 60, top: 15 },
  ],
])('the sign at the end of a curve that %s', (_, curve, place) => {
  const area = { left: 0, right: 100, bottom: 100 }
  expect(tipPlace(curve, curve.at(-1)!, { width: 40, height: 20 }, area, 10)).toEqual(place)
})
