import { useDraft } from '@/composables/useDraft'
import { waitAtMost } from '@/kit/pause'
import type { Recorded } from '@/rules/payments'

/** Nobody waits longer for what only helps when nothing is heard of his money. */
const PATIENCE = 2000

/** Tells of a payment that has no record of its own, by what it leaves in a list: `find` gives the ids of its like there. */
export function useTrace(find: () => Promise<number[]>) {
  /** Nothing where the list didn't come: then nobody can tell. */
  const known = useDraft<number[] | undefined>('earlierTraces', undefined)
  return {
    /** Before the payment is sent. */
    async remember() {
      known.value = await waitAtMost(
        PATIENCE,
        find().catch(() => undefined),
      )
    },
    async look(): Promise<Recorded> {
      const { value: before } = known
      return before && (await find()).some(id => !before.includes(id)) ? 'paid' : 'none'
    },
  }
}
