/*
 * Checks measuring part after part with a tape. A reading waits in newValue until acceptPart moves
 * it to info and sets isSubmit; choosePart and inTurn rely on that flag to decide what survives.
 */
import { expect, test } from 'vitest'
import { acceptPart, choosePart, inTurn, shownValue, steadyOnce } from './girthTape'

/**
 * Each part made here has the code "waist", and partKey prefers the code to the name, so inTurn
 * would take them all for the same part.
 */
const part = (name: string, info: number | string = '') =>
  inTurn({ id: 1, code: 'waist', name, info, is_customize_part: 0 })

test('a repeated steady reading counts once, until the tape has moved', () => {
  // Each call of steadyOnce keeps its own memory of the last reading, so one function must see the
  // whole sequence.
  const isNewlySteady = steadyOnce()
  const said = [false, true, true, false, true].map(isStabilized => isNewlySteady({ distance_cm: 78.4, isStabilized }))
  expect(said).toEqual([false, true, false, false, true])
})

test('what was not accepted is dropped with the next choice, what was accepted stays', () => {
  const parts = [part('腰围', '80'), part('臀围', 95), part('胸围')]
  parts[0]!.newValue = 78.4
  acceptPart(parts[0]!)
  // Choosing the second part gives it the waiting 78.4. The first keeps its value because it was
  // accepted.
  choosePart(parts, 1, 78.4)
  expect(parts.map(shownValue)).toEqual([78.4, 78.4, 0])
  // The 78.4 at the second part was never accepted, so it shows its earlier 95 again.
  choosePart(parts, 2, 91)
  expect(parts.map(shownValue)).toEqual([78.4, 95, 91])
  choosePart(parts, 0)
  expect(parts.map(shownValue)).toEqual([78.4, 95, 0])
})

test('in a list that comes anew, parts keep what was accepted for them', () => {
  const waist = { ...part('腰围', '80'), newValue: 78.4 }
  acceptPart(waist)
  const own = { id: 7, code: '', name: '脚踝', info: '', is_customize_part: 1 }
  const before = [waist, { ...inTurn(own), info: 21, isSubmit: true }, part('臀围', 95)]
  // The own part comes back with id 9 instead of 7 and is found by its name; the one called 手腕 has
  // no accepted predecessor and keeps its 15.
  const list = [{ ...own, id: 9 }, { ...own, id: 8, name: '手腕', info: 15 }, part('腰围', '80')]
  expect(list.map(one => inTurn(one, before)).map(({ info, isSubmit }) => [info, isSubmit])).toEqual([
    [21, true],
    [15, false],
    [78.4, true],
  ])
})

// A new value wins over an earlier one. Where both are empty or zero, info stays untouched, even
// as the text "0".
test.each([
  ['', 0, false, ''],
  ['0', 0, false, '0'],
  ['80', 0, true, 80],
  ['80', 78.4, true, 78.4],
])('a part with %j before and %d now can be accepted: %s', (info, newValue, accepted, value) => {
  const one = { ...part('腰围', info), newValue }
  expect(acceptPart(one)).toBe(accepted)
  expect(one).toMatchObject({ isSubmit: accepted, info: value })
})
