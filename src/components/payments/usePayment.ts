import { onBeforeUnmount, ref, shallowRef } from 'vue'
import type { PayAnswer, PayRequest } from '@/api/payments'
import type { PayCard } from '@/api/wallet'
import { alert } from '@/common/alert'
import { isFinal, isForUsers, refusalOf } from '@/common/call'
import { events } from '@/common/events'
import { rememberPerson } from '@/common/loginStatus'
import { showLoading } from '@/kit/loading'
import { onShow, pageStack, topPage, usePage } from '@/kit/pages'
import { pause, waitAtMost } from '@/kit/pause'
import { useHere } from '@/composables/useHere'
import {
  hasNextStep,
  isPaidAtOnce,
  paidState,
  serviceOf,
  signedFields,
  type Heard,
  type Recorded,
} from '@/rules/payments'
import { useStore } from '@/store'
import { usePayService } from './usePayService'

interface Road {
  send: (request: PayRequest) => Promise<PayAnswer>
  /** What the record of the thing says; nothing where nobody knows. Some things have no record, or not always. */
  isPaid?: () => Promise<boolean | 'none' | undefined>
  /** Said of what is paid. */
  done?: () => string
  /** Names what is paid to who reads of it elsewhere. */
  name?: string
  /** It is paid, and the buyer has read it. */
  paid: () => void
  /** The same, where the payment service has said so. */
  handedOver?: () => void
  /** The payment service has ended without a payment. */
  unpaid?: () => void
  /** The server won't have it, and the buyer has read why. */
  refused?: () => void
}

export const UNKNOWN = '没有收到付款结果，请稍后查看是否已付款'

/** The server hears of a payment from the service, mostly at once: until then it would let him pay again. */
const TRIES = 5
const BETWEEN_TRIES = 1000

/** Whoever leaves hears soon that nobody knows, and later if it is paid. */
const PATIENCE = 2000

/**
 * Sends a payment and follows what the answer asks for: a picture to be scanned, a code from the card's bank, the phone's
 * own payment service. How it ended `paidState` decides, from what was heard and what the record says; the buyer reads it
 * - on the page, which then leads on;
 * - behind another app once he is back;
 * - elsewhere with the name of what was paid, and stays there. Whoever leaves is also told at once how it stands.
 *
 * Where his login had run out, it goes on after the next one.
 */
export function usePayment({ send, isPaid, done = () => '支付成功', name = '上一笔订单', ...road }: Road) {
  const page = usePage()
  const here = useHere()
  const askService = usePayService()
  const isPaying = ref(false)
  /** The picture that waits to be scanned. */
  const qrcode = ref('')
  /** Names the card payment that waits for its code. */
  const paygate_biz_sn = ref('')
  const bank_detail = shallowRef<PayCard>()

  /** Whoever logs in after the buyer neither reads of his payment nor looks for it. */
  let isForBuyer = rememberPerson()

  /** Begins what is said where another order is shown, or none: it would be taken for something else's. */
  function whose() {
    const { order_id } = page.query
    const isOwn = topPage() === page || (order_id && topPage()?.query.order_id === order_id)
    return isOwn ? '' : name
  }

  /** Behind another app nobody would read what is said. */
  const inSight = async () => void (page === topPage() && (await here()))

  async function look(tries = 1): Promise<Recorded> {
    if (!isForBuyer()) return 'unknown'
    const found = isPaid ? await isPaid().catch(() => undefined) : 'none'
    if (found === 'none') return found
    if (found === undefined) return 'unknown'
    if (found || tries <= 1) return found ? 'paid' : 'unpaid'
    await pause(BETWEEN_TRIES)
    return look(tries - 1)
  }

  /** The same while the buyer waits for it. */
  function lookHere(tries = TRIES) {
    const end = page === topPage() ? showLoading() : undefined
    return look(tries).finally(end)
  }

  /** Two tries may both turn out to have paid, or one be heard of twice. */
  let isTold = false

  /** A payment that ends elsewhere brings its own words, and what follows for who is still here. */
  async function succeed(text = done(), paid = road.paid, milliseconds = 2000) {
    if (isTold || !isForBuyer()) return
    isTold = true
    await inSight()
    alert.success(whose() ? whose() + done() : text, milliseconds)
    // Another page in front may still offer it for payment.
    if (page !== topPage()) events.emit('changeEnded', 0)
    await here()
    paid()
  }

  /** Says how it stands, and goes on where it is paid. What is heard late counts only then. */
  async function conclude(heard: Heard, isLate = false) {
    const isSoonOver = ['cancelled', 'silent', 'unopened'].includes(heard)
    const state = paidState(heard, await (isLate ? look(TRIES) : lookHere(isSoonOver ? 1 : TRIES)))
    if (!isForBuyer()) return 'unknown'
    if (state === 'paid') await (heard === 'success' ? succeed('操作成功', road.handedOver, 3000) : succeed())
    else if (!isLate) {
      await inSight()
      const unpaid = heard === 'cancelled' ? '取消支付' : '付款没有完成，请重新支付'
      alert.message(whose() + (state === 'unknown' ? UNKNOWN : unpaid))
    }
    return state
  }

  async function hand(...payment: Parameters<typeof askService>) {
    const { first, last } = askService(...payment)
    const state = await conclude(await first)
    if (state === 'paid') return
    // The service may still speak, and the server hear of the money.
    void last.then(late => conclude(late, true))
    if (state === 'unpaid') road.unpaid?.()
  }

  async function follow(type: string, answer: PayAnswer) {
    const sign = signedFields(type, answer)
    if (!answer.qrcode && !answer.bizResponseJson && !sign) {
      if (isPaidAtOnce(type)) return succeed()
      return conclude(hasNextStep(type) ? 'unopened' : 'done')
    }
    await here()
    if (answer.qrcode) qrcode.value = answer.qrcode
    else if (answer.bizResponseJson) paygate_biz_sn.value = answer.bizResponseJson.paygateBizSn
    else if (sign) await hand(answer.provider ?? serviceOf(type), sign)
  }

  /** One try: what is sent, what its answer leads to, what it means when none comes, and how a refusal is told. */
  async function attempt<Answer>(
    ask: () => Promise<Answer>,
    goOn: (answer: Answer) => unknown,
    lost: Heard = 'lost',
    tell: (refusal: string) => unknown = alert.error,
  ) {
    if (isPaying.value) return
    isPaying.value = true
    isTold = false
    isForBuyer = rememberPerson()
    await ask()
      .then(goOn, async reason => {
        if (isForUsers(reason)) return waitForLogin(reason, () => attempt(ask, goOn, lost, tell))
        if (!isFinal(reason)) return conclude(lost)
        // An earlier try may have paid it, or somebody else.
        if ((await lookHere(1)) === 'paid') return succeed()
        if (!isForBuyer()) return
        await tell(refusalOf(reason))
        road.refused?.()
      })
      .finally(() => (isPaying.value = false))
  }

  const pay = (request: PayRequest) =>
    attempt(
      () => send(request),
      answer => follow(request.type, answer),
      hasNextStep(request.type) ? 'unopened' : 'lost',
    )

  onBeforeUnmount(async () => {
    if (!isPaying.value || pageStack.includes(page)) return
    if ((await waitAtMost(PATIENCE, look())) === 'paid') return succeed()
    if (isPaying.value && !isTold && isForBuyer()) alert.message(whose() + UNKNOWN)
  })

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

  return { isPaying, qrcode, paygate_biz_sn, bank_detail, pay, attempt, look, lookHere, succeed, whose, waitForLogin }
}
