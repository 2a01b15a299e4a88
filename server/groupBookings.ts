/*
 * Runs group purchases: it shows the bookings, keeps a basket per person and booking, and works
 * out deposits and final prices. A basket line is checked against limits and stock when it is put
 * down and once more when it is ordered. While a group runs, everybody is quoted the booking's own
 * `rate`; when it has ended, the hook given to `whenTimePasses` reprices the waiting orders by the
 * number of pieces ordered in all. Whether a group runs is not stored but read from the clock, and
 * the desk can end one early by moving its end.
 */
import type { Address } from '../src/api/addresses'
import type {
  Basket,
  BasketChange,
  BookedGoods,
  BookedOrder,
  BookingGoods,
  BookingSku,
  GroupBooking,
} from '../src/api/groupBookings'
import { troubleWith } from './addresses'
import { chosen } from './cart'
import { desk } from './desks'
import {
  body,
  DAY,
  mine,
  minuteOf,
  nextId,
  ok,
  okList,
  Refusal,
  state,
  subject,
  user,
  visitor,
  whole,
  type Call,
} from './frame'
import { atRate, categories, changeStock, findGoods } from './goods'
import { nameOf } from './ledger'
import { currentOrders, dueOf, isOver, isWaiting, orders, REST, UNPAID, whenTimePasses } from './orders'
import { XIAOMAN } from './people'
import { still } from './pictureAddress'
import { costOf, type Line } from './pricing'
import { tell, toOrder } from './shopMessages'
import { stockOf } from './stock'
import { part } from './world'

// People order together: the more there are, the less it costs. A deposit now, the rest when the group has closed.

/** Some goods of a booking. */
interface Offer {
  /**
   * Unique among all bookings, because the page of a single offer finds its booking by this id
   * alone.
   */
  id: number
  goods_id: number
  /** How many the neighbours have put down on paper lists. */
  neighbours: number
  /** How many one person has to order, and may; 0 any number. */
  least: number
  /**
   * Holds for this booking over all sizes and orders of a person; `checkLine` reads this one and
   * not the `most` of the stored goods.
   */
  most: number
  /** From how many pieces on which part of the shop's price holds for all, in per cent. */
  steps: [num: number, rate: number][]
}

/**
 * A group with its terms. It changes while the server runs: the desk raises the `neighbours` of
 * its offers and moves `ends_at`. Times are in milliseconds, and no goods may appear twice among
 * the offers, since `offerOf` takes the first match.
 */
export interface Booking {
  id: number
  title: string
  desc: string
  cover: string
  starts_at: number
  ends_at: number
  /** Of the shop's price, in per cent. */
  rate: number
  /** 1 picked up, 2 sent. */
  express_type: number
  /** Nothing is paid before the group has closed. */
  isPaidLater?: boolean
  hasCategories?: boolean
  offers: Offer[]
}

/**
 * Without steps the price stays at the booking's rate; without the last pair there is neither
 * minimum nor limit.
 */
const offer = (
  id: number,
  goods_id: number,
  neighbours: number,
  steps: Offer['steps'] = [],
  [least, most]: [number, number] = [0, 0],
): Offer => ({ id, goods_id, neighbours, steps, least, most })

const COVER: [width: number, height: number] = [704, 528]

/**
 * Times are set relative to `began`, so that three groups run at the start and the fourth is still
 * to come. Steps have to rise by number of pieces, because `lastRate` takes the last one reached.
 */
