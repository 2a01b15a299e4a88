/*
 * Turns a short list of seeds into full orders, dated backwards from the moment the server began.
 * A seed says who bought what, how long ago and in which state; prices, times, numbers, parcels
 * and the address are worked out from that and from the seeded goods and addresses. The seed's own
 * fields are laid over the result last, so they win over anything computed.
 */
import type { Parcel } from '../../src/api/orders'
import { storedAddresses, writtenAddress } from '../addresses'
import { AUTHORS } from './authors'
import { DAY, dayOf, HOUR, minuteOf, startOfDay } from '../frame'
import { storedGoods } from '../goods'
import type { StoredOrder } from '../orders'
import { OWNER, XIAOMAN, ZHOU } from '../people'

/**
 * Any field of an order may be set here and then replaces the computed one. The fields daysAgo,
 * bought and isClaimed are instructions only and don't reach the order.
 */
type Seed = Pick<StoredOrder, 'user_id' | 'status'> & {
  daysAgo: number
  /** Goods with their number. */
  bought: [id: number, num: number][]
  /** All of it is being given back, or was. */
  isClaimed?: boolean
} & Partial<StoredOrder>

const BOOK = storedAddresses.seed()

/**
 * A buyer without an entry in the book borrows the first one. If he is among the authors, name,
 * phone and street are replaced, and only the rest of the borrowed address remains.
 */
function addressOf(buyer: number) {
  const home = writtenAddress(BOOK.find(({ user_id }) => user_id === buyer) ?? BOOK[0]!)
  const author = AUTHORS.find(({ id }) => id === buyer)
  if (!author) return home
  // The same buyer gets the same house each time: 10064 lives at 64 号 5 幢 201 室.
  const house = `文三路 ${buyer % 100} 号 ${buyer % 7} 幢 ${buyer % 9}01 室`
  return { ...home, consignee: author.name, phone: `131000${buyer}`, address: house }
}

/**
 * Hours count from dispatch and must rise, since a parcel takes its steps from the front.
 */
const STEPS: [hours: number, context: string][] = [
  [2, '【嘉兴市】快递员已揽收'],
  [9, '【嘉兴市】快件已从分拣中心发出'],
  [16, '【杭州市】快件已到达分拣中心'],
  [25, '【杭州市】快件已到达文三路营业部，快递员正在派送，请保持电话畅通'],
  [28, '【杭州市】已签收，签收人：本人'],
]

/** A parcel on its way since it was sent; all steps lead to the door. */
function parcel(goods_cover: string, goods_num: number, sent: number, steps: number, express_num: string): Parcel {
  // The newest step comes first. It is slice that makes the copy, so reverse leaves STEPS as it
  // was.
  const data = STEPS.slice(0, steps)
    .map(([hours, context]) => ({ context, time: `${minuteOf(sent + hours * HOUR)}:00` }))
    .reverse()
  // Five steps give sign_status 3, four give 5, fewer give 0. The steps travel as JSON inside a
  // string, so a reader has to parse them separately.
  return {
    goods_cover,
    goods_num,
    sign_status: steps === STEPS.length ? 3 : steps > 3 ? 5 : 0,
    express_name: '邮政快递',
    express_num,
    data_content: JSON.stringify({ lastResult: { data } }),
  }
}

/**
 * The place in this list makes the order's id, and its numbers follow from that. Add new seeds at
 * the end, or all later orders are renumbered; beyond 99 seeds the ids reach a thousand.
 */
