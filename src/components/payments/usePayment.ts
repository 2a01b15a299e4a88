import { onBeforeUnmount, ref, shallowRef } from 'vue'
import type { PayAnswer, PayRequest } from '@/api/payments'
import type { PayCard } from '@/api/wallet'
import { alert } from '@/common/alert'
import { isFinal, isForUsers } from '@/common/call'
import { device } from '@/kit/device'
import { showLoading } from '@/kit/loading'
import { onShow, pageStack, topPage, usePage } from '@/kit/pages'
import { useHere } from '@/composables/useHere'
import { hasNextStep, serviceOf, signedFields } from '@/rules/payments'
import { useStore } from '@/store'

interface Road {
  send: (request: PayRequest) => Promise<PayAnswer>
  /** Asked after a failure, since an answer may have got lost, and for who doesn't wait for it. */
  isPaid?: (reason?: unknown) => Promise<boolean | undefined> | undefined
  /** Said of what is paid. */
  done?: () => string
  /** Names what is paid to who reads of it where something else is ordered or paid. */
  name?: string
  /** The server has said that it is paid, and the buyer has read it. */
  paid: () => void
  /** It is paid, and the buyer has left before he read it. */
  left?: () => void
  /** The payment service has the money and tells the server itself. */
  handedOver: () => void
  /** Cancelled, or failed. */
  unpaid?: () => void
}

const LOOKS = 5
const BETWEEN_LOOKS = 1000
const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))

/**
 * Sends a payment and follows what the answer asks for: a picture to be scanned, a code from the card's bank, the phone's
 * own payment service. Only where none of these is to follow does an answer mean that it is paid. Whoever leaves the page
 * meanwhile is told how it stands, at once and when it has ended, and stays where he is. Where his login had run out, it
 * goes on after the next one.
 */
export function usePayment({ send, isPaid, done = () => '支付成功', name = '上一笔订单', ...road }: Road) {
  const page = usePage()
  const here = useHere()
  const isPaying = ref(false)
  /** The picture that waits to be scanned. */
  const qrcode = ref('')
  /** Names the card payment that waits for its code. */
  const paygate_biz_sn = ref('')
  const bank_detail = shallowRef<PayCard>()

  const isLeft = () => !pageStack.includes(page)

  /** Where another order is shown, it would be taken for that one's. */
  const named = (text: string) => (topPage()?.query.order_id === page.query.order_id ? text : name + text)

  /** The server hears of it from the payment service, mostly at once: until then it would let him pay again. */
  async function hearOfIt() {
    const end = showLoading()
    for (let tries = 0; tries < LOOKS && (await look()) === false; tries++) await pause(BETWEEN_LOOKS)
    end()
  }

  async function hand(provider: 'wxpay' | 'alipay', sign: NonNullable<PayAnswer['sign']>) {
    try {
      await device().pay(provider, sign)
    } catch (reason) {
      const isCancelled = String((reason as Error)?.message).includes('cancel')
      alert.message(isCancelled ? '取消支付' : '支付没有成功，请重新支付')
      return road.unpaid?.()
    }
    await hearOfIt()
    alert.success('操作成功')
    road.handedOver()
  }

  /** A payment that ends elsewhere brings its own words, and what follows for who is still here. */
  async function succeed(text = done(), paid = road.paid) {
    if (isTold) return
    // Behind another app nobody would read it.
    if (page === topPage()) await here()
    alert.success(named(text), 2000)
    if (isLeft()) return road.left?.()
    await here()
    paid()
  }

  /** Whether it is paid; nothing where nobody can say so. */
  const look = async (reason?: unknown) => isPaid?.(reason)?.catch(() => undefined)
  const UNKNOWN = '没有收到付款结果，请稍后查看是否已付款'

  /** Whoever has left before the answer came has read that it is paid. */
  let isTold = false

  onBeforeUnmount(async () => {
    if (!isPaying.value || !isLeft()) return
    const isKnown = await look()
    if (!isPaying.value) return
    if (!isKnown) return alert.message(named(UNKNOWN))
    await succeed()
    isTold = true
  })

  /** Nothing stands for what turned out to be paid. */
  async function ask(request: PayRequest) {
    try {
      return await send(request)
    } catch (reason) {
      if (isForUsers(reason)) throw reason
      const found = await look(reason)
      if (found) return undefined
      if (!isFinal(reason)) alert.message(named(found === undefined ? UNKNOWN : '付款没有完成，请重新支付'))
      throw reason
    }
  }

  async function pay(request: PayRequest) {
    if (isPaying.value) return
    isPaying.value = true
    try {
      const answer = await ask(request)
      const sign = answer && signedFields(request.type, answer)
      if (!answer?.qrcode && !answer?.bizResponseJson && !sign) {
        if (answer && hasNextStep(request.type)) return void alert.message('支付没有成功，请重新支付')
        return await succeed()
      }
      await here()
      if (answer.qrcode) qrcode.value = answer.qrcode
      else if (answer.bizResponseJson) paygate_biz_sn.value = answer.bizResponseJson.paygateBizSn
      else if (sign) await hand(answer.provider ?? serviceOf(request.type), sign)
    } catch (reason) {
      // Of everything else the user has been told; he may choose another way.
      waitForLogin(reason, () => pay(request))
    } finally {
      isPaying.value = false
    }
  }

  let afterLogin: (() => unknown) | undefined

  /** Where a payment was refused since the login had run out. */
  function waitForLogin(reason: unknown, goOn: () => unknown) {
    if (!isForUsers(reason)) return
    alert.message('登录已失效，还没有付款')
    afterLogin = goOn
  }

  onShow(() => {
    const goOn = afterLogin
    afterLogin = undefined
    // Also somebody who has declined comes back here.
    if (useStore().login) goOn?.()
  })

  return { isPaying, qrcode, paygate_biz_sn, bank_detail, pay, look, succeed, waitForLogin }
}
