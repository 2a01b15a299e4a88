/*
 * Gives the clock comparison dated answers in turn; the cases share one offset, so the last,
 * without a date, expects what the third left.
 */
import { expect, test } from 'vitest'
import { compareClocks, serverNow } from './serverClock'

const noon = Date.parse('2026-03-05T12:00:00Z')

// Ten minutes ahead gives -599_000: 11:50:00 may mean almost 11:50:01, set against sending at
// 12:00:00.
test.each([
  ['a phone that is right, on a slow line', 'Thu, 05 Mar 2026 12:00:03 GMT', 0],
  ['a phone that is ten minutes ahead', 'Thu, 05 Mar 2026 11:50:00 GMT', -599_000],
  ['a phone that is a day behind', 'Fri, 06 Mar 2026 12:00:05 GMT', 86_400_000],
  ['an answer without a date', undefined, 86_400_000],
])('%s', (_, date, ahead) => {
  compareClocks(date, noon, noon + 5000)
  expect(Math.abs(serverNow() - Date.now() - ahead)).toBeLessThan(50)
})
