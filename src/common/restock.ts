import type { RestockRequest } from '@/api/stock'
import { storedRecord } from './storedRecord'

/** What an order to a reseller lacks in his stock, by the ids of the goods: the numbers that he begins to restock with. */
export const restockDraft = storedRecord<Record<string, { id: number; num: number } | undefined>>('bh')

/** What he has put together, on its way to the page that confirms it. */
export const restockRequest = storedRecord<RestockRequest>('order_detail')
