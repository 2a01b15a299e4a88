import { call, LONGEST_READ } from '@/common/call'
import { completed } from '@/common/records'

/** A seasonal sale, as it announces itself. */
export interface SeasonEvent {
  is_show: number
  popup_path: string
  /** The app's route that the announcement leads to. */
  jump_path: string
  jump_page_path: string
}

export const getSeasonEvent = (quiet = false) =>
  call<{ data: SeasonEvent }>('GET', '/api/double/eleven/popup/status', {}, { quiet }).then(({ data }) => data)

/** A flash sale with its goods. Prices in fen, times in ms. */
export interface Spike {
  id: number
  name: string
  image: string
  /** 1 running, 2 not yet, any other over. */
  status: number
  start_time: number
  end_time: number
  seckill_notice: { headimg: string; username: string }[]
  seckill_goods: {
    goods_id: number
    cover: string
    name: string
    goods: { tag_text?: string[] }
    seckill_skus: { sale_price: number }[]
  }[]
}

export const getSpike = (id: string) =>
  call<{ data: Spike }>('GET', `/api/seckills/${encodeURIComponent(id)}`).then(
    ({ data }) =>
      data && {
        ...completed(data, { seckill_notice: [] }),
        seckill_goods: (data.seckill_goods ?? []).map(entry => completed(entry, { goods: {}, seckill_skus: [] })),
      },
  )

export const getSpikeBuyers = (id: number) =>
  call<{ data?: { count?: number } }>('GET', `/api/shop/seckill/order/info/${id}`).then(({ data }) => data?.count ?? 0)

interface Referred {
  id: number
  source_user_headimg: string
  source_user_name: string
  created_at: number
}

/** What was sent in waits (0), counts (1) or was refused (2). */
interface Reviewed {
  id: number
  status: number
}

export interface Salon extends Reviewed {
  selfie_path: string
  site_photos_one_path: string
  site_photos_tow_path: string
  join_num: number
  address: string
}

/** Four tasks with a card each: how many there are to do, how many are done, and what counts. */
export interface Holiday {
  activit: { id: number } & Record<`${HolidayTask}_num`, number>
  activit_user: Record<`${HolidayTask}_complete_num`, number> & {
    eat: Referred[]
    drink: Referred[]
    play: Salon[]
    happy: (Reviewed & { image_path: string })[]
  }
}

export type HolidayTask = 'eat' | 'drink' | 'play' | 'happy'

const NOTHING_DONE = { eat: [], drink: [], play: [], happy: [] }

export const getHoliday = () =>
  call<{ data: Holiday }>('GET', '/api/guoqing/activitys').then(({ data }) =>
    data?.activit ? { ...data, activit_user: { ...NOTHING_DONE, ...data.activit_user } } : undefined,
  )

export interface SalonForm {
  activity_id: string
  join_num: string
  address: string
  /** Upload ids. */
  selfie_path: number
  site_photos_one_path: number
  site_photos_tow_path: number
}

export interface HappyPost {
  activity_id: string
  /** An upload's id. */
  image_path: number
}

/** The same photos again are the same report. */
const report = (what: string, form: SalonForm | HappyPost) =>
  call('POST', `/api/guoqing/activity/${what}`, form, { isLoading: true, timeout: LONGEST_READ })

export const reportSalon = (form: SalonForm) => report('addplay', form)

export const reportPost = (form: HappyPost) => report('addhappy', form)
