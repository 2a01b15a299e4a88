/*
 * Checks the month grid's blanks and length for different first weekdays, and which days the
 * limits leave open.
 */
import { expect, test } from 'vitest'
import { canPick, monthDay } from './calendar'

// February 2015 starts on a Sunday and has 28 days: 0 + 28 + 7 makes 35 cells.
test.each([
  // A month that fills its last row is followed by an empty one.
  [2015, 2, 0, 0, 35],
  [2024, 3, 0, 5, 42],
  [2024, 3, 5, 0, 35],
  [2024, 2, 7, 4, 35],
])('%i/%i in weeks from day %i begins after %i blanks and takes %i cells', (year, month, start, blanks, cells) => {
  const days = monthDay(year, month, start)
  expect(days.findIndex(({ isBlank }) => !isBlank)).toBe(blanks)
  expect(days).toHaveLength(cells)
  // The prefixed zero holds only for months below 10.
  expect(days[blanks]).toEqual({ year, month: `0${month}`, day: '01', isBlank: false })
})

// Today counts with the past, so `disabledBefore` leaves it open and `disabledAfter` closes it.
test.each([
  ['2024/03/05', { disabledBefore: true }, true],
  ['2024/03/06', { disabledBefore: true }, false],
  ['2024/03/06', {}, true],
  ['2024/03/05', { disabledAfter: true }, false],
  ['2024/03/04', { disableNoData: true }, true],
  ['2024/03/03', { disableNoData: true }, false],
])('on March 5th, %s with %j can be picked: %s', (day, limits, expected) => {
  expect(canPick(day, ['2024/03/04'], '2024/03/05', limits)).toBe(expected)
})
