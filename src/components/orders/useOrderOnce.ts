import { ref, type Ref } from 'vue'
import { cancelOrder, getWholeOrder } from '@/api/orders'
import { isFinal, isForUsers } from '@/common/call'
import { WAITS_FOR_PAYMENT } from '@/rules/orders'
import type { ApiResponse } from '@/store/services'

interface Options<Created> {
  /** Where it goes: who corrects that wants another order, though the address keeps its id. */
  address?: Ref<unknown>
  /** The id of what was made; nothing where nothing came of it. */
  idOf: (created: Created) => Promise<number | undefined> | number | undefined
  cancel?: (id: number) => Promise<unknown>
}

/** What was asked for a price, and the answer. */
interface Asked {
  wanted: string
  priced: unknown
}

interface Made<Created> {
  wanted: string
  /** Once more, it tells what came of it. */
  send: () => Promise<Created>
  /** Nothing as long as no answer has come. */
  created?: Created
  /** What it costs. */
  asked?: Asked
  /** The buyer has been where it is paid. */
  isSeen: boolean
}

function nothingIfRefused(reason: unknown) {
  if (!isFinal(reason)) throw reason
}

/**
 * Orders something, once, and then leaves for the page that pays it. As long as it waits for its money, the order serves
 * whoever wants the same again: where the next page didn't open, and on the way back from it. It holds coupon, points and
 * shares, so `price` answers for it from memory. A change gives it up first, unless its buyer has been where it is paid:
 * then he wants another one as well. A refusal ends here, since he has been told; `refused` is for who goes on from one.
 */
export function useOrderOnce<Created>(
  leave: (created: Created) => Promise<unknown>,
  { address, idOf, cancel = cancelOrder }: Options<Created>,
) {
  const isCreating = ref(false)
  let made: Made<Created> | undefined
  let asked: Asked | undefined

  const textOf = (request: object) => JSON.stringify([request, address?.value])

  /** Whether the order that was made is what is wanted now. */
  async function serves(isSame: boolean) {
    if (!made) return false
    if (isSame && !made.isSeen) return Boolean(made.created)
    if (!isSame && made.isSeen) return false
    const created = made.created ?? (await made.send().catch(nothingIfRefused))
    const id = created && (await idOf(created))
    const parts = id ? await getWholeOrder(id) : []
    const waiting = parts.filter(({ status }) => status === WAITS_FOR_PAYMENT)
    if (isSame && waiting.length) return true
    if (!isSame) for (const part of waiting) await cancel(part.id)
    made = undefined
    return false
  }

  async function price<Priced>(request: object, ask: () => Promise<Priced>) {
    const wanted = textOf(request)
    const known = made?.asked?.wanted === wanted ? made.asked : undefined
    // Also while it is on its way: it may have been made already.
    if (known && (!made!.isSeen || (await serves(true)))) return known.priced as Priced
    if (!known && !isCreating.value) await serves(false)
    const priced = await ask()
    asked = { wanted, priced }
    return priced
  }

  async function create<Request extends object>(
    request: Request,
    send: (request: Request) => Promise<Created>,
    refused?: (reason: ApiResponse) => unknown,
  ) {
    if (isCreating.value) return
    isCreating.value = true
    const wanted = textOf(request)
    try {
      if (!(await serves(made?.wanted === wanted))) {
        made = { wanted, asked, isSeen: false, send: () => send(request) }
        made.created = await made.send()
      }
    } catch (reason) {
      if (isFinal(reason) || isForUsers(reason)) made = undefined
      isCreating.value = false
      await refused?.(reason as ApiResponse)
      return
    }
    try {
      await leave(made!.created!)
      made!.isSeen = true
    } catch {
      // Here, too, the user has been told.
    } finally {
      isCreating.value = false
    }
  }

  return {
    isCreating,
    price,
    create,
    /** Before something is changed that the order holds itself, such as a line of the cart. */
    giveUp: () => serves(false),
  }
}
