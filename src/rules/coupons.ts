import type { Coupon, MineCoupon, UserCoupon } from '@/api/coupons'
import { saysNo } from './answers'
import { date } from './time'

const REDUCES_FROM = 1
const DISCOUNTS = 2

const NAMES = ['无门槛券', '满减券', '折扣券']

/** One coupon as all its cards show it, whichever record it came in. Amounts in fen. */
export interface CouponFace {
  /** That of the record it came in. */
  id: number
  name: string
  kind: string
  /** What it takes off; 0 for a discount. */
  fen: number
  /** In 折; 0 for an amount. */
  discount: number
  /** 0 without one. */
  threshold: number
  /** The most that a discount takes off; 0 without a limit. */
  most: number
  isForAll: boolean
  validity: string
  /** From when until when, or for how long. */
  span: string
  orders: string
  isUsed: boolean
  isExpired: boolean
}

/** Without trailing zeros: 10.5 for 1050. */
export const plainYuan = (fen = 0) => String(fen / 100)

const day = (time?: number) => (time ? date('Y/m/d', time) : '-')
const moment = (time?: number) => (time ? date('Y/m/d H:i:s', time) : '-')
/** From one moment to another. A line ends between the two, never within one. */
const fromTo = (start?: number, end?: number) => `${moment(start)}-\u200b${moment(end)}`.replaceAll(' ', '\u00a0')
const fromClaim = (days = 0) => `领取后有效期 ${days} 天`

function fromCoupon({ id, name, type, coupon_rule: rule = {}, is_all_goods, ...coupon }: Coupon) {
  const { valid_time_type, valid_day, end_time } = coupon
  const isOpen = type === 0 || (type === DISCOUNTS && saysNo(rule.discount_is_all_allow))
  return {
    id,
    name,
    kind: NAMES[type] ?? '',
    fen: type === DISCOUNTS ? 0 : ((type === REDUCES_FROM ? rule.reach_reduce_price : rule.coupon_price) ?? 0),
    discount: type === DISCOUNTS ? (rule.discount ?? 0) : 0,
    threshold: isOpen ? 0 : ((type === REDUCES_FROM ? rule.reach_condition_price : rule.discount_condition_price) ?? 0),
    most: rule.is_upper_limit_price ? (rule.discount_upper_limit_price ?? 0) : 0,
    isForAll: is_all_goods === 1,
    validity: valid_time_type === 1 ? fromClaim(valid_day) : valid_time_type === 0 ? `有效期至${day(end_time)}` : '',
    span: '',
    orders: '',
    isUsed: false,
    isExpired: false,
  }
}

const ORDERS = ['', '零售', '自营', '海关商品', '补货', '直升装', '自提']

/** Of one that can be claimed. */
export const couponFace = (coupon: Coupon): CouponFace => fromCoupon(coupon)

/** Of one over the goods that it is good for. */
export const faceOverGoods = (coupon: Coupon): CouponFace => ({
  ...fromCoupon(coupon),
  validity:
    coupon.valid_time_type === 1 ? `领取后${coupon.valid_day ?? 0}天内有效` : `有效期至 ${day(coupon.end_time)}`,
})

/** Of one that somebody holds. */
export function heldFace({ id, coupon, start_time, end_time, valid_time_type, ...held }: UserCoupon): CouponFace {
  return {
    ...fromCoupon(coupon),
    id,
    validity: `有效期至 ${day(end_time)}`,
    span: valid_time_type === 1 ? fromClaim(held.day) : fromTo(start_time, end_time),
    orders: (held.scens ?? []).flatMap(({ scen_id }) => ORDERS[scen_id] || []).join('/'),
    isUsed: Boolean(held.is_use),
    isExpired: held.status === 2,
  }
}

/** Of one that an order of stock can use. */
export const restockFace = (coupon: UserCoupon): CouponFace => ({
  ...heldFace(coupon),
  validity: `有效期至 ${coupon.end_time ? date('Y.m.d', coupon.end_time) : '-'}`,
})

const USED = 1
const EXPIRED = 2

/** Of one in the flat record, whose state stands beside it. */
export function mineFace(coupon: MineCoupon, status = 0): CouponFace {
  const { id, name, type, validity_period_type, fix_time, start_time, end_time } = coupon
  const isDays = validity_period_type === 1
  const amounts = [coupon.no_threshold_coupon_amount, coupon.threshold_coupon_preferential_amount]
  const thresholds = [0, coupon.threshold_coupon_amount, coupon.discount_coupon_threshold_amount]
  return {
    id,
    name,
    kind: NAMES[type] ?? '',
    fen: amounts[type] ?? 0,
    discount: type === DISCOUNTS ? (coupon.discount_coupon_discount ?? 0) / 10 : 0,
    threshold: thresholds[type] ?? 0,
    most: coupon.is_discount_coupon_max_amount ? (coupon.discount_coupon_max_amount ?? 0) : 0,
    isForAll: saysNo(coupon.is_shop_limit),
    validity: isDays ? fromClaim(fix_time) : `有效期至${day(end_time)}`,
    span: isDays ? fromClaim(fix_time) : fromTo(start_time, end_time),
    orders: '',
    isUsed: status === USED,
    isExpired: status === EXPIRED,
  }
}

/** Stands behind what a coupon is good for. */
export const mostText = ({ most }: CouponFace) => (most ? ` | 最高抵扣${plainYuan(most)}元` : '')

export const scopeText = (face: CouponFace) => `${face.isForAll ? '全部商品可用' : '限指定商品可用'}${mostText(face)}`

/** Why a coupon can't be claimed any more; empty when it can. */
export function claimTrouble({ surplus_coupon_num, user_surplus_coupon_num }: Partial<Coupon>) {
  if (!surplus_coupon_num) return '已抢完'
  return user_surplus_coupon_num ? '' : '已达领取上限'
}

/** What holds for a coupon that can be had, each with its name. */
export function couponTerms(coupon: Coupon & { start_time?: number }): [name: string, text: string][] {
  const { valid_time_type, valid_day, start_time, end_time } = coupon
  const { kind, fen, discount, threshold, most } = fromCoupon(coupon)
  const limit = most ? `，最高抵扣${plainYuan(most)}元` : ''
  return [
    ['有效时间', valid_time_type === 1 ? fromClaim(valid_day) : fromTo(start_time, end_time)],
    [kind, discount ? `${discount} 折${limit}` : `减 ${plainYuan(fen)} 元`],
    ['使用限制', threshold ? `满 ${plainYuan(threshold)} 可使用` : '无门槛'],
  ]
}
