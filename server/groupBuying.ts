/*
 * Prices orders for group buys, keeps the members of a team in step with the orders behind them,
 * and serves the team page. A form that names a team is checked against the offer and the person,
 * and its order then gets a seat that is not yet a membership. Payment turns it into one, and the
 * payment that fills the team frees the paid orders for sending and closes those still waiting. If
 * time runs out first, the paid orders are closed instead. A team's status isn't stored but worked
 * out from its members and its end.
 */
import type { GroupBuyGoods, GroupBuyPage, OtherTeam } from '../src/api/groupBuying'
import type { Sku } from '../src/api/goods'
import type { OrderRequest } from '../src/api/orders'
import { HOUR, ok, pagedRows, Refusal, state, subject, user, visitor, type Call, type Sent } from './frame'
import { atRate, findGoods } from './goods'
import {
  CLOSED,
  currentOrders,
  EXAMINED,
  isOver,
  moveOrder,
  orders,
  PAID,
  UNPAID,
  whenOrderMoves,
  whenTimePasses,
  type StoredOrder,
} from './orders'
import { people } from './people'
import { part } from './world'

// Friends buy one thing together: once enough of them have paid, all get it at the lower price. A team that runs out of
// time gets its money back.

interface Offer {
  /** The group buy's own id. */
  id: number
  goods_id: number
  num: number
  /** Of the shop's price, in per cent. */
  rate: number
  /** Only for those who have never bought anything. */
  isForNewcomers?: boolean
  /** Values that aren't sold to teams. */
  without?: string[]
}

const OFFERS: Offer[] = [
  { id: 1, goods_id: 1, num: 3, rate: 75 },
  { id: 2, goods_id: 2, num: 2, rate: 80, without: ['3袋'] },
  { id: 3, goods_id: 46, num: 5, rate: 60, isForNewcomers: true },
  { id: 4, goods_id: 10, num: 3, rate: 78 },
  { id: 5, goods_id: 7, num: 2, rate: 85 },
  { id: 6, goods_id: 19, num: 4, rate: 70 },
  { id: 7, goods_id: 47, num: 3, rate: 82 },
]

export interface Team {
  id: number
  group_buy_id: number
  ends_at: number
  /** Who has begun it comes first. */
  members: { user_id: number; order_id?: number }[]
}

/**
 * Team and offer share a number, as both follow the place in the list. The ends lie an hour apart,
 * from 22 hours 43 minutes at place 0 down to 16 hours 43 minutes at place 6. These first members
 * have no order_id, so no order that moves can take them out.
 */
export const teams = part('groupBuyTeams', (began): Team[] =>
  [[10061], [10063], [10064, 10070, 10067], [10062, 10069], [10072], [10068, 10065], [10073]].map((ids, place) => ({
    id: place + 1,
    group_buy_id: OFFERS[place]!.id,
    ends_at: began + (23 - place) * HOUR - 17 * 60_000,
    members: ids.map(user_id => ({ user_id })),
  })),
)

export const offerOf = ({ group_buy_id }: Team) => OFFERS.find(({ id }) => id === group_buy_id)!

const COMPLETE = 2
const FAILED = 3

/**
 * Members count before time does, so a full team stays complete after its end. A team that ends
 * exactly now has already failed, which lets the desk end one by setting ends_at to the present. 1
 * stands for an open team.
 */
function statusOf(team: Team) {
  if (team.members.length >= offerOf(team).num) return COMPLETE
  return team.ends_at <= Date.now() ? FAILED : 1
}

export const isOpen = (team: Team) => statusOf(team) === 1

function teamNamed(c: Call, id: unknown) {
  const team = state(c, teams).find(one => one.id === Number(id))
  if (!team) throw new Refusal('没有找到这个拼团')
  return team
}

const isForTeams = ({ without = [] }: Offer, { value_name_array }: Sku) =>
  !value_name_array.some(name => without.includes(name))

// Joining

const WHY_NOT: Record<number, string | undefined> = {
  1: '非活动用户，无法参与',
  2: '活动已上限',
  3: '此拼团正参与中',
  4: '您已参加此拼团',
}

/** 0: this person may join. */
function verdict(c: Call, team: Team, id: number) {
  const own = currentOrders(c).filter(({ user_id }) => user_id === id)
  // The order of these checks decides the reason: a member of a full team gets 3 and not 2, and
  // somebody with an unpaid order gets 4 even if the team has closed. A team for newcomers turns
  // away whoever has a paid order that isn't over.
  if (team.members.some(({ user_id }) => user_id === id)) return 3
  if (own.some(order => order.group_buy_info_id === team.id && order.status === UNPAID)) return 4
  if (!isOpen(team)) return 2
  return offerOf(team).isForNewcomers && own.some(order => order.pay_time && !isOver(order)) ? 1 : 0
}

export const canJoin = (c: Call, team: Team, user_id: number) => verdict(c, team, user_id) === 0

/** The team that somebody joins with some goods. Both have to fit, whatever kind of order it is. */
function joinedTeam(c: Call, { group_buy_info_id }: Sent<OrderRequest>, lines: { sku: Sku }[]) {
  const team = teamNamed(c, group_buy_info_id)
  const offer = offerOf(team)
  const fits = lines.every(({ sku }) => offer.goods_id === sku.goods_id && isForTeams(offer, sku))
  if (!fits) throw new Refusal('这个规格不参加拼团')
  const reason = WHY_NOT[verdict(c, team, user(c).id)]
  if (reason) throw new Refusal(reason)
  return team
}

