/*
 * Checks the comparison of two readings, their grouping by day and the span of a month.
 */
import { expect, test } from 'vitest'
import { byDay, compareRows, monthSpan } from './scaleHistory'

test.each([
  // Rounded in kilograms, then doubled.
  ['weight', '60', '60.26', { before: '120.0', after: '120.6', value: '0.6', is_up: true }],
  ['weight', 60.25, 60.25, { before: '120.6', after: '120.6', value: '' }],
  ['bmi', '23.34', '23.3', { value: '' }],
  ['fat', '29.8', '28.15', { after: '28.2', value: '1.7', is_up: false }],
  ['mbr', '123.94', '123.96', { before: '123', after: '124', value: '' }],
])('%s %s beside %s', (key, first, last, shown) => {
  // One key gives exactly one row, of which only the fields that a case names are compared. For
  // fat, 29.8 less 28.15 is 1.65, which goes up to 1.7.
  expect(compareRows({ [key]: String(first) }, { [key]: String(last) })).toMatchObject([shown])
})

test('without readings there is nothing to compare', () => {
  expect(compareRows()).toEqual([])
})

test('a day has one heading, whether its moments come in seconds or milliseconds', () => {
  const noon = new Date(2026, 11, 3, 12).getTime()
  // The second reading is a minute before noon, in seconds and as text; the third is a day
  // earlier.
  const readings = [{ created_at: noon }, { created_at: String(noon / 1000 - 60) }, { created_at: noon - 86_400_000 }]
  expect([...byDay(readings)].map(([day, { length }]) => [day, length])).toEqual([
    ['2026年12月03日', 2],
    ['2026年12月02日', 1],
  ])
})

test('a month ends with the last second of its last day', () => {
  // The end is the start of 1 March less one second; 2024 is a leap year, hence the 29th.
  expect(monthSpan(2024, 2)).toEqual({
    start: new Date(2024, 1, 1).getTime(),
    end: new Date(2024, 1, 29, 23, 59, 59).getTime(),
  })
})