const bookings = part(
  'groupBookings',
  (began): Booking[] => [
    {
      id: 1,
      title: '年货一起囤',
      desc: '先付两成，截团后按总数算价，订得越多，每个人都越便宜。',
      cover: still('wrapped-gift', 'peach', 'tangerine red-apple', COVER),
      starts_at: began - DAY,
      ends_at: began + 2 * DAY,
      rate: 85,
      express_type: 2,
      hasCategories: true,
      offers: [
        offer(101, 4, 36, [
          [40, 80],
          [80, 72],
        ]),
        offer(102, 2, 22, [[30, 78]]),
        offer(
          103,
          10,
          61,
          [
            [50, 80],
            [100, 70],
          ],
          [3, 10],
        ),
        offer(104, 1, 8, [[10, 80]], [0, 2]),
        offer(105, 42, 47),
        offer(106, 50, 12, [[20, 75]]),
      ],
    },
    {
      id: 2,
      title: '小区自提团',
      desc: '周末统一送到自提点，自己来拿，省下运费。',
      cover: still('shopping-bags', 'mint', 'leafy-green tangerine', COVER),
      starts_at: began - DAY,
      ends_at: began + DAY,
      rate: 80,
      express_type: 1,
      offers: [offer(201, 2, 15, [[30, 72]]), offer(202, 4, 28, [[40, 74]]), offer(203, 42, 33, [[40, 70]])],
    },
    {
      id: 3,
      title: '截团后再付款',
      desc: '现在只登记数量，截团以后再付款。',
      cover: still('memo', 'sky', 'red-apple pencil', COVER),
      starts_at: began - DAY,
      ends_at: began + DAY,
      rate: 88,
      express_type: 2,
      isPaidLater: true,
      offers: [offer(301, 2, 9, [[20, 80]]), offer(302, 4, 17, [[30, 80]]), offer(303, 19, 25)],
    },
    {
      id: 4,
      title: '元旦轻食团',
      desc: '明天开团，先看看有什么。',
      cover: still('green-salad', 'lemon', 'lemon glass-of-milk', COVER),
      starts_at: began + DAY,
      ends_at: began + 3 * DAY,
      rate: 82,
      express_type: 2,
      offers: [offer(401, 39, 0, [[30, 70]]), offer(402, 60, 0, [[20, 75]])],
    },
  ],
  2,
)

/**
 * One line for each SKU and model that a person has chosen in a booking. `goods_model_id` is 0
 * where no model was chosen, and `num` is at least 1, as a line set to zero is removed.
 */
interface BasketLine {
  id: number
  user_id: number
  group_booking_id: number
  goods_id: number
  goods_sku_id: number
  goods_model_id: number
  num: number
}

/** What somebody has put down for each of them. */
export const baskets = part(
  'bookingBaskets',
  (): BasketLine[] =>
    [1, 2, 3].flatMap(group_booking_id =>
      [
        { goods_id: 2, goods_sku_id: 201, num: 3 },
        { goods_id: 4, goods_sku_id: 401, num: 2 },
      ].map((line, place) => ({
        id: group_booking_id * 2 + place - 1,
        user_id: XIAOMAN,
        group_booking_id,
        goods_model_id: 0,
        ...line,
      })),
    ),
  2,
)

/**
 * Takes an id as it comes from a path, query or body; a missing one becomes NaN, matches nothing
 * and is refused. What it returns is the stored booking, which the desk changes in place.
 */
export function bookingNamed(c: Call, id: unknown) {
  const booking = state(c, bookings).find(one => one.id === Number(id))
  if (!booking) throw new Refusal('没有找到这个团购')
  return booking
}

export const isPickedUp = ({ express_type }: Booking) => express_type === 1

/**
 * These and the 0 of a group that hasn't begun are places in `STATES`; `checkRuns` also relies on
 * 0 being the only falsy one.
 */
const RUNS = 1
const ENDED = 2
const STATES = ['未开始', '进行中', '已结束']

/**
 * The end itself no longer belongs to the group, so setting `ends_at` to the present moment closes
 * it at once.
 */
function statusOf({ starts_at, ends_at }: Booking) {
  const now = Date.now()
  return now < starts_at ? 0 : now < ends_at ? RUNS : ENDED
}

function offerOf({ offers }: Booking, goods_id: number) {
  const found = offers.find(one => one.goods_id === goods_id)
  if (!found) throw new Refusal('这个商品不在团购里')
  return found
}

// Prices

