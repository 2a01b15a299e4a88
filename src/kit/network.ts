import { ref } from 'vue'

export type NetworkType = 'wifi' | 'none'

// Outside a browser nobody says whether there is a network: only a clear no counts.
const online = () => (globalThis.navigator?.onLine === false ? 'none' : 'wifi')

/** "none" while the phone is offline. */
export const networkType = ref<NetworkType>(online())

if (typeof window !== 'undefined') {
  const update = () => (networkType.value = online())
  addEventListener('online', update)
  addEventListener('offline', update)
}
