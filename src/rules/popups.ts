import type { PopupConfig } from '@/store'

/** The pages that have popups of their own, by position. */
const PAGES = [
  'pages/index/index',
  'shop/goods',
  'bodyFat/growingGrass/detail',
  'service/dynamicCircle/detail',
  'service/losefatStory/detail',
]

/** 0 for a page without a position. */
export const popupPosition = (route: string) => PAGES.indexOf(route) + 1

const ONCE_A_DAY = 2
const ONCE = 3

export const isToday = (time: number | string | undefined, now: number) =>
  Boolean(time) && new Date(Number(time)).toDateString() === new Date(now).toDateString()

/** Whether a popup may be shown now: within its window, and not more often than it is meant to. */
export function isDue(popup: PopupConfig, now: number) {
  if (now < popup.expiration_start_time || now > popup.expiration_end_time) return false
  if (popup.condition === ONCE) return !popup.is_popup
  return popup.condition !== ONCE_A_DAY || !isToday(popup.popup_time, now)
}
