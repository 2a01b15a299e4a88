import { type CreatedOrder } from '@/api/orders'
import { payRoute } from '@/api/payments'
import { alert } from '@/common/alert'
import { chosenAddress } from '@/common/chosenAddress'
import { backPage, replacePage } from '@/kit/pages'
import { useCreateOnce } from '@/composables/useCreateOnce'
import { useHere } from '@/composables/useHere'
import { useQueuedOrder } from './useQueuedOrder'

interface Options {
  /** The order is made later: its buyer stands in line. */
  isQueued?: boolean
  tongue_diagnosis_id?: string
  /** Said of an order that is not paid now. */
  done?: string
  /** Where the order is paid, and where one finds it afterwards. */
  payPage?: (order: { order_id: number; ismain?: number }) => string
  listPage?: string
}

/** Creates an order, once, and puts the page that pays it in this one's place. */
export function useOrdering({
  isQueued,
  tongue_diagnosis_id,
  done = '操作成功',
  payPage = order => payRoute({ ...order, tongue_diagnosis_id }),
  listPage = '/order/list',
}: Options = {}) {
  const here = useHere()
  const queuedOrder = useQueuedOrder()

  /** Leaves time to read what is said last on this page. */
  async function say(text: string) {
    alert.message(text)
    await new Promise(resolve => setTimeout(resolve, 1000))
    await here()
  }

  return useCreateOnce<CreatedOrder>(async ({ main_order_id, order_id, order_sn, need_pay }) => {
    chosenAddress.drop()
    if (isQueued) {
      const queued = await queuedOrder(order_sn)
      await here()
      if (queued) return replacePage(payPage({ order_id: queued }))
      await say('来慢一步，商品已被抢购一空')
      return backPage()
    }
    await here()
    if (need_pay === false) {
      await say(done)
      return replacePage(listPage)
    }
    const order = main_order_id ? { order_id: main_order_id, ismain: 1 } : { order_id }
    return replacePage(payPage(order))
  })
}
