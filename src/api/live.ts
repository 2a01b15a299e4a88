import { call } from '@/common/call'
import { noPage, type PagedList } from '@/store/services'

export interface LiveRoom {
  id: number
  name: string
  cover_img: string
  live_status: number
  /** In seconds. */
  start_time: number
  /** On the messaging platform. */
  room_id: number
  /** What it is about; where that is empty the second text stands. */
  particulars: string
  live_fixed_particulars: string
}

export const getLiveRooms = (page: number, quiet = false) =>
  call<{ list: PagedList<LiveRoom> }>('GET', '/api/wechat/live/list', { page }, { quiet }).then(
    ({ list = noPage() }) => list,
  )

export const getLiveRoom = (id: string) =>
  call<{ data: LiveRoom }>('GET', `/api/wechat/live/show/${encodeURIComponent(id)}`).then(({ data }) => data)
