import { call, LONGEST_READ } from '@/common/call'
import { noPage, type PagedList } from '@/store/services'
import type { ScaleHistory } from './scale'

export interface Contest {
  id: number
  name: string
  cover: string
  /** 2 not begun, 3 ended, 4 open to sign up, 5 running without sign-up. */
  activity_status: number
  /** 0 none, 1 waits for review, 2 accepted, 3 rejected. */
  enroll_status?: number
  /** Why it was rejected. */
  enroll_remark: string
  enroll_start_time: number
  enroll_end_time: number
  start_time: number
  end_time: number
  /** HTML, as the points to note. */
  introduce: string
  attention_notice: string
  /** 1 shows the points to note. */
  health_status: number
  example_video: string
  front_example_image: string
  side_example_image: string
}

/** What was sent with a sign-up that was rejected. */
export interface RejectedSignUp {
  user_name: string
  front_image: string
  front_upload_id: number | string
  side_image: string
  side_upload_id: number | string
  video: string
  video_upload_id: number | string
}

export type ContestRecord = Pick<ScaleHistory, 'id' | 'weight' | 'bmi' | 'fat'> & { record_time: number }

/** 1 the photo from the front, 2 from the side, 3 the film. */
export interface ContestMedia {
  type: 1 | 2 | 3
  url: string
  upload_id: number | string
}

export interface SignUpForm {
  activity_id: number | string
  user_name: string
  phone: string
  /** The weigh-in that the contest begins with. */
  scale_user_id: number
  media: ContestMedia[]
}

export interface ContestRank {
  user_id: number
  ranking: number
  headimg: string
  username: string
  /** In percent. */
  fat_loss_rate: number
  /** What was lost, in kg. */
  weight_diff: number
}

const CONTEST = '/api/scale/fat/loss/competition'

export const getContest = (id: string) =>
  call<{ data: Contest }>('GET', `${CONTEST}/activity/detail/${encodeURIComponent(id)}`).then(({ data }) => data)

export const getRejectedSignUp = (activity_id: string) =>
  call<{ data?: Partial<RejectedSignUp> }>('GET', `${CONTEST}/last/rejected/enroll/info`, { activity_id }).then(
    ({ data }) => data ?? {},
  )

export const getContestRecords = (activity_id: string, page?: number) =>
  call<{ list: ContestRecord[] }>('GET', `${CONTEST}/activity/record`, { activity_id, ...(page && { page }) }).then(
    ({ list = [] }) => list,
  )

/** The same photos and film again are the same sign-up. */
export const signUp = (form: SignUpForm) =>
  call('POST', `${CONTEST}/activity/enroll`, form, { isLoading: true, quiet: true, timeout: LONGEST_READ })

export const getContestRanking = (activity_id: string) =>
  call<{ data?: { update_time?: string; user_ranking?: ContestRank }; list?: PagedList<ContestRank> }>(
    'GET',
    `${CONTEST}/activity/rank`,
    { activity_id, page: 1 },
  ).then(({ data = {}, list = noPage() }) => ({ data, list }))
