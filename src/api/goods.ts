import { completed, deleteObj } from '@/common/records'
import { call } from '@/common/call'
import { noPage, type PagedList } from '@/store/services'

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

export interface GoodsModel {
  id: number
  name: string
}

/** What one chooses of some goods: a colour, a size. */
export interface GoodsProperty {
  sku_property_id: number
  sku_property_name: string
  /** The value that is chosen in advance. */
  default?: { id: number } | ''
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

/** A sale at a lower price for some hours; times in milliseconds. */
export interface FlashSale {
  id: number
  name: string
  /** 1 runs, 2 has not begun. */
  status: number
  start_time: number
  end_time: number
  /** How many each person may buy; 0 any number. */
  limit_num: number
}

/** What comes free with the first order. */
export interface FirstOrderGift {
  can_join: boolean
  gift_name: string
  min_num: number
  /** The unpaid order that holds the gift already. */
  has_padding_order?: number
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
  goods_models: GoodsModel[]
  minimum_purchase: number
  /** Whether the user has bought as many as he may. */
  is_over: boolean
  /** How many the user may still buy; -1 any number. */
  can_buy_num: number
  cover: { path: string }[]
  goods_video?: string
  /** A text with markup. */
  desc: string
  is_presell?: boolean
  seckill?: { seckill: FlashSale; seckill_sku: { price: { member_price: number } }[] }
  gift?: FirstOrderGift[]
  /** Only to be shared, not to be bought. */
  no_first_order_msg?: boolean
}

export interface GoodsCategory {
  id: number
  name: string
}

export interface GoodsPage {
  list: PagedList<GoodsCard>
  data?: { combination_package?: GoodsCard | GoodsCard[]; first_order_goods?: GoodsCard | GoodsCard[] }
}

export const getShopHomeGoods = (type: number, page?: number) =>
  call<GoodsPage>('GET', '/api/shop/goodses', deleteObj({ page, type, flag: 'index' })).then(
    ({ data, list = noPage() }) => ({ data, list }),
  )

/** Goods of a category, with whatever else the link to it asks for. */
export const getCategoryGoods = (wanted: Record<string, string | number>) =>
  call<GoodsPage>('GET', '/api/shop/goodses', wanted).then(({ list = noPage() }) => list)

export const getGoodsByIds = (ids: string, page: number) =>
  call<GoodsPage>('GET', '/api/shop/goodses', deleteObj({ ids, page: page > 1 ? page : undefined })).then(
    ({ list = noPage() }) => list,
  )

/** Lists that hold nothing may be missing, and so may the SKU whose price stands for all; its record is empty then. */
export const wholeGoods = (goods: Goods): Goods => ({
  ...completed(goods, { goods_models: [], cover: [], default_sku: {} as Sku }),
  property: (goods.property ?? []).map(one => completed(one, { sku_property_value: [] })),
  sku: (goods.sku ?? []).map(one => completed(one, { value_id_array: [] })),
  seckill: goods.seckill?.seckill && completed(goods.seckill, { seckill_sku: [] }),
})

export const getGoods = (id: number | string, isLoading = false) =>
  call<{ data: Goods }>('GET', `/api/shop/goodses/${id}`, undefined, { isLoading }).then(
    ({ data }) => data && wholeGoods(data),
  )

/** What stands below a category, to narrow a search. */
export const getCategories = (now_cat_id: number | string) =>
  call<{ list: GoodsCategory[] }>('GET', '/api/shop/good/categories', { now_cat_id }).then(({ list = [] }) => list)

export const getHotWords = () =>
  call<{ data?: { title: string }[] }>('GET', '/api/shop/goods/search/word', undefined, { quiet: true }).then(
    ({ data = [] }) => data,
  )

/** Followed goods: the card's own id is that of the following. */
export const getFollowedGoods = (page: number) =>
  call<{ list: PagedList<GoodsCard> }>('GET', '/api/shop/good/collects', { page }).then(({ list = noPage() }) => list)

export const unfollowGoods = (id: number) => call('DELETE', `/api/shop/good/collects/${id}`)
