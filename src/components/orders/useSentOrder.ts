import type { OrderOrAddress } from '@/api/packages'
import { payRoute } from '@/api/payments'
import { openPage } from '@/kit/pages'
import type { useDelivery } from '@/components/addresses/useDelivery'
import { useHere } from '@/composables/useHere'
import { useOrderOnce, type OrderOnce } from './useOrderOnce'

/** Creates an order and opens the page that pays it over this one, unless nothing can be sent to its address. */
export function useSentOrder(
  { address, correct }: Pick<ReturnType<typeof useDelivery>, 'address' | 'correct'>,
  goods: OrderOnce['goods'],
  type?: OrderOnce['type'],
) {
  const here = useHere()
  return useOrderOnce<OrderOrAddress>(
    async created => {
      await here()
      if ('verify_address_msg' in created) return correct(created.verify_address_msg)
      return openPage(payRoute({ order_id: created.order_id, type: type?.(), refresh: true }))
    },
    { address, goods, type, idOf: created => ('order_id' in created ? created.order_id : undefined) },
  )
}
