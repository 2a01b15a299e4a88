import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { Story } from './stories'

/** A body-fat coach, called supervisor in some places. */
export interface Coach {
  id: number
  username: string
  headimg?: string
  /** By which he is named as somebody's supervisor. */
  phone?: string
  province?: string
  city?: string
  /** Pictures of his badges. */
  badge?: { style: string }[]
  less_weight_name?: string
  help_user_num?: number
  /** Fat and weight that his students have lost, in kg. One's own coach has the weight in both. */
  help_less_fat?: number
  help_less_weight?: number
  /** Stars for his service. */
  coach_star?: number
  /** His grade, 1 to 5. */
  star_num?: number
}

/** The user's own coach; nothing when he has none. */
export const getMyCoach = () =>
  call<{ data?: Coach }>('GET', '/api/scale/coach/one/coach/1', { my_coach: 1 }).then(answer => answer.data)

export interface CoachRecommendation {
  list?: Coach[]
  data?: { is_open_recommend_coach_list?: number }
}

export const getRecommendedCoaches = () => call<CoachRecommendation>('GET', '/api/scale/coach/coach')

/** Somebody whom a coach looks after; weights in kg. */
export interface Student {
  id: number
  username: string
  headimg: string
  record_time: number
  less_weight: number
  less_fat: number
  less_fatratio: number
}

export interface CoachPage extends Coach {
  is_nutritionist?: number
  synopsis?: string
}

export const getCoach = (id: string) =>
  call<{ data: CoachPage }>('GET', `/api/scale/coach/one/coach/${encodeURIComponent(id)}`).then(({ data }) => data)

/** `type`: 1 today, 2 five days, 3 fifteen. */
export const getStudentRanks = (user_id: string, type: number, page: number) =>
  call<{ list: PagedList<Student> }>('GET', '/api/scale/student/ranks', {
    type,
    page,
    user_id,
    sort_type: 1,
    is_desc: 1,
  }).then(({ list = noPage() }) => list)

/** Both or neither. */
export interface Sorting {
  sort_type?: string
  is_desc?: 0 | 1
}

export const getStudents = (user_id: string, page: number, sorting: Sorting) =>
  call<{ list: PagedList<Student> }>('GET', '/api/scale/students', { others: 1, page, user_id, ...sorting }).then(
    ({ list = noPage() }) => list,
  )

/** Of the coach himself, or of those whom he looks after. */
export const getCoachStories = (
  writer: { user_id: string } | { coach_user_id: string },
  page: number,
  sorting: Sorting,
) =>
  call<{ list: PagedList<Story> }>(
    'GET',
    '/api/fat/article/list',
    deleteObj({ others: 1, page, ...writer, ...sorting }),
  ).then(({ list = noPage() }) => list)
