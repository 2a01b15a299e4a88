import { $config } from '@/config'

/** What an empty list may say; the pictures lie in the folder `ossApi`. */
export const emptyIcons = {
  car: { icon: 'empty/car-empty.png', text: '购物车为空' },
  page: { icon: 'empty/404.png', text: '页面不存在' },
  search: { icon: 'empty/search-empty.png', text: '没有搜索结果' },
  address: { icon: 'empty/address-empty.png', text: '没有收货地址' },
  wifi: { icon: 'empty/wifi-no.png', text: '没有WiFi' },
  order: { icon: 'empty/order-empty.png', text: '订单为空' },
  coupon: { icon: 'empty/coupon-empty.png', text: '没有优惠券' },
  favor: { icon: 'empty/favor-empty.png', text: '无收藏' },
  permission: { icon: 'empty/no-permission.png', text: '无权限' },
  history: { icon: 'empty/history-empty.png', text: '无历史记录' },
  news: { icon: 'empty/news-empty.png', text: '无新闻列表' },
  list: { icon: 'empty/list-empty.png', text: '列表为空' },
  message: { icon: 'empty/message-empty.png', text: '无消息' },
  data: { icon: 'empty/data-empty.png', text: '数据为空' },
} as const

export type EmptyIcon = keyof typeof emptyIcons

/** Scenes for lists that have one of their own, in the folder `drawings`. */
export type EmptyDrawing =
  | 'addresses'
  | 'blocked'
  | 'cards'
  | 'cart'
  | 'coupons'
  | 'follows'
  | 'ledger'
  | 'messages'
  | 'orders'
  | 'points'
  | 'posts'
  | 'records'
  | 'reviews'
  | 'search'
  | 'stories'
  | 'team'
  | 'tickets'

export const emptyDrawing = (name: EmptyDrawing) => `${$config.drawings}empty-${name}.svg`
/** As wide as high, in design units. */
export const DRAWING_SIZE = 450

/** Sizes in design units. */
export const nodataPictures = {
  data: { name: 'nodata_1.png', width: 418, height: 328 },
  order: { name: 'nodata_2.png', width: 309, height: 363 },
  cart: { name: 'nodata_3.png', width: 305, height: 331 },
  message: { name: 'nodata_4.png', width: 468, height: 247 },
  footprint: { name: 'nodata_5.png', width: 382, height: 312 },
} as const

export type NodataKind = keyof typeof nodataPictures
