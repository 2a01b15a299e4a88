import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import { wholeOrder, type ShopOrder } from './orders'

// Orders as those see them who fetch them, hand them over, or have brought the buyer here.

/** The goods as cards show them. */
interface CardGoods {
  goods_cover: string
  goods_name: string
  goods_sku_name: string
  num: number
  single_actual_price: number
}

export interface OrderView extends ShopOrder {
  /** Of what was bought at once from several sellers. */
  order_id: number
  /** How it stands, in the server's words. */
  status_desc: string
  /** The rest is paid together with that of other sellers. */
  is_master_pay_many: number
  is_pay_many: boolean
  /** What has been paid, and what is missing. */
  paid_price: number
  lack_price: number
  /** A group closes then; nothing is paid before. */
  group_booking_cancel_time?: number
  group_booking_name?: string
  user_coupon_reduce_price: number
  use_integral_reduce_price: number
  /** Empty where no money moved. */
  transaction_id?: string
  /** Pictures of a transfer, and why it was refused. */
  bank_transfer?: string[]
  bank_transfer_reject_msg?: string
  /** Of all its goods. */
  total_price: number
  single_actual_price: number
  num: number
  goodses: CardGoods[]
  /** The buyer. */
  user?: { username: string; phone: string }
}

/** An order that somebody else's customer has placed. */
export interface SoldOrder extends Omit<OrderView, 'user'> {
  user?: { username: string }
  /** The newest step of its parcel. */
  express?: { context: string; time: string } | [] | ''
}

/** What a promoter earns with an order. */
export interface PromotedOrder extends SoldOrder {
  /** `status` 0 expected, 1 credited, 2 void. */
  benefit: { income_price: number; status: number }
}

/** The goods stand under another name here. */
const viewed = <View extends Omit<OrderView, 'user'>>(order: View): View =>
  wholeOrder({ ...order, goods: (order.order_goods ?? []).map(line => ({ ...line, sale_price: line.goods_price })) })

/** The buyer asks for his own order, the keeper for one at his point. */
export const getPickUpOrder = (id: string, isBuyer: boolean) =>
  call<{ data: OrderView }>('GET', `/api/shop/pick/up/order/${isBuyer ? 'user/' : ''}detail/${id}`).then(
    ({ data }) => data && viewed(data),
  )

export const getPickUpOrders = (query: { page: number; status?: number }) =>
  call<{ list: PagedList<OrderView> }>('GET', '/api/shop/pick/up/order/list', query).then(({ list = noPage() }) => list)

export const reportArrival = (id: number) =>
  call('PUT', `/api/shop/pick/up/order/arrived/${id}`, {}, { isLoading: true })

export const cancelPickUp = (id: number) => call('PUT', `/api/shop/cancel/orders/${id}`, {}, { isLoading: true })

/** Its time to be paid is over. */
export const reportTimeout = (id: number) =>
  call('PUT', `/api/shop/cancel/orders/${id}`, { is_pay_timeout: 1 }, { quiet: true })

export const finishPickUp = (id: number) => call('PUT', `/api/shop/finish/order/${id}`, {}, { isLoading: true })

export const getPromotedOrders = (query: { page: number; status?: number }) =>
  call<{ list: PagedList<PromotedOrder> }>('GET', '/api/get/extend/orders', query).then(({ list = noPage() }) => list)

export const getPromotedOrder = (id: string) =>
  call<{ data: PromotedOrder }>('GET', `/api/get/extend/orders/${id}`).then(({ data }) => data && viewed(data))

/** What was bought in one's small shop. */
export const getShopOrders = (query: { page: number; status?: number; allot_type?: number; order_sn?: string }) =>
  call<{ list: PagedList<SoldOrder> }>('GET', '/api/shop/orders', deleteObj({ ...query, is_shop: 1 })).then(
    ({ list = noPage() }) => list,
  )

export const getShopOrder = (id: string) =>
  call<{ data: SoldOrder }>('GET', `/api/shop/orders/${encodeURIComponent(id)}`).then(
    ({ data }) => data && viewed(data),
  )
