import { call, LONGEST_READ } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'

/** "#" and its name; posts and stories have topics of their own. */
export interface Topic {
  id: number
  conversation_name: string
}

/** What everybody's liked and shared things have in common. */
export interface Liked {
  id: number
  is_my_like: number
  like_num: number
  share_num?: number
}

export interface Post extends Liked {
  user_id: number
  username: string
  headimg: string
  title: string
  content: string
  /** One to nine. */
  image: { upload_id: number; path: string }[]
  /** Of the post alone, not in lists. */
  conversation?: Topic[]
  created_at: number
  /** Whether it is one's own. */
  is_user: number
  share_num: number
  /** It stands for an entry of the photo vote. */
  is_rir_activity: number
  rir_activity_id: number
  is_open_customer_report?: number
  is_open_content_block?: number
}

/** An article, a post or an entry of the photo vote, as the home's two columns show them. */
export interface FeedItem extends Omit<Liked, 'id'> {
  /** 1 article, 2 post, 3 entry of the photo vote. */
  type: number
  title: string
  cover: string
  username?: string
  headimg?: string
  /** How often an article was read. */
  click_num?: number
  article_id?: number
  circle_article_id?: number
  circle_article?: { id: number; user_id: number }
  rir_activity_id?: number
}

/** Where the one vote stands that everybody has. */
export interface VoteState {
  is_like_other_user: number
  /** Its holder. */
  like_name: string
  user_id: number | ''
}

type PageOf<Item> = { list: PagedList<Item>; data?: Partial<VoteState> }

const whole = (post: Post) => completed(post, { image: [] })

/** `user_id` 0 asks for one's own. */
export const getPosts = (page: number, user_id?: number | string) =>
  call<PageOf<Post>>('GET', '/api/circle/article/list', deleteObj({ page, user_id })).then(
    ({ list = noPage(), data }) => ({ list: { ...list, data: list.data.map(whole) }, data }),
  )

export interface FeedChoice {
  title?: string
  /** 2 the latest, 1 the hottest. */
  scene?: number
  conversation_id?: string
}

export const getFeed = (page: number, choice: FeedChoice) =>
  call<PageOf<FeedItem>>('GET', '/api/circle/article', deleteObj({ page, ...choice }))

export const getPost = (id: string) =>
  call<{ data?: Post; list?: Post[] }>('GET', '/api/circle/article/show', { page: 1, id }).then(
    ({ data, list = [] }) => data && { data: whole(data), list: list.map(whole) },
  )

/** `type` 1 those of posts, 2 those of stories. */
export const getTopics = (type: number) =>
  call<{ list: Topic[] }>('GET', '/api/circle/conversation/list', { type, is_list: 1 }).then(({ list = [] }) => list)

export interface PostDraft {
  is_draft: number
  id: number
  title: string
  content: string
  image: { upload_id: number; path: string }[]
  conversation_ids: { id: number }[]
}

export const getPostDraft = () =>
  call<{ data?: PostDraft }>('GET', '/api/circle/article/draft').then(({ data }) =>
    data?.is_draft ? completed(data, { title: '', content: '', image: [], conversation_ids: [] }) : undefined,
  )

export interface PostForm {
  title: string
  content: string
  /** 1 keeps it as the draft. */
  draft: number
  conversation_id: string
  image: { id: number }[]
}

/** The form says itself what went wrong. */
export const savePost = (form: PostForm) =>
  call('POST', '/api/circle/article/store', deleteObj({ ...form }), { isLoading: true, quiet: true })

// Posts and stories alike

export type ContentKind = 'post' | 'story'
/** What people like: also what the house publishes. */
export type LikedKind = ContentKind | 'recipe'

const PATHS = { post: '/api/circle/article', story: '/api/fat/article', recipe: '/api/scale/recipe' }
/** What reports and blocks call them. */
const TYPES = { post: 1, story: 2 } as const

/** Likes it, or takes the like back. */
export const toggleLike = (kind: LikedKind, id: number) =>
  call('POST', `${PATHS[kind]}/like`, { id }, { isLoading: true, timeout: LONGEST_READ })

export const countShare = (kind: ContentKind, id: number) =>
  call('POST', `${PATHS[kind]}/share`, { id }, { isLoading: true, reads: true })

export const deleteContent = (kind: ContentKind, id: number, quiet = false) =>
  call('POST', `${PATHS[kind]}/del`, { id }, { isLoading: !quiet, quiet })

export const reportContent = (kind: ContentKind, id: number) =>
  call('POST', '/api/customer-report', { id, type: TYPES[kind] }, { isLoading: true })

export const contentType = (kind: ContentKind) => TYPES[kind]
