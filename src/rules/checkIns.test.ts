/*
 * Checks the time ranges offered for going to bed and rising, and the progress of water and
 * energy. The times are compared as local month, day and minute, so a range that ends a
 * millisecond before midnight reads 23:59.
 */
import { expect, test } from 'vitest'
import { bedtimes, energyRing, wakeTimes, waterProgress } from './checkIns'
import { date } from './time'

const inWords = (times: Record<string, number>) => Object.values(times).map(time => date('m/d H:i', time))

// The usual rising time is capped by the end of the range: at 07:26 it is 07:26 instead of 08:00.
// The usual bedtime lies on the evening before and needs no cap.
test.each([
  // Today before eight, today later on, and an earlier day.
  [
    '12/23 00:10',
    '12/23 07:26',
    ['12/22 00:00', '12/23 07:26', '12/22 22:00'],
    ['12/23 00:00', '12/23 07:26', '12/23 07:26'],
  ],
  [
    '12/23 15:00',
    '12/23 15:00',
    ['12/22 00:00', '12/23 15:00', '12/22 22:00'],
    ['12/23 00:00', '12/23 15:00', '12/23 08:00'],
  ],
  [
    '12/01 09:00',
    '12/23 07:26',
    ['11/30 00:00', '12/01 23:59', '11/30 22:00'],
    ['12/01 00:00', '12/01 23:59', '12/01 08:00'],
  ],
])('the night before %s, as seen at %s', (day, now, bed, wake) => {
  // Texts without a zone are read as local time, so the expected hours hold wherever the test
  // runs.
  const [time, seen] = [day, now].map(text => new Date(`2026/${text}`).getTime()) as [number, number]
  expect(inWords(bedtimes(time, seen))).toEqual(bed)
  expect(inWords(wakeTimes(time, seen))).toEqual(wake)
})

// 1501 of 2000 is 75.05%, rounded to 75.1% in the text while the share stays exact. With 0 of 0
// the target counts as reached before anything is divided.
test.each([
  [1500, 2000, 0.75, '75.0%'],
  [1501, 2000, 0.7505, '75.1%'],
  [2000, 2000, 1, '100%'],
  [2200, 2000, 1, '100%'],
  [0, 0, 1, '100%'],
])('%i ml of %i', (drunk, target, share, text) => expect(waterProgress(drunk, target)).toEqual({ share, text }))

// Missing values become 0, and 0 / 0 is NaN, which fails both comparisons and leaves the ring
// empty. 300 / 0 is Infinity, so the ring is full.
test.each([
  [undefined, undefined, 0, '#f0f0f0'],
  [0, 1500, 0, '#f0f0f0'],
  ['1200', '1500', 80, '#1db688'],
  [1500, 1500, 100, '#ff4e00'],
  [300, 0, 100, '#ff4e00'],
])('%s kcal of %s fill the ring', (eaten, recommended, percent, color) =>
  expect(energyRing(eaten, recommended)).toEqual({ percent, color }),
)
