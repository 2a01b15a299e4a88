import { packRecord } from '@/common/records'

/** What is to be bought, as it reaches the page where an order is confirmed. */
export interface OrderConfirmParams {
  goods_id?: number
  goods_sku_id?: number
  num?: number
  /** As that of the goods. */
  type?: number
  ismain?: boolean
  /** 0 without one. */
  goods_model_id?: number
  model_id?: number
  seckill_id?: number
  is_seckill?: boolean
  exchange_code?: string
  /** The report that led to the goods. */
  tongue_diagnosis_id?: string
  /** Lines of the cart in place of goods. */
  cart?: { id: number }[]
  shop_type?: number
}

/** The address of the page that confirms the order. */
export function confirmRoute(params: OrderConfirmParams) {
  const page = params.is_seckill ? 'seckill_goods' : 'goods'
  return `/order/confirm/${page}?params=${packRecord(params)}`
}
