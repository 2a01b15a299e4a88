import { DAY, state, visitor, type Call } from './frame'
import { OWNER, people, XIAOMAN } from './people'
import { part } from './world'

// Small shops inside the shop: whose the app stands in, and who looked at it.

/**
 * The one whose customer somebody is: the app brings his code along while it stands in his shop, and once it has opened
 * something that he has shared. Nobody is his own.
 */
export function shopOwner(c: Call) {
  const code = c.req.header('X-ISSHOP') || c.req.header('X-CODE')
  if (!code) return
  const owner = state(c, people).find(({ has_shop, invite_code }) => has_shop && invite_code === code)
  return owner?.id === visitor(c)?.id ? undefined : owner
}

export interface ShopVisitor {
  shop_user_id: number
  user_id: number
  /** The first visit, the last one, and how many there were. */
  created_at: number
  last: number
  total: number
}

export const shopVisitors = part('shopVisitors', (began): ShopVisitor[] =>
  [
    [10061, 40, 12],
    [10064, 33, 7],
    [10067, 21, 9],
    [10070, 12, 3],
    [10073, 6, 2],
    [XIAOMAN, 3, 1],
  ].map(([user_id, days, total]) => ({
    shop_user_id: OWNER,
    user_id: user_id!,
    created_at: began - days! * DAY,
    last: began - DAY,
    total: total!,
  })),
)

/** Whoever comes back after a while comes anew. */
const BREAK = 30 * 60_000

export function noteVisit(c: Call) {
  const owner = shopOwner(c)
  const person = visitor(c)
  if (!owner || !person) return
  const all = state(c, shopVisitors)
  const now = Date.now()
  const known = all.find(one => one.shop_user_id === owner.id && one.user_id === person.id)
  if (!known) return void all.push({ shop_user_id: owner.id, user_id: person.id, created_at: now, last: now, total: 1 })
  if (now - known.last > BREAK) known.total++
  known.last = now
}