const SEEDS: Seed[] = [
  { user_id: XIAOMAN, status: 0, daysAgo: 0, bought: [[2, 2]], coupon_price: 0 },
  {
    user_id: XIAOMAN,
    status: 1,
    daysAgo: 0.4,
    bought: [
      [19, 3],
      [21, 1],
    ],
    desc: '麻烦把生产日期新的发给我，谢谢',
  },
  {
    user_id: XIAOMAN,
    status: 2,
    daysAgo: 2,
    bought: [
      [14, 1],
      [4, 2],
      [46, 1],
    ],
    pay_method: 3,
  },
  { user_id: XIAOMAN, status: 3, daysAgo: 12, bought: [[1, 1]], pay_method: 1 },
  { user_id: XIAOMAN, status: 3, daysAgo: 20, bought: [[13, 2]], pay_method: 0 },
  { user_id: XIAOMAN, status: 10, daysAgo: 31, bought: [[2, 1]], pay_method: 0 },
  { user_id: XIAOMAN, status: 7, daysAgo: 16, bought: [[55, 1]] },
  { user_id: XIAOMAN, status: 5, daysAgo: 25, bought: [[38, 2]], fail_reason: '超时未付款，订单已关闭' },
  // Whoever was quick: today's flash sale, and yesterday's. Both begin at midnight.
  ...[10061, 10064, 10066, 10069].map((user_id, place): Seed => ({
    user_id,
    status: 1,
    daysAgo: 0,
    bought: [[[5, 13, 38][place % 3]!, 1]],
    pay_method: 3,
    seckill_id: 1,
  })),
  ...[10062, 10063, 10067, 10070, 10071].map((user_id, place): Seed => ({
    user_id,
    status: 2,
    daysAgo: 1,
    bought: [[[19, 30, 32][place % 3]!, 1 + (place % 2)]],
    pay_method: 3,
    seckill_id: 3,
  })),
  // Bought in a small shop.
  ...[10061, 10064, 10067, 10061, 10064].map((user_id, place): Seed => ({
    user_id,
    status: [3, 2, 10, 10, 3][place]!,
    daysAgo: 4 + place * 5,
    bought: [[[14, 2, 25, 46, 13][place]!, 1 + (place % 2)]],
    pay_method: 3,
    shop_user_id: OWNER,
  })),
  { user_id: ZHOU, status: 3, daysAgo: 9, bought: [[1, 1]], pay_method: 0 },
  // Out of his stock, into it, and exchanged against it.
  { user_id: ZHOU, status: 1, type: 3, daysAgo: 1, bought: [[14, 6]], pay_method: 0 },
  { user_id: ZHOU, status: 3, type: 4, daysAgo: 14, bought: [[14, 60]], pay_method: 0 },
  { user_id: ZHOU, status: 3, type: 9, daysAgo: 6, bought: [[14, 10]], pay_method: 0 },
  // Fetched at a point: on the way there, waiting there, done.
  { user_id: XIAOMAN, status: 13, daysAgo: 1.5, bought: [[4, 2]], self_mention_id: 1 },
  {
    user_id: XIAOMAN,
    status: 11,
    daysAgo: 3,
    bought: [
      [2, 1],
      [14, 2],
    ],
    self_mention_id: 1,
  },
  { user_id: ZHOU, status: 13, daysAgo: 1.2, bought: [[19, 4]], self_mention_id: 1, desc: '晚上八点后来取' },
  { user_id: ZHOU, status: 3, daysAgo: 8, bought: [[46, 1]], self_mention_id: 1 },
  // These three went to the after-sale desk.
  { user_id: XIAOMAN, status: 3, daysAgo: 6, bought: [[60, 2]], isClaimed: true, is_aftersales: 1, aftersales_id: 1 },
  { user_id: XIAOMAN, status: 10, daysAgo: 27, bought: [[46, 1]], aftersales_id: 2 },
  { user_id: XIAOMAN, status: 6, daysAgo: 40, bought: [[4, 3]], isClaimed: true, aftersales_id: 3 },
  // From abroad: whoever has its code can pay it.
  { user_id: ZHOU, status: 0, daysAgo: 0, bought: [[62, 1]], provider_template_id: 3 },
  {
    user_id: OWNER,
    status: 3,
    type: 4,
    daysAgo: 18,
    bought: [
      [98, 12],
      [60, 40],
      [59, 30],
    ],
    pay_method: 0,
  },
  // For those who serve their customers from their stock: enough of it, and too little.
  { user_id: 10062, status: 1, daysAgo: 0.3, bought: [[14, 4]], pay_method: 3 },
  { user_id: 10063, status: 1, daysAgo: 0.6, bought: [[14, 60]], pay_method: 3 },
]

/**
 * How long an order can wait for its payment. One with daysAgo 0 is seven minutes old at the
 * start.
 */
const PATIENCE = 2 * HOUR

