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
