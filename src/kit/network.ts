import { ref } from 'vue'

export type NetworkType = 'wifi' | 'none'

const online = () => (typeof navigator === 'undefined' || navigator.onLine ? 'wifi' : 'none')

/** "none" while the phone is offline. */
export const networkType = ref<NetworkType>(online())

if (typeof window !== 'undefined') {
  const update = () => (networkType.value = online())
  addEventListener('online', update)
  addEventListener('offline', update)
}
