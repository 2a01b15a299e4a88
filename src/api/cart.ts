import { call } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import type { GoodsModel, Sku } from './goods'

/** One line of the cart; prices in fen, points in hundredths. */
export interface CartItem {
  id: number
  goods_id: number
  goods_name: string
  cover: string
  /** Which size, colour … was chosen, in words. */
  goods_model_name: string
  sale_price: number
  integral_deduction: number
  num: number
  /** As that of goods: 1 never runs out. */
  type: number
  /** The chosen one alone. */
  sku: Sku[]
  /** How many the user may still buy; -1 any number. */
  can_buy_num: number
  minimum_purchase: number
  is_over: boolean
}

export interface CartGroup {
  /** Whether its lines can be bought. */
  is_bracket: number
  item: CartItem[]
}

/** What goes into the cart; without a model `goods_model_id` is 0. */
export interface CartEntry {
  goods_id: number
  num: number
  goods_sku_id?: number
  goods_model_id: GoodsModel['id'] | 0
}

/** Resolves with how many pieces the cart holds, where the server says so. */
export const addToCart = (entry: CartEntry, isLoading = true) =>
  call<{ data?: { shopcart_count?: number } }>('POST', '/api/shop/carts', deleteObj({ ...entry }), { isLoading }).then(
    ({ data }) => data?.shopcart_count,
  )

export const getCart = () =>
  call<{ list: CartGroup[] }>('GET', '/api/shop/carts').then(({ list = [] }) =>
    list.map(group => ({ ...group, item: (group.item ?? []).map(line => completed(line, { sku: [] })) })),
  )

/** The cart waits for its numbers before it goes on. They can be sent again without harm. */
const LONGEST_SAVE = 15_000

export const changeCartItem = (id: number, change: { num: number; goods_sku_id?: number }) =>
  call('PUT', `/api/shop/carts/${id}`, change, { quiet: true, timeout: LONGEST_SAVE })

export const removeFromCart = (ids: number[]) =>
  call('DELETE', '/api/shop/batch/carts', { ids: ids.join(',') }, { isLoading: true })
