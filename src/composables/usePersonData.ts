import { computed, watch } from 'vue'
import { usePage } from '@/kit/pages'
import { useStore } from '@/store'
import { ofPerson, useLoad } from './useLoad'

/**
 * What a part of a page tells of the person who is logged in; a guest has nothing yet. It is read again with every
 * return and whenever it `changes` while it is seen, and `ended` runs after each load.
 */
export function usePersonData<Data extends object>(
  load: () => Promise<Data>,
  changes: () => number,
  ended: () => void,
) {
  const store = useStore()
  const { data, loading, outdated, reload } = useLoad(
    ofPerson(() => load().finally(ended)),
    { personal: true, everyShow: true },
  )
  const { shown } = usePage()
  watch(changes, () => void (shown.value && reload()))

  /** Another person's is gone at once. */
  const own = computed(() => (outdated.value ? undefined : data.value) ?? undefined)
  const loaded = computed(() => Boolean(own.value))
  return {
    summary: computed((): Partial<Data> => own.value ?? {}),
    loaded,
    /** Nothing can be said yet: an empty value doesn't mean that there is none. */
    waiting: computed(() => loading.value && !loaded.value && Boolean(store.status.is_user)),
    reload,
  }
}
