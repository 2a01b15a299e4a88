import { call } from '@/common/call'
import type { User } from '@/store'
import { noPage, type PagedList } from '@/store/services'
import type { ScaleHistory } from './scale'

export interface Comparison {
  scale_first?: ScaleHistory
  scale_last?: ScaleHistory
  /** In kg, as the two that follow. */
  lose_weight?: number
  fat_loss?: number
  goal_weight?: number
  /** Days from the first reading to the latest. */
  unavailable?: number
}

/** Unlike the quiet question of the start it is refused to a guest, who then reads why. */
export const getMember = () => call<{ data: User }>('GET', '/api/users').then(answer => answer.data)

export const getComparison = () =>
  call<{ data?: Comparison }>('GET', '/api/scale/compare/data').then(answer => answer.data ?? {})

/** Both ends in milliseconds. */
export interface Span {
  start_time: number
  end_time: number
}

/** Newest first. Somebody else's readings are only for his coach. */
export const getReadings = (page: number, choice: Partial<Span> & { user_id?: string } = {}, quiet = false) =>
  call<{ list: PagedList<ScaleHistory> }>(
    'GET',
    '/api/scale/history/data',
    { page, ...choice },
    { isLoading: !quiet, quiet },
  ).then(({ list = noPage() }) => list)

export const deleteReading = (id: number) =>
  call('DELETE', `/api/scale/history/delete/${id}`, undefined, { isLoading: true })

export type TrendValue = 'weight' | 'fat' | 'bmi'
export type TrendPoint = { record_time: number } & Partial<Record<TrendValue, number>>

export type Trend = Partial<Record<`${TrendValue}_trends`, TrendPoint[]>> & {
  count: number
  /** From the first to the last point; a rise is positive. */
  change: number
}

/** 1 weight, 2 body fat, 3 BMI: the latest so many readings, or those of a span. */
export const getTrend = (type: number, choice: { days: number } | Span) =>
  call<{ data?: Trend }>('GET', '/api/scale/history/trends', { type, ...choice }, { isLoading: true }).then(
    answer => answer.data,
  )
