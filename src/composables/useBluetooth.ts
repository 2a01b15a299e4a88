import { onBeforeUnmount, readonly, ref } from 'vue'
import { device } from '@/kit/device'
import { onShow } from '@/kit/pages'

/** Whether the phone's Bluetooth can be used, for as long as the component lives. */
export function useBluetooth() {
  const bluetooth = ref(device().bluetooth())
  onBeforeUnmount(device().watchBluetooth(state => (bluetooth.value = state)))
  // Not every phone tells an app in the background what was changed in the settings.
  onShow(() => void (bluetooth.value = device().bluetooth()))
  return readonly(bluetooth)
}
