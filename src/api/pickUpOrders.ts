import { call } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import type { CouponRule } from './coupons'
import type { OrderRequest } from './orders'

/** Points that can pay a part of an order. */
export interface PointsOffer {
  self_integral: number
  /** As many of them as can be used. */
  allow_integral: number
  /** What these pay, in fen. */
  integral_deduct_price: number
}

/** Who has no points is offered none. */
export const wholeOffer = <Offer extends PointsOffer>(offer: Offer): Offer =>
  completed<PointsOffer>(offer, { self_integral: 0, allow_integral: 0, integral_deduct_price: 0 }) as Offer

/** A usable coupon in one record. */
export interface FlatCoupon extends CouponRule {
  id: number
  name: string
  type: number
  end_time: number
  is_all_goods: number
}

/** A priced order that can be fetched; amounts in fen. */
export interface PickUpOrder extends PointsOffer {
  total_price: number
  user_express_price: number
  coupon_reduce_price: number
  coupon_list?: FlatCoupon[]
}

export interface PickUpGroup {
  provider_name: string
  provider_template_id: number
  goods_list: {
    goods_id: number
    cart_id?: number
    goods_name: string
    goods_model_name: string
    goods_cover: string
    num: number
    stock: number
    minimum_purchase: number
    /** What one piece is sold for. */
    goods_cost_price: number
  }[]
}

export const pricePickUp = (request: OrderRequest) =>
  call<{ data: PickUpOrder; list: PickUpGroup[] }>('POST', '/api/shop/confirm/orders', deleteObj({ ...request }), {
    quiet: true,
    reads: true,
  }).then(
    ({ data, list = [] }) =>
      data && {
        ...completed(wholeOffer(data), { total_price: 0, user_express_price: 0, coupon_reduce_price: 0 }),
        groups: list.map(group => completed(group, { goods_list: [] })),
      },
  )
