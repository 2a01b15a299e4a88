import { shallowRef, watch } from 'vue'
import type { PickUpPoint } from '@/api/pickUpPoints'
import { cache } from '@/common/cache'
import { unpackRecord } from '@/common/records'

/** Where something is fetched: at the point that was chosen last, if it is one of these, else at the first. */
export function usePickUpPoint(getPoints: () => Promise<PickUpPoint[]>) {
  const points = shallowRef<PickUpPoint[]>([])
  const pick_up_address = shallowRef<PickUpPoint>()
  watch(pick_up_address, point => point && cache.set('pick_up_address', JSON.stringify(point)))

  async function read() {
    if (points.value.length) return
    points.value = await getPoints()
    const last = unpackRecord<PickUpPoint>(cache.get('pick_up_address'))
    pick_up_address.value = points.value.find(({ id }) => id === last?.id) ?? points.value[0]
  }
  return { points, pick_up_address, read }
}
