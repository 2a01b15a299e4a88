import type { Address } from '@/api/addresses'
import { cache } from './cache'

const KEY = 'userAddress'

/** The address that the next order is sent to, handed from the address book to whoever asks when it shows again. */
export const chosenAddress = {
  get(): Partial<Address> | undefined {
    try {
      return JSON.parse(cache.get(KEY))
    } catch {
      return undefined
    }
  },
  set: (address: Partial<Address>) => cache.set(KEY, JSON.stringify(address)),
  drop: () => cache.del(KEY),
}
