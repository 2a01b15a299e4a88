import { call } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { ShopOrder } from './orders'

export interface Review {
  headimg: string
  username: string
  /** 1 to 5. */
  star_num: number
  /** Milliseconds. */
  created_at: number
  comment: string
  imgs: string[]
  /** Which size or colour was bought. */
  goods_sku_name: string
}

/** How many reviews there are of each kind, and the share of good ones in percent. */
export interface ReviewCounts {
  satisfaction_comment_num: number
  comment_num: number
  satisfaction_num: number
  medium_comments_num: number
  bad_comments_num: number
  img_comment_num: number
}

/** `star_num`: 1 good ones, 2 medium, 3 bad, 4 with pictures, absent all. */
export const getReviews = (goods_id: number | string, page: number, star_num?: number) =>
  call<{ data?: Partial<ReviewCounts>; list?: PagedList<Review> }>(
    'GET',
    '/api/get/goods/comments',
    deleteObj({ goods_id, page, star_num }),
  ).then(({ data = {}, list = noPage() }) => ({
    data,
    list: { ...list, data: list.data.map(review => completed(review, { imgs: [] })) },
  }))

/** The lines of an order that still wait for a review. */
export const getUnreviewedGoods = (order_id: string) =>
  call<{ data?: ShopOrder['order_goods'] }>('GET', '/api/get/uncomment/goods', { order_id }).then(
    ({ data = [] }) => data,
  )

export interface NewReview {
  order_id: string
  comment: string
  goods_id: number
  sku_id: number
  goods_sku_name: string
  star_num: number
  /** The addresses of its pictures, joined by commas. */
  img: string
}

export const sendReview = (review: NewReview) => call('POST', '/api/shop/comments', deleteObj({ ...review }))
