import { watch } from 'vue'
import { DAY } from '@/rules/time'
import { isOther, pageStack, type Page } from './pages'
import { storage } from './storage'

/** What stands on a page, on the phone: the system ends the app while the camera or a payment is in front. */
interface Kept {
  /** Who wrote it, also after his login has ended; 0 nobody. */
  owner: number
  writtenAt: number
  values: Record<string, unknown>
}

const BEGIN = 'page:'
const keyOf = (page: Page) => BEGIN + page.key
const LONGEST = 3 * DAY

/** What was kept on a page that comes back after a restart. It is his who wrote it, and so is the page. */
export function keptOn(page: Page, user: number): Kept['values'] {
  const kept: Kept | '' = storage.get(keyOf(page))
  if (!kept || isOther(kept.owner, user)) return {}
  page.owner ||= kept.owner
  return kept.values
}

export function keepOn(page: Page, user: number, name: string, value: unknown) {
  // An answer may come after its page was left.
  if (!pageStack.includes(page)) return
  const values = { ...keptOn(page, user), [name]: value }
  storage.set(keyOf(page), { owner: user || page.owner, writtenAt: Date.now(), values } satisfies Kept)
}

/** Drops what has lain there for days, and what others than this user wrote. */
export function forgetKept(user = 0) {
  for (const key of storage.keys(BEGIN)) {
    const { owner, writtenAt }: Kept = storage.get(key)
    if (isOther(owner, user) || Date.now() - writtenAt > LONGEST) storage.remove(key)
  }
}

// While a start loads its first page the stack is still empty, and other tabs have pages of their own.
watch(
  () => [...pageStack],
  (pages, before) => {
    for (const page of before) if (!pages.includes(page)) storage.remove(keyOf(page))
  },
)
