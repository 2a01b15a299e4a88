import type { ShownRecord } from '@/api/posters'
import { date, toDate } from './time'

/** A weigh-in as it is handed from the list to whoever asked for one. */
export type PickedRecord = ShownRecord & {
  /** "2026年12月23日". */
  date: string
  /** "07:32". */
  time: string
  times: number
}

export const pickedRecord = (record: ShownRecord): PickedRecord => ({
  ...record,
  date: date('Y年m月d日', record.created_at),
  time: date('H:i', record.created_at),
  times: record.created_at,
})

/** The records of each day, in the order in which they came. */
export function byDay(records: PickedRecord[]) {
  const days = new Map<string, PickedRecord[]>()
  for (const record of records) days.set(record.date, [...(days.get(record.date) ?? []), record])
  return [...days]
}

/** From the first moment of a month ("2026-02") to its last second, in the phone's time. */
export function monthSpan(month: string) {
  const [year = 0, number = 1] = month.split('-').map(Number)
  return { start_time: new Date(year, number - 1, 1).getTime(), end_time: new Date(year, number, 1).getTime() - 1000 }
}

/** Ten digits are seconds, as everywhere. */
export const momentOf = (times: number | string) => toDate(times).getTime()
