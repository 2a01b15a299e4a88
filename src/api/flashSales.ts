import { call, LOOKED_FOR } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import type { CreatedOrder, IdentityRecord, OrderRequest } from './orders'

/** What is bought in a flash sale; prices in fen. */
export interface FlashOrder {
  goods_price: number
  express_price: number
  actual_price: number
  is_bind_phone: number
  is_first_order: number
  /** `limit_num`: how many each person may buy; without one, or with 0, any number. */
  seckill?: { limit_num?: number }
  skus: {
    goods: { id: number; name: string; type: number; cover: string }
    /** What was chosen, in words. */
    goods_model_name: string
    sale_price: number
    buy_num: number
  }[]
  real_name?: IdentityRecord
}

export const priceFlashSale = (seckill_id: number, request: OrderRequest) =>
  call<{ data: FlashOrder }>('POST', `/api/seckill/order/confirms/${seckill_id}`, deleteObj({ ...request }), {
    quiet: true,
    reads: true,
  }).then(({ data }) => data && completed(data, { skus: [] }))

export const createFlashOrder = (seckill_id: number, request: OrderRequest) =>
  call<{ data: CreatedOrder }>('POST', `/api/seckill/orders/${seckill_id}`, deleteObj({ ...request }), LOOKED_FOR).then(
    ({ data }) => data,
  )
