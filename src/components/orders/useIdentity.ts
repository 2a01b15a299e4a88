import { ref } from 'vue'
import type { IdentityRecord } from '@/api/orders'
import { identityOf, type Identity } from '@/rules/orderConfirm'
import { useStore } from '@/store'

/** What the server holds of the buyer, as it said itself or was told since, and the login that this belongs to. */
let known: { login: number; identity: Identity } | undefined

/**
 * Who gets what comes from abroad. At first it is what the server holds now: the price of an order that waits for its
 * money is remembered, and was asked for before that order told the server of somebody else.
 */
export function useIdentity() {
  const store = useStore()
  const identity = ref<Identity>({ name: '', idcard: '' })
  const keep = (latest: Identity) => (known = { login: store.login, identity: { ...latest } })

  return {
    identity,
    /** Takes it from a price that has just come. */
    hear<Priced extends { real_name?: IdentityRecord }>(priced: Priced) {
      if (priced.real_name) keep(identityOf(priced.real_name))
      return priced
    },
    fill() {
      if (known?.login === store.login) identity.value = { ...known.identity }
    },
    /** What is sent along with an order. */
    tell: () => keep(identity.value).identity,
  }
}
