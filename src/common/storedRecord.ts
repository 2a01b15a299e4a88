import { parseAnswer } from '@/rules/answers'
import { cache } from './cache'

/**
 * A record under a key of the phone's store, on its way from one page to another. Who logs in next doesn't get it; a
 * guest's is his who first reads it after a login.
 */
export const storedRecord = <T>(key: string) => {
  const ownerKey = `${key}_user_id`
  const user = () => Number(cache.get('user_id')) || 0
  return {
    get(): T | undefined {
      const owner = Number(cache.get(ownerKey))
      if (owner && owner !== user()) return undefined
      if (!owner) cache.set(ownerKey, user())
      try {
        return parseAnswer(cache.get(key))
      } catch {
        return undefined
      }
    },
    set(record: T) {
      cache.set(key, JSON.stringify(record))
      cache.set(ownerKey, user())
    },
    drop: () => cache.del(key),
  }
}
