import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import type { CreatedOrder, PricedOrder } from './orders'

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

export const priceBooking = (request: object) =>
  call<{ data: BookedOrder }>('POST', '/api/group/booking/goods/order/confirms', deleteObj({ ...request }), {
    quiet: true,
  }).then(({ data }) => data)

export const createBooking = (request: object) =>
  call<{ data: CreatedOrder }>('POST', '/api/group/booking/goods/orders', deleteObj({ ...request }), {
    isLoading: true,
  }).then(({ data }) => data)
