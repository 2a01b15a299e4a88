import type { OrderOrAddress } from '@/api/packages'
import { payRoute } from '@/api/payments'
import { openPage } from '@/kit/pages'
import { useCreateOnce } from '@/composables/useCreateOnce'
import { useHere } from '@/composables/useHere'

/** Creates an order and opens the page that pays it over this one, unless nothing can be sent to its address. */
export function useSentOrder(correctAddress: (reason: string) => unknown, type?: () => number | undefined) {
  const here = useHere()
  return useCreateOnce<OrderOrAddress>(async created => {
    await here()
    if ('verify_address_msg' in created) return correctAddress(created.verify_address_msg)
    return openPage(payRoute({ order_id: created.order_id, type: type?.(), refresh: true }))
  })
}
