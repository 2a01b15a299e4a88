/*
 * Sells tickets for events, keeps one seat for each participant and follows that seat to the door
 * or to a refund. A purchase makes an order in the shop's common order list and seats that point
 * to it, and the order hooks then set the seats usable or remove them. Free places are never
 * stored but counted from the seats, so whoever reads seats to count or show them goes through
 * takenSeats, which first lets unpaid orders run out. The two desks at the end stand for the
 * people who decide on refunds and scan tickets.
 */
import type { OwnTicket, Participant, Seat, SeatAtDoor, Ticket, TicketOrder, TicketRequest } from '../src/api/tickets'
import { desk } from './desks'
import {
  body,
  DAY,
  entries,
  flag,
  mine,
  ok,
  okList,
  own,
  pageCode,
  paged,
  pagedRows,
  Refusal,
  state,
  subject,
  text,
  user,
  visitor,
  whole,
  type Call,
  type Sent,
} from './frame'
import { balanceOf, KINDS, move } from './ledger'
import {
  addOrder,
  CANCELLED,
  currentOrders,
  DONE,
  isOver,
  moveOrder,
  PAID,
  SENT,
  TICKETS,
  UNPAID,
  whenOrderMoves,
  whenTimePasses,
} from './orders'
import { COACH, people } from './people'
import { banner } from './pictureAddress'
import { tell, toOrder } from './shopMessages'
import { isMobile } from './sms'
import { orTellWhy, priceAgain } from './waitingOrders'
import { newHiddenId, part } from './world'

// Events that one needs a ticket for. Each ticket is somebody's.

const AT_DOOR = 0
/**
 * A seat starts as UNPAID_SEAT and payment makes it AT_DOOR. From there it is LET_IN, or it asks
 * for its money and ends as PAID_BACK, or returns to AT_DOOR when that is refused. Pages get these
 * numbers as they are.
 */
const ASKS_BACK = 1
const PAID_BACK = 2
const LET_IN = 3
const UNPAID_SEAT = 4

/**
 * The two counts are left out because shownTicket works them out from the seats each time.
 */
interface StoredTicket extends Omit<Ticket, 'pre_num' | 'order_num'> {
  places: number
  /** Until when one can sign up, in ms. */
  start_at: number
  end_at: number
}

/**
 * Dates are set from the moment the world began, so at its start the first two events are open and
 * the third is over. Prices are in fen. An education of 0 means the fund can't pay, and a
 * limit_num of 0 means no limit.
 */
const stored = part('eventTickets', (began): StoredTicket[] => [
  {
    id: 1,
    name: '营养师线下课 · 杭州站',
    cover: banner('green-salad', ['营养师线下课', '杭州站 · 一天'], {
      size: '750x326',
      colors: '087f63-2fae8e',
    }),
    content: `<h2>一天学会搭一餐</h2><p>上午讲食物，下午进厨房。四位营养师，每桌八个人，做完就吃。</p>
<h3>当天安排</h3><ul><li>09:30 签到，领围裙</li><li>10:00 看懂食物标签</li><li>13:30 动手做三道菜</li><li>16:00 答疑</li></ul>
<h3>怎么入场</h3><p>每张票有自己的二维码，入场时请工作人员扫一扫。</p>`,
    price: 19_900,
    education: 15_000,
    limit_num: 3,
    limit_content: '',
    is_phone: 1,
    is_size: 1,
    places: 40,
    start_at: began - 5 * DAY,
    end_at: began + 12 * DAY,
  },
  {
    id: 2,
    name: '周末晨跑团 · 西湖十公里',
    cover: banner('running-shoe', ['周末晨跑团', '西湖十公里'], { size: '750x326', colors: '2f6fb0-5ba4e0' }),
    content: '<p>早上六点半，断桥集合。跑不动可以走，后面有人陪。结束一起吃早饭。</p>',
    price: 2900,
    education: 0,
    limit_num: 0,
    limit_content: '',
    is_phone: 0,
    is_size: 0,
    places: 60,
    start_at: began - 3 * DAY,
    end_at: began + 4 * DAY,
  },
  {
    id: 3,
    name: '年度经销商大会',
    cover: banner('microphone', ['年度经销商大会', '明年见'], { size: '750x326', colors: '5b4bb5-9486e8' }),
    content: '<p>今年的大会已经结束，照片在Molvi圈里。</p>',
    price: 49_900,
    education: 30_000,
    limit_num: 2,
    limit_content: '报名已结束',
    is_phone: 1,
    is_size: 0,
    places: 300,
    start_at: began - 40 * DAY,
    end_at: began - 10 * DAY,
  },
])

