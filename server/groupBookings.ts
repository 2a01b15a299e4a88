import type { BookedOrder } from '../src/api/groupBookings'
import { DAY, mine, Refusal, state, user, type Call } from './frame'
import { findGoods } from './goods'
import { XIAOMAN } from './people'
import { costOf, type Line } from './pricing'
import { part } from './world'

// People order together: the more there are, the less it costs. A deposit now, the rest when the group has closed.

export interface Booking {
  id: number
  title: string
  ends_at: number
  /** Of the shop's price, in per cent. */
  rate: number
  /** 1 picked up, 2 sent. */
  express_type: number
  /** Nothing is paid before the group has closed. */
  isPaidLater?: boolean
}

const bookings = part('groupBookings', (began): Booking[] => [
  { id: 1, title: '年货一起囤', ends_at: began + 2 * DAY, rate: 85, express_type: 2 },
  { id: 2, title: '小区自提团', ends_at: began + DAY, rate: 80, express_type: 1 },
  { id: 3, title: '截团后再付款', ends_at: began + DAY, rate: 88, express_type: 2, isPaidLater: true },
])

/** What somebody has put down for each of them. */
const baskets = part(
  'bookingBaskets',
  (): { user_id: number; group_booking_id: number; goods_id: number; num: number }[] =>
    [1, 2, 3].flatMap(group_booking_id => [
      { user_id: XIAOMAN, group_booking_id, goods_id: 2, num: 3 },
      { user_id: XIAOMAN, group_booking_id, goods_id: 4, num: 2 },
    ]),
)

export function bookingNamed(c: Call, id: unknown) {
  const booking = state(c, bookings).find(one => one.id === Number(id))
  if (!booking) throw new Refusal('没有找到这个团购')
  return booking
}

const DEPOSIT = 0.2

export const basketOf = (c: Call, { id }: Booking) =>
  mine(c, state(c, baskets)).filter(({ group_booking_id }) => group_booking_id === id)

/** What somebody orders with a group, at its price. */
export function bookedLines(c: Call, booking: Booking): Line[] {
  const { rate, ends_at } = booking
  if (ends_at <= Date.now()) throw new Refusal('团购已经结束')
  const lines = basketOf(c, booking)
  if (!lines.length) throw new Refusal('还没有选择团购商品')
  return lines.map(({ goods_id, num }) => {
    const goods = findGoods(c, goods_id)
    const sku = goods.sku[0]!
    if (num > sku.stock) throw new Refusal('商品库存不足')
    const price = Math.round((sku.sale_price * rate) / 100)
    return { goods, sku, num, goods_model_id: 0, goods_model_name: sku.value_name_array.join(' '), price }
  })
}

export function bookedPrice(booking: Booking, lines: Line[]) {
  const goods_price = costOf(lines)
  const total_deposit = booking.isPaidLater ? 0 : Math.round(goods_price * DEPOSIT)
  return { goods_price, express_price: 0, total_deposit }
}

export function confirmBooking(c: Call, booking: Booking): BookedOrder {
  const lines = bookedLines(c, booking)
  const person = user(c)
  return {
    ...bookedPrice(booking, lines),
    skus: lines.map(({ goods, sku, num, price, goods_model_name }) => ({
      goods: { id: goods.id, name: goods.name, cover: sku.image },
      buy_num: num,
      goods_model_name,
      sale_price: price,
      total_sale_price: price * num,
    })),
    group_booking: { express_type: booking.express_type },
    is_bind_phone: person.phone ? 1 : 0,
    is_verify_address: '',
    ...(booking.isPaidLater && { type: 4, group_order_type: 2 }),
  }
}

export function emptyBasket(c: Call, { id }: Booking) {
  const person = user(c)
  const all = state(c, baskets)
  const others = all.filter(line => line.user_id !== person.id || line.group_booking_id !== id)
  all.splice(0, all.length, ...others)
}