/** How many pieces all of them have ordered; who hasn't paid his deposit has ordered nothing. */
function orderedBy(c: Call, { id }: Booking, { goods_id, neighbours }: Offer) {
  // Counts the orders of all people, not just of the one who asks. In a group that is paid later
  // the total deposit is 0, so a `paid_deposit` of 0 is enough to count. The sum starts from the
  // neighbours' pieces.
  return state(c, orders)
    .filter(one => one.group_booking_id === id && !isOver(one) && one.paid_deposit === one.total_deposit)
    .flatMap(({ goods }) => goods)
    .filter(line => line.goods_id === goods_id)
    .reduce((sum, { num }) => sum + num, neighbours)
}

/** The part of the shop's price that all pay, by how many they have ordered. */
function lastRate(c: Call, booking: Booking, one: Offer) {
  const ordered = orderedBy(c, booking, one)
  // The last step reached wins. With steps at 40 for 80 % and 80 for 72 %, 58 pieces give 80 and
  // 36 pieces give the booking's own rate, as does an offer without steps.
  return one.steps.findLast(([num]) => ordered >= num)?.[1] ?? booking.rate
}

// The group closes: what they have ordered together decides what each of them pays.
whenTimePasses('groupBookings', (c, all) => {
  for (const order of all) {
    // The end is read from the order itself, so whoever moves the end of a booking has to write it
    // to its orders too.
    if (!isWaiting(order) || order.group_ends_at! > Date.now()) continue
    const booking = bookingNamed(c, order.group_booking_id)
    for (const line of order.goods) {
      // Starts from the shop's price of the SKU and not from the booked price, or the two
      // reductions would multiply. A SKU of 3990 at 80 % comes to 3190.
      line.sale_price = atRate(chosen(c, line).sku, lastRate(c, booking, offerOf(booking, line.goods_id)))
    }
    // Has to follow the loop, since it adds up the prices just set.
    const group_booking_price = order.goods.reduce((sum, { sale_price, num }) => sum + sale_price * num, 0)
    // The time to pay counts from the end of the group, not from now, so it doesn't grow when the
    // hook runs late.
    Object.assign(order, {
      group_booking_price,
      actual_price: group_booking_price + order.express_price,
      group_status: 2,
      valid_time: order.group_ends_at! + REST,
    })
    // If the clock has jumped past the deadline as well, the order keeps its new price but nobody
    // is asked to pay it.
    if (order.valid_time < Date.now()) continue
    // `dueOf` is asked only after the new prices are on the order; the amount is in hundredths of
    // a yuan.
    const rest = `${nameOf(order)}还需付￥${(dueOf(order) / 100).toFixed(2)}`
    const until = `请在${minuteOf(order.valid_time)}前付清，过期后订单会关闭`
    tell(c, order.user_id, '团购已截团，请付余款', `${rest}，${until}`, toOrder(order.id))
  }
})

// Baskets

export const basketOf = (c: Call, { id }: Booking) =>
  mine(c, state(c, baskets)).filter(({ group_booking_id }) => group_booking_id === id)

/**
 * Joins basket lines with their goods and SKU as they are now, priced at the booking's rate and
 * not at a step already reached. Without a model, its name is undefined and drops out of the
 * joined text.
 */
const linesIn = (c: Call, booking: Booking) =>
  basketOf(c, booking).map((line): Line & { id: number } => {
    const { goods, sku } = chosen(c, line)
    const model = goods.goods_models.find(({ id }) => id === line.goods_model_id)
    return {
      id: line.id,
      goods,
      goods_name: goods.name,
      sku,
      num: line.num,
      goods_model_id: line.goods_model_id,
      goods_model_name: [...sku.value_name_array, model?.name].filter(Boolean).join(' '),
      price: atRate(sku, booking.rate),
    }
  })

function checkRuns(booking: Booking) {
  const status = statusOf(booking)
  if (status !== RUNS) throw new Refusal(status ? '团购已经结束' : '团购还没有开始')
}

