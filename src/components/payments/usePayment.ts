import { onBeforeUnmount, onMounted, ref, shallowRef } from 'vue'
import type { PayAnswer, PayRequest } from '@/api/payments'
import type { PayCard } from '@/api/wallet'
import { alert } from '@/common/alert'
import { isFinal, isForUsers, refusalOf } from '@/common/call'
import { events } from '@/common/events'
import { rememberPerson } from '@/common/loginStatus'
import { showModal } from '@/kit/feedback'
import { showLoading } from '@/kit/loading'
import { onShow, pageStack, topPage, usePage, type Page } from '@/kit/pages'
import { pause, waitAtMost } from '@/kit/pause'
import { useDraft } from '@/composables/useDraft'
import { useHere } from '@/composables/useHere'
import {
  hasNextStep,
  isPaidAtOnce,
  paidState,
  serviceOf,
  signedFields,
  type Heard,
  type PaidState,
  type Recorded,
} from '@/rules/payments'
import { useStore } from '@/store'
import { usePayService } from './usePayService'

interface Road {
  send: (request: PayRequest) => Promise<PayAnswer>
  /** What the record of the thing says. Some things have no record, or not always. */
  look?: () => Promise<Recorded>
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
  /** The same, since it was closed while he paid. */
  closed?: () => void
}

export const UNKNOWN = '没有收到付款结果，请稍后查看是否已付款'
const CLOSED = '订单已经不能付款，扣款会原路退回'

/** The server hears of a payment from the service, mostly at once: until then it would let him pay again. */
export const TRIES = 5
const BETWEEN_TRIES = 1000
/** After these one look is enough: mostly nothing was paid. */
const SOON_OVER: Heard[] = ['cancelled', 'silent', 'unopened']

/** Whoever leaves hears soon that nobody knows, and later if it is paid. */
const PATIENCE = 2000

/**
 * What was heard last of the payment that was begun on a page, until its end is known; "success" stays until the page is
 * left. A page that goes on after a payment empties it.
 */
export const useBegunPayment = () => useDraft<Heard | ''>('payment', '')

/** Where this run itself hears how a payment ends. */
const followed = new WeakSet<Page>()

/**
 * Sends a payment and follows what the answer asks for: a picture to be scanned, a code from the card's bank, the phone's
 * own payment service. How it ended `paidState` decides, from what was heard and what the record says; the buyer reads it
 * - on the page, which then leads on;
 * - behind another app once he is back;
 * - elsewhere with the name of what was paid, and stays there. Whoever leaves is also told at once how it stands.
 *
 * Where his login had run out, it goes on after the next one. Where the phone has ended the app meanwhile, the page that
 * comes back looks how it stands.
 */
