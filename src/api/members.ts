import { call } from '@/common/call'
import { completed } from '@/common/records'

export interface MemberLevel {
  /** 0 for everybody. */
  level: number
  name: string
  /** 1 one order of at least the amount, 2 certain goods. */
  upgrade_type: number
  /** In fen. */
  amount: number
}

export interface MemberInfo {
  user: { headimg: string; username: string }
  now_member_level: number
  now_member_level_text: string
  /** The highest last. */
  member: MemberLevel[]
  /** In per cent. */
  base_first_benefit_ratio: number
  base_second_benefit_ratio: number
}

export const getMemberInfo = () =>
  call<{ data: MemberInfo }>('GET', '/api/get/user/member/infos').then(
    ({ data }) => data && completed(data, { user: { headimg: '', username: '' }, member: [] }),
  )

/** Goods that lead to a level; prices in fen. */
export interface MemberGoods {
  id: number
  cover: string
  member_name: string
  name: string
  cost_price: number
  market_price: number
}

export const getMemberGoods = () =>
  call<{ list: MemberGoods[] }>('GET', '/api/shop/member/goods').then(({ list = [] }) => list)
