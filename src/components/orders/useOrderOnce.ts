import { ref, type Ref } from 'vue'
import { cancelOrder, getNewestOrders, getWholeOrder, type ShopOrder } from '@/api/orders'
import { endFailure, isFinal, isForUsers } from '@/common/call'
import { showModal } from '@/kit/feedback'
import { replacePage, topPage, usePage, type Page } from '@/kit/pages'
import { serverNow } from '@/kit/serverClock'
import { countedGoods, isClosed, WAITS_FOR_PAYMENT, type GoodsCount } from '@/rules/orders'
import { toDate } from '@/rules/time'
import type { ApiResponse } from '@/store/services'

export interface OrderPart extends Pick<ShopOrder, 'id' | 'status'> {
  order_goods: GoodsCount[]
}

export interface OrderOnce<Created = never> {
  /** Where it goes: who corrects that wants another order, though the address keeps its id. */
  address?: Ref<unknown>
  /** What is about to be ordered: by this an order is found of which no answer came. */
  goods: () => GoodsCount[]
  /** The id of what was made; nothing where nothing came of it. */
  idOf: (created: Created) => Promise<number | undefined> | number | undefined
  /** Orders of a kind of their own. */
  type?: () => number | undefined
  /** The buyer's last orders of this kind, what was bought at once with one of them, and the page that shows them. */
  newest?: () => Promise<Pick<ShopOrder, 'id' | 'created_at'>[]>
  partsOf?: (id: number) => Promise<OrderPart[]>
  listPage?: string
  cancel?: (id: number) => Promise<unknown>
  /** What pays for it can't pay for another one. */
  isSingle?: boolean
}

/** What was asked for a price, and the answer. */
interface Price {
  choice: string
  priced: unknown
}

type PayPage = Pick<Page, 'route' | 'query'>

interface Order<Created> {
  /** All that was sent. */
  request: string
  price?: Price
  /** Counted. */
  goods: string
  /** The page that sent it. */
  page: symbol
  /** By the server's clock: it came into being between these. */
  sentAt: number
  failedAt?: number
  /** Nothing as long as no answer has come. */
  created?: Created
  /** The buyer has been where it is paid. */
  isSeen: boolean
  /** That page, until he has read that it is paid. */
  payPage?: PayPage
  /** It is being cancelled. */
  ending?: Promise<void>
}

/** What was ordered last on each route, by whichever of its pages. */
const lastOrders = new Map<string, Order<unknown>>()

const PAY_PAGES = ['order/pay/pay', 'integral/pay/pay']

/** The buyer has read that what a page pays is paid. He may have come to it by the list of orders, too. */
export function readAsPaid({ route, query: { order_id, ismain } }: PayPage) {
  for (const order of lastOrders.values()) {
    const { payPage, created } = order
    if (payPage?.route !== route) continue
    const isOpened = payPage.query.order_id === order_id && payPage.query.ismain === ismain
    const isListed = !ismain && String((created as { order_id?: number }).order_id) === order_id
    if (isOpened || isListed) order.payPage = undefined
  }
}

/** The server's clock is known to the second. */
const CLOCKS = 2000

/**
 * Orders something, once, and then leaves for the page that pays it. What becomes of the last order when its buyer orders
 * again:
 *
 *                   the same choice                            another choice
 *   it is known     its pay page opens again                   it is cancelled first
 *   no answer came  it is sent again; the server knows it      it is cancelled first, if it can be found
 *   he has left     the same, as long as it waits for money    it stays: he wants both
 *
 * He has left when he has been where it is paid, or is on another page now. The choice is what has a price: other words
 * at the same price (a remark, a phone number) are sent, and the server puts them into the order that waits. As long as
 * it does, it holds its coupon, its points and its share of a sale, so `price` answers for it from memory.
 *
 * Of an order that needs no more money he hears before he orders the same again, unless he has read that it is paid: the
 * answer to his payment may have got lost, or somebody else has paid.
 */
