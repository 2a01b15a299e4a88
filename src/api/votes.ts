import { call, LONGEST_READ } from '@/common/call'
import { deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'

export interface RankingEntry {
  id: number
  user_id: number
  username: string
  headimg: string
  occupation_name: string
  age: number | string
  ranking: number
  /** Its votes, which people read as its heat. */
  like_count: number
  is_like: number
  /** The photo before, and the one after. */
  first_cover: string
  last_cover: string
}

/** Where one's vote stands: with whose entry. */
interface VoteHolder {
  is_like_other_user: number
  like_other_user_name: string
}

export interface RankingInfo extends VoteHolder {
  id: number
  activity_title: string
  activity_time: string
  /** HTML. */
  activity_introduce: string
  /** 1 not begun, 2 running, 3 ended. */
  status: number
  /** Who holds the vote. */
  user_id: number | ''
}

export interface VoteEntry extends RankingEntry, VoteHolder {
  title: string
  content: string
  status: number
  like_other_user_id: number | ''
}

export interface JoinPosition {
  /** 1 may publish, 2 buys first through the link, 3 buys where distributors do. */
  jump_type: number
  jump_link: string
  is_join_activity: number
}

export interface EntryForm {
  title: string
  content: string
  /** As the upload was answered. */
  first_cover?: string
  last_cover?: string
}

const ACTIVITY = '/api/rir/activity'

export const getRanking = (choice: { page: number; page_size: number; username: string }) =>
  call<{ data: RankingInfo; list: PagedList<RankingEntry> }>(
    'GET',
    `${ACTIVITY}/ranking/list`,
    deleteObj({ period: 0, ...choice }),
  ).then(({ data = {} as RankingInfo, list = noPage() }) => ({ data, list }))

export const getJoinPosition = () =>
  call<{ data?: Partial<JoinPosition> }>('GET', `${ACTIVITY}/get/join/position`).then(
    // Who needn't buy anything first may publish.
    ({ data }): JoinPosition => ({ jump_type: 1, jump_link: '', is_join_activity: 0, ...data }),
  )

export const getEntry = (id: string) =>
  call<{ data: VoteEntry }>('GET', `${ACTIVITY}/detail/${encodeURIComponent(id)}`).then(({ data }) => data)

/** The same photos again are the same entry. */
export const publishEntry = (form: EntryForm) =>
  call('POST', `${ACTIVITY}/release/photo`, form, { isLoading: true, timeout: LONGEST_READ })

export const editEntry = (id: number, form: EntryForm) =>
  call('PUT', `${ACTIVITY}/edit/${id}`, form, { isLoading: true, timeout: LONGEST_READ })

const send = (what: string) => (activity_new_rir_ranking_id: number) =>
  call('POST', `${ACTIVITY}/${what}`, { activity_new_rir_ranking_id }, { isLoading: true, timeout: LONGEST_READ })

export const addVote = send('add/like')
export const cancelVote = send('cancel/like')
/** Takes the vote away from whoever has it. */
export const moveVote = send('add/other/user/like')
