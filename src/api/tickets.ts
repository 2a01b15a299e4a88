import { call, LOOKED_FOR, type CallOptions } from '@/common/call'
import { completed } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'

/** An event that one needs a ticket for; prices in fen, for each person. */
export interface Ticket {
  id: number
  name: string
  cover: string
  content: string
  price: number
  /** Paid from the education fund; 0 where that isn't possible. */
  education: number
  /** How many are left, how many one person may have (0 any number), and how many he has. */
  pre_num: number
  limit_num: number
  order_num?: number
  /** Why nobody can buy one now. */
  limit_content: string
  is_phone: number
  is_size: number
}

export interface Participant {
  id: number
  username: string
  level_id: number
  phone: string
  size?: string
}

export const getTickets = (page: number) =>
  call<{ list: PagedList<Ticket> }>('GET', '/api/agency/activity/tickets', { page }).then(({ list = noPage() }) => list)

export const getTicket = (id: string, options?: CallOptions) =>
  call<{ data: Ticket }>('GET', `/api/agency/activity/tickets/${encodeURIComponent(id)}`, undefined, options).then(
    ({ data }) => data,
  )

export interface TicketOrder {
  data: {
    ticket: Pick<Ticket, 'name' | 'is_phone' | 'is_size'>
    /** 1: the education fund can pay. */
    pay_type: number
    num: number
    /** What it would pay, and what is in it. */
    total_price: number
    edu_price: number
  }
  /** One for each ticket. */
  list: Participant[]
}

export const confirmTickets = (id: string, num: number) =>
  call<TicketOrder>(
    'POST',
    `/api/agency/activity/tickets/orders/confirm/${encodeURIComponent(id)}`,
    { num },
    { quiet: true, reads: true },
  ).then(
    ({ data, list = [] }) => data && { data: completed(data, { ticket: { name: '', is_phone: 0, is_size: 0 } }), list },
  )

export interface TicketRequest {
  tickets: Participant[]
  num: number
  /** 1: the education fund pays. */
  is_education_buy: 0 | 1
  /** That of the page that sends it. */
  request_no: string
}

export const orderTickets = (id: string, form: TicketRequest) =>
  call<{ data: { order_id: number } }>(
    'POST',
    `/api/agency/activity/tickets/v2/${encodeURIComponent(id)}`,
    form,
    LOOKED_FOR,
  ).then(({ data }) => data)

/** Times in seconds. */
export interface OwnTicket {
  id: number
  name: string
  cover: string
  start_at: number
  end_at: number
  price: number
}

/** `status` 1 all of them, 2 those whose sign-up is open, 3 those that are over. */
export const getOwnTickets = (status: number, page: number) =>
  call<{ list: PagedList<OwnTicket> }>('GET', '/api/agency/activity/ticket', { page, status }).then(
    ({ list = noPage() }) => list,
  )

export interface Seat extends Participant {
  order_id: number
  /** 0 waits for the door, 1 asks for its money, 2 has it, 3 was let in, 4 is not paid. */
  status: number
  qrcode: string
  reject_reason: string
}

export const getSeats = (id: string, status?: number) =>
  call<{
    data: { ticket: Pick<OwnTicket, 'start_at' | 'end_at'> & Pick<Ticket, 'is_phone' | 'is_size'> }
    list: Seat[]
  }>('GET', `/api/agency/activity/ticket/${encodeURIComponent(id)}`, {
    page: 1,
    ...(status !== undefined && { status }),
  }).then(({ data, list = [] }) => ({ data, list }))

export const cancelSeat = (id: number) =>
  call('PUT', `/api/agency/activity/tickets/cancel/orders/${id}`, {}, { isLoading: true })

export const refundSeat = (id: number) =>
  call('POST', `/api/agency/tickets/orders/refund/${id}`, {}, { isLoading: true })

export const saveParticipant = (order_id: number, participant: Participant) =>
  call('PUT', `/api/agency/tickets/orders/${order_id}/users`, { tickets: [participant] }, { isLoading: true })

export interface SeatAtDoor {
  detail?: Participant & { status: number }
  is_check_user: boolean
}

export const getSeatAtDoor = (id: string) =>
  call<{ data?: SeatAtDoor }>('GET', `/api/agency/tickets/order/details/${encodeURIComponent(id)}`).then(
    ({ data = { is_check_user: false } }) => data,
  )

export const letIn = (id: string) =>
  call('PUT', `/api/agency/tickets/order/done/${encodeURIComponent(id)}`, {}, { isLoading: true })
