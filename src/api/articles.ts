import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { Topic } from './posts'

export interface Article {
  id: number
  cover?: string
  title: string
  author?: string
  /** How often it was read. */
  click_num?: number
  is_selected?: number
}

/** An article with all that one reads of it. */
export interface WholeArticle extends Article {
  click_num: number
  created_at: number
  updated_at: number
  /** 1 to listen to, 2 with a film, else only to read. */
  type: number
  audio?: string
  video?: string
  /** The film, for the page with goods and comments. */
  video_path?: string
  /** HTML. Guests get none of an article that is only for users. */
  content?: string
  is_login_visible: number
  conversation?: Pick<Topic, 'conversation_name'>[]
  goodses?: ArticleGoods[]
}

export interface ArticleGoods {
  id: number
  goods_info?: { id: number; name: string; main_image: string; default_sku?: { sale_price: number } }
}

type PageOf<Item> = { list: PagedList<Item> }

/** The articles of a category, from its beginning or page by page. */
export const getCategoryPage = (content_cat_id: number | string, cat_id: number | string = '', page = 1) =>
  call<PageOf<Article>>('GET', '/api/content/', deleteObj({ content_cat_id, cat_id, page })).then(
    ({ list = noPage() }) => list,
  )

export const getArticles = (content_cat_id: number, cat_id: number) =>
  getCategoryPage(content_cat_id, cat_id).then(({ data }) => data)

export const getContent = (id: string) =>
  call<{ data: WholeArticle }>('GET', `/api/content/${id}`).then(({ data }) => data)

/** `from` is who has spread it. */
export const getArticle = (id: string, from?: string) =>
  call<{ data: WholeArticle }>('GET', `/api/articles/${id}`, deleteObj({ from })).then(({ data }) => data)

export const getNewArticles = (page: number) =>
  call<PageOf<Article>>('GET', '/api/articles', { page, order: 'new' }).then(({ list = noPage() }) => list)

export const searchArticles = (page: number, title: string) =>
  call<PageOf<Article>>('GET', '/api/articles', deleteObj({ page, title })).then(({ list = noPage() }) => list)

// Comments

export interface ArticleComment {
  id: number
  content: string
  created_at: number
  user?: { headimg: string; username: string }
}

export const getComments = (article_id: string) =>
  call<PageOf<ArticleComment>>('GET', '/api/article/comments', { article_id }).then(({ list = noPage() }) => list.data)

/** The page says itself what went wrong. */
export const sendComment = (article_id: number, content: string) =>
  call('POST', '/api/article/comments', { article_id, content }, { isLoading: true, quiet: true })

// What one has spread

export interface ArticlePromotion {
  id: number
  article_id: number
  /** How often it was read through one's own links. */
  num: number
  article: Article
}

export const getPromotions = (page: number) =>
  call<PageOf<ArticlePromotion>>('GET', '/api/article/promotions', { page }).then(({ list = noPage() }) => ({
    ...list,
    data: list.data.filter(({ article }) => article),
  }))

export type ReaderOrder = 'read_desc' | 'read_asc' | 'new'

export interface PromotionReader {
  id: number
  /** Missing where the account is gone. */
  user?: { headimg: string; username: string; phone: string }
  /** The latest visit. */
  created_at: number
  num: number
}

export const getPromotionReaders = (article_id: string, order: ReaderOrder, page: number) =>
  call<PageOf<PromotionReader>>('GET', '/api/article/promotion/details', { article_id, order, page }).then(
    ({ list = noPage() }) => list,
  )
