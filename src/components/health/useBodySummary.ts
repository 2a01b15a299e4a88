import { shallowRef, watch } from 'vue'
import { getBodySummary, type HealthData } from '@/api/scale'
import { networkType } from '@/kit/network'
import { turns } from '@/mixin/latestOnly'
import { useStore } from '@/store'

/** The body summary of the person who is logged in; it is read again whenever his body data changed. */
export function useBodySummary() {
  const store = useStore()
  const summary = shallowRef<Partial<HealthData>>({})
  const loaded = shallowRef(false)
  /** Nothing can be said yet: an empty value doesn't mean that there is none. */
  const waiting = shallowRef(false)
  const nextTurn = turns()

  async function reload() {
    if (!store.status.is_user) return
    const isLatest = nextTurn()
    waiting.value = !loaded.value
    try {
      const answer = await getBodySummary()
      if (!isLatest()) return
      summary.value = answer
      loaded.value = true
    } catch {
      // The user has been told; what was shown stays.
    } finally {
      if (isLatest()) waiting.value = false
      store.changeBodyData(false)
    }
  }

  watch(() => store.bodyChanges, reload)
  watch(networkType, type => {
    if (type !== 'none' && !loaded.value) void reload()
  })
  watch(
    () => store.login,
    login => {
      // A summary that is still on its way is another person's.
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
