import { call, LOOKED_FOR, PAYMENT, type CallOptions } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { OrderRequest } from './orders'
import type { PayAnswer } from './payments'
import type { TransferRequest } from './transfers'
import type { TrackStep } from '@/rules/orders'

// What is exchanged for points, from the confirmation to the doorstep. Money in fen, points whole.

/** What is to be exchanged, as the page that confirms it gets it. */
export interface PointsChoice {
  product_id: string
  product_sku_id?: string
  num: number
  type?: string
  seckill_id?: string
}

export interface PointsLine {
  goods_id: number
  goods_name: string
  goods_sku_name: string
  goods_cover: string
  num: number
  stock: number
  integral_price: number
  unit_price: number
}

export interface PricedPoints {
  is_electronic_card_coupons: number
  /** With the freight. */
  total_price: number
  total_integral_price: number
  user_express_price: number
  seckill?: { is_limit_num: number }
  limit_num?: number
  list: { provider_name: string; provider_template_id: number; goods_list: PointsLine[] }[]
}

export interface CreatedPointsOrder {
  order_id: number
  order_sn: string
  /** Nothing is left to pay. */
  pay_done?: boolean
}

const SHOP = '/api/integral/shop'
const DEVICE = { device: 'WX' }

/** The page says itself why there is no price. */
export const pricePoints = (choice: PointsChoice, address_id?: number) =>
  call<{ data: Omit<PricedPoints, 'list'>; list: PricedPoints['list'] }>(
    'POST',
    `${SHOP}/integral/confirm/orders`,
    deleteObj({ ...choice, ...DEVICE, address_id }),
    { quiet: true, reads: true },
  ).then(({ data, list = [] }): PricedPoints => ({
    ...data,
    list: list.map(group => completed(group, { goods_list: [] })),
  }))

/** Codes go to a phone, everything else to an address. */
export interface PointsRequest
  extends PointsChoice, Pick<OrderRequest, 'address_id' | 'adderss_id' | 'phone' | 'provider'> {
  /** That of the page that sends it. */
  request_no: string
}

export const createPointsOrder = (request: PointsRequest) =>
  call<{ data: CreatedPointsOrder }>(
    'POST',
    `${SHOP}/integral/orders`,
    deleteObj({ ...request, ...DEVICE }),
    LOOKED_FOR,
  ).then(({ data }) => data)

export interface PointsRecord {
  id: number
  /** 2: a coupon, which has no page. */
  type: number
  order_sn: string
  status: number
  use_integral: number
  total_price: number
  product_cover: string
  item: { product_name: string }
  created_at: number
}

export const getPointsRecords = (page: number, options?: CallOptions) =>
  call<{ list: PagedList<PointsRecord> }>('GET', `${SHOP}/product/order/list`, { page }, options).then(
    ({ list = noPage() }) => list,
  )

interface PointsOrderLine {
  goods_id: number
  goods_name?: string
  product_name?: string
  goods_sku_name: string
  product_cover?: string
  sale_integral: number
  unit_price: number
  num: number
}

type Latest = { context: string; time: string; express_name: string; express_num: string }

export interface PointsOrder {
  id: number
  status: number
  is_aftersales: number
  is_electronic_card_coupons: number
  valid_time: number
  is_master_pay_many: number
  is_pay_many: boolean
  paid_price: number
  lack_price: number
  /** From this price on it can be paid in parts; 0 never. */
  pay_many_use_price?: number
  express?: Latest | [] | '' | Record<string, never>
  address?: { consignee: string; phone: string; province: string; city: string; district: string; address: string }
  order_goods: PointsOrderLine | PointsOrderLine[]
  actual_price: number
  express_price: number
  use_integral: number
  order_sn: string
  created_at: number
  pay_time?: number
  deliver_time?: number
  close_time?: number
  desc?: string
  /** Why it was closed. */
  remark?: string
  refund_price?: number
}

/** What is still due is only said of an order that is paid in parts; of others it may be 0. */
const withDue = (order: PointsOrder): PointsOrder => {
  const { actual_price, paid_price = 0 } = order
  return { ...completed(order, { order_goods: [] }), paid_price, lack_price: actual_price - paid_price }
}

export const getPointsOrder = (id: string, options?: CallOptions) =>
  call<{ data: PointsOrder }>('GET', `${SHOP}/product/order/detail/${id}`, undefined, options).then(
    ({ data }) => data && withDue(data),
  )

export const cancelPointsOrder = (id: number) => call('PUT', `${SHOP}/order/cancel/${id}`, {}, { isLoading: true })

/** Its time is over, as far as this phone knows. */
export const lapsePointsOrder = (id: number) => call('PUT', `${SHOP}/cancel/orders/${id}`, {}, { quiet: true })

/** Codes that were paid but never sent are sent now. */
export const sendMissingCodes = (order_split_id: number) =>
  call('POST', `${SHOP}/order/user/ecc/compensate`, { order_split_id }, { quiet: true })

export interface PointsParcel {
  product_cover: string
  product_num: number
  sign_status_text: string
  express_name: string
  express_num: string
}

export const getPointsParcel = (order_id: string) =>
  call<{ data?: Partial<PointsParcel>; list?: TrackStep[] }>(
    'GET',
    `${SHOP}/get/integral/order/expresses/${order_id}`,
  ).then(({ data = {}, list = [] }) => ({ data, list }))

export interface PointsPayment extends TransferRequest {
  /** In fen, where it is paid in parts. */
  price_pay_many?: number
}

export const payPointsOrder = (order_id: string, request: PointsPayment) =>
  call<{ data?: PayAnswer }>(
    'POST',
    `${SHOP}/order/pays`,
    deleteObj({ order_id, callback: '/pages/index/index', ...request }),
    PAYMENT,
  ).then(({ data }) => data ?? {})