/**
 * The code to scan is left out, since it is made anew whenever a seat is shown.
 */
interface StoredSeat extends Omit<Seat, 'qrcode'> {
  user_id: number
  ticket_id: number
  /** What it cost, and of which account. */
  price: number
  /**
   * Price and account are fixed at the purchase, because a refund pays exactly this sum into this
   * account.
   */
  account: 'balance' | 'education'
  created_at: number
}

const seats = part('seats', (): StoredSeat[] => [])

/** All that are taken: those that nobody paid in time are free again. */
function takenSeats(c: Call) {
  // Called only for its effect, and before the seats are read: an order that runs out here loses
  // its seats through the hook below.
  currentOrders(c)
  return state(c, seats)
}

function findTicket(c: Call, id: unknown) {
  const ticket = state(c, stored).find(one => one.id === Number(id))
  if (!ticket) throw new Refusal('没有找到这个活动')
  return ticket
}

/**
 * Only a completed refund frees a place. Unpaid seats, used ones and those still asking for their
 * money go on counting.
 */
const counts = ({ status }: StoredSeat) => status !== PAID_BACK

/**
 * Adds the counts and the reason why nobody can sign up. The stored reason goes before the one
 * derived from the dates, and an empty text means that the sale is open. Somebody who isn't signed
 * in can look as well and has an order_num of 0.
 */
function shownTicket(c: Call, { places, start_at, end_at, ...ticket }: StoredTicket): Ticket {
  const taken = takenSeats(c).filter(seat => seat.ticket_id === ticket.id && counts(seat))
  const now = Date.now()
  const isClosed = now < start_at ? '报名还没有开始' : now > end_at ? '报名已结束' : ''
  return {
    ...ticket,
    limit_content: ticket.limit_content || isClosed,
    pre_num: places - taken.length,
    order_num: taken.filter(({ user_id }) => user_id === visitor(c)?.id).length,
  }
}

export const ticketSubject = subject()

ticketSubject.get('/api/agency/activity/tickets', c =>
  c.json(okList(pagedRows(c, state(c, stored), ticket => shownTicket(c, ticket)))),
)

ticketSubject.get('/api/agency/activity/tickets/:id', c => c.json(ok(shownTicket(c, findTicket(c, c.req.param('id'))))))

/** Whether somebody can have so many. */
function checkNumber(c: Call, stored: StoredTicket, wanted: unknown) {
  const num = whole(wanted, 1, 20, '请选择门票数量')
  const ticket = shownTicket(c, stored)
  // Any text here closes the sale, whether it was stored or comes from the dates.
  if (ticket.limit_content) throw new Refusal(ticket.limit_content)
  if (num > ticket.pre_num) throw new Refusal('门票数量不足')
  // Who has 2 of at most 3 may buy 1 more but not 2. Refunded seats are not in order_num, so they
  // can be bought again.
  if (ticket.limit_num && num + (ticket.order_num ?? 0) > ticket.limit_num) throw new Refusal('超出购买限制')
  return num
}

const OWN_TICKETS = '我的门票'

/** The last order of so many tickets that nobody has paid yet. */
function waitingOrder(c: Call, { id }: StoredTicket, num: number) {
  // Only one's own unpaid seats for this event count. Among them the last seat is taken whose
  // order has exactly num of them, so an order of 3 doesn't answer for 2. The result is a list
  // with that order, or an empty one.
  const unpaid = mine(c, takenSeats(c)).filter(seat => seat.ticket_id === id && seat.status === UNPAID_SEAT)
  const together = unpaid.findLast(({ order_id }) => unpaid.filter(seat => seat.order_id === order_id).length === num)
  return currentOrders(c).filter(order => order.id === together?.order_id)
}

