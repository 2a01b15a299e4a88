import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import type { Girth, girthRecord, GirthRange, GirthValues } from '@/rules/girth'
import { noPage, type PagedList } from '@/store/services'

const GIRTH = '/api/body/circumference/measurement'

export interface GirthPart {
  id: number
  /** Own parts have none. */
  code: string
  name: string
}

/** A part that the person measures, with what he measured last. */
export interface MeasuredPart extends GirthPart {
  info: Girth
  /** 1: one that the person has added himself. */
  is_customize_part: number
}

export interface SwitchedPart extends GirthPart {
  is_customize_part: number
  /** 0: the person doesn't measure it. */
  is_open: number
}

export interface GirthRecord extends GirthValues {
  id: number
  /** Milliseconds. */
  created_at: number
  /** 1 by hand, 2 with the tape. */
  type: number
}

/** With what is normal for the person. */
export type GirthDetail = GirthRecord & Partial<Record<`${GirthRange}_${'min' | 'max'}`, Girth>>

export interface Tape {
  id: number
  name: string
  bluetooth_address: string
}

/** What can be seen over time: the standard parts, and the ratio of waist and hips. */
export const getChartParts = () =>
  call<{ list: GirthPart[] }>('GET', `${GIRTH}/fixed/part/list`).then(({ list = [] }) => list)

/** 1 the latest measurements, 2 those of a month, 3 those of a year. */
export type ChartPeriod = 1 | 2 | 3

/** The newest first; each holds its value under the part's code. */
export const getGirthChart = (type: ChartPeriod, code: string) =>
  call<{ data: (Pick<GirthRecord, 'created_at'> & GirthValues)[] }>(
    'GET',
    `${GIRTH}/chart`,
    { type, code },
    { isLoading: true },
  ).then(({ data = [] }) => data)

/** The tape that the person has bound, if any. */
export const getTape = () =>
  call<{ data?: Tape | null }>('GET', `${GIRTH}/current/device`, undefined, { isLoading: true }).then(({ data }) =>
    data?.name ? data : undefined,
  )

const TAPE_VERSION = '21'

/** It takes the place of a tape that was bound before. */
export const bindTape = (tape: Pick<Tape, 'name' | 'bluetooth_address'>) =>
  call('POST', `${GIRTH}/device`, { ...tape, version: TAPE_VERSION }, { isLoading: true })

export const renameTape = (id: number, name: string) =>
  call('PUT', `${GIRTH}/device/${id}`, { name }, { isLoading: true })

export const unbindTape = (id: number) => call('DELETE', `${GIRTH}/device/${id}`)

/** In the order in which they are measured. */
export const getMeasuredParts = () =>
  call<{ list: MeasuredPart[] }>('GET', `${GIRTH}/measure/part/list`, undefined, { isLoading: true }).then(
    ({ list = [] }) => list,
  )

export const getAllParts = () =>
  call<{ list: SwitchedPart[] }>('GET', `${GIRTH}/customize/part/list`, undefined, { isLoading: true }).then(
    ({ list = [] }) => list,
  )

/** Says which standard parts are measured, or names all own parts anew. */
export const changeParts = (change: { part: { id: number; is_open: 0 | 1 }[] } | { parameter: string[] }) =>
  call('POST', `${GIRTH}/part/edit`, change, { isLoading: true })

/** Gives the record's id, or 0 where the server doesn't tell it. */
export const saveGirths = (record: ReturnType<typeof girthRecord>) =>
  call<{ data?: { id?: number } }>('POST', `${GIRTH}/record`, record, { isLoading: true }).then(
    ({ data }) => data?.id ?? 0,
  )

/** The newest first; times in milliseconds. */
export const getGirthRecords = (choice: { page: number; start_time?: number; end_time?: number }) =>
  call<{ list: PagedList<GirthRecord> }>('GET', `${GIRTH}/record`, deleteObj({ ...choice }), { isLoading: true }).then(
    ({ list = noPage() }) => list,
  )

export const getGirthRecord = (id: string) =>
  call<{ data: GirthDetail }>('GET', `${GIRTH}/record/${id}`).then(answer => answer.data)
