import type { OrderOrAddress } from '@/api/packages'
import { payRoute } from '@/api/payments'
import { openPage } from '@/kit/pages'
import type { useDelivery } from '@/components/addresses/useDelivery'
import { useHere } from '@/composables/useHere'
import { saysNo } from '@/rules/answers'
import { useOrderOnce, type OrderOnce } from './useOrderOnce'

/** Creates an order and opens the page that pays it over this one, unless nothing can be sent to its address. */
export function useSentOrder({ correct }: Pick<ReturnType<typeof useDelivery>, 'correct'>, options: OrderOnce) {
  const here = useHere()
  return useOrderOnce<OrderOrAddress>(async created => {
    await here()
    if (created.is_verify_address) return correct(created.verify_address_msg)
    const type = options.type?.()
    if (saysNo(created.need_pay)) return openPage(`/order/list?type=${type ?? ''}`)
    return openPage(payRoute({ order_id: created.order_id, type, refresh: true }))
  }, options)
}