ticketSubject.post('/api/agency/activity/tickets/orders/confirm/:id', async c => {
  const person = user(c)
  const ticket = findTicket(c, c.req.param('id'))
  const wanted = Number((await body<{ num: number }>(c)).num)
  const num = priceAgain(c, waitingOrder(c, ticket, wanted), () => checkNumber(c, ticket, wanted), OWN_TICKETS)
  const edu_price = balanceOf(c, person.id, 'education')
  const total_price = ticket.education * num
  // The first participant is filled in with the buyer's own data; the others start blank at level
  // 1.
  const list = Array.from({ length: num }, (_, place): Participant => ({
    id: place + 1,
    username: place ? '' : (person.legal_name?.name ?? ''),
    level_id: place ? 1 : person.level_id,
    phone: place ? '' : person.phone,
    size: '',
  }))
  const { name, is_phone, is_size } = ticket
  // The fund is offered only when it covers the whole sum: for two tickets at 15_000 it needs
  // 30_000. The first condition matters for events without a fund price, where 0 >= 0 would offer
  // it too.
  const pay_type = total_price && edu_price >= total_price ? 1 : 0
  return c.json({
    ...ok({ ticket: { name, is_phone, is_size }, pay_type, num, total_price, edu_price }),
    list,
  } satisfies {
    error_msg: string
    data?: TicketOrder['data']
    list: Participant[]
  })
})

const LEVELS = [1, 2, 3, 4, 5]
const SIZES = ['S', 'M', 'L', 'XL', 'XXL', '3XL', '4XL']

/**
 * Checks one participant against what the event asks for; place counts from 1 and serves only the
 * messages. A missing phone number passes while a malformed one doesn't, and an unknown level
 * becomes 1 instead of being refused. What the event doesn't ask for is not kept: the phone
 * becomes empty and size is left out.
 */
function readParticipant(sent: Sent<Participant>, { is_phone, is_size }: StoredTicket, place: number) {
  const username = text(sent.username, 30).trim()
  const phone = text(sent.phone).trim()
  if (!username) throw new Refusal(`请填写参会信息${place}的参会人`)
  if (is_phone && phone && !isMobile(phone)) throw new Refusal(`参会信息${place}的手机号有误`)
  if (is_size && !SIZES.includes(text(sent.size))) throw new Refusal(`请选择参会信息${place}的尺寸`)
  const level_id = LEVELS.includes(Number(sent.level_id)) ? Number(sent.level_id) : 1
  return { username, level_id, phone: is_phone ? phone : '', ...(is_size && { size: text(sent.size) }) }
}

type Named = Pick<Participant, 'username'>
/**
 * The order counts: the same two people the other way round are a different list.
 */
const namesOf = (people: Named[]) => people.map(({ username }) => username).join()

/** What the same people have already. What the fund has paid at once is the same only to the page that bought it. */
function orderedBefore(
  c: Call,
  ticket: StoredTicket,
  account: StoredSeat['account'],
  people: Named[],
  request_no: string,
) {
  // An order still to be paid is recognised by being unpaid. One from the fund is paid at once, so
  // only the page's request number can tell a repetition from a new purchase, and without a number
  // nothing matches.
  const same = mine(c, currentOrders(c)).filter(order =>
    account === 'education' ? request_no && order.request_no === request_no : order.status === UNPAID,
  )
  const recent = state(c, seats).filter(
    seat => seat.ticket_id === ticket.id && seat.account === account && same.some(({ id }) => id === seat.order_id),
  )
  // Gathers for each seat all that share its order and takes the first group with just these
  // names. A purchase with one person more or fewer is therefore a new one.
  return recent
    .map(({ order_id }) => recent.filter(seat => seat.order_id === order_id))
    .find(together => namesOf(together) === namesOf(people))
}

