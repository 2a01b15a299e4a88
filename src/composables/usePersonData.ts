import { shallowRef, watch } from 'vue'
import { networkType } from '@/kit/network'
import { onShow } from '@/kit/pages'
import { useStore } from '@/store'
import { turns } from './latestOnly'

/**
 * What a part of a page tells of the person who is logged in; a guest has nothing yet. It is read again whenever it
 * `changes`, and `ended` runs after each load.
 */
export function usePersonData<Data extends object>(
  load: () => Promise<Data>,
  changes: () => number,
  ended: () => void,
) {
  const store = useStore()
  const summary = shallowRef<Partial<Data>>({})
  const loaded = shallowRef(false)
  /** Nothing can be said yet: an empty value doesn't mean that there is none. */
  const waiting = shallowRef(false)
  const nextTurn = turns()

  async function reload() {
    if (!store.status.is_user) return
    const isLatest = nextTurn()
    waiting.value = !loaded.value
    try {
      const answer = await load()
      // An answer without data says nothing about him either.
      if (!isLatest() || !answer) return
      summary.value = answer
      loaded.value = true
    } catch {
      // The user has been told; what was shown stays.
    } finally {
      if (isLatest()) waiting.value = false
      ended()
    }
  }

  watch(changes, reload)
  onShow(() => void (loaded.value || waiting.value || reload()))
  watch(networkType, type => {
    if (type !== 'none' && !loaded.value) void reload()
  })
  watch(
    () => store.login,
    login => {
      // What is still on its way is another person's.
      nextTurn()
      summary.value = {}
      loaded.value = false
      waiting.value = false
      if (login) void reload()
    },
    { immediate: true },
  )

  return { summary, loaded, waiting, reload }
}
