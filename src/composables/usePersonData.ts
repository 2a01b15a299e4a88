import { computed, watch } from 'vue'
import { usePage } from '@/kit/pages'
import { useStore } from '@/store'
import { useLoad } from './useLoad'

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
    async () => {
      const { is_user } = store.status
      if (is_user) return load().finally(ended)
      // Until the server has said who is there, this is a failure: it is loaded again with his login.
      return is_user === undefined ? undefined : null
    },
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
