import { ref } from 'vue'
import type { IdentityRecord } from '@/api/orders'
import { identityOf, type Identity } from '@/rules/orderConfirm'

/** Who gets what comes from abroad; at first as he was told with an earlier order. */
export function useIdentity() {
  const identity = ref<Identity>({ name: '', idcard: '' })
  return {
    identity,
    fill({ real_name }: { real_name?: IdentityRecord }) {
      if (real_name) identity.value = identityOf(real_name)
    },
  }
}
