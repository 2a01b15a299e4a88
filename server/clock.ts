import { DAY } from './frame'
import { part } from './world'

/** How many days the server's clock runs ahead, so that weeks can be tried in minutes. */
export const clock = part('clock', () => ({ days: 0 }))

type Now = typeof Date.now & { real?: Now }

export function setClock(days: number) {
  const now: Now = Date.now
  const real = now.real ?? now
  Date.now = days ? Object.assign(() => real() + days * DAY, { real }) : real
}
