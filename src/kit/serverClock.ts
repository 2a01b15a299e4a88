import { dayOf } from '@/rules/time'

/** How far the server's clock is ahead of the phone's, in ms. */
let ahead = 0

let tell = () => {}
/** The first answer has come: until then only the phone's clock is known. */
export const clockIsKnown = new Promise<void>(resolve => (tell = resolve))

/**
 * Takes the server's time from the date of an answer. That names whole seconds, and the answer took its time: only what
 * neither explains is a difference of the clocks.
 */
export function compareClocks(date: string | undefined, sentAt: number, now = Date.now()) {
  const server = Date.parse(date ?? '')
  if (!server) return
  ahead = Math.max(0, server - now) || Math.min(0, server + 1000 - sentAt)
  tell()
}

/** What the server would say the time is. */
export const serverNow = () => Date.now() + ahead

/** The day on which the server records what is done now, wherever the phone is and whatever its clock says. */
export const today = () => dayOf(serverNow())
