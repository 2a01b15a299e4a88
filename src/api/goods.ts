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
  /** The same count, as the waterfall reads it. */
  sale_nums?: number
  /** 0 or absent: not sold to groups. */
  group_buy_num?: number
  group_buy_price?: number
  tag_name?: GoodsTag[]
  is_first_order_discount_goods?: number
  is_combination_package?: number
}

export interface GoodsTag {
  tag_cloud_id: number
  tag_name: { tag_name: string }
}

/** What one chooses of some goods: a colour, a size. */
export interface GoodsProperty {
  sku_property_id: number
  sku_property_name: string
  sku_property_value: {
    sku_property_value_id: number
    /** The property that it belongs to. */
    sku_property_id: number
    sku_property_value_name: string
  }[]
}

/** What is really sold: one value of every property, with a stock and prices of its own. */
export interface Sku {
  id: number
  goods_id: number
  /** One value of every property. */
  value_id_array: number[]
  value_name_array: string[]
  stock: number
  real_stock: number
  sale_price: number
  cost_price: number
  market_price: number
  /** In grams. */
  weight: number
  is_default: number
  image: string
  /** 0 for what anybody can buy, 1 with a fixed quantity, 9 not for sale. */
  type: number
}

/** Some goods with all that can be chosen and known of them; prices are in fen. */
export interface Goods extends Omit<GoodsCard, 'cover'> {
  main_image: string
  intro: string
  /** 1 never runs out. */
  source: number
  cost_price: number
  /** What it costs elsewhere; shown struck out. */
  market_price: number
  /** 1 when it has properties. Without them its first SKU is the only one. */
  is_sku: number
  property: GoodsProperty[]
  sku: Sku[]
  default_sku: Sku
  goods_models: { id: number; name: string }[]
  minimum_purchase: number
  /** Whether the user has bought as many as he may. */
  is_over: boolean
  /** How many the user may still buy; -1 any number. */
  can_buy_num: number
  cover: { path: string }[]
  /** A text with markup. */
  desc: string
}

export interface GoodsPage {
  list: PagedList<GoodsCard>
  data?: { combination_package?: GoodsCard | GoodsCard[]; first_order_goods?: GoodsCard | GoodsCard[] }
}

export const getShopHomeGoods = (type: number, page?: number) =>
  call<GoodsPage>('GET', '/api/shop/goodses', deleteObj({ page, type, flag: 'index' }))