ticketSubject.post('/api/agency/activity/tickets/v2/:id', async c => {
  const { id: user_id } = user(c)
  const ticket = findTicket(c, c.req.param('id'))
  const form = await body<TicketRequest>(c)
  const participants = entries<Participant>(form.tickets).map((one, place) => readParticipant(one, ticket, place + 1))
  // Asking for the fund where the event has no fund price falls back to ordinary payment.
  const fromFund = flag(form.is_education_buy) && ticket.education > 0
  const account = fromFund ? 'education' : 'balance'
  const request_no = text(form.request_no)
  // Looked up before the limit is checked, for otherwise the seats of the first request would
  // count against its own repetition: 2 held and 2 wanted exceed 3.
  const again = orderedBefore(c, ticket, account, participants, request_no)
  // Equal names mean equal length and order, so each seat gets the data of its own participant.
  if (again) {
    // A phone number or a size may have been corrected meanwhile.
    again.forEach((seat, place) => Object.assign(seat, participants[place]))
    return c.json(ok({ order_id: again[0]!.order_id }))
  }

  // The number is that of the participants sent; a separate num in the form is not read.
  const num = orTellWhy(c, () => checkNumber(c, ticket, participants.length), OWN_TICKETS)
  const price = fromFund ? ticket.education : ticket.price
  // The fund pays for all of them here, which is why the order's line gets a sale_price of 0 below
  // and leaves nothing to pay.
  if (fromFund) move(c, user_id, 'education', -price * num, KINDS.ticket, ticket.name)
  const order = addOrder(c, {
    user_id,
    type: TICKETS,
    request_no,
    goods: [
      {
        id: 1,
        goods_id: 0,
        goods_sku_id: 0,
        goods_name: ticket.name,
        goods_cover: ticket.cover,
        goods_model_name: '',
        num,
        sale_price: fromFund ? 0 : price,
        integral_deduction: 0,
      },
    ],
  })
  const all = state(c, seats)
  const now = Date.now()
  // Each participant gets a seat of his own, so one of them can later be changed, refunded or let
  // in without the others.
  for (const participant of participants) {
    all.push({
      id: newHiddenId(),
      user_id,
      ticket_id: ticket.id,
      order_id: order.id,
      status: UNPAID_SEAT,
      reject_reason: '',
      price,
      account,
      created_at: now,
      ...participant,
    })
  }
  // Comes after the seats are stored, because the hook below makes them AT_DOOR when the order
  // turns PAID and would find none earlier.
  if (fromFund) moveOrder(c, order, PAID, { pay_time: now })
  return c.json(ok({ order_id: order.id }))
})

whenOrderMoves('tickets', (c, order) => {
  if (order.type !== TICKETS) return
  // This array is the stored one and is changed in place, so others who hold it see the same
  // seats.
  const all = state(c, seats)
  const own = all.filter(({ order_id }) => order_id === order.id)
  if (order.status === PAID) for (const seat of own) seat.status = AT_DOOR
  // Nobody sits there any more.
  if (isOver(order)) all.splice(0, all.length, ...all.filter(({ order_id }) => order_id !== order.id))
})

// Nothing is sent: with the payment the order is done.
whenTimePasses('tickets', (c, all) => {
  // Goes through SENT to DONE as other orders do, so hooks on either step run. The confirmation
  // time is that of the payment. Orders that are done no longer match, so a later pass leaves them
  // alone.
  for (const order of all.filter(({ type, status }) => type === TICKETS && status === PAID)) {
    moveOrder(c, order, SENT)
    moveOrder(c, order, DONE, { express_time: order.pay_time })
  }
})

// Whose tickets one has

const inSeconds = (moment: number) => Math.floor(moment / 1000)

ticketSubject.get('/api/agency/activity/ticket', c => {
  // Several seats for one event show it once. Seats that were paid back count as well, so the
  // event stays in the list.
  const owned = new Set(mine(c, takenSeats(c)).map(({ ticket_id }) => ticket_id))
  const isOpen = ({ end_at }: StoredTicket) => end_at > Date.now()
  // 1, or no status, shows all events, 2 those that are still open, and another number those that
  // are over.
  const status = Number(c.req.query('status')) || 1
  const list = state(c, stored)
    .filter(ticket => owned.has(ticket.id) && (status === 1 || isOpen(ticket) === (status === 2)))
    .map(({ id, name, cover, start_at, end_at, price }): OwnTicket => ({
      id,
      name,
      cover,
      start_at: inSeconds(start_at),
      end_at: inSeconds(end_at),
      price,
    }))
  return c.json(okList(paged(c, list)))
})

