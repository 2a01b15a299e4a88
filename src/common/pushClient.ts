import { device } from '@/kit/device'
import { globalData } from '@/store/globalData'

/** Learns under which id the phone gets its messages; the service may not have one yet. */
export function learnPushCid() {
  if (globalData.pushCid) return
  device()
    .pushClientId()
    .then(
      id => (globalData.pushCid = id),
      error => console.error('推送标识：', error),
    )
}
