import { call } from '@/common/call'
import type { PagedList } from '@/store/services'

export interface Article {
  id: number
  cover?: string
  title: string
  author?: string
  /** How often it was read. */
  click_num?: number
}

/** The first articles of a category. */
export const getArticles = (content_cat_id: number, cat_id: number) =>
  call<{ list: PagedList<Article> }>('GET', '/api/content/', { content_cat_id, cat_id }).then(
    answer => answer.list.data,
  )
