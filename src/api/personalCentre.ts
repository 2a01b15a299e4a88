import { call } from '@/common/call'
import { completed } from '@/common/records'

/** An entry of a block; what `role` means depends on its `type`. */
export interface CentreItem {
  type: number
  role?: number
  name: string
  cover: string
  link: string
  /** 4: a web page; 16: leads nowhere. */
  skip_type?: number
}

interface OrderBlock {
  decorate_type: 'order_status'
  list: { type: number; cover: string }[]
}

interface FunctionBlock {
  decorate_type: 'person_center_module'
  title?: string
  list: CentreItem[]
}

interface AdvertBlock {
  decorate_type: 'person_center_ad'
  path: string
  link?: string
  skip_type?: number
}

/** What the shop keeper puts under the person. */
export type CentreBlock = OrderBlock | FunctionBlock | AdvertBlock

export interface OrderCounts {
  waiting_for_payment: number
  waiting_for_delivery: number
  waiting_for_receive: number
  waiting_for_evaluation: number
  after_sales: number
}

export const getCentreBlocks = () =>
  call<{ list: CentreBlock[] }>('GET', '/api/shop/getPersonCenterSettingConfig').then(({ list = [] }) =>
    list.map(block => (block.decorate_type === 'person_center_ad' ? block : completed(block, { list: [] }))),
  )

export const getOrderCounts = () =>
  call<{ data?: Partial<OrderCounts> }>('GET', '/api/shop/orders/statistical/data', {}, { checkLogin: true }).then(
    ({ data = {} }) => data,
  )

/** What the shop calls its points. */
export const getPointsName = () =>
  call<{ data?: { name?: string } }>('GET', '/api/shop/integral/configs', {}, { quiet: true }).then(
    ({ data }) => data?.name ?? '',
  )
