import type { CentreItem, OrderCounts } from '@/api/personalCentre'
import type { User } from '@/store'

/** What leads to the app for distributors. */
export const DISTRIBUTORS = 'jingxiaoshang'
const LOWEST_DISTRIBUTOR = 4

const SMALL_SHOP = 2
const DISTRIBUTION = 3
const PICK_UP = 4

/** The entries for this person: some are for those who are something already, some for those who may become it. */
export function itemsFor(items: CentreItem[], user: Partial<User>) {
  const distributes = Number(user.distribution_level_id) > 0
  const hasShop = user.shop_status === 1
  const keepsPoint = user.is_provider_admin === 1
  const hidden: [type: number, role: number, isHidden: boolean][] = [
    [DISTRIBUTION, 2, distributes],
    [DISTRIBUTION, 4, !distributes],
    [SMALL_SHOP, 2, hasShop],
    [SMALL_SHOP, 3, !hasShop],
    [PICK_UP, 2, keepsPoint],
    [PICK_UP, 5, !keepsPoint],
  ]
  return items.filter(
    ({ type, role, link }) =>
      !hidden.some(([forType, forRole, isHidden]) => isHidden && type === forType && role === forRole) &&
      (link !== DISTRIBUTORS || (user.level_id ?? 0) >= LOWEST_DISTRIBUTOR),
  )
}

const WEB_PAGE = 4
const NOWHERE = 16

/** Where an entry leads; empty when it leads nowhere. The small shop is always a page of the app. */
export function itemRoute({ type, link = '', skip_type }: Partial<CentreItem>) {
  if (type === SMALL_SHOP) return link
  if (!link || skip_type === NOWHERE) return ''
  return skip_type === WEB_PAGE ? `/pages/webview/webview?url=${encodeURIComponent(link)}` : link
}

const STATES: { text: string; route: string; count?: keyof OrderCounts }[] = [
  { text: '待付款', route: '/order/list?status=0', count: 'waiting_for_payment' },
  { text: '待发货', route: '/order/list?status=1', count: 'waiting_for_delivery' },
  { text: '待收货', route: '/order/list?status=2', count: 'waiting_for_receive' },
  { text: '已完成', route: '/order/list?status=3', count: 'waiting_for_evaluation' },
  { text: '退换/售后', route: '/order/after_sale/list', count: 'after_sales' },
  { text: '全部订单', route: '/order/list' },
]

/** The ways to one's orders, in the order of their states. */
export const orderEntries = (list: { type: number; cover: string }[], counts?: Partial<OrderCounts>) =>
  [...list]
    .sort((one, other) => one.type - other.type)
    .map(({ type, cover }) => {
      const { text, route, count } = STATES[type - 1] ?? { text: '', route: `/order/list?status=${type - 1}` }
      return { type, cover, text, route, count: count && counts?.[count] }
    })
