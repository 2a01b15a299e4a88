import { call, LOOKED_FOR, QUIET_LOOK, type CallOptions } from '@/common/call'
import { completed, deleteObj, packRecord, unpackRecord } from '@/common/records'
import { tidyAnswer } from '@/rules/answers'
import { noPage, type PagedList } from '@/store/services'
import type { Address } from './addresses'
import type { UserCoupon } from './coupons'
import type { SelfMention } from './pickUpPoints'

/** What is to be bought, as it reaches the page where an order is confirmed. */
export interface OrderConfirmParams {
  goods_id?: number
  goods_sku_id?: number
  num?: number
  /** As that of the goods. */
  type?: number
  ismain?: boolean
  /** 0 without one. */
  goods_model_id?: number
  model_id?: number
  seckill_id?: number
  is_seckill?: boolean
  exchange_code?: string
  /** The report that led to the goods. */
  tongue_diagnosis_id?: string
  /** People order together: what one has put down there. */
  group_booking_id?: number
  /** 1 picked up. */
  express?: number
  /** Lines of the cart in place of goods, by either name, with a number where it isn't that of the cart. */
  cart?: { id?: number; cart_id?: number; num?: number }[]
  shop_type?: number
  /** A first order's pack: three pieces in any mix of its models. */
  is_first_order_discount_goods?: boolean
  goods_models?: { id: number; name: string; num: number; max_num: number }[]
  /** Friends buy together: the group buy, and the team that one joins. */
  group_buy_id?: number
  group_buy_info_id?: number
}

/** The address of the page that confirms the order. */
export function confirmRoute(params: OrderConfirmParams) {
  const page = params.is_seckill ? 'seckill_goods' : 'goods'
  return `/order/confirm/${page}?params=${packRecord(params)}`
}

/** Reads what is to be bought, packed as one record or as fields of their own, whose values are texts. */
export function readRecord(query: Record<string, string | undefined>): OrderConfirmParams {
  const record = unpackRecord<Record<string, unknown>>(query.params) ?? { ...query }
  const numbers = Object.entries(record).map(([key, value]) => {
    if (key === 'cart') return [key, tidyAnswer(typeof value === 'string' ? unpackRecord(value) : value)]
    const isNumber = key !== 'exchange_code' && typeof value === 'string' && /^\d{1,15}$/.test(value)
    return [key, isNumber ? Number(value) : value]
  })
  return Object.fromEntries(numbers)
}

// Prices in fen, points in hundredths.

export interface ConfirmLine {
  goods_id: number
  goods_name: string
  /** As that of the goods: 3 comes from abroad. */
  goods_type: number
  num: number
  /** -1 any number. */
  can_buy_num: number
  /** Says so to whoever wants more. */
  buyTips?: string
  cart_id?: number
  goods_model_name: string
  goods_cover: string
  goods_price: number
  total_actual_price: number
  integral_deduction: number
  minimum_purchase: number
  /** Ordered with a group: how many was said there. */
  isGroup?: boolean
}

/** What one seller sends. */
export interface ConfirmGroup {
  provider_template_id: number
  /** Without one the kind of goods names it. */
  provider_name?: string
  order_goods: ConfirmLine[]
}

export interface ConfirmTotals {
  total_goods_sale_price: number
  total_express_price: number
  total_tax_price: number
  total_actual_price: number
  total_integral_deduction: number
}

export interface UsableCoupon extends UserCoupon {
  /** What it takes off this order. */
  reduce_price: number
}

export interface Gift {
  gift_code: string
  gift_title: string
  gift_name: string
  gift_cover: string
  gift_num: number
}

export interface FullGift {
  goods_id: number
  goods_name: string
  goods_image: string
  num: number
}

export interface IdentityRecord {
  name: string
  idcard: string
  photo_front: string
  photo_back: string
}

/** A priced order. */
export interface PricedOrder {
  order_list: ConfirmGroup[]
  total_data: ConfirmTotals
  full_reduction_amount: number
  /** What a code pays for: the goods, and the freight beside them. */
  total_price?: number
  user_express_price?: number
  /** Without one the order takes none. */
  coupon_list?: UsableCoupon[]
  coupon_selected?: UsableCoupon
  gift_info: Gift[]
  full_gift_activity_info: FullGift[]
  is_first_order: number
  /** Whether somebody looks after the buyer already. */
  is_parent: number
  is_bind_phone: number
  /** Why the address won't do; empty when it does. */
  is_verify_address: string
  is_need_integral: number
  real_name?: IdentityRecord
  /** 9: nothing is delivered. */
  sence?: number
  /** 4: people order together. */
  type?: number
  /** 2: paid once the group has closed. */
  group_order_type?: number
  /** `express_type` 1: picked up. */
  group_booking?: { express_type: number }
}

export interface CreatedOrder {
  /** Groups what several sellers send. */
  main_order_id?: number
  order_id: number
  /** By this who stands in line asks for his order. */
  order_sn?: string
  /** False: no pay page follows, mostly since nothing is left to pay. */
  need_pay?: boolean
  /** Something can be sent to its address. */
  is_verify_address?: 0
}

/** For one order card: what the buyer tells its seller. */
export interface SellerNote {
  provider_template_id: number
  desc: string
}