export function usePayment({ send, done = () => '支付成功', name = '上一笔订单', ...road }: Road) {
  const page = usePage()
  const here = useHere()
  const askService = usePayService()
  const begun = useBegunPayment()
  /** The phone has ended the app while something was paid: nothing more will be heard of it. */
  const isCutOff = Boolean(begun.value) && !followed.has(page)
  followed.add(page)
  const isPaying = ref(isCutOff)
  /** The picture that waits to be scanned. */
  const qrcode = useDraft('qrcode', '')
  /** Names the card payment that waits for its code. */
  const paygate_biz_sn = useDraft('paygate_biz_sn', '')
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

  /** How it stands by what was heard and what its record says. That may need some tries until it knows more. */
  async function look(heard: Heard = 'unopened', tries = 1): Promise<PaidState> {
    if (!isForBuyer()) return 'unknown'
    const recorded = road.look ? await road.look().catch((): Recorded => 'unknown') : 'none'
    const state = paidState(heard, recorded)
    const mayChange = recorded === 'unpaid' || (recorded === 'none' && state === 'unknown' && road.look)
    if (!mayChange || tries <= 1) return state
    await pause(BETWEEN_TRIES)
    return look(heard, tries - 1)
  }

  /** The same while the buyer waits for it. */
  function lookHere(heard?: Heard, tries?: number) {
    const end = page === topPage() ? showLoading() : undefined
    return look(heard, tries).finally(end)
  }

  /** Two tries may both turn out to have paid, or one be heard of twice. */
  let isTold = false

  /** A payment that ends elsewhere brings its own words, and what follows for who is still here. */
  async function succeed(text = done(), paid = road.paid, milliseconds = 2000) {
    if (isTold || !isForBuyer()) return
    isTold = true
    begun.value = 'success'
    await inSight()
    alert.success(whose() ? whose() + done() : text, milliseconds)
    // Another page in front may still offer it for payment.
    if (page !== topPage()) events.emit('changeEnded', 0)
    await here()
    paid()
  }

  async function tellClosed(heard: Heard) {
    if (isTold) return
    isTold = true
    // Until he has read it.
    begun.value = heard
    await inSight()
    await showModal({ title: whose(), content: CLOSED, showCancel: false })
    begun.value = ''
    await here()
    road.closed?.()
  }

  /** Says how it stands, and goes on where it is paid. What is heard late counts only where there was money. */
  async function conclude(heard: Heard, isLate = false, tries = SOON_OVER.includes(heard) ? 1 : TRIES) {
    const state = await (isLate ? look(heard, TRIES) : lookHere(heard, tries))
    if (!isForBuyer()) return 'unknown'
    // By now another try may be on its way.
    if (state === 'unpaid' || state === 'unknown') {
      if (!isLate || !isPaying.value) begun.value = state === 'unknown' ? heard : ''
    }
    if (state === 'paid') await (heard === 'success' ? succeed('操作成功', road.handedOver, 3000) : succeed())
    else if (state === 'closed') await tellClosed(heard)
    else if (!isLate) {
      await inSight()
      const unpaid = heard === 'cancelled' ? '取消支付' : '付款没有完成，请重新支付'
      alert.message(whose() + (state === 'unknown' ? UNKNOWN : unpaid))
    }
    return state
  }

  async function hand(...payment: Parameters<typeof askService>) {
    begun.value = 'silent'
    const { first, last } = askService(...payment)
    const state = await conclude(await first)
    if (state === 'paid' || state === 'closed') return
    // The service may still speak, and the server hear of the money.
    void last.then(late => conclude(late, true))
    if (state === 'unpaid') road.unpaid?.()
  }

  async function follow(type: string, answer: PayAnswer) {
    if (answer.qrcode || answer.bizResponseJson) {
      await here()
      // The buyer's turn, before there is anything to hear.
      begun.value = ''
      if (answer.qrcode) qrcode.value = answer.qrcode
      else paygate_biz_sn.value = answer.bizResponseJson!.paygateBizSn
      return
    }
    const sign = signedFields(type, answer)
    if (sign) {
      await here()
      return hand(answer.provider ?? serviceOf(type), sign)
    }
    if (isPaidAtOnce(type)) return succeed()
    return conclude(hasNextStep(type) ? 'unopened' : 'done')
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
    // The last try may have paid it, though nobody has heard so.
    const earlier = begun.value
    const state = earlier && (await lookHere(earlier))
    if (state !== 'paid') begun.value = lost
    await (state === 'paid' ? succeed() : ask().then(goOn, refuse)).finally(() => (isPaying.value = false))

    async function refuse(reason: unknown) {
      if (!isForUsers(reason) && !isFinal(reason)) return conclude(lost)
      // An earlier try may have paid it, or somebody else.
      if (isFinal(reason) && (await lookHere()) === 'paid') return succeed()
      // That this one is refused says nothing of the last.
      begun.value = state === 'unknown' ? earlier : ''
      if (isForUsers(reason)) return waitForLogin(reason, () => attempt(ask, goOn, lost, tell))
      if (!isForBuyer()) return
      await tell(refusalOf(reason))
      road.refused?.()
    }
  }

  const pay = (request: PayRequest) =>
    attempt(
      () => send(request),
      answer => follow(request.type, answer),
      hasNextStep(request.type) ? 'unopened' : 'lost',
    )

  /** Settles once the buyer has read how that stands which was cut off, if anything was. */
  const takenUp = new Promise<PaidState | undefined>(resolve => {
    onMounted(async () => {
      resolve(isCutOff ? await conclude(begun.value || 'silent', false, TRIES) : undefined)
      if (isCutOff) isPaying.value = false
    })
  })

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
    if (goOn && useStore().login) return void goOn()
    // The money may have arrived meanwhile.
    if (begun.value && !isPaying.value) void conclude(begun.value, true)
  })

  return {
    isPaying,
    qrcode,
    paygate_biz_sn,
    bank_detail,
    takenUp,
    pay,
    attempt,
    look,
    lookHere,
    succeed,
    whose,
    waitForLogin,
  }
}
