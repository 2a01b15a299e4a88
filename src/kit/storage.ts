// The app's keys carry a prefix, so that clearing them leaves alone what others keep in the same browser.
const PREFIX = 'molvi.'

/** What outlives a run. A key that was never written reads as empty text. */
export const storage = {
  get(key: string): any {
    const text = localStorage.getItem(PREFIX + key)
    return text === null ? '' : JSON.parse(text)
  },
  set(key: string, value: unknown) {
    localStorage.setItem(PREFIX + key, JSON.stringify(value ?? ''))
  },
  remove(key: string) {
    localStorage.removeItem(PREFIX + key)
  },
  clear() {
    for (const key of Object.keys(localStorage)) if (key.startsWith(PREFIX)) localStorage.removeItem(key)
  },
}
