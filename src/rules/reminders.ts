import { twoDigits } from './time'

/** What a reminder rings at until its user has chosen a time. */
const USUAL = '7:00'

/** Minutes after midnight as people read them. */
export const clockText = (clock_at: number) =>
  clock_at ? `${twoDigits(Math.floor(clock_at / 60))}:${twoDigits(clock_at % 60)}` : USUAL

/** "21:05" in minutes after midnight. */
export function formatHours(text: string) {
  const [hours = 0, minutes = 0] = text.split(':').map(Number)
  return 60 * hours + minutes
}

export type PartOfDay = 'dawn' | 'day' | 'dusk' | 'night'

/** How the sky looks at that time. */
export function partOfDay(clock_at: number): PartOfDay {
  const hour = formatHours(clockText(clock_at)) / 60
  if (hour < 5 || hour >= 20) return 'night'
  if (hour < 9) return 'dawn'
  return hour < 17 ? 'day' : 'dusk'
}
