import { computed } from 'vue'
import { getPointsName } from '@/api/personalCentre'
import { useStore } from '@/store'

let asked: Promise<void> | undefined

/** What the store calls its points; empty until the server has said so. */
export function usePointsName() {
  const store = useStore()
  if (!store.integral_name) {
    asked ??= getPointsName()
      .then(store.GET_INTEGRAL_NAME, () => undefined)
      .finally(() => (asked = undefined))
  }
  return computed(() => store.integral_name)
}