ticketSubject.get('/api/agency/activity/ticket/:id', c => {
  const { id, start_at, end_at, is_phone, is_size } = findTicket(c, c.req.param('id'))
  // Here the status is that of a seat, unlike in the list above, and without one all seats are
  // shown.
  const { status } = c.req.query()
  const list = mine(c, takenSeats(c))
    .filter(seat => seat.ticket_id === id && (status === undefined || seat.status === Number(status)))
    .map(
      ({ user_id: _user, ticket_id: _ticket, price: _price, account: _account, created_at: _at, ...seat }): Seat => ({
        ...seat,
        qrcode: pageCode(c, `/subPackages/myTickets/tickets-order?scene=${encodeURIComponent(`id=${seat.id}`)}`),
      }),
    )
  const ticket = { start_at: inSeconds(start_at), end_at: inSeconds(end_at), is_phone, is_size }
  return c.json({ ...okList(list), data: { ticket } })
})

const ownSeat = (c: Call) => own(c, takenSeats(c))

ticketSubject.put('/api/agency/activity/tickets/cancel/orders/:id', c => {
  // Searched by hand rather than with ownSeat, so that a seat which has run out gets a message of
  // its own.
  const seat = mine(c, takenSeats(c)).find(({ id }) => id === Number(c.req.param('id')))
  if (!seat) throw new Refusal('这张门票已经失效，不用取消')
  if (seat.status !== UNPAID_SEAT) throw new Refusal('门票状态已变化，请刷新后再试')
  const order = currentOrders(c).find(({ id }) => id === seat.order_id)!
  const all = state(c, seats)
  const others = all.filter(({ order_id, id }) => order_id === order.id && id !== seat.id)
  // The last seat takes the whole order with it, and the hook then removes the seat.
  if (!others.length) moveOrder(c, order, CANCELLED)
  else {
    all.splice(all.indexOf(seat), 1)
    order.goods[0]!.num = others.length
    // The sum to pay must follow the seats that are left: of three at 19_900, cancelling one
    // leaves 39_800.
    order.goods_price = order.actual_price = others.reduce((sum, { price }) => sum + price, 0)
  }
  return c.json(ok())
})

ticketSubject.post('/api/agency/tickets/orders/refund/:id', c => {
  const seat = ownSeat(c)
  const { start_at, end_at } = findTicket(c, seat.ticket_id)
  // Asking twice is answered like asking once, so a repeated tap shows no error.
  if (seat.status === ASKS_BACK) return c.json(ok())
  if (seat.status !== AT_DOOR) throw new Refusal('门票状态已变化，请刷新后再试')
  if (Date.now() < start_at || Date.now() > end_at) throw new Refusal('报名时间以外不能退款')
  // Only marks the seat; the money moves when the refund desk agrees.
  seat.status = ASKS_BACK
  return c.json(ok())
})

ticketSubject.put('/api/agency/tickets/orders/:id/users', async c => {
  // Only the first entry is used. An empty list gives an object without an id, which matches no
  // seat and ends in a refusal.
  const [sent = {}] = entries<Participant>((await body<{ tickets: unknown }>(c)).tickets)
  const seat = own(c, takenSeats(c), String(sent.id))
  // The seat must belong to the order in the address as well as to the caller.
  if (seat.order_id !== Number(c.req.param('id'))) throw new Refusal('没有找到这条记录')
  if (![AT_DOOR, UNPAID_SEAT].includes(seat.status)) throw new Refusal('这张门票不能再修改')
  Object.assign(seat, readParticipant(sent, findTicket(c, seat.ticket_id), 1))
  return c.json(ok())
})

