import { getBodySummary } from '@/api/scale'
import { usePersonData } from '@/mixin/usePersonData'
import { useStore } from '@/store'

/** The body summary of the person who is logged in; it is read again whenever his body data changed. */
export function useBodySummary() {
  const store = useStore()
  return usePersonData(
    getBodySummary,
    () => store.bodyChanges,
    () => store.changeBodyData(false),
  )
}
