/*
 * Wraps the server's calls for badges, the certificate, occupations, teaching films and director
 * activities. Each function sends one request through `call` and unwraps the answer, while the two
 * that save or enroll hand back the promise of `call` as it is. Nothing is kept between calls.
 */
import { call } from '@/common/call'
import { noPage, type PagedList } from '@/store/services'

export interface HonourBadge {
  style: string
  title: string
  desc: string
  /** 0: not earned yet. */
  is_own: number
}

export interface Honoured {
  headimg: string
  username: string
  /** As it is shown. */
  age: string
  occupation_name: string
  miniapp_invite_qrcode: string
}

/**
 * A missing `data` becomes an empty object, so its fields are optional; a missing `list` gets no
 * empty page here and stays undefined.
 */
export const getHonours = (page: number) =>
  call<{ list: PagedList<HonourBadge>; data?: Partial<Honoured> }>('GET', '/api/badge/badge', { page }).then(
    ({ list, data = {} }) => ({ list, data }),
  )

export interface Certificate {
  star_num: number
  apply_coach_time: number
}

export const getCertificate = () => call<{ data: Certificate }>('GET', '/api/badge/honor/book').then(({ data }) => data)

export interface Occupation {
  id: number
  cover: string
}

export const getOccupations = () =>
  call<{ list: Occupation[] }>('GET', '/api/scale/occupation', { is_all: 1 }).then(({ list = [] }) => list)

export const saveOccupation = (occupation_ids: number) =>
  call('POST', '/api/scale/occupation', { occupation_ids }, { isLoading: true })

export interface TeachingFilm {
  name: string
  cover_url: string
  video_url: string
}

/**
 * The kind is the last part of the path: 'learn' asks `/api/scale/video/learn`. A missing list
 * becomes an empty page.
 */
export const getTeachingFilms = (kind: 'learn' | 'course', page: number) =>
  call<{ list: PagedList<TeachingFilm> }>('GET', `/api/scale/video/${kind}`, { page }).then(
    ({ list = noPage() }) => list,
  )

export interface DirectorActivity {
  id: number
  introduce: string
  /** 1 enrolled, 2 not for this user, 3 over, 4 open, 5 full. */
  button_status: number
  limit_content: string
}

/**
 * The id is text and is escaped to stay one part of the path: 'a/b' is sent as 'a%2Fb'.
 */
export const getDirectorActivity = (id: string) =>
  call<{ data: DirectorActivity }>('GET', `/api/director/activity/${encodeURIComponent(id)}`).then(({ data }) => data)

export const enroll = (id: number, place: { province: string; city: string; area: string; address?: string }) =>
  call('POST', `/api/director/activity/enroll/${id}`, place, { isLoading: true, quiet: true })
