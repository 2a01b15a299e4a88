import type { MeasuredPart } from '@/api/girth'
import type { TapeReading } from '@/kit/tape'
import { girthOf, partKey } from './girth'

/** A part of the body while one measures part after part. */
export interface PartInTurn extends MeasuredPart {
  /** In cm; it waits to be accepted. 0: there is none. */
  newValue: number
  /** Its value was accepted during this visit. */
  isSubmit: boolean
}

/** What was accepted for it before stays when the list comes anew. */
export function inTurn(part: MeasuredPart, before: PartInTurn[] = []): PartInTurn {
  const accepted = before.find(one => one.isSubmit && partKey(one) === partKey(part))
  return { ...part, newValue: 0, isSubmit: Boolean(accepted), info: accepted?.info ?? part.info }
}

export const shownValue = ({ newValue, info }: PartInTurn) => newValue || girthOf(info)

/** The part takes what the tape says; whatever waited at another one is dropped. */
export function choosePart(parts: PartInTurn[], place: number, latest?: number) {
  for (const part of parts) part.newValue = part.isSubmit ? girthOf(part.info) : 0
  const chosen = parts[place]
  if (chosen && latest !== undefined) chosen.newValue = latest
}

/** Gives false where the part has no value, neither a new one nor an earlier one. */
export function acceptPart(part: PartInTurn) {
  if (!shownValue(part)) return false
  part.info = shownValue(part)
  part.isSubmit = true
  return true
}

/** Tapes tell tenths, but not every one sends them rounded. */
export const lengthOf = ({ distance_cm }: TapeReading) => Math.round(distance_cm * 10) / 10

/**
 * Tells a steady reading from its echoes: a tape repeats it until somebody moves the tape, and each measurement is to
 * count once.
 */
export function steadyOnce() {
  let wasSteady = false
  return ({ isStabilized = false }: TapeReading) => {
    const isNew = isStabilized && !wasSteady
    wasSteady = isStabilized
    return isNew
  }
}
