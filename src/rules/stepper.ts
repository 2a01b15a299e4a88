export interface Limits {
  min?: number
  max?: number
}

/** Absent means without an upper limit; 0 is a limit like any other. */
export const isFull = (value: number, { max }: Limits) => max !== undefined && value >= max

export const held = (value: number, { min = 0, max = Infinity }: Limits) => Math.max(min, Math.min(max, value))

/** What a typed text means: rounded up, within the limits; nothing readable leaves the value as it was. */
export function typedNumber(text: string, value: number, limits: Limits) {
  const typed = Math.ceil(Number(text))
  return text.trim() && Number.isFinite(typed) ? held(typed, limits) : value
}
