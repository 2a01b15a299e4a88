/** How far the server's clock is ahead of the phone's, in ms. */
let ahead = 0

/**
 * Takes the server's time from the date of an answer. That names whole seconds, and the answer took its time: only what
 * neither explains is a difference of the clocks.
 */
export function compareClocks(date: string | undefined, sentAt: number, now = Date.now()) {
  const server = Date.parse(date ?? '')
  if (server) ahead = Math.max(0, server - now) || Math.min(0, server + 1000 - sentAt)
}

/** What the server would say the time is. */
export const serverNow = () => Date.now() + ahead
