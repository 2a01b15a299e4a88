import { hideToast } from '@/kit/feedback'

/**
 * Waits until something is deleted or cancelled. After a failure it may be gone all the same, by this call or an earlier
 * one whose answer got lost: `isThere` reads again, and what isn't there any more is done.
 */
export async function removal(sent: Promise<unknown>, isThere: () => Promise<boolean>) {
  try {
    await sent
  } catch (reason) {
    if (await isThere().catch(() => true)) throw reason
    // The user has read of a failure that is none.
    hideToast()
  }
}
