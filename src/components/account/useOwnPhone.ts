import { ref } from 'vue'
import { getBoundPhone } from '@/api/identity'

/** The phone that the account has. The one that a page was opened with may have been changed since. */
export function useOwnPhone(named = '') {
  const phone = ref(named)
  getBoundPhone().then(
    bound => {
      if (bound && phone.value === named) phone.value = bound
    },
    () => undefined,
  )
  return phone
}
