import { call, NOTHING } from '@/common/call'
import type { PopupGoods } from '@/rules/skuPopup'
import type { PagedList } from '@/store/services'

/** Friends who buy one thing together; it is cheaper once there are enough of them. */
export interface GroupBuyTeam {
  group_buy_info_id: number
  /** How many it takes, and how many of them are missing. */
  num: number
  diff_num: number
  /** In ms. */
  end_time: number
  /** Whether the user is one of them. */
  is_join: number
  /** Who has begun it. */
  username: string
  /** 2 complete, 3 out of time; else open. */
  status: number
}

/** What a team buys: its price, and in `cost_price` that of whoever buys alone. */
export type GroupBuyGoods = PopupGoods & {
  name: string
  main_image: string
  cost_price: number
  default_sku: { sale_price: number }
  num?: number
  selectIds?: number[]
}

export interface GroupBuyPage {
  goods_info: GroupBuyGoods
  group_buy_info: GroupBuyTeam
  head_img_list: string[]
}

/** Another team, as a card shows it. */
export interface OtherTeam {
  id: number
  goods_id: number
  main_image: string
  num: number
  name: string
  sale_price: number
  cost_price: number
}

export const getBuyingTeam = (id: string, page: number) =>
  call<{ data?: Partial<GroupBuyPage>; list?: PagedList<OtherTeam> }>('GET', `/api/group/buy/details/${id}`, {
    page,
  }).then(({ data: { goods_info, group_buy_info, head_img_list = [] } = {}, list }) => {
    if (!goods_info || !group_buy_info) throw NOTHING
    return { data: { goods_info, group_buy_info, head_img_list }, list }
  })

/** Asks whether the user may join; he does so with his paid order. */
export const askToJoin = (id: number) =>
  call<{ data: { status: number } }>('POST', `/api/group/buy/join/${id}`, undefined, { isLoading: true }).then(
    ({ data }) => data.status,
  )
