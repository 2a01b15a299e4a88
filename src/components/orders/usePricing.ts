import { computed, onBeforeUnmount, ref } from 'vue'
import { alert } from '@/common/alert'
import { isFinal } from '@/common/call'
import { backPage } from '@/kit/pages'
import type { ApiResponse } from '@/store/services'
import { turns } from '@/composables/turns'
import { useHere } from '@/composables/useHere'
import { useLoad } from '@/composables/useLoad'

interface Options<Priced> {
  /** Takes over what comes along with the first price. */
  fill?: (priced: Priced) => void
  /** What can't be had leaves nothing to see: once the reason has been read, the page closes. */
  closes?: boolean
  /** What stands in the way of a change, such as a coupon, may leave the choice: then the price is asked for again. */
  makeRoom?: () => Promise<boolean>
}

const QUIET_MILLISECONDS = 500

/**
 * What an order costs. The server says so, again after every change of the `choice` (numbers, a coupon) and after every
 * return to the page, from the address book for instance. A change that it refuses is taken back, of the fields that the
 * choice had before.
 */
export function usePricing<Choice extends object, Priced>(
  choice: Choice,
  ask: () => Promise<Priced>,
  { fill, closes, makeRoom }: Options<Priced> = {},
) {
  const here = useHere()
  const nextTurn = turns()
  /** Whether the price that is seen belongs to what would be ordered now. */
  const isCurrent = ref(false)
  /** What the last price belongs to. */
  let accepted: Choice | undefined
  let isRefused = false
  let timer: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => clearTimeout(timer))

  async function price(): Promise<Priced> {
    const isLatest = nextTurn()
    clearTimeout(timer)
    isCurrent.value = isRefused = false
    const wanted = { ...choice }
    try {
      const priced = await ask()
      if (isLatest()) {
        accepted = wanted
        isCurrent.value = true
      }
      return priced
    } catch (reason) {
      // What was changed meanwhile has an answer of its own.
      if (!isFinal(reason) || !isLatest()) throw reason
      if (await makeRoom?.().catch(() => false)) return price()
      const { error_msg } = reason as ApiResponse
      const last = accepted
      const changed = last && (Object.keys(last) as (keyof Choice)[]).filter(field => last[field] !== wanted[field])
      if (changed?.length || closes) {
        await here()
        await alert.info({ title: '温馨提示', content: error_msg })
        // With nothing to see yet, the page itself says why.
      } else if (priced.value) alert.error(error_msg)
      if (last && changed?.length) {
        for (const field of changed) choice[field] = last[field]
        return price()
      }
      isRefused = true
      if (closes) await backPage().catch(() => undefined)
      throw reason
    }
  }

  const { data: priced, error, loading, reload } = useLoad(price, { everyShow: true, fill })

  return {
    priced,
    error,
    isCurrent,
    /** The price of what would be ordered now is on its way. */
    isPricing: computed(() => loading.value && !isCurrent.value),
    reload,
    /** For what is changed as fast as one taps. */
    reloadSoon() {
      isCurrent.value = false
      clearTimeout(timer)
      timer = setTimeout(reload, QUIET_MILLISECONDS)
    },
    /** Before paying: the price of what would be ordered now. Without one the buyer has been told. */
    async settled() {
      if (!isCurrent.value) await reload()
      if (isCurrent.value) return priced.value
      if (!isRefused) alert.message('价格没有更新，请检查网络后再试')
      return undefined
    },
  }
}
