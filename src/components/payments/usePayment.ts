import { ref, shallowRef } from 'vue'
import type { PayAnswer, PayRequest } from '@/api/payments'
import type { PayCard } from '@/api/wallet'
import { alert } from '@/common/alert'
import { device } from '@/kit/device'
import { useHere } from '@/composables/useHere'

interface Road {
  send: (request: PayRequest) => Promise<PayAnswer>
  /** The server has said that it is paid. */
  paid: () => void
  /** The payment service has the money and tells the server itself. */
  handedOver: () => void
  /** Cancelled, or failed. */
  unpaid: () => void
}

/**
 * Sends a payment and follows what the answer asks for: a picture to be scanned, a code from the card's bank, the phone's
 * own payment service. Only an answer without any of these means that it is paid.
 */
export function usePayment({ send, ...road }: Road) {
  const here = useHere()
  const isPaying = ref(false)
  /** The picture that waits to be scanned. */
  const qrcode = ref('')
  /** Names the card payment that waits for its code. */
  const paygate_biz_sn = ref('')
  const bank_detail = shallowRef<PayCard>()

  async function hand(provider: 'wxpay' | 'alipay', sign: NonNullable<PayAnswer['sign']>) {
    try {
      await device().pay(provider, sign)
    } catch (reason) {
      const isCancelled = String((reason as Error)?.message).includes('cancel')
      alert.message(isCancelled ? '取消支付' : '支付没有成功，请重新支付')
      return road.unpaid()
    }
    alert.success('操作成功')
    road.handedOver()
  }

  async function pay(request: PayRequest) {
    if (isPaying.value) return
    isPaying.value = true
    try {
      const answer = await send(request)
      await here()
      if (answer.qrcode) qrcode.value = answer.qrcode
      else if (answer.bizResponseJson) paygate_biz_sn.value = answer.bizResponseJson.paygateBizSn
      else if (answer.sign) await hand(answer.provider ?? 'wxpay', answer.sign)
      else road.paid()
    } catch {
      // The user has been told; he may choose another way.
    } finally {
      isPaying.value = false
    }
  }

  return { isPaying, qrcode, paygate_biz_sn, bank_detail, pay }
}
