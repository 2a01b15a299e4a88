import { call } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { Liked, Topic } from './posts'
import type { ScaleHistory } from './scale'

/** A reading as stories bring it along; its time has another name there. */
export type StoryReading = Partial<ScaleHistory> & { id: number; record_time?: number; times?: number }

/** What somebody has lost, and how. */
export interface Story extends Liked {
  user_id: number
  is_user: number
  username: string
  headimg: string
  label?: string[]
  title: string
  /** Of the story alone, not in lists. */
  content?: string
  /** 1 is told by one picture, 2 was made from a plan. */
  type: number
  cover?: string
  scale_fat_reduction_plan?: { id: number }
  fat_ago?: StoryReading
  fat_after?: StoryReading
  domain_reduce_fat_ago_image?: string
  domain_reduce_fat_after_image?: string
  domain_video?: string
  conversation?: Topic[]
  created_at: number
  share_num: number
  is_open_customer_report?: number
  is_open_content_block?: number
}

export interface StoryChoice {
  /** 0 asks for one's own. */
  user_id?: number | string
  title?: string
  /** 2 the latest, 1 the hottest. */
  scene?: number
  conversation_id?: string
  /** 2 where a coach looks at his student's. */
  type?: number
}

export const getStories = (page: number, choice: StoryChoice = {}) =>
  call<{ list: PagedList<Story> }>('GET', '/api/fat/article/list', deleteObj({ page, ...choice })).then(
    ({ list = noPage() }) => list,
  )

export const getStory = (id: string) =>
  call<{ data?: { data?: Story } }>('GET', '/api/fat/article/show', { page: 1, id }).then(({ data }) => data?.data)

export interface StoryDraft {
  is_draft: number
  id: number
  title: string
  content: string
  fat_ago?: StoryReading
  fat_after?: StoryReading
  reduce_fat_ago_image?: number | string
  reduce_fat_after_image?: number | string
  domain_reduce_fat_ago_image?: string
  domain_reduce_fat_after_image?: string
  video?: number | string
  domain_video?: string
  conversation_ids: { id: number }[]
}

export const getStoryDraft = () =>
  call<{ data?: StoryDraft }>('GET', '/api/fat/article/draft').then(({ data }) =>
    data?.is_draft ? completed(data, { conversation_ids: [] }) : undefined,
  )

/** The first and the last reading, where there are any. */
export const getSuggestedReadings = () =>
  call<{ data?: { first?: StoryReading; last?: StoryReading } }>('GET', '/api/fat/article/clock/default').then(
    ({ data }) => data ?? {},
  )

export interface StoryForm {
  title: string
  content: string
  /** 1 keeps it as the draft. */
  draft: number
  reduce_fat_ago_id: string
  reduce_fat_after_id: string
  /** An upload's id, or the path of a photo that a plan holds. */
  reduce_fat_ago_image?: number | string
  reduce_fat_after_image?: number | string
  video?: number | string
  conversation_id: string
}

/** The form says itself what went wrong. */
export const saveStory = (form: StoryForm) =>
  call('POST', '/api/fat/article/store', deleteObj({ ...form }), { isLoading: true, quiet: true })