/** Orders in every state; the numbers below a thousand are theirs. */
export function seededOrders(began: number): StoredOrder[] {
  const shelf = storedGoods.seed()
  return SEEDS.map(({ daysAgo, bought, isClaimed, ...seed }, place) => {
    const id = 901 + place
    // Flash-sale orders fall just after midnight, when their sale begins, and 20 seconds apart:
    // place 8 gives 00:02:40, place 10 midnight itself. The others count back from the start, so
    // 0.4 days are 9.6 hours.
    const created_at = seed.seckill_id
      ? startOfDay(dayOf(began)) - daysAgo * DAY + (place % 10) * 20_000
      : began - daysAgo * DAY - 7 * 60_000
    const goods = bought.map(([goods_id, num], line) => {
      // An id that isn't among the seeded goods throws here and stops the seeding.
      const { name, sku, integral_deduction = 0 } = shelf.find(one => one.id === goods_id)!
      // The first variant is always the one bought.
      const { id: goods_sku_id, image, sale_price, value_name_array } = sku[0]!
      return {
        id: line + 1,
        goods_id,
        goods_sku_id,
        goods_name: name,
        goods_cover: image,
        goods_model_name: value_name_array.join(' '),
        num,
        sale_price,
        integral_deduction,
        ...(isClaimed && { claimed: num, claimed_price: sale_price * num }),
      }
    })
    const goods_price = goods.reduce((sum, { sale_price, num }) => sum + sale_price * num, 0)
    // What is bought for one's stock goes nowhere either.
    const isSent = !seed.self_mention_id && seed.type !== 4
    // Postage is 800 below 9900 and nothing from exactly 9900 on: goods for 9800 cost 10600, goods
    // for 9900 stay at 9900.
    const express_price = goods_price < 9900 && isSent ? 800 : 0
    // The states 0, 5 and 7 are left out, so such orders get no time or number of payment.
    const isPaid = [1, 2, 3, 6, 10, 11, 13].includes(seed.status)
    const sent = created_at + 10 * HOUR
    // An order in state 2 is still at the fourth step, out for delivery; later states have all
    // five. The value counts only if the order was sent.
    const steps = seed.status === 2 ? 4 : seed.status > 2 ? STEPS.length : 0
    // Of many goods the last travels in a parcel of its own, and later.
    const packed = goods.length > 2 ? [goods.slice(0, -1), goods.slice(-1)] : [goods]
    const wasSent = isPaid && seed.status !== 1
    // The endings of order_sn and out_trade_no can't meet: with ids below a thousand the first
    // begins with 1 and the second with 2. Keep the seed's spread last, or a pay_method of 3 would
    // fall back to 0.
    return {
      id,
      main_order_id: id - 100,
      order_sn: `${minuteOf(created_at).replace(/\D/g, '')}${String(10_000_000 + id * 7919)}`,
      type: 0,
      provider_template_id: 2,
      goods_price,
      express_price,
      tax_price: 0,
      coupon_price: 0,
      full_reduction_price: 0,
      integral_deduction: goods.reduce((sum, line) => sum + line.integral_deduction * line.num, 0),
      actual_price: goods_price + express_price,
      created_at,
      valid_time: created_at + PATIENCE,
      ...(isPaid && {
        pay_method: 0,
        pay_time: created_at + 3 * 60_000,
        out_trade_no: `${minuteOf(created_at).replace(/\D/g, '')}${String(20_000_000 + id * 7919)}`,
      }),
      ...(wasSent && { deliver_time: sent }),
      ...(wasSent && [3, 10].includes(seed.status) && { express_time: sent + 30 * HOUR }),
      expresses:
        wasSent && isSent
          ? packed.map((lines, behind) => {
              const pieces = lines.reduce((sum, { num }) => sum + num, 0)
              const number = `98${String(10_000_000_000 + id * 104_729 + behind)}`
              // The second parcel is one step behind and has the next number: order 903 gets
              // 9810094570287 with four steps and 9810094570288 with three.
              return parcel(lines[0]!.goods_cover, pieces, sent, steps - behind, number)
            })
          : [],
      desc: '',
      fail_reason: '',
      ...(isSent && { address: addressOf(seed.user_id) }),
      goods,
      full_gift_activity_info: [],
      is_aftersales: 0,
      aftersales_id: 0,
      ...seed,
    }
  })
}
