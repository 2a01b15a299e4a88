import { call } from '@/common/call'
import type { PopupConfig } from '@/store'

/** Tells the server that a popup was seen; it answers with the list as it is now. */
export const reportPopup = (id: number) =>
  call<{ list?: PopupConfig[] }>('POST', `/api/popup/config/after/${id}`, undefined, { quiet: true }).then(
    answer => answer.list ?? [],
  )

/** What stands on the goods with a notice of their own. */
export const getGoodsNotice = () =>
  call<{ data?: { is_open?: number; content?: string } }>('GET', '/api/dravik/fixed/popup').then(
    ({ data = {} }) => data,
  )

/** Whether the advert for the goods of the season is to be shown. */
export const getGoodsAdvert = () =>
  call<{ data?: { is_show: number } }>('GET', '/api/popup/status').then(({ data }) => Boolean(data?.is_show))

/** New goods that are to be announced, and where they are. */
export const getNewGoods = () =>
  call<{ data?: { is_show: number; path: string } }>('GET', '/api/goods/popup/status').then(
    ({ data }) => data ?? { is_show: 0, path: '' },
  )