/** Refuses what somebody can't order in that number, together with what he has ordered before. */
function checkLine(c: Call, booking: Booking, { goods_id, goods_sku_id, num }: BasketLine, others: BasketLine[]) {
  // `others` must leave out the line being checked, or its pieces would count twice. Minimum and
  // limit look at all sizes of the goods together, the stock at one SKU.
  const { goods, sku } = chosen(c, { goods_id, goods_sku_id })
  const { least, most } = offerOf(booking, goods_id)
  // Unpaid orders count here, unlike in `orderedBy`: a limit can't be avoided by leaving deposits
  // open.
  const before = mine(c, currentOrders(c))
    .filter(order => order.group_booking_id === booking.id && !isOver(order))
    .flatMap(order => order.goods)
  const all = [...before, ...others].filter(line => line.goods_id === goods_id).reduce((sum, one) => sum + one.num, num)
  // Comes before the comparisons below, because each of them is false for NaN and would let it
  // through.
  whole(num, 1, Infinity, '请选择商品数量')
  // Several models may take of the same stock.
  const together = others.reduce((sum, line) => sum + (line.goods_sku_id === sku.id ? line.num : 0), num)
  if (together > sku.stock) throw new Refusal('商品库存不足')
  if (all < least) throw new Refusal(`${goods.name}最低${least}件起购`)
  // A limit of 10 with 8 ordered before refuses 3 more, since 11 is over it, and lets 2 pass.
  if (most && all > most) throw new Refusal(`${goods.name}每人限购${most}件`)
}

/** What somebody orders with a group, at its price. */
export function bookedLines(c: Call, booking: Booking): Line[] {
  // Comes first, so that a group that has ended says so even to somebody with an empty basket.
  checkRuns(booking)
  const basket = basketOf(c, booking)
  if (!basket.length) throw new Refusal('还没有选择团购商品')
  // Lines were checked when they were put down, but stock and earlier orders may have changed
  // since.
  for (const line of basket) {
    checkLine(
      c,
      booking,
      line,
      basket.filter(one => one !== line),
    )
  }
  return linesIn(c, booking)
}

const DEPOSIT = 0.2

/**
 * The basket and the confirmation both take the deposit from here, so they show the same one.
 * Goods for 6780 need a deposit of 1356; a group paid later needs none, and sending costs nothing.
 */
export function bookedPrice(booking: Booking, lines: Line[]) {
  const goods_price = costOf(lines)
  const total_deposit = booking.isPaidLater ? 0 : Math.round(goods_price * DEPOSIT)
  return { goods_price, express_price: 0, total_deposit }
}

/**
 * Shows what an order would come to without storing it or touching the basket. It refuses whatever
 * `bookedLines` refuses, while trouble with the address is only reported, and not looked for when
 * the goods are picked up.
 */
export function confirmBooking(c: Call, booking: Booking, address?: Address): BookedOrder {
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
    is_verify_address: isPickedUp(booking) ? '' : troubleWith(address),
    ...(booking.isPaidLater && { type: 4, group_order_type: 2 }),
  }
}

/** Gives what lay in it. */
export function emptyBasket(c: Call, booking: Booking) {
  // The stored array is changed in place. The loop runs over the filtered copy from `basketOf`, so
  // removing lines doesn't make it skip any.
  const all = state(c, baskets)
  return basketOf(c, booking).flatMap(line => all.splice(all.indexOf(line), 1))
}

// What the app asks for

function shownBasket(c: Call, booking: Booking): Basket {
  // Doesn't ask whether the group runs, so a basket can still be looked at before the start and
  // after the end.
  const lines = linesIn(c, booking)
  const list = lines.map(({ id, goods, sku, num, price, goods_model_id, goods_model_name }) => ({
    id,
    group_booking_id: booking.id,
    goods_id: goods.id,
    goods_sku_id: sku.id,
    goods_model_id,
    goods_name: goods.name,
    goods_model_name,
    cover: sku.image,
    sale_price: price,
    num,
    purchase_limit_min: offerOf(booking, goods.id).least,
    purchase_limit_max: offerOf(booking, goods.id).most,
  }))
  return { data: { total_deposit: bookedPrice(booking, lines).total_deposit }, list }
}

/**
 * The spread brings the SKU as the shop has it, then the group's price replaces `sale_price`.
 * Steps become prices: at 80 and 72 %, a SKU of 3990 shows 3190 and 2870.
 */
