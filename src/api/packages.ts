import { call, LOOKED_FOR } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import type { Query } from '@/kit/pages'
import type { CreatedOrder, OrderConfirmParams, OrderRequest } from './orders'
import { wholeOffer, type PointsOffer } from './pickUpOrders'

// Goods that are sold together. Prices in fen, times in ms.

/** Goods of which one puts an order together, in groups with a least amount each. */
export interface GoodsGroup {
  id: number
  /** The least amount; other offers name it differently. */
  min_buy_price?: number
  subtotal_price?: number
  item: GroupGoods[]
}

export interface GroupGoods {
  id: number
  goods_name: string
  goods_cover: string
  sale_price: number
  /** For each model. Without a most there is no limit. */
  min_num?: number
  max_num?: number
  goods_models?: { id: number; name: string }[]
}

export interface CombinationPackage {
  id: number
  /** A text with markup. */
  content: string
  cover: string
  opening_start_time: number
  opening_end_time: number
  groups: GoodsGroup[]
}

/** Lists that hold nothing may be missing. */
export const wholeGroups = <Offer extends { groups: GoodsGroup[] }>(offer: Offer): Offer => ({
  ...offer,
  groups: (offer.groups ?? []).map(group => completed(group, { item: [] })),
})

export const getPackage = (id: string) =>
  call<{ data: CombinationPackage }>('GET', `/api/agency/goods/combination/packages/${id}`, undefined, {
    quiet: true,
  }).then(({ data }) => data && wholeGroups(data))

/** Some goods of a group, as an order names them. */
export interface GroupLine {
  item_id: number
  /** 0 without models. */
  model_id?: number
  num: number
}

export interface PackageRequest extends Pick<OrderRequest, 'address_id' | 'bind_phone'> {
  package_id?: number
  goods: GroupLine[]
}

export const pricePackage = (request: PackageRequest) =>
  call<{ data: { total_price: number; express_price: number } }>(
    'POST',
    '/api/agency/order/combination/packages/confirm',
    deleteObj({ ...request }),
    { quiet: true, reads: true },
  ).then(({ data }) => data)

/** Why nothing can be sent to an address. */
export interface AddressRefusal {
  is_verify_address: 1
  verify_address_msg: string
}

export type OrderOrAddress = CreatedOrder | AddressRefusal

export const createPackageOrder = (request: PackageRequest) =>
  call<{ data: OrderOrAddress }>(
    'POST',
    '/api/agency/order/combination/packages',
    deleteObj({ ...request }),
    LOOKED_FOR,
  ).then(({ data }) => data)

/** What costs less for whoever buys for the first time. */
export interface FirstOrderOffer extends Required<
  Pick<OrderConfirmParams, 'type' | 'goods_sku_id' | 'goods_model_id' | 'is_first_order_discount_goods'>
> {
  id: number
  /** A text with markup. */
  text: string
  cover: string
  goods_models: { id: number; name: string }[]
}

export const getFirstOrderOffer = () =>
  call<{ data: FirstOrderOffer }>('GET', '/api/coupon/goods/detail', undefined, { quiet: true }).then(
    ({ data }) => data && completed(data, { goods_models: [] }),
  )

/** Some goods that are bought as one. */
export interface GiftBagOrder extends PointsOffer {
  comb_total_price: number
  user_express_price: number
  /** `express_type` 1: picked up. */
  group_booking?: { express_type: number }
}

export interface GiftBagGroup {
  provider_name: string
  provider_template_id: number
  goods_list: {
    goods_id: number
    goods_name: string
    goods_cover: string
    comb_num: number
    num: number
    stock: number
    total_actual_price: number
    items: { goods_name: string; goods_sku_name: string; total_actual_price: number; num: number; image: string }[]
  }[]
}

/** Its page passes on what it was opened with. */
export const priceGiftBag = (query: Query) =>
  call<{ data: GiftBagOrder; list: GiftBagGroup[] }>('POST', '/api/goods_joint/order/pre', query, {
    quiet: true,
    reads: true,
  }).then(
    ({ data, list = [] }) =>
      data && {
        ...completed(wholeOffer(data), { comb_total_price: 0, user_express_price: 0 }),
        groups: list.map(group => completed(group, { goods_list: [] })),
      },
  )

export interface GiftBagRequest extends Pick<
  OrderRequest,
  'num' | 'device' | 'express' | 'pick_up_address_id' | 'adderss_id' | 'provider' | 'is_integral_deduct'
> {
  comb_id?: string
}

export const createGiftBagOrder = (request: GiftBagRequest) =>
  call<{ data: CreatedOrder }>('POST', '/api/goods_joint/order', deleteObj({ ...request }), LOOKED_FOR).then(
    ({ data }) => data,
  )
