import { getAfterSales, requestAfterSale, type AfterSaleRequest } from '@/api/afterSale'
import { alert } from '@/common/alert'
import { isFinal } from '@/common/call'
import { useDraft } from '@/composables/useDraft'
import { useSendOnce } from '@/composables/useSendOnce'

/**
 * Hands in what somebody asks for after a sale. The server takes each request as it comes, since two alike are two: after
 * an answer that got lost the form itself looks whether its request is there.
 */
export function useClaim(...leaving: Parameters<typeof useSendOnce>) {
  const { isSending, send } = useSendOnce(...leaving)
  /** The order's requests before the first try. */
  const earlier = useDraft<number[] | null>('earlier', null)
  /** Sent without an answer. */
  const unanswered = useDraft('unanswered', '')

  async function isKnown({ order_id: order_split_id, type }: AfterSaleRequest) {
    const { data } = await getAfterSales({ order_split_id, page: 1 })
    earlier.value ??= data.map(({ id }) => id)
    return Boolean(unanswered.value) && data.some(one => one.type === type && !earlier.value!.includes(one.id))
  }

  async function handIn(request: AfterSaleRequest) {
    const text = JSON.stringify(request)
    if (await isKnown(request)) {
      if (unanswered.value !== text) await alert.info('刚才的申请已经提交成功，之后的修改没有包括在内')
      return
    }
    unanswered.value = text
    try {
      await requestAfterSale(request)
    } catch (reason) {
      if (isFinal(reason)) unanswered.value = ''
      else if (await isKnown(request).catch(() => false)) return
      throw reason
    }
  }

  return { isSending, submit: (request: AfterSaleRequest) => send(() => handIn(request)) }
}
