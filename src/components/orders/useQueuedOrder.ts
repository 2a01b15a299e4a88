import { onBeforeUnmount } from 'vue'
import { getQueuedOrder } from '@/api/orders'
import { alert } from '@/common/alert'
import { pause } from '@/kit/pause'
import { useHere } from '@/composables/useHere'

const PAUSE = 2000

/** Waits in line until an order exists; gives nothing when all was sold before. While the page is covered it rests. */
export function useQueuedOrder() {
  const here = useHere()
  let isWaiting = false

  function endWait() {
    isWaiting = false
    alert.closeLoading()
  }

  onBeforeUnmount(() => {
    if (!isWaiting) return
    endWait()
    alert.message('还在排队下单，请稍后到订单列表查看')
  })

  return async (order_sn: string) => {
    isWaiting = true
    alert.loading('排队下单中...')
    try {
      for (;;) {
        await here()
        const order_id = await getQueuedOrder(order_sn)
        if (order_id === -1) return undefined
        if (order_id) return order_id
        await pause(PAUSE)
      }
    } finally {
      if (isWaiting) endWait()
    }
  }
}
