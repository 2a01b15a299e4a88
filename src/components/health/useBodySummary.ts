import { getBodySummary } from '@/api/scale'
import { useHere } from '@/composables/useHere'
import { usePersonData } from '@/composables/usePersonData'
import { useStore } from '@/store'

/** The body summary of the person who is logged in; it is read again whenever his body data changed. */
export function useBodySummary() {
  const store = useStore()
  const body = usePersonData(
    getBodySummary,
    () => store.bodyChanges,
    () => store.changeBodyData(false),
  )
  return { ...body, here: useHere() }
}
