import { call } from '@/common/call'
import type { GoodsCard } from './goods'
import { noPage, type PagedList } from '@/store/services'

export const getIsMaster = () =>
  call<{ data?: { is_shop_master?: number } }>('GET', '/api/is/shop/master').then(
    ({ data }) => data?.is_shop_master ?? 0,
  )

// Applying for one

/** Pictures are upload ids of new ones, or addresses of those that are there. */
export interface ShopForm {
  shop_name: string
  username: string
  idcard: string
  photo_front: number | string
  photo_back: number | string
  shop_logo: number | string
  shop_desc: string
}

export interface ShopApplication extends ShopForm {
  /** 0 is looked at, 1 opened, 2 rejected for a reason. */
  status: number
  reason: string
  shop_code: string
}

/** `null` where nobody has applied. */
export const getApplication = () =>
  call<{ data?: ShopApplication | null }>('GET', '/api/shop/user/store/verify').then(({ data }) => data ?? null)

export const applyForShop = (form: Partial<ShopApplication>) =>
  call('POST', '/api/shop/user/apply/store', form, { isLoading: true })

// Who comes and buys

export interface ShopCustomer {
  user_id: number
  headimg: string
  username: string
  /** How many orders came to a good end. */
  is_success_order: number
  created_at: number
  total: number
}

export const getCustomers = (page: number, username = '') =>
  call<{ list: PagedList<ShopCustomer>; data: { visit_user_num: number } }>('GET', '/api/shop/user/manage/index', {
    page,
    ...(username && { username }),
  })

export interface CustomerRecord {
  username: string
  headimg: string
  created_at: number
  total: number
  total_success_order_num: number
  /** In fen. */
  total_success_order_amount: number
}

export const getCustomer = (id: string) =>
  call<{ data: CustomerRecord }>('GET', `/api/shop/user/manage/info/${encodeURIComponent(id)}`).then(({ data }) => data)

export const getCustomerGoods = (id: string, page: number) =>
  call<{ list: PagedList<GoodsCard> }>('GET', `/api/shop/user/order/goods/${encodeURIComponent(id)}`, { page }).then(
    ({ list = noPage() }) => list,
  )
