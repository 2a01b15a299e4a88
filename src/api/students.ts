/*
 * Fetches a coach's page, the people he looks after and the stories around him, each by a single
 * GET. Callers get the unwrapped coach or one page of rows, never the whole answer. A list that is
 * missing from the answer becomes `noPage()`, so paging code needs no check of its own.
 */
import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { Coach } from './coaches'
import type { Story } from './stories'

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

/**
 * The id is encoded to stay one path segment: "a/b" is sent as "a%2Fb". An answer without `data`
 * gives undefined, whatever the type says.
 */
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

/**
 * With `{}` as sorting, only `others`, `page` and `user_id` are passed on. The default covers an
 * undefined list, not a null one.
 */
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