desk('tickets', {
  title: '门票退款',
  // Shows only the seats of the person who holds the phone, as the simulated desk serves one
  // visitor at a time.
  jobs: c =>
    state(c, seats)
      .filter(({ user_id, status }) => user_id === visitor(c)?.id && status === ASKS_BACK)
      .map(({ id, username, price }) => ({
        id,
        name: `${username} 的门票`,
        state: `¥${(price / 100).toFixed(2)}`,
        actions: [
          ['退款', 'payBack'],
          ['驳回', 'refuse'],
        ],
      })),
  act(c, id, action) {
    const seat = state(c, seats).find(one => one.id === id)
    // Once decided, the seat no longer asks, so a second click can't pay the money out again.
    if (seat?.status !== ASKS_BACK) throw new Refusal('这张门票已经处理')
    const { name } = findTicket(c, seat.ticket_id)
    const say = (title: string, more: string) =>
      tell(c, seat.user_id, title, `${name}，${seat.username}的门票：${more}`, toOrder(seat.order_id))
    if (action === 'refuse') {
      // Set before the message is sent, because the message quotes reject_reason from the seat.
      // The ticket is valid again afterwards.
      Object.assign(seat, { status: AT_DOOR, reject_reason: '物料已经备好，不能退款' })
      return say('门票退款被驳回', seat.reject_reason)
    }
    seat.status = PAID_BACK
    // Pays back the price kept in the seat, not the event's price of today, and into the account
    // it was bought from.
    move(c, seat.user_id, seat.account, seat.price, KINDS.ticketRefund, name)
    say('门票已退款', `退款已到您的${seat.account === 'education' ? '教育基金' : '余额'}`)
  },
})

// At the door

const STAFF = [COACH]

const isStaff = (c: Call) => STAFF.includes(user(c).id)

ticketSubject.get('/api/agency/tickets/order/details/:id', c => {
  const { id } = user(c)
  // Looks through everybody's seats, since the one who scans is usually not the owner. If none is
  // found, the answer only says whether the caller is staff.
  const seat = takenSeats(c).find(one => one.id === Number(c.req.param('id')))
  const is_check_user = isStaff(c)
  if (!seat) return c.json(ok<SeatAtDoor>({ is_check_user }))
  const { username, level_id, phone, size, status } = seat
  // Others who scan the code learn no more than that it is one.
  const isTold = is_check_user || seat.user_id === id
  // For a stranger 小雨 becomes 小**, the phone is empty and the size is missing.
  const told = isTold ? { username, phone, size } : { username: `${username.slice(0, 1)}**`, phone: '' }
  return c.json(ok<SeatAtDoor>({ detail: { id: seat.id, level_id, status, ...told }, is_check_user }))
})

/**
 * The route and the door desk both end here, so a ticket lets in once whichever is used. Nothing
 * is awaited between the check and the change, so two scans at once can't both pass. An unpaid or
 * refunded ticket gets another message than a used one.
 */
function admit(c: Call, id: number) {
  const seat = takenSeats(c).find(one => one.id === id)
  if (!seat) throw new Refusal('没有参会人信息')
  if (seat.status === LET_IN) throw new Refusal('这张门票已经核销')
  if (seat.status !== AT_DOOR) throw new Refusal('这张门票不能核销')
  seat.status = LET_IN
}

ticketSubject.put('/api/agency/tickets/order/done/:id', c => {
  // Checked before the seat is looked up, so others get the same refusal whether or not the ticket
  // exists.
  if (!isStaff(c)) throw new Refusal('当前用户不能核销该门票')
  admit(c, Number(c.req.param('id')))
  return c.json(ok())
})

desk('door', {
  title: '活动入口',
  // Only tickets that are paid and unused appear, and each leaves the list once it is admitted.
  jobs: c =>
    state(c, seats)
      .filter(({ user_id, status }) => user_id === visitor(c)?.id && status === AT_DOOR)
      .map(({ id, username, ticket_id }) => ({
        id,
        name: `${username} 的门票`,
        state: `${state(c, people).find(one => one.id === STAFF[0])!.username}在扫 ${findTicket(c, ticket_id).name}`,
        actions: [['核销', 'admit']],
      })),
  act: (c, id) => admit(c, id),
})