function skusOf(c: Call, booking: Booking, one: Offer): BookingSku[] {
  return findGoods(c, one.goods_id).sku.map(sku => ({
    ...sku,
    sale_price: atRate(sku, booking.rate),
    ladder_price: one.steps.map(([num, rate]) => ({ num, price: atRate(sku, rate) })),
  }))
}

/**
 * Leaves out `cats` and `most`, which only the server uses. `is_sku` is 1 also for goods that have
 * nothing but models, as there is something to choose there too.
 */
function shownOffer(c: Call, booking: Booking, one: Offer): BookingGoods {
  const { cats: _cats, most: _most, ...goods } = findGoods(c, one.goods_id)
  return {
    group_booking_goods_id: one.id,
    goods_id: goods.id,
    goods,
    name: goods.name,
    cover: goods.main_image,
    is_sku: Number(Boolean(goods.is_sku || goods.goods_models.length)),
    sale_num: orderedBy(c, booking, one),
    stock: goods.sku.reduce((sum, { stock }) => sum + stock, 0),
    purchase_limit_min: one.least,
    purchase_limit_max: one.most,
    skus: skusOf(c, booking, one),
  }
}

/** As long as the film of the goods that have one. */
const FILM_SECONDS = 4

export const groupBookings = subject()

groupBookings.get('/api/group/bookings/:id', c => {
  const booking = bookingNamed(c, c.req.param('id'))
  const { id, title, cover, desc, starts_at, ends_at, hasCategories } = booking
  // Read once, so that the number and its text agree even if the group ends in between.
  const status = statusOf(booking)
  return c.json(
    ok<GroupBooking>({
      id,
      title,
      cover,
      desc,
      status,
      status_text: STATES[status]!,
      start_time: starts_at,
      end_time: ends_at,
      is_show_category: Number(Boolean(hasCategories)),
    }),
  )
})

groupBookings.get('/api/group/booking/goods/categories', c => {
  const { offers } = bookingNamed(c, c.req.query('group_booking_id'))
  // Only first-level categories. Filtering the shop's list by them keeps its order and names each
  // once, however many offers share it.
  const used = offers.map(({ goods_id }) => findGoods(c, goods_id).cats[0])
  return c.json(okList(categories.filter(({ id }) => used.includes(id)).map(({ id, name }) => ({ id, name }))))
})

groupBookings.get('/api/group/booking/goods', c => {
  const { group_booking_id, goods_cat_id_first = '', name = '' } = c.req.query()
  const booking = bookingNamed(c, group_booking_id)
  // An empty category or name lets everything through; the name is matched with regard to case.
  const wanted = booking.offers.filter(({ goods_id }) => {
    const goods = findGoods(c, goods_id)
    return (!goods_cat_id_first || goods.cats[0] === Number(goods_cat_id_first)) && goods.name.includes(name)
  })
  return c.json(okList(wanted.map(one => shownOffer(c, booking, one))))
})

// The id in the path is that of the offer, while the `id` in the answer is that of the goods.
groupBookings.get('/api/group/booking/goodses/:id', c => {
  const id = Number(c.req.param('id'))
  const booking = state(c, bookings).find(({ offers }) => offers.some(one => one.id === id))
  if (!booking) throw new Refusal('没有找到这个商品')
  const one = booking.offers.find(one => one.id === id)!
  const {
    name,
    intro,
    main_image,
    goods_video,
    is_sku,
    property,
    sku,
    desc,
    tag_name = [],
  } = findGoods(c, one.goods_id)
  // The page is open to those who haven't signed in; they simply have no stock of their own.
  const person = visitor(c)
  return c.json(
    ok<BookedGoods>({
      id: one.goods_id,
      name,
      intro,
      cover: main_image,
      ...(goods_video && { goods_video, video_duration: FILM_SECONDS }),
      is_sku,
      property,
      skus: skusOf(c, booking, one),
      self_stock: person ? sku.reduce((sum, { id }) => sum + stockOf(c, person.id, id), 0) : 0,
      purchase_limit_min: one.least,
      purchase_limit_max: one.most,
      tag_text: tag_name.map(({ tag_name }) => tag_name.tag_name),
      desc,
    }),
  )
})

