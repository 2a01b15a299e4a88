import { call, LOOKED_FOR } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import { wholeGoods, type Goods, type GoodsCategory, type GoodsProperty, type Sku } from './goods'
import type { CreatedOrder, OrderRequest, PricedOrder } from './orders'

/** What somebody orders with a group; prices in fen. */
export interface BookedOrder extends Pick<
  PricedOrder,
  'is_bind_phone' | 'is_verify_address' | 'type' | 'group_order_type' | 'group_booking'
> {
  goods_price: number
  express_price: number
  /** What is due at once. */
  total_deposit: number
  skus: {
    goods: { id: number; name: string; cover: string }
    buy_num: number
    goods_model_name?: string
    sale_price: number
    total_sale_price: number
  }[]
}

export const priceBooking = (request: OrderRequest) =>
  call<{ data: BookedOrder }>('POST', '/api/group/booking/goods/order/confirms', deleteObj({ ...request }), {
    quiet: true,
    reads: true,
  }).then(({ data }) => data)

export const createBooking = (request: OrderRequest) =>
  call<{ data: CreatedOrder }>('POST', '/api/group/booking/goods/orders', deleteObj({ ...request }), LOOKED_FOR).then(
    ({ data }) => data,
  )

/** Something that people order together for some days. */
export interface GroupBooking {
  id: number
  title: string
  cover: string
  desc: string
  /** 0 not begun, 1 runs, 2 over. */
  status: number
  status_text: string
  /** In ms. */
  start_time: number
  end_time: number
  is_show_category: number
}

/** From how many ordered pieces on it costs how much for all, in fen. */
export interface LadderStep {
  num: number
  price: number
}

export type BookingSku = Sku & { ladder_price: LadderStep[] }

interface Limits {
  /** How many one person has to order, and may; 0 any number. */
  purchase_limit_min: number
  purchase_limit_max: number
}

/** Some goods of a booking, as its list has them. */
export interface BookingGoods extends Limits {
  group_booking_goods_id: number
  goods_id: number
  goods: Goods
  name: string
  cover: string
  /** 0: there is nothing to choose but the number. */
  is_sku: number
  /** How many all have ordered, and how many are left. */
  sale_num: number
  stock: number
  /** At the booking's prices; the first is the usual one. */
  skus: BookingSku[]
}

/** The same as its own page has them. */
export interface BookedGoods extends Limits {
  id: number
  name: string
  intro: string
  cover: string
  goods_video?: string
  /** In seconds. */
  video_duration?: number
  is_sku: number
  property: GoodsProperty[]
  skus: BookingSku[]
  /** How many the user has in his own stock. */
  self_stock?: number
  tag_text: string[]
  /** A text with markup. */
  desc: string
}

export interface BasketLine extends Limits {
  id: number
  group_booking_id: number
  goods_id: number
  goods_sku_id: number
  goods_model_id: number
  goods_name: string
  goods_model_name: string
  cover: string
  sale_price: number
  num: number
}

/** What somebody is about to order with a group. */
export interface Basket {
  data: { total_deposit: number }
  list: BasketLine[]
}

export interface BasketChange {
  group_booking_id: number | string
  goods_id: number
  /** How many there shall be from now on; 0 takes it out. */
  num: number
  /** 1 more, 0 fewer. */
  action: number
  goods_sku_id?: number
  goods_model_id?: number
}

export const getBooking = (id: string) =>
  call<{ data: GroupBooking }>('GET', `/api/group/bookings/${id}`).then(({ data }) => data)

export const getBookingCategories = (group_booking_id: string) =>
  call<{ list: GoodsCategory[] }>('GET', '/api/group/booking/goods/categories', { group_booking_id }).then(
    ({ list = [] }) => list,
  )

/** Prices that don't fall have no steps. */
const wholeSkus = (skus: BookingSku[] = []) => skus.map(sku => completed(sku, { ladder_price: [] }))

export const getBookingGoods = (wanted: { group_booking_id: string; goods_cat_id_first?: number; name?: string }) =>
  call<{ list: BookingGoods[] }>('GET', '/api/group/booking/goods', deleteObj({ ...wanted })).then(({ list = [] }) =>
    list
      // Without a SKU there is nothing to order.
      .filter(({ goods, skus }) => goods && skus?.length)
      .map(one => ({ ...one, skus: wholeSkus(one.skus), goods: wholeGoods(one.goods) })),
  )

export const getBookedGoods = (id: string, group_booking_id?: string) =>
  call<{ data: BookedGoods }>('GET', `/api/group/booking/goodses/${id}`, deleteObj({ group_booking_id })).then(
    ({ data }) => data && { ...completed(data, { property: [], tag_text: [] }), skus: wholeSkus(data.skus) },
  )

const wholeBasket = ({ data, list = [] }: Partial<Basket>): Basket => ({
  data: { total_deposit: data?.total_deposit ?? 0 },
  list,
})

export const getBasket = (group_booking_id: string) =>
  call<Partial<Basket>>('GET', '/api/group/booking/goods/carts', { group_booking_id }).then(wholeBasket)

export const changeBasket = (change: BasketChange, isLoading = false) =>
  call<Partial<Basket>>('POST', '/api/group/booking/goods/carts', change, { isLoading }).then(wholeBasket)
