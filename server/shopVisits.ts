import { DAY, state, visitor, type Call } from './frame'
import { OWNER, people, XIAOMAN, type Person } from './people'
import { part } from './world'

// Small shops inside the shop: whose the app stands in, and who looked at it.

/** A shop's keeper. Nobody is his own customer. */
function keeper(c: Call, isMeant: (person: Person) => boolean) {
  const owner = state(c, people).find(person => person.has_shop && isMeant(person))
  return owner?.id === visitor(c)?.id ? undefined : owner
}

/** The app brings a keeper's code along while it stands in his shop, and once it has opened some of what he has shared. */
function keeperByCode(c: Call) {
  const code = c.req.header('X-ISSHOP') || c.req.header('X-CODE')
  return code ? keeper(c, ({ invite_code }) => invite_code === code) : undefined
}

/** The one whose customer somebody is: else he whose link she has opened last. */
export function shopOwner(c: Call) {
  const id = visitor(c)?.id
  const links = state(c, shopVisitors).filter(({ user_id, linked_at }) => user_id === id && linked_at)
  const [last] = links.sort((one, other) => other.linked_at! - one.linked_at!)
  return keeperByCode(c) ?? (last && keeper(c, person => person.id === last.shop_user_id))
}

export interface ShopVisitor {
  shop_user_id: number
  user_id: number
  /** The first visit, the last one, and how many there were. */
  created_at: number
  last: number
  total: number
  /** When a link led there the last time. */
  linked_at?: number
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

function addVisit(c: Call, { id: shop_user_id }: Person, { id: user_id }: Person, more: Partial<ShopVisitor> = {}) {
  const all = state(c, shopVisitors)
  const now = Date.now()
  const known = all.find(one => one.shop_user_id === shop_user_id && one.user_id === user_id)
  if (!known) return void all.push({ shop_user_id, user_id, created_at: now, last: now, total: 1, ...more })
  if (now - known.last > BREAK) known.total++
  Object.assign(known, more, { last: now })
}

/** Whose links were opened on phones on which nobody had logged in, by their tokens. */
const openedByGuests = part('shopLinks', (): Record<string, number | undefined> => ({}))

/** Somebody has opened a link; it counts for the one who has shared it, if he keeps a shop. */
export function openLink(c: Call, sharer: number) {
  if (keeper(c, ({ id }) => id === sharer)) state(c, openedByGuests)[c.var.token] = sharer
  noteVisit(c)
}

export function noteVisit(c: Call) {
  const person = visitor(c)
  if (!person) return
  const byCode = keeperByCode(c)
  if (byCode) addVisit(c, byCode, person)
  const links = state(c, openedByGuests)
  const sharer = links[c.var.token]
  if (!sharer) return
  delete links[c.var.token]
  const byLink = keeper(c, ({ id }) => id === sharer)
  if (byLink) addVisit(c, byLink, person, { linked_at: Date.now() })
}
