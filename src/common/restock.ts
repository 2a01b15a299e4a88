import type { RestockRequest } from '@/api/stock'
import type { MissingStock } from '@/rules/supplies'
import { storedRecord } from './storedRecord'

/** What an order to a reseller lacks in his stock: the numbers that he begins to restock with. */
export const restockDraft = storedRecord<MissingStock>('bh')

/** What he has put together, on its way to the page that confirms it. */
export const restockRequest = storedRecord<RestockRequest>('order_detail')
