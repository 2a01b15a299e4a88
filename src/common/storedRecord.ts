import { cache } from './cache'

/** A record under a key of the phone's store, on its way from one page to another. */
export const storedRecord = <T>(key: string) => ({
  get(): T | undefined {
    try {
      return JSON.parse(cache.get(key))
    } catch {
      return undefined
    }
  },
  set: (record: T) => cache.set(key, JSON.stringify(record)),
  drop: () => cache.del(key),
})
