import { call, LOOKED_FOR } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { CreatedOrder, FullGift, OrderRequest, UsableCoupon } from './orders'
import { wholeGroups, type GoodsGroup, type GroupLine, type OrderOrAddress } from './packages'

// Where resellers buy, each at the price of his level. Prices in fen.

/** What raises its buyer's level. */
export interface UpgradePackage {
  id: number
  title: string
  cover: string
  total_price: number
  /** 0: not for him. */
  is_show: number
}

export interface UpgradeOffer {
  id: number
  /** The least that is bought of it in all. */
  total_price: number
  groups: GoodsGroup[]
}

const MIXES = '/api/agency/goods/mixs'

export const getUpgrades = () =>
  call<{ list: UpgradePackage[] }>('GET', `${MIXES}?is_all=1`, undefined, { quiet: true }).then(({ list = [] }) => list)

export const getUpgrade = (id: string) =>
  call<{ data: UpgradeOffer }>('GET', `${MIXES}/${id}`, undefined, { quiet: true }).then(
    ({ data }) => data && wholeGroups(data),
  )

export interface UpgradeRequest extends Pick<OrderRequest, 'bind_phone'> {
  mix_id: number
  goods: (GroupLine & { mix_id: number })[]
}

export const createUpgradeOrder = (request: UpgradeRequest) =>
  call<{ data: CreatedOrder }>('POST', '/api/agency/order/mixs', deleteObj({ ...request }), LOOKED_FOR).then(
    ({ data }) => data,
  )

/** Goods in groups, for the levels that buy for themselves. */
export interface RetailMix {
  id: number
  groups: GoodsGroup[]
}

export interface PricedRetail {
  total_price: number
  express_price: number
  full_reduction_amount: number
  full_gift_activity_info: FullGift[]
  coupon_list: UsableCoupon[]
  /** Without an id there is none. */
  coupon_selected?: Partial<UsableCoupon>
}

export const getRetailMix = () =>
  call<{ data: RetailMix }>('GET', '/api/agency/goods/retail/mixs', undefined, { quiet: true }).then(
    ({ data }) => data && wholeGroups(data),
  )

export interface RetailRequest extends Pick<OrderRequest, 'address_id' | 'coupon_id' | 'bind_phone'> {
  mix_id?: number
  goods: GroupLine[]
}

export const priceRetail = (request: RetailRequest) =>
  call<{ data: PricedRetail }>('POST', '/api/agency/order/retail/mix/confirm', deleteObj({ ...request }), {
    quiet: true,
    reads: true,
  }).then(
    ({ data }) =>
      data && {
        ...completed(data, { full_gift_activity_info: [] }),
        coupon_list: (data.coupon_list ?? []).filter(({ coupon }) => coupon),
      },
  )

export const createRetailOrder = (request: RetailRequest) =>
  call<{ data: OrderOrAddress }>('POST', '/api/agency/order/retail/mixs', deleteObj({ ...request }), LOOKED_FOR).then(
    ({ data }) => data,
  )

export interface StockGoods {
  id: number
  name: string
  main_image: string
  sale_price: number
  /** Without one, or with 0, there is no limit. */
  max_num?: number
  /** The first is what is ordered. */
  sku: { id: number }[]
}

const SHELVES = { replenished: '/api/agency/replenish/goodses', onOffer: '/api/agency/replenish/other/goodses' }

export const getShelf = (shelf: keyof typeof SHELVES) =>
  call<{ list: PagedList<StockGoods> }>('GET', SHELVES[shelf], undefined, { quiet: true }).then(
    // Without a SKU there is nothing to order.
    ({ list = noPage() }) => list.data.filter(({ sku }) => sku?.length),
  )

export interface StockLine {
  sku_id: number
  num: number
}

export interface OfferRequest extends Pick<OrderRequest, 'address_id' | 'bind_phone'> {
  total_order_price: number
  goods: StockLine[]
}

export const getOfferFreight = (request: OfferRequest) =>
  call<{ data: { express_price: number } }>(
    'POST',
    '/api/agency/replenish/other/goods/calculate/post/fee',
    { ...request, address_id: request.address_id ?? '' },
    { quiet: true, reads: true },
  ).then(({ data }) => data?.express_price ?? 0)

/** The page says itself why there is no order. */
export const createOfferOrder = (request: OfferRequest) =>
  call<{ data: OrderOrAddress }>('POST', SHELVES.onOffer, deleteObj({ ...request }), {
    ...LOOKED_FOR,
    quiet: true,
  }).then(({ data }) => data)

/** How far somebody is from a place on the study tour, with what he is about to buy. */
export interface StudyTour {
  current_integral: number
  lack_integral: number | ''
  /** In yuan. */
  lack_amount: number | string
}

export const getStudyTour = (fen: number) =>
  call<{ data: StudyTour }>('GET', '/api/agency/get/lack/integral', { integral: fen }).then(({ data }) => data)

export interface RestockRequest extends Pick<OrderRequest, 'coupon_id' | 'bind_phone'> {
  goods: (StockLine & { /** That of the goods. */ id: number })[]
}

export interface PricedRestock {
  sku: {
    id: number
    goods: { id: number; name: string; cover: string }
    sale_price: number
    buy_num: number
    /** What each level pays. */
    member_prices: { member_id: number; member_price: number }[]
  }[]
  /** Before a coupon. */
  total_price: number
  coupon_list?: UsableCoupon[]
  replenish_gift_list: FullGift[]
  /** The user's own price: its name, and its level. */
  user_price_text: string
  user_price_string: string | number
}

export interface RestockedOrder {
  order_id: number
  /** Whether something is left to pay. */
  is_pay: number
}

export const priceRestock = (request: RestockRequest) =>
  call<{ data: PricedRestock }>('POST', '/api/agency/replenish/order/confirms', request, {
    quiet: true,
    reads: true,
  }).then(
    ({ data }) =>
      data && {
        ...completed(data, { replenish_gift_list: [] }),
        sku: (data.sku ?? []).filter(({ goods }) => goods),
        coupon_list: data.coupon_list?.filter(({ coupon }) => coupon),
      },
  )

export const createRestockOrder = (request: RestockRequest) =>
  call<{ data: RestockedOrder }>('POST', '/api/agency/replenish/orders', deleteObj({ ...request }), LOOKED_FOR).then(
    ({ data }) => data,
  )
