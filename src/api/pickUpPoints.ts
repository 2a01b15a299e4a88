import { call } from '@/common/call'
import { noPage, type PagedList } from '@/store/services'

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

/** Those of a group's booking, or those of the shop. */
export const getPickUpPoints = (group_booking_id?: number) =>
  call<{ list: PagedList<PickUpPoint> }>(
    'GET',
    group_booking_id ? '/api/group/booking/pick/up/addresses' : '/api/shop/pick/up',
    group_booking_id ? { group_booking_id } : {},
  ).then(({ list = noPage() }) => list.data)
