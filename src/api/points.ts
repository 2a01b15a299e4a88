import { call } from '@/common/call'
import { completed } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { Coupon, CouponGoods } from './coupons'
import type { GoodsProperty, Sku } from './goods'

// The shop in which one pays with points. Its prices are whole points beside money in fen; the ledger counts hundredths.

/** What a card, or the record of an exchange, has as its type where it is a coupon and not goods. */
export const COUPON = 2

export interface PointsCard {
  id: number
  type: number
  cover: string
  name: string
  tag_text: string[]
  unit_integral: number
  unit_price: number
}

export interface PointsCategory {
  /** "全部" and "优惠券" have none. */
  id?: number | string
  name: string
}

export interface PointsSku extends Sku {
  /** How many can still be exchanged; there may be fewer, or more, on the shelf. */
  allow_stock: number
  unit_integral: number
  unit_price: number
  /** The most of one order. */
  max_buy_num?: number
}

interface PriceStep {
  /** So many have been exchanged. */
  num: number
  price: number
}

export interface SkuPriceStep {
  num: number
  skus: { sku_str: string; price: number }[]
}

export interface PointsSale {
  id: number
  name: string
  /** 1 runs, 2 has not begun. */
  status: number
  start_time: number
  end_time: number
  is_limit_num: number
  limit_num: number
}

export interface PointsGoods {
  id: number
  name: string
  subtitle: string
  cover: string
  images: { path: string }[]
  goods_video?: string
  unit_integral: number
  unit_price: number
  tag_text: string[]
  /** Of one order; 0 without a limit. */
  purchase_limit_min: number
  purchase_limit_max: number
  ladder_price: PriceStep[]
  /** The same for each SKU, as a text. */
  ladder_price_str?: string
  seckill_info?: { seckill_id: number; cost_price: number; is_sku: number; seckills: PointsSale[] }[]
  is_sku: number
  skus: PointsSku[]
  property: GoodsProperty[]
  /** 0: the user has had as many as he may. */
  is_limit: number
  /** 6: codes, which are not delivered. */
  type: number
  /** In grams. */
  weight: number
  /** Of codes: 0 for ever, 1 between two days, 2 so many days after the payment. */
  validity_type?: number
  period_of_validity_start?: number
  period_of_validity_end?: number
  period_of_validity_day?: number
  desc: string
  default_address?: { province?: string; city?: string } | '' | []
  /** 0: no longer for sale. */
  is_bracket: number
}

/** A coupon that costs points. */
export interface PointsCoupon extends Coupon {
  unit_integral: number
  start_time?: number
}

const SHOP = '/api/integral/shop'

/** The whole ones, which can be spent here. A guest's call is dropped and never settles. */
export const getAvailablePoints = () =>
  call<{ data?: { integral?: number } }>('GET', `${SHOP}/user/integral`, {}, { checkLogin: true }).then(
    ({ data }) => data?.integral ?? 0,
  )

export const getPointsCategories = () =>
  call<{ list: PointsCategory[] }>('GET', `${SHOP}/categorys`, { level: 1, show_type: 'index' }).then(
    ({ list = [] }) => list,
  )

export const getPointsCards = (query: { page: number; goods_category_id?: number | string; is_only_coupon?: 1 }) =>
  call<{ list: PagedList<PointsCard> }>('GET', `${SHOP}/products`, query).then(({ list = noPage() }) => list)

export interface ExpiringPoints {
  integral: number
  period_of_validity: number
}

export const getExpiringPoints = () =>
  call<{ list: ExpiringPoints[] }>('GET', '/api/shop/integral/expired', {}, { checkLogin: true }).then(
    ({ list = [] }) => list,
  )

const getProduct = <Product>(id: string) =>
  call<{ data: Product }>('GET', `${SHOP}/products/${id}`).then(({ data }) => data)

/** Lists that hold nothing may be missing. */
export const getPointsGoods = (id: string) =>
  getProduct<PointsGoods>(id).then(
    goods =>
      goods && {
        ...completed(goods, { images: [], skus: [], ladder_price: [] }),
        property: (goods.property ?? []).map(one => completed(one, { sku_property_value: [] })),
      },
  )
export const getPointsCoupon = (id: string) => getProduct<PointsCoupon>(id)

export const exchangeCoupon = (product_id: string) =>
  call('POST', `${SHOP}/product/coupon/purchase`, { product_id, device: 'WX' }, { isLoading: true })

interface PointsCouponGoods {
  goods_id: number
  shop_goods?: {
    cover: string
    name: string
    sale_nums: number
    cost_price: number
    market_price: number
    tag_text: string[]
  }
}

/** The goods that a coupon is good for, by the id under which it is sold. */
export const getPointsCouponGoods = (product_id: string, page: number) =>
  call<{ data?: { user_coupon?: Coupon }; list: PagedList<PointsCouponGoods> }>(
    'GET',
    `${SHOP}/coupon/shop/list/${product_id}`,
    { page },
  ).then(({ data, list = noPage() }) => ({
    coupon: data?.user_coupon,
    list: {
      ...list,
      data: list.data.map(({ goods_id, shop_goods }): CouponGoods => {
        if (!shop_goods) return { goods_id }
        const { sale_nums: sale_num, tag_text: tagname, ...goods } = shop_goods
        return { goods_id, shop_goods: { ...goods, sale_num, tagname } }
      }),
    },
  }))

// The ledger, in hundredths

/** All that somebody has, in hundredths like the ledger. */
export const getPointsBalance = () =>
  call<{ data?: { integral_deduction?: number } }>('GET', '/api/get/user/integral/deduction').then(
    ({ data }) => data?.integral_deduction ?? 0,
  )

export interface PointsEntry {
  is_type_desc: string
  remarks: string
  created_at: number
  /** 0: they were spent. */
  is_plus: number
  integral: number
}

export const getPointsHistory = (query: { page: number; is_plus: number }) =>
  call<{ list: PagedList<PointsEntry> }>('GET', '/api/get/user/integral/deduction/list', query).then(
    ({ list = noPage() }) => list,
  )

/** A text with markup. */
export const getPointsRules = () =>
  call<{ data: { set_integral_desc: string } }>('GET', '/api/get/user/integral/deduction/desc').then(
    ({ data }) => data?.set_integral_desc,
  )
