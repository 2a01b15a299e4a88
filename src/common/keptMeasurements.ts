import type { Page } from '@/kit/pages'
import type { ScaleModel, ScaleReading } from '@/kit/scale'
import type { ScaleRecord } from '@/rules/bodyData'
import { cache } from './cache'

/** A weigh-in as the phone keeps it until the server has it. */
export interface Measurement {
  /** When it was taken, by the server's clock. */
  id: number
  /** 0: nobody's yet. */
  user_id: number
  reading: ScaleReading
  deviceModel?: ScaleModel
  /** What the scale maker's service made of it. */
  record?: ScaleRecord
  /** When it was last sent. */
  sentAt?: number
  /** When its person took it for that day's, since its own had passed. */
  movedAt?: number
}

export const MEASUREMENTS = 'measurements'

/** The earliest first. */
export const keptMeasurements = (): Measurement[] => cache.get(MEASUREMENTS) || []

export const setMeasurements = (measurements: Measurement[]) => cache.set(MEASUREMENTS, measurements)

const RESULT_PAGE = 'health/fat-scale/parse-data/parse-data'

/** Those that are nobody's go to who logs in on the result page of one, also where a restart hasn't drawn it again yet. */
export function claimOnPages(pages: readonly Page[], user_id?: number) {
  const isOnPage = ({ id }: Measurement) =>
    pages.some(({ route, query }) => route === RESULT_PAGE && Number(query.id) === id)
  const kept = keptMeasurements()
  if (!user_id || !kept.some(one => !one.user_id && isOnPage(one))) return
  setMeasurements(kept.map(one => (one.user_id ? one : { ...one, user_id })))
}
