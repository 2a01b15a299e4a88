import { call, LONGEST_READ } from '@/common/call'
import { noPage, type PagedList } from '@/store/services'
import type { GoodsCard } from './goods'

/** What a code stands for: 1 certain goods, 2 one of several, anything else money, in fen. */
export interface ExchangeCode {
  type: number
  goods_ids: number[]
  amount: number
}

/** Somebody has typed a code and waits for a word on it. */
const asking = { isLoading: true, timeout: LONGEST_READ }

/** Whether a code pays for some goods. The order that carries it uses it up. */
export const checkExchangeCode = (goods_id: number, code: string) =>
  call('POST', '/api/ex_change/ex_change', { goods_id, code }, asking)

export const readExchangeCode = (code: string) =>
  call<{ data: ExchangeCode }>('POST', '/api/ex_change/ex_change', { code }, asking).then(({ data }) => data)

/** Turns a code into balance. */
export const cashIn = (exchange_code: string) =>
  call('POST', '/api/ex_change/ex_change/cash', { exchange_code }, { isLoading: true })

/** What can be had for a code. */
export const getExchangeGoods = (page: number, exchange_code?: string) =>
  call<{ list: PagedList<GoodsCard> }>('GET', '/api/shop/goods', {
    page,
    ...(exchange_code && { exchange_code }),
  }).then(({ list = noPage() }) => list)
