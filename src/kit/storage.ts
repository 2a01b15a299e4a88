// The app's keys carry a prefix, so that clearing them leaves alone what others keep in the same browser.
const PREFIX = 'molvi.'

/**
 * What the browser's store didn't take, since it is forbidden or full. It holds for this run, and comes before what the
 * store still has; nothing stands for a key that couldn't be removed there.
 */
const memory = new Map<string, string | undefined>()

/** Nothing of the store's own troubles reaches the app. */
function attempt<T>(action: (store: Storage) => T, otherwise: () => T) {
  try {
    // A browser may refuse even to name it.
    return action(localStorage)
  } catch {
    return otherwise()
  }
}

/** What outlives a run. A key that was never written reads as empty text. */
export const storage = {
  get(key: string): any {
    const text = memory.has(key)
      ? memory.get(key)
      : attempt(
          store => store.getItem(PREFIX + key),
          () => null,
        )
    return text ? JSON.parse(text) : ''
  },
  set(key: string, value: unknown) {
    const text = JSON.stringify(value ?? '')
    attempt(
      store => {
        store.setItem(PREFIX + key, text)
        memory.delete(key)
      },
      () => void memory.set(key, text),
    )
  },
  remove(key: string) {
    memory.delete(key)
    attempt(
      store => store.removeItem(PREFIX + key),
      () => void memory.set(key, undefined),
    )
  },
  /** The keys that begin like this. */
  keys(begin: string): string[] {
    const stored = attempt(Object.keys, () => [])
    return [
      ...new Set([
        ...stored.filter(key => key.startsWith(PREFIX)).map(key => key.slice(PREFIX.length)),
        ...memory.keys(),
      ]),
    ].filter(key => key.startsWith(begin))
  },
  clear() {
    memory.clear()
    attempt(
      store => {
        for (const key of Object.keys(store)) if (key.startsWith(PREFIX)) store.removeItem(key)
      },
      () => undefined,
    )
  },
}
