import { call } from '@/common/call'
import { completed } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { ShopOrder } from './orders'

// Orders that a reseller serves from his own stock.

export interface SupplyLine {
  id: number
  /** As the shelf calls it where one restocks, which may have an id for each flavour. */
  goods_id: number
  goods_name: string
  goods_cover: string
  goods_model_name: string
  /** In fen. */
  sale_price: number
  num: number
  /** How many he has. */
  now_stock_num?: number
}

/** What he can decide. */
export interface CanDo {
  can_profit?: boolean
  can_waive?: boolean
  need_replenish?: boolean
  can_unup?: boolean
  need_up?: boolean
}

export interface Supply {
  id: number
  /** 0 waits for him, 1 supplied, 2 lapsed. */
  status: number
  user?: { username: string }
  can_do: CanDo
  order: { order_sn: string; goods_price: number; goods: SupplyLine[] }
}

export interface SupplyDetail {
  detail?: Omit<Supply, 'order'>
  order: Supply['order'] & {
    express_price: number
    actual_price: number
    out_trade_no?: string
    pay_time?: number
    created_at: number
    deliver_time?: number
    confirm_time?: number
    cancel_time?: number
    repeal_reason?: string
  }
}

/** Lists that hold nothing may be missing. */
const whole = <Row extends Pick<Supply, 'order'>>(row: Row): Row => ({
  ...row,
  order: completed(row.order, { goods: [] }),
})

/** What his customers have bought in the shop. */
export const getRetailOrders = (query: { page: number; status?: number }) =>
  call<{ list: PagedList<ShopOrder> }>('GET', '/api/agency/orders', query).then(({ list = noPage() }) => list)

export const getSupplies = (query: { page: number; status?: number }) =>
  call<{ list: PagedList<Supply> }>('GET', '/api/agency/distributor/orders', query).then(({ list = noPage() }) => ({
    ...list,
    data: list.data.filter(({ order }) => order).map(whole),
  }))

export const getSupply = (id: string) =>
  call<{ data: SupplyDetail }>('GET', `/api/agency/distributor/orders/${encodeURIComponent(id)}`).then(({ data }) =>
    data?.detail && data.order ? whole(data) : undefined,
  )

export type Decision = 'profit' | 'waive' | 'unup'

export const decideSupply = (id: number, decision: Decision) =>
  call('POST', `/api/agency/supplier/${id}/${decision}`, {}, { isLoading: true })