export function useOrderOnce<Created>(
  leave: (created: Created) => Promise<unknown>,
  {
    address,
    goods,
    idOf,
    type,
    newest = () => getNewestOrders(type?.()),
    partsOf = getWholeOrder,
    listPage = `/order/list?type=${type?.() ?? ''}`,
    cancel = cancelOrder,
    isSingle,
  }: OrderOnce<Created>,
) {
  const { route } = usePage()
  const page = Symbol(route)
  const isCreating = ref(false)
  /** What the buyer reads. */
  let shown: Price | undefined

  const textOf = (request: object) => JSON.stringify([request, address?.value])
  const lastOrder = () => lastOrders.get(route) as Order<Created> | undefined
  const hasLeft = (order: Order<Created>) => order.isSeen || order.page !== page

  async function findParts({ created, goods, sentAt, failedAt = serverNow() }: Order<Created>): Promise<OrderPart[]> {
    if (created) {
      const id = await idOf(created)
      if (!id) return []
      return partsOf(id).catch(reason => {
        // Somebody else is logged in by now.
        if (!isFinal(reason)) throw reason
        return []
      })
    }
    for (const { id, created_at } of await newest()) {
      const time = toDate(created_at).getTime()
      if (time < sentAt - CLOCKS || time > failedAt + CLOCKS) continue
      const parts = await partsOf(id)
      if (goods && countedGoods(parts.flatMap(({ order_goods }) => order_goods)) === goods) return parts
    }
    return []
  }

  /** Tells of an order for which nothing is left to pay. Who goes to see it doesn't come back here. */
  async function tellOfOrder() {
    const content = '刚才已经下单成功，不需要再付款'
    const buttons = { showCancel: !isSingle, cancelText: '再下一单', confirmText: '查看订单' }
    if (!(await showModal({ title: '温馨提示', content, ...buttons }))) return
    await replacePage(listPage)
    await new Promise<never>(() => undefined)
  }

  /** What of an order waits for its money. One of which nothing does is forgotten. */
  async function findWaiting(order: Order<Created>) {
    const parts = await findParts(order)
    const waiting = parts.filter(({ status }) => status === WAITS_FOR_PAYMENT)
    if (waiting.length) return waiting
    // What wasn't found may still be on its way.
    if (order.created || parts.length) forget(order)
    if ((!order.isSeen || order.payPage) && parts.some(part => !isClosed(part))) await tellOfOrder()
    return []
  }

  function forget(order: Order<Created>) {
    if (lastOrder() === order) lastOrders.delete(route)
  }

  /** Before something else is asked for. Several changes in a row wait for the same end. */
  async function giveUp() {
    const order = lastOrder()
    if (!order || hasLeft(order)) return
    order.ending ??= findWaiting(order)
      .then(async waiting => {
        for (const { id } of waiting) await cancel(id)
        if (waiting.length) forget(order)
      })
      .finally(() => (order.ending = undefined))
    await order.ending
  }

  async function price<Priced>(request: object, ask: () => Promise<Priced>) {
    const choice = textOf(request)
    const order = lastOrder()
    if (order?.price?.choice === choice) {
      // Also while it is on its way: it may have been made already.
      if (!hasLeft(order) || (await findWaiting(order)).length) {
        shown = order.price
        return structuredClone(shown.priced) as Priced
      }
    } else if (!isCreating.value) await giveUp()
    const priced = await ask()
    // The page changes numbers in its own.
    shown = { choice, priced: structuredClone(priced) }
    return priced
  }

  /** The order that is there, else a new one. */
  async function order(request: string, send: () => Promise<Created>) {
    const last = lastOrder()
    const isSame = last?.request === request
    const isReplaced = last && (isSame || !hasLeft(last) || (shown && shown === last.price))
    const waiting = isReplaced ? await findWaiting(last) : []
    if (isSame && last.created && waiting.length) return last

    const known = lastOrder()
    const sentAt = isReplaced && known ? known.sentAt : serverNow()
    const sent: Order<Created> = { request, price: shown, goods: countedGoods(goods()), page, sentAt, isSeen: false }
    lastOrders.set(route, sent)
    try {
      sent.created = await send()
      if (!sent.created) throw new Error('下单的回答里没有订单')
    } catch (reason) {
      sent.failedAt = serverNow()
      const isRefused = isFinal(reason) || isForUsers(reason)
      if (isRefused) forget(sent)
      if (known?.created && (isRefused || waiting.length)) lastOrders.set(route, known)
      throw reason
    }
    // The new one is there, whatever becomes of the old one: that stands in the list of orders.
    if (waiting.length) await cancelOthers(waiting, sent).catch(() => undefined)
    return sent
  }

  /** Where the server has put the change into the order that waits, it is the same one. */
  async function cancelOthers(waiting: OrderPart[], sent: Order<Created>) {
    const own = (await findParts(sent)).map(({ id }) => id)
    if (own.length) for (const { id } of waiting) if (!own.includes(id)) await cancel(id)
  }

  async function create<Request extends object>(
    request: Request,
    send: (request: Request) => Promise<Created>,
    refused?: (reason: ApiResponse) => unknown,
  ) {
    if (isCreating.value) return
    isCreating.value = true
    let ordered: Order<Created>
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
      const { route, query } = topPage()!
      ordered.payPage = PAY_PAGES.includes(route) ? { route, query } : undefined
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
