/*
 * Checks formatting and day arithmetic on local clock time, going through `date` to compare
 * results as text.
 */
import { expect, test } from 'vitest'
import { date, daysBetween, daysLater, isSameDay } from './time'

/**
 * Month 2 is March. Building it from local fields keeps the expected texts independent of the
 * machine's time zone.
 */
const moment = new Date(2024, 2, 5, 7, 8, 9)

test.each([
  ['Y-m-d H:i:s', moment.getTime(), '2024-03-05 07:08:09'],
  ['Y-m-d H:i:s', moment.getTime() / 1000, '2024-03-05 07:08:09'],
  ['Y.m.d', String(moment.getTime() / 1000), '2024.03.05'],
  ['m-d H:i', '2024-03-05', '03-05 00:00'],
  ['H:i', '2024-03-05 07:08:09', '07:08'],
  ['\\Y Y', moment, 'Y 2024'],
  ['Y-m-d', 0, ''],
  ['Y-m-d', '--', ''],
])('%s of %s', (format, value, text) => expect(date(format, value)).toBe(text))

// 2024 has a 29 February, so two days after the 28th is 1 March.
test.each([
  ['2024-02-28 23:59:59', 2, '2024-03-01 23:59:59'],
  ['2024-01-01 00:00:00', -1, '2023-12-31 00:00:00'],
  ['2024-03-05 07:08:09', 0, '2024-03-05 07:08:09'],
])('%s and %i days are %s', (from, days, to) => {
  expect(date('Y-m-d H:i:s', daysLater(from, days))).toBe(to)
  // By midnights, not by hours.
  expect(daysBetween(from, `${to.slice(0, 10)} 00:00:01`)).toBe(days)
  expect(isSameDay(from, to)).toBe(days === 0)
})
