import { call, PAYMENT, type CallOptions } from '@/common/call'
import { deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { PayAnswer, PayMethodFlags, PayRequest } from './payments'

/** Times are in milliseconds, the fee in fen. */
export interface CampRow {
  id: number
  title: string
  cover: string
  /** 1 running, 2 over, 3 not begun, 4 open for sign-up. */
  status: number
  apply_start_time: number
  apply_end_time: number
  start_time: number
  end_time: number
}

export interface Camp extends Omit<CampRow, 'cover'> {
  background_cover: string
  /** 0 sign-up not begun, 1 open, 2 closed, 3 not begun, 4 running, 5 over. */
  status: number
  fee: number
  question_id: number
  health_notice: string
  regulation: string
  attention_notice: string
  qr_code: string
  enroll_success: string
  /** 3 hides the ranking. */
  is_ranking_status: number
  /** One's own sign-up: 0 waits for its review, 1 accepted, 2 rejected. */
  health_status?: number
  reason?: string
}

export interface CampNumbers {
  activity_num?: number
  people_num?: number
}

export const getCamps = (page: number, status?: number) =>
  call<{ list: PagedList<CampRow>; data?: CampNumbers }>(
    'GET',
    '/api/scale/activity/activitys',
    deleteObj({ page, status }),
  )

export const getCamp = (id: string, options?: CallOptions) =>
  call<{ data: Camp }>('GET', `/api/scale/activity/activitys/${encodeURIComponent(id)}`, undefined, options).then(
    ({ data }) => data,
  )

/** Weights in kg, in the order of what was lost. */
export interface Ranked {
  headimg: string
  username: string
  less_fat: number
  less_fatratio: number
  less_weight: number
}

export const getCampRanking = (id: string, page: number) =>
  call<{ list: PagedList<Ranked>; data?: { total_less_weight?: number } }>(
    'GET',
    `/api/scale/activity/activity/rankings/${encodeURIComponent(id)}`,
    { page },
  )

export interface Replay {
  id: number
  title: string
  cover: string
  content: string
  questionnaire_id?: number
}

export const getReplays = (page: number, status?: number) =>
  call<{ list: PagedList<Replay> }>('GET', '/api/scale/replay', deleteObj({ page, status })).then(
    ({ list = noPage() }) => list,
  )

export const getReplay = (id: string) =>
  call<{ data: Replay }>('GET', `/api/scale/replay/${encodeURIComponent(id)}`).then(({ data }) => data)

/** The instalments depend on the camp's fee. */
export const getCampMethods = (activity_id: string) =>
  call<{ data?: { pay_methods?: PayMethodFlags } }>('GET', '/api/scale/activity/activity/paymethods', {
    device: 'miniapp',
    activity_id,
  }).then(({ data }) => data?.pay_methods ?? {})

export const payCamp = (activity_id: string, interfere_num: number, request: PayRequest) =>
  call<{ data?: PayAnswer }>(
    'POST',
    '/api/scale/activity/scale/activity/pays',
    { device: 'app', activity_id, pay_method: 1, interfere_num, ...request },
    PAYMENT,
  ).then(({ data }) => data ?? {})
