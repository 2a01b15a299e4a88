import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import type { PagedList } from '@/store/services'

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
  call<{ data: ReviewCounts; list: PagedList<Review> }>(
    'GET',
    '/api/get/goods/comments',
    deleteObj({ goods_id, page, star_num }),
  )
