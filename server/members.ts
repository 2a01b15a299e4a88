import type { MemberGoods, MemberInfo, MemberLevel } from '../src/api/members'
import { readBy } from './articles'
import { RATES, SHARE } from './benefits'
import { likedContent } from './community'
import { teamOf } from './distribution'
import { ok, okList, replaceOrAdd, state, subject, user, type Call } from './frame'
import { findGoods, followedGoods } from './goods'
import { earnings } from './ledger'
import {
  bought,
  CLOSED,
  EXAMINED,
  isOver,
  moveOrder,
  orders,
  PAID,
  RETURNED,
  UNPAID,
  whenOrderMoves,
  type StoredOrder,
} from './orders'
import { people, type Person } from './people'
import { benefitOf, EXPECTED, promotedOrders } from './promotedOrders'
import { part } from './world'

/** Upgrades that a person has not been told of yet. */
const upgrades = part('upgrades', (): { user_id: number; up_level: number; up_msg: string }[] => [])

export const members = subject()

members.get('/api/supplier/waitdeal', c => {
  const { id, level_id } = user(c)
  const waiting = state(c, upgrades)
  const upgrade = waiting.find(one => one.user_id === id)
  if (upgrade) waiting.splice(waiting.indexOf(upgrade), 1)
  // What had raised it may have gone back meanwhile.
  if (!upgrade || upgrade.up_level > level_id) {
    return c.json(ok({ coupon: null, order: null, up_msg: '', up_a: 0, up_level: 0 }))
  }
  return c.json(ok({ coupon: null, order: null, up_msg: upgrade.up_msg, up_a: 1, up_level: upgrade.up_level }))
})

// The levels. People's records count from 1, which is everybody's.

const LEVELS: MemberLevel[] = [
  { level: 0, name: '会员', upgrade_type: 1, amount: 0 },
  { level: 1, name: 'VIP', upgrade_type: 1, amount: 99_900 },
  { level: 2, name: '区域经销商', upgrade_type: 2, amount: 0 },
  { level: 3, name: '代理', upgrade_type: 2, amount: 0 },
  { level: 4, name: '特约经销商', upgrade_type: 2, amount: 0 },
]
const VIP = 2

/** By the level to which they lead. */
const LEADING_GOODS: Record<number, number[]> = { 2: [99], 3: [100], 4: [101] }

const levelOf = ({ level_id }: Pick<Person, 'level_id'>) => LEVELS[level_id - 1] ?? LEVELS[0]!

/** Somebody rises, and is told so. */
export function raiseLevel(c: Call, user_id: number, level_id: number, why = '') {
  const person = state(c, people).find(({ id }) => id === user_id)
  if (!person || person.level_id >= level_id) return
  person.level_before_orders ??= person.level_id
  person.level_id = level_id
  const up_msg = `<h2>恭喜您升级为${levelOf(person).name}</h2>
<p>新的级别<strong>从现在起生效</strong>，在“服务中心”里点它的名字，就能看到它带来的权益。</p>${why}`
  replaceOrAdd(state(c, upgrades), { user_id, up_level: level_id, up_msg }, 'user_id')
}

/** Where an order leads its buyer by what he has kept of it; 0 nowhere. */
function levelBy({ type, lacks_team, goods, actual_price, refunded = 0, upgrade_level = 0 }: StoredOrder) {
  if (type) return upgrade_level
  if (lacks_team) return 0
  const kept = goods.filter(({ num, returned = 0 }) => returned < num)
  const leads = Object.entries(LEADING_GOODS).find(([, ids]) => kept.some(({ goods_id }) => ids.includes(goods_id)))
  if (leads) return Number(leads[0]) + 1
  return actual_price - refunded >= LEVELS[VIP - 1]!.amount ? VIP : 0
}

const isKept = (order: StoredOrder) => order.pay_time && !isOver(order) && order.status !== RETURNED

/** The level that somebody's orders leave him. */
const levelWith = ({ level_id, level_before_orders }: Person, own: StoredOrder[]) =>
  level_before_orders ? Math.max(level_before_orders, ...own.filter(isKept).map(levelBy)) : level_id

