/*
 * Makes the after-sale cases that the shop starts with, dated back from the moment it began. A
 * seed holds what is particular to a case; the order that names it supplies the buyer and the
 * goods, from which the amounts are worked out.
 */
import type { StoredAfterSale } from '../afterSale'
import { DAY, minuteOf } from '../frame'
import { seededOrders } from './orderSeeds'
import { picture } from '../pictureAddress'

/**
 * Whatever else a seed gives replaces the value worked out for it.
 */
type Seed = Pick<StoredAfterSale, 'type' | 'status' | 'cause' | 'cause_many'> & {
  daysAgo: number
} & Partial<StoredAfterSale>

/** Their orders name them by their place here, counted from 1. */
const SEEDS: Seed[] = [
  {
    type: 1,
    status: 2,
    daysAgo: 1,
    cause: '商品破损',
    cause_many: '有两瓶漏了，外盒也湿了',
    proofs: [picture('bubble-tea', 'mist'), picture('package', 'sand')],
  },
  {
    type: 2,
    status: 3,
    daysAgo: 24,
    cause: '质量问题',
    cause_many: '',
    reject_cause: '凭证看不出商品的问题，请拍清楚后重新申请。',
  },
  {
    type: 1,
    status: 1,
    daysAgo: 36,
    cause: '七天无理由退货',
    cause_many: '',
    express_sn: '9812230045671',
  },
]

/** One whose goods are to be sent back, one that was refused, one that is done; their orders tell the same. */
export function seededAfterSales(began: number): StoredAfterSale[] {
  const orders = seededOrders(began)
  return SEEDS.map(({ daysAgo, ...seed }, place) => {
    // A seed without an order whose aftersales_id is its place plus 1 fails here, so both lists
    // must change together.
    const { id: order_id, user_id, goods } = orders.find(({ aftersales_id }) => aftersales_id === place + 1)!
    const created_at = began - daysAgo * DAY
    const paid = goods.reduce((sum, { sale_price, num }) => sum + sale_price * num, 0)
    // Just status 1 has a refund, dated 3 days after the request: asked for 36 days ago, paid 33
    // days ago.
    const isDone = seed.status === 1
    return {
      id: place + 1,
      order_id,
      user_id,
      sn: `SH${minuteOf(created_at).replace(/\D/g, '')}000${place + 1}`,
      goods: goods.map(({ id, num, sale_price }) => ({ id, num, price: sale_price * num })),
      allow_refund_price: seed.type === 1 ? paid : 0,
      refund_price: isDone ? paid : 0,
      ...(isDone && { refund_time: created_at + 3 * DAY }),
      created_at,
      proofs: [],
      ...seed,
    }
  })
}
