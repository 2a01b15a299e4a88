import type { OwnTicket, Ticket } from '@/api/tickets'

/** What somebody can sign up as. Dealers of a region aren't made here: only who is one stays it. */
export const PARTICIPANT_LEVELS = [
  { id: 1, name: '会员' },
  { id: 2, name: 'VIP' },
  { id: 4, name: '代理' },
  { id: 5, name: '特约经销商' },
]

export const TICKET_SIZES = ['S', 'M', 'L', 'XL', 'XXL', '3XL', '4XL']

/** How many tickets somebody can still have, and what he hears who wants more. */
export const ticketLimit = ({
  limit_num,
  order_num = 0,
  pre_num = 0,
}: Pick<Ticket, 'limit_num' | 'order_num' | 'pre_num'>) => ({
  max: limit_num ? Math.min(limit_num - order_num, pre_num) : pre_num,
  tips: pre_num ? '超出购买限制' : '门票数量不足',
})

/** Whether one can sign up now, or change one's mind. */
export const isInTime = ({ start_at, end_at }: Pick<OwnTicket, 'start_at' | 'end_at'>, now: number) =>
  start_at * 1000 < now && now < end_at * 1000

/** The kind of order that tickets are paid by. */
export const TICKET_ORDER = 99

export const AT_DOOR = 0
export const LET_IN = 3
export const UNPAID = 4

export const SEAT_STATES = ['待核销', '审核中', '已退款', '已核销', '待支付']
