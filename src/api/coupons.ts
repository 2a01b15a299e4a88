import { call } from '@/common/call'
import { noPage, type PagedList } from '@/store/services'

/** What a coupon takes off; amounts in fen. */
export interface CouponRule {
  coupon_price?: number
  reach_condition_price?: number
  reach_reduce_price?: number
  /** In 折: 8.5 is fifteen percent off. */
  discount?: number
  discount_condition_price?: number
  /** 0: without a threshold. */
  discount_is_all_allow?: number
  is_upper_limit_price?: number
  discount_upper_limit_price?: number
}

/** A coupon as it can be claimed. */
export interface Coupon {
  id: number
  name: string
  /** 0 an amount, 1 an amount from a threshold on, 2 a discount. */
  type: number
  /** 1: so many days from the claim; 0: until a day. */
  valid_time_type: number
  valid_day?: number
  end_time?: number
  is_all_goods: number
  coupon_rule: CouponRule
  surplus_coupon_num?: number
  user_surplus_coupon_num?: number
  is_receive?: number
  receive_start_time?: number
  receive_end_time?: number
  /** A text with markup. */
  text?: string
}

/** A coupon that somebody holds. */
export interface UserCoupon {
  id: number
  coupon: Coupon
  start_time: number
  end_time: number
  valid_time_type: number
  day?: number
  is_use: number
  /** 1 usable, 2 expired. */
  status: number
  scens: { scen_id: number }[]
}

/** The same in one record, as the second list of one's coupons has it. */
export interface MineCoupon {
  id: number
  name: string
  type: number
  validity_period_type: number
  fix_time?: number
  start_time: number
  end_time: number
  /** 0: every goods. */
  is_shop_limit: number
  no_threshold_coupon_amount?: number
  threshold_coupon_amount?: number
  threshold_coupon_preferential_amount?: number
  /** In tenths of 折. */
  discount_coupon_discount?: number
  discount_coupon_threshold_amount?: number
  is_discount_coupon_max_amount?: number
  discount_coupon_max_amount?: number
}

export interface CouponGoods {
  goods_id: number
  shop_goods?: {
    cover: string
    name: string
    sale_num: number
    cost_price: number
    market_price?: number
    tagname: string[]
  }
}

export const getCoupons = (page: number) =>
  call<{ list: PagedList<Coupon> }>('GET', '/api/coupons', { page }).then(({ list = noPage() }) => list)

export const getCoupon = (id: string) => call<{ data: Coupon }>('GET', `/api/coupon/${id}`).then(({ data }) => data)

/** With `quiet` the page says itself why not. */
export const claimCoupon = (coupon_id: number, quiet = false) =>
  call('POST', '/api/coupons', { coupon_id, num: 1 }, { isLoading: true, quiet })

export const getCouponRules = () => call<{ data: string }>('GET', '/api/coupon/desc').then(({ data }) => data)

const HELD = [{ is_use: 0 }, { is_use: 1 }, { is_useless: 1 }]

export interface HeldCoupons<Entry> {
  /** Unused, used and expired ones. */
  counts: [number, number, number]
  list: PagedList<Entry>
}

/** A coupon that the shop has deleted may still stand in the list of who held it. */
const withCoupon = <Entry extends { coupon?: unknown }>(list: PagedList<Entry> = noPage()) => ({
  ...list,
  data: list.data.filter(({ coupon }) => coupon),
})

/** `kind`: 0 unused, 1 used, 2 expired. */
export const getUserCoupons = async (kind: number, page: number): Promise<HeldCoupons<UserCoupon>> => {
  const { data, list } = await call<{
    data?: { no_use_num?: number; use_num?: number; useless_num?: number }
    list: PagedList<UserCoupon>
  }>('GET', '/api/user/coupons', { ...HELD[kind], page })
  return { counts: [data?.no_use_num ?? 0, data?.use_num ?? 0, data?.useless_num ?? 0], list: withCoupon(list) }
}

export const getMineCoupons = async (
  status: number,
  page: number,
): Promise<HeldCoupons<{ status: number; coupon: MineCoupon }>> => {
  const { data, list } = await call<{
    data?: { no_use?: number; used?: number; expired?: number }
    list: PagedList<{ status: number; coupon: MineCoupon }>
  }>('GET', '/api/coupon/mine/get/list', { status, page })
  return { counts: [data?.no_use ?? 0, data?.used ?? 0, data?.expired ?? 0], list: withCoupon(list) }
}

export const getCouponGoods = (coupon_id: string, page: number) =>
  call<{ data?: { user_coupon?: { coupon?: Coupon; coupon_rule?: CouponRule } }; list: PagedList<CouponGoods> }>(
    'GET',
    `/api/user/coupons/goods/${coupon_id}`,
    { page },
  ).then(({ data: { user_coupon: { coupon, coupon_rule } = {} } = {}, list }) => ({
    // Its rule may stand beside it.
    coupon: coupon && { ...coupon, coupon_rule: coupon_rule ?? coupon.coupon_rule },
    list,
  }))
