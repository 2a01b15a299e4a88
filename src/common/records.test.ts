/*
 * Packs a record for a link and unpacks it again, also from links that were cut off or never
 * encoded.
 */
import { expect, test } from 'vitest'
import { packRecord, unpackRecord } from './records'

test('a record reaches another page whole, and a broken link gives none', () => {
  const food = { name: 'A&B 50% #1 "半脱脂" = ?', list: [1, { unit: '克' }] }
  expect(unpackRecord(packRecord(food))).toEqual(food)
  // `%"` is no escape, so `decoded` returns the text unchanged and it still parses.
  expect(unpackRecord('{"name":"100%"}')).toEqual({ name: '100%' })
  for (const broken of [undefined, '', '%7B%22a', 'x']) expect(unpackRecord(broken)).toBeUndefined()
})
