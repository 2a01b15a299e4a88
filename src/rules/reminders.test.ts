/*
 * Checks how minutes after midnight read as text and as a part of the day, and that the text leads
 * back to them.
 */
import { expect, test } from 'vitest'
import { clockText, formatHours, partOfDay } from './reminders'

test.each([
  [450, '07:30', 'dawn'],
  [0, '7:00', 'dawn'],
  [5, '00:05', 'night'],
  [60, '01:00', 'night'],
  [710, '11:50', 'day'],
  [1110, '18:30', 'dusk'],
  [1265, '21:05', 'night'],
])('%i minutes after midnight read %s, at %s', (clock_at, text, part) => {
  expect([clockText(clock_at), partOfDay(clock_at)]).toEqual([text, part])
  // 0 stands for no chosen time and reads 7:00, which would come back as 420.
  if (clock_at) expect(formatHours(text)).toBe(clock_at)
})
