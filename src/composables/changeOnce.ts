import { isFinal } from '@/common/call'

/** What was changed without an answer: it may have arrived or not. */
const doubtful = new Set<string>()

/** The server is asked first, too, about what the screen may show wrongly. */
export const doubt = (key: string) => void doubtful.add(key)

/**
 * Changes on the server what a second call would change back. After a lost answer the server is asked first how it
 * stands, and what has arrived isn't sent again.
 */
export async function changeOnce<State>(
  key: string,
  wanted: State,
  read: () => Promise<State | undefined>,
  send: () => Promise<unknown>,
) {
  try {
    if (!doubtful.has(key) || (await read()) !== wanted) await send()
    doubtful.delete(key)
  } catch (reason) {
    if (!isFinal(reason)) doubtful.add(key)
    throw reason
  }
}
