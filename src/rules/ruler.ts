export interface Ruler {
  scrollStart: number
  scrollEnd: number
}

/** The value under the mark when the ruler was moved by an offset; never one beyond its ends. */
export const valueAt = (offset: number, pitch: number, { scrollStart, scrollEnd }: Ruler) =>
  Math.max(scrollStart, Math.min(scrollEnd, scrollStart + Math.round(offset / pitch)))
