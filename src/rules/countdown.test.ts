/*
 * Checks the countdown in two halves: how remaining seconds are written, and how a time becomes
 * remaining seconds. The second half fixes the present moment and hands it to both endOf and
 * secondsLeft, so the real clock plays no part.
 */
import { expect, test } from 'vitest'
import { countdownText, endOf, secondsLeft } from './countdown'

const HOUR = 3600
const clock = [':', ':', '']
const words = ['小时', '分', '秒']

// 25 hours and 180 seconds hold one whole day, so with whole days the rest is dropped. A third
// text of null hides the seconds, while an empty one only leaves off the unit.
test.each([
  [25 * HOUR + 180, clock, false, '25:03:00'],
  [25 * HOUR + 180, clock, true, '01天'],
  [23 * HOUR, clock, true, '23:00:00'],
  [89, clock, false, '01:29'],
  [59, words, false, '00分59秒'],
  [HOUR + 59, ['时', '分', null], false, '01时00分'],
  [0, clock, false, '00:00'],
])('%i seconds with %j, whole days %s: %s', (left, format, wholeDays, text) => {
  expect(countdownText(left, format, wholeDays)).toBe(text)
})

test('counts seconds from now, or up to a moment', () => {
  const now = new Date(2024, 2, 5, 12, 0, 0).getTime()
  const left = (time: string | number | Date, type: 'second' | 'datetime' | 'timestamp') =>
    secondsLeft(endOf(time, type, now), now)
  expect(left('90.7', 'second')).toBe(90)
  expect(left('2024-03-05 12:01:30', 'datetime')).toBe(90)
  expect(left(now + 90_000, 'timestamp')).toBe(90)
  // One millisecond earlier floors to the previous second, and the resulting -1 is raised to 0.
  expect(left(new Date(now - 1), 'datetime')).toBe(0)
  // An end that is NaN passes through Math.max, and `|| 0` makes it 0.
  expect(left('soon', 'datetime')).toBe(0)
})
