/*
 * Pins the edges of how articles show counts and times, and which invite codes are accepted.
 */
import { expect, test } from 'vitest'
import { calcReadNum, isInviteCode, sToHs } from './articles'

test.each([
  [0, '0'],
  [10_000, '10000'],
  [10_001, '1.0w'],
  [123_456, '12.3w'],
])('%i readings are shown as %s', (count, shown) => expect(calcReadNum(count)).toBe(shown))

// Fractions are cut, not rounded, and 3725 seconds are 62 × 60 + 5.
test.each([
  [0, '00:00'],
  [59.999, '00:59'],
  [3725, '62:05'],
])('%f seconds are shown as %s', (seconds, shown) => expect(sToHs(seconds)).toBe(shown))

// A header with such characters would make every later call fail.
test.each(['', '邀请码', 'a\nb', 'x'.repeat(65)])('%j is no invite code', code =>
  expect(isInviteCode(code)).toBe(false),
)
