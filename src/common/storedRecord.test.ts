/*
 * Checks who can read a stored record as the `user_id` in `cache` changes.
 */
import { expect, test } from 'vitest'
import { stubStorage } from '@/kit/testing'
import { cache } from './cache'
import { storedRecord } from './storedRecord'

test('a record waits for its owner, and shows itself to nobody who holds the phone meanwhile', () => {
  stubStorage()
  const address = storedRecord<{ consignee: string }>('userAddress')
  const seenBy = (user_id: number | string) => {
    cache.set('user_id', user_id)
    return address.get()?.consignee
  }
  cache.set('user_id', 7)
  address.set({ consignee: '小满' })
  // The order matters: 8 and the guest are refused without disturbing the record, so 7 still finds
  // it.
  expect([8, '', 7].map(seenBy)).toEqual([undefined, undefined, '小满'])

  seenBy('')
  address.set({ consignee: '游客' })
  // Reading as 7 claims the guest's record, which shuts out 8.
  expect([7, 8].map(seenBy)).toEqual(['游客', undefined])
})
