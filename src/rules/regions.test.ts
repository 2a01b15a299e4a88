import { expect, test } from 'vitest'
import { goesOn, withRegion } from './regions'

test.each([
  ['a province whose cities nobody has counted', 1, 2, undefined, true],
  ['a city where only cities are asked for', 2, 2, [{}], false],
  ['a city with districts', 2, 3, [{}], true],
  ['a city without districts', 2, 3, [], false],
  ['a district with streets', 3, 4, [{}], true],
  ['a district where no street is asked for', 3, 3, [{}], false],
])('below %s the choice goes on: %4$s', (_, level, maxLevel, children, expected) => {
  expect(goesOn(level, maxLevel, children)).toBe(expected)
})

test('another city takes the district and the street of the earlier one away', () => {
  const choice = [{ id: 33 }, { id: 3301 }, { id: 330102 }, { id: 330102001 }]
  expect(withRegion(choice, 2, { id: 3302 })).toEqual([{ id: 33 }, { id: 3302 }, {}, {}])
})