/** What is sent to have an order priced, then created. The calls have different names for the same address or coupon. */
export interface OrderRequest extends OrderConfirmParams {
  /** Pages that also offer a pick-up point or pay with points say "WX". */
  device?: 'APP' | 'WX'
  user_address_id?: number
  address_id?: number
  adderss_id?: number
  pick_up_address_id?: number
  self_mention_id?: number
  /** 0 for none; without one the server may choose. */
  coupon_id?: number
  user_coupon_id?: number
  /** 1: points pay a part of it. */
  is_integral_deduct?: number
  provider?: SellerNote[]
  /** Who has invited to the group. */
  share_from?: string
  is_tongue_diagnosis?: number
  /** The phone of whoever is to look after the buyer. */
  bind_phone?: string
  /** 1: the consignee's phone becomes the buyer's own; 0: he was asked and wants that not. */
  is_bind_address_phone?: number
  /** Who gets what comes from abroad; of a photo its upload id, or where it lies since an earlier order. */
  name?: string
  idcard?: string
  photo_front?: number | string
  photo_back?: number | string
  /** Who gets what a code pays for. */
  account_manager?: string
  account_username?: string
  account_crm_phone?: string
  phone?: string
}

/** The page says itself why there is no price. */
export const priceOrder = (request: OrderRequest) =>
  call<{ data: PricedOrder }>('POST', '/api/shop/order/confirm', request, { quiet: true, reads: true }).then(
    ({ data }) =>
      data && {
        ...completed(data, { total_data: {} as ConfirmTotals, gift_info: [], full_gift_activity_info: [] }),
        order_list: (data.order_list ?? []).map(group => completed(group, { order_goods: [] })),
        coupon_list: data.coupon_list?.filter(({ coupon }) => coupon),
      },
  )

const create = (request: OrderRequest) =>
  call<{ data: CreatedOrder }>('POST', '/api/shop/orders', request, LOOKED_FOR).then(({ data }) => data)

export const createOrder = (request: OrderRequest) => create(deleteObj({ ...request }))

/** What a code pays for: here empty fields are sent as well. */
export const createExchange = create

/** Who buys in a flash sale stands in line: there is none while he waits, -1 when all was sold. */
export const getQueuedOrder = (order_sn: string) =>
  call<{ data?: { order_id?: number } }>('GET', '/api/shop/seckill/pollings', { order_sn }).then(
    ({ data }) => data?.order_id,
  )

export interface OrderGoods {
  id: number
  goods_id: number
  goods_name: string
  goods_cover: string
  goods_model_name: string
  num: number
  sale_price: number
  integral_deduction: number
  is_gift?: number
  gift_name?: string
  gift_code?: string
  /** In an exchange: 2 is what one gets. */
  exchange_type?: number
}

export interface Parcel {
  goods_cover: string
  goods_num: number
  /** 3: it has been handed over. */
  sign_status: number
  express_name: string
  express_num: string
  /** The carrier's record, as JSON. */
  data_content: string
}

export interface ShopOrder {
  id: number
  /** Groups what several sellers send. */
  main_order_id?: number
  order_sn: string
  /** As `orderStatus` names them. */
  status: number
  /** Its kind: 0 the shop, 3 picked up from stock, 4 stock, 9 an exchange. */
  type: number
  /** 2: picked up. */
  send_express_type: number
  goods_price: number
  express_price: number
  tax_price: number
  coupon_price: number
  full_reduction_price: number
  integral_deduction: number
  actual_price: number
  paid_price?: number
  group_booking_id?: number
  group_booking_price?: number
  paid_deposit?: number
  total_deposit?: number
  group_status?: number
  group_booking?: { title: string }
  /** Bought with friends, of whom some are missing. */
  lacks_team?: boolean
  pay_method?: number
  pay_time?: number
  out_trade_no?: string
  valid_time: number
  created_at: number
  deliver_time?: number
  express_time?: number
  /** 2: parcels are on their way. */
  express_status?: number
  expresses: Parcel[]
  desc: string
  fail_reason: string
  can_cancel?: number
  can_receipt?: number
  is_aftersales: number
  aftersales_id: number
  /** 0 while goods can be given back. */
  is_allow_aftersales: number
  /** Where it is fetched. */
  self_mention?: SelfMention
  address?: Pick<Address, 'consignee' | 'phone' | 'province' | 'city' | 'district' | 'town' | 'address'>
  goods: OrderGoods[]
  /** What was bought, without gifts. */
  order_goods: (OrderGoods & { goods_sku_id: number; goods_sku_name: string; goods_price: number })[]
  full_gift_activity_info: FullGift[]
}

/** Lists that hold nothing may be missing. */
export const wholeOrder = <Order extends ShopOrder>(order: Order): Order =>
  completed<ShopOrder>(order, { goods: [], order_goods: [], expresses: [], full_gift_activity_info: [] }) as Order

export const getOrders = (
  query: { page: number; status?: number; type?: string; order_type?: string },
  options?: CallOptions,
) =>
  call<{ list: PagedList<ShopOrder> }>('GET', '/api/shop/orders', query, options).then(
    ({ list = noPage() }) => list && { ...list, data: list.data.map(wholeOrder) },
  )

/** Those of the shop, or of another kind, to find one among them. */
export const getNewestOrders = (type?: number) =>
  getOrders(type ? { page: 1, type: String(type) } : { page: 1, order_type: '1' }, QUIET_LOOK).then(({ data }) => data)

export const getOrder = (id: string | number, isAgency = false) =>
  call<{ data: ShopOrder }>('GET', `/api/${isAgency ? 'agency' : 'shop'}/orders/${id}`).then(
    ({ data }) => data && wholeOrder(data),
  )

/** An order, or a main order that groups several. */
export type OrderKey = { order_id: string | number } | { main_order_id: string | number }

/** Fails where the server doesn't have such an order. */
export const checkOrder = (order_id: number) => call('GET', '/api/shop/master/orders', { order_id }, LOOKED_FOR)

export const cancelOrder = (id: number) => call('PUT', `/api/shop/order/cancels/${id}`, {}, { isLoading: true })

export const confirmReceipt = (id: number) => call('PUT', `/api/shop/order/receipts/${id}`, {}, { isLoading: true })
