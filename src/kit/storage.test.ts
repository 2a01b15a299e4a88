/*
 * Checks that values outlive refused writes, with a store that can be read but not written and
 * with none at all.
 */
import { expect, test, vi } from 'vitest'
import { storage } from './storage'

const TROUBLES = {
  full: { getItem: (key: string) => (key === 'molvi.old' ? '"before"' : null), removeItem: () => undefined },
  forbidden: undefined,
}

test.each(Object.entries(TROUBLES))('a store that is %s keeps what is written for this run', (_trouble, methods) => {
  const refuse = () => {
    throw new DOMException('refused')
  }
  vi.stubGlobal('localStorage', methods && { ...methods, setItem: refuse })
  storage.set('old', { id: 7 })
  storage.set('new', 0)
  // The 0 comes back as 0, not as empty text, since it is kept as the text "0".
  expect([storage.get('old'), storage.get('new'), storage.get('never')]).toEqual([{ id: 7 }, 0, ''])
  storage.remove('new')
  expect(storage.get('new')).toBe('')
  storage.clear()
  // Clearing drops the value held in memory, so the full store's old one shows again.
  expect(storage.get('old')).toBe(methods ? 'before' : '')
})
