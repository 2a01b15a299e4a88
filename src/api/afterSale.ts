import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { Address } from './addresses'

/** What is wanted: 0 the money alone, 1 to give goods back, 2 others in their place, 3 what was missing. */
export type AfterSaleType = 0 | 1 | 2 | 3

/** A line of an order, as far as something can still be claimed for it. */
export interface ClaimableGoods {
  id: number
  goods_cover: string
  goods_name: string
  goods_model_name: string
  /** How many. */
  num: number
  /** For one of them, in fen. */
  total_actual_price: number
  minimum_purchase?: number
}

export interface RefundCause {
  id: number
  value: string
}

export interface AfterSaleRequest {
  order_id: string
  type: AfterSaleType
  cause?: string
  linkman?: string
  phone?: string
  cause_many?: string
  /** Uploaded pictures. */
  proof_one?: number
  proof_two?: number
  proof_three?: number
  order_goods_ids?: { id: number; type?: number; num: number }[]
  address_id?: number
}

/** A request as its buyer follows it. Prices in fen, times in milliseconds. */
export interface AfterSaleRecord {
  id: number
  sn: string
  type: AfterSaleType
  type_text: string
  /** 0 waits for the shop, 1 done, 2 goods are to be sent, 3 refused, 4 cancelled, 5 goods on their way back. */
  status: number
  status_text: string
  status_desc?: string
  aftersales_goods: { order_goods: ClaimableGoods }[]
  order_split?: { user_express_price: number }
  aftersales_actual_price: number
  allow_refund_price: number
  refund_price: number
  cause: string
  cause_many: string
  created_at: number
  refund_time?: number
  exchange_express_sn?: string
  exchange_express_time?: number
  replenish_express_sn?: string
  replenish_express_time?: number
  proof_one?: string
  proof_two?: string
  proof_three?: string
  reject_cause?: string
  /** 1: the goods can be sent back. */
  is_allow_return: number
  return_address?: Pick<Address, 'province' | 'city' | 'district' | 'address' | 'consignee' | 'phone'>
  /** The parcel in which they come back. */
  express_sn?: string
}

export interface Claimable {
  list: ClaimableGoods[]
  /** What one should know before giving something back; empty when one gets what one has paid. */
  data?: { refund_notice: string }
}

export const getClaimable = (order_id: string) =>
  call<Partial<Claimable>>('GET', '/api/get/wait/refund/goodses', { order_id }).then(
    ({ data, list = [] }): Claimable => ({ data, list }),
  )

export const getClaimableGoods = (order_id: string) => getClaimable(order_id).then(({ list }) => list)

/** `type`: 1 for a return, 2 a refund, 3 a reissue, 4 an exchange. */
export const getRefundCauses = (type: number) =>
  call<{ list: RefundCause[] }>('GET', '/api/get/refund/cause', { type }).then(({ list = [] }) => list)

export const requestAfterSale = (request: AfterSaleRequest) =>
  call('POST', '/api/shop/order/refund', deleteObj({ ...request }), { isLoading: request.type === 0 })

const whole = (request: AfterSaleRecord): AfterSaleRecord => ({
  ...request,
  aftersales_goods: (request.aftersales_goods ?? []).filter(({ order_goods }) => order_goods),
})

export const getAfterSales = (query: Record<string, string | number>) =>
  call<{ list: PagedList<AfterSaleRecord> }>('GET', '/api/shop/order/refund', query).then(({ list = noPage() }) => ({
    ...list,
    data: list.data.map(whole),
  }))

export const getAfterSale = (id: string) =>
  call<{ data: AfterSaleRecord }>('GET', `/api/shop/order/refund/${id}`).then(({ data }) => data && whole(data))

export const sendWaybill = (id: string, express_sn: string) =>
  call('PUT', `/api/shop/orders/aftersales/user/return/${id}`, { express_sn })

/** How things are given back, as HTML. */
export const getReturnRules = () =>
  call<{ data: { value: string } }>('GET', '/api/shop/return/desc').then(({ data }) => data?.value)
