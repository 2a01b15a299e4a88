import { storage } from '@/kit/storage'

function safely<T>(action: () => T): T | undefined {
  try {
    return action()
  } catch {
    // A full or forbidden store must not stop the screen that writes to it.
    return undefined
  }
}

/** What the phone keeps between runs. Nothing here ever throws. */
export const cache = {
  get: (key: string) => safely(() => storage.get(key)),
  set: (key: string, value: unknown) => safely(() => storage.set(key, value)),
  del: (key: string) => safely(() => storage.remove(key)),
  /** Clears everything but the theme, which survives a logout. */
  delAll: () =>
    safely(() => {
      const theme = storage.get('theme-info')
      storage.clear()
      if (theme) storage.set('theme-info', theme)
    }),
}
