import { call } from '@/common/call'
import type { PagedList } from '@/store/services'

/** Where goods can be fetched. */
export interface PickUpPoint {
  id: number
  name: string
  detail_address: string
}

/** The point of an order, with whom to call there. */
export interface SelfMention extends PickUpPoint {
  mobile: string
  /** Its keeper, where it has one. */
  user?: { username: string }
}

export const getPickUpPoints = (group_booking_id: number) =>
  call<{ list: PagedList<PickUpPoint> }>('GET', '/api/group/booking/pick/up/addresses', { group_booking_id }).then(
    ({ list }) => list.data,
  )