const ordersOf = (c: Call, { id }: Person) => state(c, orders).filter(({ user_id }) => user_id === id)

/** Who has got money back, all of an order's or a part, keeps only the level that his orders still earn him. */
export function lowerLevel(c: Call, { user_id }: StoredOrder) {
  const person = state(c, people).find(({ id }) => id === user_id)
  if (!person) return
  const own = ordersOf(c, person)
  person.level_id = levelWith(person, own)
  for (const order of own) {
    if (order.status === UNPAID && order.price_level && order.price_level > person.level_id) {
      moveOrder(c, order, CLOSED, { fail_reason: '您的级别已变化，请按现在的价格重新下单' })
    }
  }
}

/** How much more somebody would have paid for what he keeps of an order, had he had this level. */
function savedWith(order: StoredOrder, level: number) {
  const { price_level = 0, status } = order
  if (price_level <= level || !(isKept(order) || status === EXAMINED)) return 0
  const more = RATES[level - 1]! / RATES[price_level - 1]! - 1
  return bought(order).reduce(
    (sum, { num, returned = 0, sale_price }) => sum + Math.round((num - returned) * sale_price * more),
    0,
  )
}

/** Whether somebody loses a level by giving back some pieces, and what he has saved with levels that he hasn't then. */
export function levelAfter(c: Call, order: StoredOrder, pieces: { id: number; num: number; price: number }[]) {
  const person = state(c, people).find(({ id }) => id === order.user_id)!
  const goods = order.goods.map(line => {
    const num = pieces.find(({ id }) => id === line.id)?.num ?? 0
    return { ...line, returned: (line.returned ?? 0) + num }
  })
  const refunded = pieces.reduce((sum, { price }) => sum + price, order.refunded ?? 0)
  const own = ordersOf(c, person).map(one => (one === order ? { ...order, goods, refunded } : one))
  const level = levelWith(person, own)
  return { isLower: level < person.level_id, saved: own.reduce((sum, one) => sum + savedWith(one, level), 0) }
}

whenOrderMoves('levels', (c, order, from) => {
  if (order.type) return
  if (!isKept(order)) return lowerLevel(c, order)
  // A team may still fail: what was bought with one counts once it is sent.
  if (from === (order.group_buy_info_id ? PAID : UNPAID)) raiseLevel(c, order.user_id, levelBy(order))
})

members.get('/api/get/user/member/infos', c => {
  const person = user(c)
  const { level, name } = levelOf(person)
  return c.json(
    ok<MemberInfo>({
      user: { headimg: person.headimg, username: person.username },
      now_member_level: level,
      now_member_level_text: name,
      // Where goods lead to a level, it costs what they do.
      member: LEVELS.map(one => ({
        ...one,
        amount: (LEADING_GOODS[one.level] ?? []).reduce(
          (sum, id) => sum + findGoods(c, id).default_sku.sale_price,
          one.amount,
        ),
      })),
      base_first_benefit_ratio: SHARE * 100,
      base_second_benefit_ratio: 0,
    }),
  )
})

members.get('/api/shop/member/goods', c => {
  const next = LEVELS[levelOf(user(c)).level + 1]
  const list = (LEADING_GOODS[next?.level ?? 0] ?? []).map((id): MemberGoods => {
    const { name, main_image, default_sku } = findGoods(c, id)
    const { sale_price: cost_price, market_price = cost_price } = default_sku
    return { id, cover: main_image, member_name: next!.name, name, cost_price, market_price }
  })
  return c.json(okList(list))
})

/** What somebody has reached with the help of others. */
export function standingOf(c: Call, person: Person) {
  const promoted = promotedOrders(c)
  const expected = promoted.map(benefitOf).filter(({ status }) => status === EXPECTED)
  const { name, level } = levelOf(person)
  return {
    member: { name, level },
    expect_benefit: expected.reduce((sum, { income_price }) => sum + income_price, 0),
    receive_benefit: earnings(c, person.id),
    extend_order_num: promoted.length,
    underling_user_num: teamOf(state(c, people), person).length,
    user_goods_collect: followedGoods(c).length,
    like_article_num: likedContent(c).length,
    history_num: readBy(c, person.id),
  }
}
