import { ref, type Ref } from 'vue'
import { cancelOrder, getNewestOrders, getWholeOrder, type ShopOrder } from '@/api/orders'
import { endFailure, isFinal, isForUsers } from '@/common/call'
import { showModal } from '@/kit/feedback'
import { replacePage, usePage } from '@/kit/pages'
import { serverNow } from '@/kit/serverClock'
import { isClosed, WAITS_FOR_PAYMENT } from '@/rules/orders'
import { toDate } from '@/rules/time'
import type { ApiResponse } from '@/store/services'

type Part = Pick<ShopOrder, 'id' | 'status' | 'created_at'>

export interface OrderOnce<Created = never> {
  /** Where it goes: who corrects that wants another order, though the address keeps its id. */
  address?: Ref<unknown>
  /** The id of what was made; nothing where nothing came of it. */
  idOf: (created: Created) => Promise<number | undefined> | number | undefined
  cancel?: (id: number) => Promise<unknown>
  /** Orders of a kind of their own. */
  type?: () => number | undefined
  /** The buyer's last orders of this kind, and the page that shows them. */
  newest?: () => Promise<Part[]>
  listPage?: string
}

/** What was asked for a price, and the answer. */
interface Asked {
  wanted: string
  priced: unknown
}

interface Made<Created> {
  wanted: string
  /** By the server's clock. */
  sentAt: number
  /** Nothing as long as no answer has come. */
  created?: Created
  /** What it costs. */
  asked?: Asked
  /** The buyer has been where it is paid. */
  isSeen: boolean
}

/** What each page has made last: its buyer may come back to it by a new one. */
const lastMade = new Map<string, Made<unknown>>()

/** The server's clock is known to the second. */
const CLOCKS = 2000

/**
 * Orders something, once, and then leaves for the page that pays it. As long as it waits for its money, the order serves
 * whoever wants the same again: where the next page didn't open, and on the way back from it. It holds coupon, points and
 * shares, so `price` answers for it from memory. A change gives it up first, unless its buyer has been where it is paid,
 * or has left the page: then he wants another one as well.
 *
 * Without an answer nobody knows whether there is an order. What was sent is never sent again to find out, since it might
 * be made, and paid, only then: the buyer's newest orders tell. Where one of them needs no more money, he hears of it.
 */
export function useOrderOnce<Created>(
  leave: (created: Created) => Promise<unknown>,
  {
    address,
    idOf,
    cancel = cancelOrder,
    type,
    newest = () => getNewestOrders(type?.()),
    listPage = `/order/list?type=${type?.() ?? ''}`,
  }: OrderOnce<Created>,
) {
  const { route } = usePage()
  const isCreating = ref(false)
  let made = lastMade.get(route) as Made<Created> | undefined
  let isOfThisPage = false
  let asked: Asked | undefined

  const textOf = (request: object) => JSON.stringify([request, address?.value])

  async function partsOf({ created, sentAt }: Made<Created>): Promise<Part[]> {
    if (!created) {
      return (await newest()).filter(({ created_at }) => toDate(created_at).getTime() > sentAt - CLOCKS)
    }
    const id = await idOf(created)
    if (!id) return []
    return getWholeOrder(id).catch(reason => {
      // Somebody else is logged in by now.
      if (!isFinal(reason)) throw reason
      return []
    })
  }

  const isLeft = () => made!.isSeen || !isOfThisPage

  function forget() {
    made = undefined
    lastMade.delete(route)
  }

  function remember(one: Made<Created>) {
    // Among the newest orders an earlier one without an answer would be taken for this one.
    for (const [page, { created }] of lastMade) if (!created) lastMade.delete(page)
    lastMade.set(route, one)
    isOfThisPage = true
    return (made = one)
  }

  /** Tells of an order for which nothing is left to pay. Who goes to see it doesn't come back here. */
  async function tellOfOrder() {
    const content = '刚才已经下单成功，不需要再付款'
    if (!(await showModal({ title: '温馨提示', content, cancelText: '再下一单', confirmText: '查看订单' }))) return
    await replacePage(listPage)
    await new Promise<never>(() => undefined)
  }

  /** Whether the order that was made waits for who wants it now. Where he wants something else, it is taken back. */
  async function serves(isSame: boolean) {
    if (!made) return false
    if (isSame && made.created && !isLeft()) return true
    const { created, isSeen } = made
    const parts = await partsOf(made)
    const waiting = parts.filter(({ status }) => status === WAITS_FOR_PAYMENT)
    if (isSame && waiting.length) return true
    const isDone = parts.some(part => !waiting.includes(part) && !isClosed(part))
    if (isDone && !isSeen) await tellOfOrder()
    if (!isSame) for (const part of waiting) await cancel(part.id)
    // What wasn't found may still be on its way.
    if (created || parts.length) forget()
    return false
  }

  /** Before something else is asked for. */
  const giveUp = async () => void (made && !isLeft() && (await serves(false)))

  async function price<Priced>(request: object, ask: () => Promise<Priced>) {
    const wanted = textOf(request)
    const known = made?.asked?.wanted === wanted ? made.asked : undefined
    // Also while it is on its way: it may have been made already.
    if (known && (!isLeft() || (await serves(true)))) {
      asked = known
      return structuredClone(known.priced) as Priced
    }
    if (!known && !isCreating.value) await giveUp()
    const priced = await ask()
    // The page changes numbers in its own.
    asked = { wanted, priced: structuredClone(priced) }
    return priced
  }

  /** The order that is there, else a new one. */
  async function order(wanted: string, send: () => Promise<Created>) {
    const isSame = made?.wanted === wanted
    // At the price of the one that waits there is no second one.
    if (made && isLeft() && !isSame && !(asked && asked === made.asked)) forget()
    // One without an answer is sent as it was: that is how the server knows it again.
    if ((await serves(isSame)) && made!.created) return made!
    const sent = remember({ wanted, asked, isSeen: false, sentAt: made?.sentAt ?? serverNow() })
    try {
      sent.created = await send()
    } catch (reason) {
      if (isFinal(reason) || isForUsers(reason)) forget()
      throw reason
    }
    if (!sent.created) throw new Error('下单的回答里没有订单')
    return sent
  }

  async function create<Request extends object>(
    request: Request,
    send: (request: Request) => Promise<Created>,
    refused?: (reason: ApiResponse) => unknown,
  ) {
    if (isCreating.value) return
    isCreating.value = true
    let ordered: Made<Created>
    try {
      ordered = await order(textOf(request), () => send(request))
    } catch (reason) {
      isCreating.value = false
      await refused?.(reason as ApiResponse)
      return endFailure(reason, '没有收到下单结果，请再试一次')
    }
    try {
      await leave(ordered.created!)
      ordered.isSeen = true
    } catch (reason) {
      endFailure(reason, '已经下单，但没有打开付款页，请再试一次')
    } finally {
      isCreating.value = false
    }
  }

  return {
    isCreating,
    price,
    create,
    /** Before something is changed that the order holds itself, such as a line of the cart. */
    giveUp,
  }
}
