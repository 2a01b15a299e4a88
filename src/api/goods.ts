import { deleteObj } from '@/common/records'
import { call } from '@/common/call'
import type { PagedList } from '@/store/services'

/** What every grid of goods shows; prices are in fen. */
export interface GoodsCard {
  id: number
  /** Where the record is not the goods itself, a followed one for instance. */
  goods_id?: number
  name: string
  main_image?: string
  /** The picture of a package. */
  cover?: string
  /** 1 retail, 2 self-operated, 3 cross-border. */
  type?: number
  is_preferential?: number
  sale_price?: number
  cost_price?: number
  /** In hundredths of a point. */
  integral_deduction?: number
  goods_sale_num?: number
  is_first_order_discount_goods?: number
  is_combination_package?: number
}

export interface GoodsPage {
  list: PagedList<GoodsCard>
  data?: { combination_package?: GoodsCard | GoodsCard[]; first_order_goods?: GoodsCard | GoodsCard[] }
}

export const getShopHomeGoods = (type: number, page?: number) =>
  call<GoodsPage>('GET', '/api/shop/goodses', deleteObj({ page, type, flag: 'index' }))
