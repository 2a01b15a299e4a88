import { call } from '@/common/call'

/** Whether a code pays for some goods. The order that carries it uses it up. */
export const checkExchangeCode = (goods_id: number, code: string) =>
  call('POST', '/api/ex_change/ex_change', { goods_id, code }, { isLoading: true })
