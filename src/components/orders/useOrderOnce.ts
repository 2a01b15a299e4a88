import { ref } from 'vue'
import type { CreatedOrder } from '@/api/orders'
import { alert } from '@/common/alert'
import { endFailure, isFinal, isForUsers } from '@/common/call'
import { showToast } from '@/kit/feedback'
import { pageStack, usePage } from '@/kit/pages'
import { serverNow } from '@/kit/serverClock'
import type { GoodsCount } from '@/rules/orders'
import type { ApiResponse } from '@/store/services'
import { findOrder } from './findOrder'

export interface OrderOnce {
  /** What is about to be ordered. */
  goods: () => GoodsCount[]
  /** Orders of a kind of their own. */
  type?: () => number | undefined
  /** The order of some goods that was made since a moment, in the server's lists. */
  find?: typeof findOrder
}

/**
 * Orders something, once, and leaves for the page that pays it. As long as a tap hasn't led there, its order may exist all
 * the same: it is looked for at once, and again before anything else is sent. Once that page has opened, the order is one
 * like any other.
 */
export function useOrderOnce<Created = CreatedOrder>(
  leave: (created: Created | CreatedOrder) => Promise<unknown>,
  { goods, type, find = findOrder }: OrderOnce,
) {
  const page = usePage()
  const isCreating = ref(false)
  /** The last tap that hasn't led anywhere yet. */
  let tap: { at: number; goods: GoodsCount[]; created?: Created | CreatedOrder } | undefined
  let running: Promise<boolean> | undefined

  /** Whether the order of the last tap was there: then the page that pays it has opened. */
  async function follow() {
    if (!tap) return false
    tap.created ??= await find(tap.goods, tap.at, type?.())
    if (!tap.created) return false
    // Who has gone back meanwhile would order it again. A place in a line is no order yet.
    if (!pageStack.includes(page) && 'order_id' in Object(tap.created)) showToast({ title: '上一笔订单下单成功' })
    await leave(tap.created).catch(forget)
    tap = undefined
    return true
  }

  /** What the server has refused doesn't exist. */
  function forget(reason: unknown): never {
    if (isFinal(reason) || isForUsers(reason)) tap = undefined
    throw reason
  }

  async function order(send: () => Promise<Created>) {
    if (await follow()) return true
    // As it is now: the page may change its numbers before anybody knows what became of them.
    tap = { at: serverNow(), goods: goods().map(({ goods_name, num }) => ({ goods_name, num })) }
    try {
      tap.created = await send().catch(forget)
      return await follow()
    } catch (reason) {
      if (!tap) throw reason
      return follow()
    }
  }

  /** One thing after the other, and nothing more once the page was left. */
  async function inTurn(act: () => Promise<boolean>) {
    while (running) if (await running.catch(() => false)) return true
    running = act().finally(() => (running = undefined))
    return running
  }

  return {
    isCreating,

    async create(send: () => Promise<Created>, refused?: (reason: ApiResponse) => unknown) {
      if (isCreating.value) return
      isCreating.value = true
      try {
        const hasLeft = await inTurn(() => order(send)).finally(() => (isCreating.value = false))
        if (!hasLeft) alert.message('没有下单成功，请再试一次')
      } catch (reason) {
        await refused?.(reason as ApiResponse)
        endFailure(reason, '没有收到下单结果，请再试一次')
      }
    },

    /** Sends something else, such as the question for a price, unless the last tap leads away from here. */
    async afterTap<Answer>(send: () => Promise<Answer>) {
      return (await inTurn(follow)) ? new Promise<never>(() => undefined) : send()
    },
  }
}