/** What somebody who joins a team pays for a piece. Nothing for any other order. */
export const priceInTeam = (c: Call, form: Sent<OrderRequest>, sku: Sku) =>
  form.group_buy_id || form.group_buy_info_id ? atRate(sku, offerOf(joinedTeam(c, form, [{ sku }])).rate) : undefined

/** What an order has to know of its team. */
export const seatIn = ({ id, ends_at }: Team): Partial<StoredOrder> => ({
  group_buy_info_id: id,
  lacks_team: true,
  valid_time: Math.min(ends_at, Date.now() + HOUR),
})

export const joining = (c: Call, form: Sent<OrderRequest>, lines: { sku: Sku }[]) =>
  form.group_buy_info_id ? seatIn(joinedTeam(c, form, lines)) : {}

// Sees the order with its new status already set. A team that isn't open is left alone, so sending
// an order later doesn't cost anybody his place in a full team.
whenOrderMoves('groupBuying', (c, order) => {
  const team = state(c, teams).find(({ id }) => id === order.group_buy_info_id)
  if (!team || !isOpen(team)) return
  if (order.status !== PAID) {
    // Matches by order and not by person. An order that was never paid has no entry here, so
    // closing it takes nobody out.
    team.members = team.members.filter(({ order_id }) => order_id !== order.id)
    return
  }
  team.members.push({ user_id: order.user_id, order_id: order.id })
  if (isOpen(team)) return
  // This payment has filled the team. The order just paid is in the list as well and loses its
  // flag with the others. Closing an order calls this handler again, which returns at once because
  // the team is no longer open.
  for (const one of state(c, orders).filter(({ group_buy_info_id }) => group_buy_info_id === team.id)) {
    if (one.status === PAID) delete one.lacks_team
    // Who pays too late finds no place.
    if ([UNPAID, EXAMINED].includes(one.status)) moveOrder(c, one, CLOSED, { fail_reason: '拼团已满员，订单已关闭' })
  }
})

whenTimePasses('groupBuying', (c, all) => {
  const failed = state(c, teams).filter(team => statusOf(team) === FAILED)
  for (const order of all) {
    // A closed order is no longer PAID, so it can't match a second time and its money goes back
    // once. The member stays listed, because the team has already ended when his order moves.
    if (order.status === PAID && order.lacks_team && failed.some(({ id }) => id === order.group_buy_info_id)) {
      moveOrder(c, order, CLOSED, { fail_reason: '拼团没有成团，货款已退回余额' })
    }
  }
})

// What the app asks for

/** Goods as teams buy them, with their properties in the form of group buys. */
function goodsFor(c: Call, offer: Offer): GroupBuyGoods {
  const { id, name, main_image, is_sku, property, sku } = findGoods(c, offer.goods_id)
  const skus = sku.map(one => ({
    ...one,
    sale_price: atRate(one, offer.rate),
    cost_price: one.sale_price,
    comb: one.value_id_array.map(goods_sku_property_value_id => ({ goods_sku_property_value_id })),
    is_join_group: Number(isForTeams(offer, one)),
  }))
  // The goods take both prices from their first SKU, so there has to be one. cost_price is the
  // shop's own price, beside the lower sale_price of the team.
  return {
    id,
    name,
    main_image,
    is_sku,
    cost_price: skus[0]!.cost_price,
    sale_price: skus[0]!.sale_price,
    default_sku: skus[0]!,
    sku: skus,
    sku_property_comb: property.map(({ sku_property_id, sku_property_name, sku_property_value }) => ({
      name: sku_property_name,
      property: { property_id: sku_property_id, name: sku_property_name },
      property_value: sku_property_value.map(value => ({
        property_value_id: value.sku_property_value_id,
        name: value.sku_property_value_name,
      })),
    })),
    group_info: { group_buy_id: offer.id },
  }
}

function otherTeam(c: Call, team: Team): OtherTeam {
  const offer = offerOf(team)
  const { id: goods_id, main_image, name, default_sku } = findGoods(c, offer.goods_id)
  const cost_price = default_sku.sale_price
  return {
    id: team.id,
    goods_id,
    main_image,
    name,
    num: offer.num,
    sale_price: atRate(default_sku, offer.rate),
    cost_price,
  }
}

export const groupBuying = subject()

groupBuying.get('/api/group/buy/details/:id', c => {
  currentOrders(c)
  const team = teamNamed(c, c.req.param('id'))
  const offer = offerOf(team)
  const person = visitor(c)
  // Keeps the order of the members, so faces[0] is whoever began the team. Without a person, the
  // id to compare is undefined, which matches no face and gives is_join 0.
  const faces = team.members.map(({ user_id }) => state(c, people).find(({ id }) => id === user_id)!)
  const data: GroupBuyPage = {
    goods_info: goodsFor(c, offer),
    group_buy_info: {
      group_buy_info_id: team.id,
      num: offer.num,
      diff_num: offer.num - faces.length,
      end_time: team.ends_at,
      is_join: Number(faces.some(({ id }) => id === person?.id)),
      username: faces[0]!.username,
      status: statusOf(team),
    },
    head_img_list: faces.map(({ headimg }) => headimg),
  }
  const others = state(c, teams).filter(one => one !== team && isOpen(one))
  return c.json({
    ...ok(data),
    list: pagedRows(c, others, one => otherTeam(c, one), 4),
  })
})

// Only tells the verdict's number. Nobody is added to the team here, since a place comes with a
// paid order.
groupBuying.post('/api/group/buy/join/:id', c =>
  c.json(ok({ status: verdict(c, teamNamed(c, c.req.param('id')), user(c).id) })),
)
