import type { BlockedUser, BlockForm } from '../src/api/blocks'
import { body, flag, mine, nextId, ok, okList, Refusal, state, subject, user, visitor, whole, type Call } from './frame'
import { XIAOMAN, maskPhone, people } from './people'
import { part } from './world'

interface Block {
  id: number
  user_id: number
  type: number
  /** What or who is not shown to him. */
  target: number
}

const USER = 3
const RECOMMENDATIONS = 4

const storedBlocks = part('blocks', (): Block[] =>
  [10051, 10052, 10053].map((target, place) => ({ id: place + 1, user_id: XIAOMAN, type: USER, target })),
)

/** Whether somebody doesn't want to see a thing, or anything of its writer. */
export function isBlocked(c: Call, kind: 'post' | 'story', { id, user_id }: { id: number; user_id: number }) {
  const viewer = visitor(c)?.id
  const type = kind === 'post' ? 1 : 2
  return state(c, storedBlocks).some(
    block =>
      block.user_id === viewer &&
      ((block.type === type && block.target === id) || (block.type === USER && block.target === user_id)),
  )
}

export const blocks = subject()

blocks.get('/api/query-content-block-list', c => {
  const all = state(c, people)
  const list = mine(c, state(c, storedBlocks)).flatMap(({ id, type, target }): BlockedUser[] => {
    const person = type === USER && all.find(one => one.id === target)
    if (!person) return []
    const { username, headimg, phone } = person
    return [{ id, user_id: target, username, headimg, phone: maskPhone(phone) }]
  })
  return c.json(okList(list))
})

blocks.post('/api/set-content-block', async c => {
  const person = user(c)
  const form = await body<BlockForm>(c)
  const isHidden = flag(form.method)
  const type = whole(form.type, 1, RECOMMENDATIONS, '参数有误')
  if (type === RECOMMENDATIONS) {
    person.is_open_user_recommend_coach_list = Number(isHidden)
    return c.json(ok())
  }
  const target = whole(form.id, 1, Infinity, '参数有误')
  if (type === USER && target === person.id) throw new Refusal('不能屏蔽自己')
  const all = state(c, storedBlocks)
  const known = all.findIndex(one => one.user_id === person.id && one.type === type && one.target === target)
  if (isHidden && known < 0) all.push({ id: nextId(all), user_id: person.id, type, target })
  if (!isHidden && known >= 0) all.splice(known, 1)
  return c.json(ok())
})