groupBookings.get('/api/group/booking/goods/carts', c =>
  c.json({ error_msg: 'ok', ...shownBasket(c, bookingNamed(c, c.req.query('group_booking_id'))) }),
)

groupBookings.post('/api/group/booking/goods/carts', async c => {
  const wanted = await body<BasketChange>(c)
  const booking = bookingNamed(c, wanted.group_booking_id)
  // Stands before everything else that touches the basket, so outside its time not even a line can
  // be taken out.
  checkRuns(booking)
  const goods_id = offerOf(booking, Number(wanted.goods_id)).goods_id
  const { goods, sku } = chosen(c, { goods_id, goods_sku_id: Number(wanted.goods_sku_id) || 0 })
  const goods_model_id = Number(wanted.goods_model_id) || 0
  // 0 stands for no model and passes here; another number has to be a model of these very goods.
  if (goods_model_id && !goods.goods_models.some(({ id }) => id === goods_model_id)) throw new Refusal('请先选择规格')

  const all = state(c, baskets)
  const own = basketOf(c, booking)
  // Another size or model of the same goods is a line of its own.
  const known = own.find(line => line.goods_sku_id === sku.id && line.goods_model_id === goods_model_id)
  // Built apart from the basket, so that a refusal further down leaves what was there unchanged.
  const line: BasketLine = {
    id: known?.id ?? nextId(all),
    user_id: user(c).id,
    group_booking_id: booking.id,
    goods_id,
    goods_sku_id: sku.id,
    goods_model_id,
    num: Number(wanted.num),
  }
  // Has to come before `checkLine`, which demands at least 1. Zero for a line that isn't there
  // changes nothing.
  if (line.num === 0) {
    if (known) all.splice(all.indexOf(known), 1)
    return c.json({ error_msg: 'ok', ...shownBasket(c, booking) })
  }
  // The new number replaces the old one, so the old line is left out: going from 8 to 10 would
  // otherwise count as 18.
  checkLine(
    c,
    booking,
    line,
    own.filter(one => one !== known),
  )
  // Changed in place, a line keeps its id and its position in the list.
  if (known) known.num = line.num
  else all.push(line)
  return c.json({ error_msg: 'ok', ...shownBasket(c, booking) })
})

// The neighbours who order along, as the panel beside the phone plays them.

const MORE = 20

desk('groupBookings', {
  title: '团购',
  // Only groups that run are offered; `act` checks again, as one may have ended since the panel
  // was drawn.
  jobs: c =>
    state(c, bookings)
      .filter(one => statusOf(one) === RUNS)
      .map(booking => ({
        id: booking.id,
        name: booking.title,
        state: `共订了${booking.offers.reduce((sum, one) => sum + orderedBy(c, booking, one), 0)}件`,
        actions: [
          [`邻居各订${MORE}件`, 'order'],
          ['截团', 'close'],
        ],
      })),
  act(c, id, action) {
    const booking = bookingNamed(c, id)
    checkRuns(booking)
    if (action === 'order') {
      for (const one of booking.offers) {
        const goods = findGoods(c, one.goods_id)
        // Never more than is left, or `changeStock` would refuse halfway through the offers: with
        // 12 in stock the neighbours order 12.
        const num = Math.min(MORE, goods.default_sku.stock)
        changeStock(goods, goods.default_sku.id, -num)
        one.neighbours += num
      }
    }
    if (action !== 'close') return
    booking.ends_at = Date.now()
    // Prices aren't worked out here: the end written to each order lets the hook above do that. An
    // order still without its deposit gets the same moment as its deadline.
    for (const order of currentOrders(c).filter(({ group_booking_id }) => group_booking_id === id)) {
      order.group_ends_at = booking.ends_at
      // A deposit comes too late now.
      if (order.status === UNPAID && !isWaiting(order) && order.group_status === 1) order.valid_time = booking.ends_at
    }
  },
})
