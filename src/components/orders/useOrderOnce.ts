import { onBeforeUnmount, ref } from 'vue'
import type { CreatedOrder } from '@/api/orders'
import { alert } from '@/common/alert'
import { endFailure, isFinal, isForUsers } from '@/common/call'
import { rememberPerson } from '@/common/loginStatus'
import { withoutLoginPage } from '@/common/retryQueue'
import { showToast } from '@/kit/feedback'
import { onShow, pageStack, usePage } from '@/kit/pages'
import { waitAtMost } from '@/kit/pause'
import { useDraft } from '@/composables/useDraft'
import type { GoodsCount } from '@/rules/orders'
import type { ApiResponse } from '@/store/services'
import { orderFinder, type OrderFinder } from './findOrder'

export interface OrderOnce {
  /** What is about to be ordered. */
  goods?: () => GoodsCount[]
  /** Orders of a kind of their own. */
  type?: () => number | undefined
  finder?: OrderFinder
  /** What the page is called where the buyer finds it himself. */
  listName?: string
}

/** A tap that hasn't led anywhere yet. */
interface Tap<Created> {
  goods: GoodsCount[]
  /** Nothing where the list didn't come: then nobody can tell. */
  before?: number[]
  created?: Created
  isTold?: boolean
}

/** Who has tapped doesn't wait longer for a list that only helps when an answer gets lost, nor does who leaves. */
const PATIENCE = 2000

/**
 * Orders something, once, and leaves for the page that pays it. As long as a tap hasn't led there, its order may exist all
 * the same: it is looked for at once, and again before anything else is sent, among what the order list didn't hold when
 * the page was shown. Until the tap has led somewhere, that isn't read anew: it could hold the order by then. Once the next
 * page has opened, the order is one like any other. All this outlasts a restart of the app.
 */
export function useOrderOnce<Created = CreatedOrder>(
  leave: (created: Created | CreatedOrder) => Promise<unknown>,
  { goods = () => [], type, finder = orderFinder(type?.()), listName = '订单列表' }: OrderOnce,
) {
  const page = usePage()
  const isLeft = () => !pageStack.includes(page)
  /** Nothing is ordered or looked for in the name of who logs in after the buyer. */
  let isForBuyer = rememberPerson()
  const isOver = () => isLeft() || !isForBuyer()
  const isCreating = ref(false)
  const tap = useDraft<Tap<Created | CreatedOrder> | undefined>('tap', undefined)
  let running: Promise<boolean> | undefined
  /** What there was before the next tap. */
  let before = Promise.resolve(tap.value?.before)

  onShow(() => {
    if (!tap.value && !isCreating.value) withoutLoginPage(() => (before = finder.read().catch(() => undefined)))
  })

  const UNKNOWN = `没有收到下单结果，请稍后到${listName}查看`

  /** Whether nothing is left to do for the last tap: the page that pays its order has opened. */
  async function follow(isJustSent = false) {
    const last = tap.value
    if (!last) return false
    if (!isForBuyer()) return true
    const found = last.created ?? (last.before && (await finder.find(last.before, last.goods).catch(() => undefined)))
    if (!isForBuyer()) return true
    // The answer may have come while the list was read.
    const created = (last.created ??= found)
    if (!created) return false
    // Who has gone back meanwhile would order it again, and who has chosen something else would take this for it. A place
    // in a line is no order yet.
    if ((isLeft() || !isJustSent) && !last.isTold && 'order_id' in Object(created)) {
      last.isTold = true
      showToast({ title: '上一笔订单下单成功' })
    }
    await leave(created).catch(forget)
    tap.value = undefined
    return true
  }

  /** What the server has refused doesn't exist. */
  function forget(reason: unknown): never {
    if (isFinal(reason) || isForUsers(reason)) tap.value = undefined
    throw reason
  }

  async function order(send: () => Promise<Created>) {
    // Read by now, it can't hold what is about to be ordered; read later, it could.
    const known = await (before = waitAtMost(PATIENCE, before))
    if ((await follow()) || isOver()) return true
    // As it is now: the page may change its numbers before anybody knows what became of them.
    tap.value = { goods: goods().map(({ goods_name, num }) => ({ goods_name, num })), before: known }
    try {
      tap.value.created = await send().catch(forget)
    } catch (reason) {
      if (!tap.value) throw reason
    }
    return (await follow(true)) || isOver()
  }

  /** One thing after the other, and nothing more once the page was left. */
  async function inTurn(act: () => Promise<boolean>) {
    while (running) if (await running.catch(() => false)) return true
    running = act().finally(() => (running = undefined))
    return running
  }

  // Who doesn't wait for the answer is told how it stands.
  onBeforeUnmount(async () => {
    if (!isCreating.value || !isLeft() || !tap.value || tap.value.created) return
    await waitAtMost(PATIENCE, follow())
    if (tap.value && !tap.value.created && isForBuyer()) alert.message(UNKNOWN)
  })

  return {
    isCreating,

    async create(send: () => Promise<Created>, refused?: (reason: ApiResponse) => unknown) {
      if (isCreating.value) return
      isCreating.value = true
      isForBuyer = rememberPerson()
      try {
        const hasLeft = await inTurn(() => order(send)).finally(() => (isCreating.value = false))
        if (!hasLeft) alert.message(UNKNOWN)
      } catch (reason) {
        await refused?.(reason as ApiResponse)
        endFailure(reason, UNKNOWN)
      }
    },

    /** Sends something else, such as the question for a price, unless the last tap leads away from here. */
    async afterTap<Answer>(send: () => Promise<Answer>) {
      return (await inTurn(() => follow())) ? new Promise<never>(() => undefined) : send()
    },
  }
}
