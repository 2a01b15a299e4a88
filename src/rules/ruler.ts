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

/** One on which a thumb would have to wipe many times from one end to the other. */
export const isLong = ({ scrollStart, scrollEnd, step = 1 }: Ruler) => (scrollEnd - scrollStart) / step > 1000

const FLICK = 0.05
const GLIDE = 800
const ROUND = 50

/**
 * Where a long ruler that was let go at a speed, in ticks a millisecond, comes to rest, in ticks from its start. After a
 * flick that is far away and a round number, since nobody looks for 497; moved slowly it stays at each value.
 */
export function restOf(ticks: number, speed: number, { scrollStart, step = 1 }: Ruler) {
  if (Math.abs(speed) < FLICK) return ticks
  const start = scrollStart / step
  const rounded = speed > 0 ? Math.ceil : Math.floor
  return rounded((start + ticks + speed * GLIDE) / ROUND) * ROUND - start
}

/** The values that carry a number, every tenth tick, in the part of a ruler around a value. */
export function numbersAround(value: number, { scrollStart, scrollEnd, step = 1 }: Ruler, ticksAround: number) {
  const tens = 10 * step
  const from = Math.ceil(Math.max(scrollStart, value - ticksAround * step) / tens)
  const to = Math.floor(Math.min(scrollEnd, value + ticksAround * step) / tens)
  return Array.from({ length: Math.max(0, to - from + 1) }, (_, place) => Number(((from + place) * tens).toFixed(2)))
}
