import type { MeasurementReport } from '@/api/scaleReport'
import { kg2Jin } from '@/mixin/filters'

/** What to gain or lose, in jin. Who is too light would take a bare figure for what he is to lose. */
export function controlInJin({ best_weight, weight }: MeasurementReport, kg?: number) {
  const isToGain = Number(kg) > 0 && Number(best_weight) > Number(weight?.value)
  return `${isToGain ? '+' : ''}${kg2Jin(kg)}`
}
