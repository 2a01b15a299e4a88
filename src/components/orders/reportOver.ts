import { reportTimeout, type SoldOrder } from '@/api/orderViews'
import { serverNow } from '@/kit/serverClock'
import { WAITS_FOR_PAYMENT } from '@/rules/orders'
import { toDate } from '@/rules/time'

/** The server closes orders by its own clock; whoever looks at one tells it that the time to pay is over. */
export async function reportOver({ id, status, valid_time }: Pick<SoldOrder, 'id' | 'status' | 'valid_time'>) {
  if (status !== WAITS_FOR_PAYMENT || toDate(valid_time).getTime() > serverNow()) return
  // Where it sees that differently nobody needs to know.
  await reportTimeout(id).catch(() => undefined)
}
