export interface Ruler {
  scrollStart: number
  scrollEnd: number
  /** From one tick to the next. */
  step?: number
  /** The smallest difference that it tells. */
  precision?: number
}

/** The value under the mark when the ruler was moved by so many ticks; never one beyond its ends. */
export function valueAt(ticks: number, { scrollStart, scrollEnd, step = 1, precision = step }: Ruler) {
  const value = Math.round((scrollStart + ticks * step) / precision) * precision
  return Math.max(scrollStart, Math.min(scrollEnd, Number(value.toFixed(2))))
}

/** The values that carry a number, every tenth tick, in the part of a ruler around a value. */
export function numbersAround(value: number, { scrollStart, scrollEnd, step = 1 }: Ruler, ticksAround: number) {
  const tens = 10 * step
  const from = Math.ceil(Math.max(scrollStart, value - ticksAround * step) / tens)
  const to = Math.floor(Math.min(scrollEnd, value + ticksAround * step) / tens)
  return Array.from({ length: Math.max(0, to - from + 1) }, (_, place) => Number(((from + place) * tens).toFixed(2)))
}
