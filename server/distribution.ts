import type { Junior } from '../src/api/distribution'
import { body, ok, okList, pagedRows, Refusal, state, subject, text, user, type Call } from './frame'
import { orders, ordersWith } from './orders'
import { endClosedAccounts, maskPhone, people, peopleAbove, type Person } from './people'
import { openLink } from './shopVisits'
import { part } from './world'

// Who brings whom.

const visits = part('visits', (): { share_from: string; scene_id: string; type: string; at: number }[] => [])

/** The one whom a person names as his inviter: once, and nobody who came through the person himself. */
export function inviterFor(c: Call, person: Person, isMeant: (one: Person) => boolean) {
  if (person.parent_user_id) throw new Refusal('您已经有邀请人了')
  const all = state(c, people)
  const inviter = all.find(isMeant)
  if (!inviter) throw new Refusal('邀请人不存在')
  if (inviter === person || peopleAbove(all, inviter).includes(person)) {
    throw new Refusal('邀请人不能是自己，也不能是自己邀请来的人')
  }
  return inviter
}

/** Who has an inviter may still name a coach, as long as he has none. */
export const canGetCoach = ({ id, coach_id }: Person, named?: Person) =>
  Boolean(named?.is_coach) && !coach_id && named!.id !== id

/** Whoever has an inviter keeps him. What he has bought before is nobody's. */
function comeFrom(c: Call, person: Person, { id }: Person) {
  if (person.parent_user_id) return
  person.parent_user_id = id
  for (const order of state(c, orders)) if (order.user_id === person.id) order.promoter_id ??= 0
}

/** Somebody has named whom he comes from; if that one is a coach, he looks after him from then on. */
export function join(c: Call, person: Person, named: Person) {
  comeFrom(c, person, named)
  if (canGetCoach(person, named)) person.coach_id = named.id
}

/** Whether somebody can name one: also whoever has only opened what a coach has shared. */
export const canName = (c: Call, person: Person) =>
  !person.parent_user_id ||
  canGetCoach(
    person,
    state(c, people).find(({ id }) => id === person.parent_user_id),
  )

function bindInviter(c: Call, isMeant: (one: Person) => boolean) {
  const person = user(c)
  const all = state(c, people)
  endClosedAccounts(all)
  const named = all.find(isMeant)
  // Who got no answer names him again.
  const isKnown = named && [person.parent_user_id, person.coach_id].includes(named.id)
  const isCoach = person.parent_user_id && canGetCoach(person, named)
  join(c, person, isKnown || isCoach ? named! : inviterFor(c, person, isMeant))
}

/** Everybody below somebody, however far, with whether he came by that one's own code. */
export function teamOf(all: Person[], { id }: Person): { person: Person; is_immediate: boolean }[] {
  const team: { person: Person; is_immediate: boolean }[] = []
  let above = [id]
  while (above.length) {
    const next = all.filter(
      one => one.id !== id && above.includes(one.parent_user_id) && !team.some(({ person }) => person === one),
    )
    team.push(...next.map(person => ({ person, is_immediate: person.parent_user_id === id })))
    above = next.map(person => person.id)
  }
  return team
}

export const distribution = subject()

distribution.post('/api/add/visitor', async c => {
  const { share_from, scene_id, type } = await body<{ share_from: string; scene_id: string; type: string }>(c)
  openLink(c, Number(share_from))
  state(c, visits).push({ share_from: text(share_from), scene_id: text(scene_id), type: text(type), at: Date.now() })
  return c.json(ok())
})

distribution.get('/simulator/visits', c => c.json(okList(state(c, visits))))

distribution.post('/api/user/share/binds', async c => {
  const inviter = Number((await body<{ from: number }>(c)).from)
  const person = user(c)
  // Nobody has named anybody yet: a coach doesn't look after all who read what he writes.
  if (person.parent_user_id !== inviter) {
    const found = inviterFor(c, person, ({ id }) => id === inviter)
    comeFrom(c, person, found)
  }
  return c.json(ok())
})

distribution.get('/api/get/user/share_code', c => {
  user(c)
  const code = text(c.req.query('invite_code'))
  const inviter = state(c, people).find(({ invite_code }) => invite_code === code)
  if (!inviter) return c.json(ok({}))
  const { invite_code, headimg, username, phone } = inviter
  return c.json(ok({ invite_code, headimg, username, phone: maskPhone(phone) }))
})

distribution.post('/api/set/user/share_code', async c => {
  const code = text((await body<{ invite_code: string }>(c)).invite_code)
  bindInviter(c, ({ invite_code }) => invite_code === code)
  return c.json(ok())
})

distribution.get('/api/user/can-binds', c => c.json(ok({ can_bind: Number(canName(c, user(c))) })))

distribution.post('/api/user/binds', async c => {
  const phone = text((await body<{ phone: string }>(c)).phone)
  bindInviter(c, person => Boolean(phone) && person.phone === phone && !person.is_phone_unproven)
  return c.json(ok())
})

/** The set at a price for newcomers. */
const NEWCOMERS_SET = 95

distribution.get('/api/agency/juniors', c => {
  const wanted = (c.req.query('child_name') ?? '').trim()
  const level = Number(c.req.query('level_id'))
  const { parent_user_id } = user(c)
  const above = state(c, people).find(({ id }) => id === parent_user_id)
  const team = teamOf(state(c, people), user(c))
    .filter(({ person }) => person.username.includes(wanted) && (!level || person.level_id === level))
    .sort((one, other) => other.person.created_at - one.person.created_at)
  const list = pagedRows(c, team, ({ person, is_immediate }): Junior => {
    const { id, username, headimg, phone, level_id, created_at, last_login_time } = person
    return {
      id,
      username,
      headimg,
      // Whoever opens a link comes to stand below its sharer, and may not know him.
      phone: maskPhone(phone),
      level_id,
      apply_time: created_at,
      last_login_time,
      is_immediate,
      is_buy_new_user_welfare: Number(ordersWith(c, id, NEWCOMERS_SET).length > 0),
    }
  })
  const supervisor = above && {
    id: above.id,
    headimg: above.headimg,
    username: above.username,
    // Anybody can name anybody as his inviter.
    phone: maskPhone(above.phone),
  }
  return c.json({ ...okList(list), data: supervisor })
})
