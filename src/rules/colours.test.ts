/*
 * Checks that textOn picks white on a dark ground and ink on bright ones, also for a three-digit
 * colour.
 */
import { expect, test } from 'vitest'
import { textOn } from './colours'

test.each([
  ['#087F63', '#ffffff'],
  ['#18CC86', '#1f2937'],
  ['#fc0', '#1f2937'],
])('on %s reads %s', (ground, text) => {
  expect(textOn(ground)).toBe(text)
})
