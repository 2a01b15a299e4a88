import { call } from '@/common/call'

export interface Advert {
  cover: string
  /** A route of the app with its query. */
  url: string
}

const hasPicture = ({ cover }: { cover: string }) => Boolean(cover)

/** The banners of one place in the app, "app_find" for instance. */
export const getAdverts = (code: string) =>
  call<{ list?: Advert[] }>('GET', '/api/scale/ads/advertisement', { code }).then(({ list = [] }) =>
    list.filter(hasPicture),
  )

export interface ActivityAdvert {
  cover: string
  link: string
  /** The member levels that it is meant for. */
  limit_level: number[] | string
  is_first_order_show: number
}

export const getActivityAdverts = () =>
  call<{ list?: { data: ActivityAdvert[] } }>('GET', '/api/activity/ads').then(({ list }) =>
    (list?.data ?? []).filter(hasPicture),
  )
