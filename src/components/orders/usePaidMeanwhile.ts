import { watch } from 'vue'
import { usePage } from '@/kit/pages'
import { useStore } from '@/store'

/** Brings a page of orders up to date where one turns out to be paid after its buyer has come back here. */
export function usePaidMeanwhile(reload: () => unknown) {
  const store = useStore()
  const { shown } = usePage()
  watch(
    () => store.isRefresh,
    isDue => {
      if (!isDue || !shown.value) return
      store.SET_REFRESH(false)
      void reload()
    },
  )
}
