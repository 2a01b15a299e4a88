import { checkOrder } from '@/api/orders'
import { payRoute, type PayPage } from '@/api/payments'
import { alert } from '@/common/alert'
import { cache } from '@/common/cache'
import { isFinal } from '@/common/call'
import { chosenAddress } from '@/common/chosenAddress'
import { backOrHome, replacePage } from '@/kit/pages'
import { pause } from '@/kit/pause'
import { useHere } from '@/composables/useHere'
import { saysNo } from '@/rules/answers'
import type { FoundOrder } from './findOrder'
import { useOrderOnce, type OrderOnce } from './useOrderOnce'
import { useQueuedOrder } from './useQueuedOrder'

interface Options extends OrderOnce {
  /** The order is made later: its buyer stands in line. */
  isQueued?: boolean
  /** Ordered with a group. */
  isWithGroup?: boolean
  /** It is paid only once its group has closed. */
  isPaidLater?: () => boolean
  tongue_diagnosis_id?: string
  /** Said of an order of which nothing is left to pay. */
  done?: string
  /** Where the order is paid, and where one finds it afterwards. */
  payPage?: (order: Pick<PayPage, 'order_id' | 'ismain' | 'part_id'>) => string
  listPage?: string
}

/** Creates an order, once, and puts the page that pays it in this one's place. */
export function useOrdering({
  isQueued,
  isWithGroup,
  isPaidLater = () => false,
  tongue_diagnosis_id,
  done = '操作成功',
  payPage = order => payRoute({ ...order, tongue_diagnosis_id }),
  listPage = '/order/list',
  ...options
}: Options) {
  const here = useHere()
  const queuedOrder = useQueuedOrder()

  /** Leaves time to read what is said last on this page. */
  async function say(text: string, milliseconds = 1000) {
    alert.message(text)
    await pause(milliseconds)
    await here()
  }

  async function goOn({ main_order_id, order_id, order_sn, need_pay, isPaidInList }: FoundOrder) {
    if (isQueued && order_sn) {
      const queued = await queuedOrder(order_sn)
      await here()
      if (queued) return replacePage(payPage({ order_id: queued }))
      await say('来慢一步，商品已被抢购一空')
      return backOrHome()
    }
    await here()
    if (isPaidLater()) {
      // No pay page follows that would show whether the order is there. Without an answer its creation counts.
      await checkOrder(order_id).catch(reason => {
        if (isFinal(reason)) throw reason
      })
      await say('下单成功，请等待截团后付款', 3000)
      return replacePage(`${listPage}?order_id=${order_id}`)
    }
    if (saysNo(need_pay)) {
      await say(isPaidInList ? '下单成功，请到订单列表付款' : done)
      return replacePage(listPage)
    }
    const order = main_order_id ? { order_id: main_order_id, ismain: 1, part_id: order_id } : { order_id }
    return replacePage(payPage(order))
  }

  return useOrderOnce(async created => {
    await goOn(created)
    chosenAddress.drop()
    if (isWithGroup) cache.del('group_share_id')
  }, options)
}
