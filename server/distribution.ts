import { body, ok, okList, Refusal, state, subject, text, user } from './frame'
import { people } from './people'
import { part } from './world'

// Who brings whom.

const visits = part('visits', (): { share_from: string; scene_id: string; type: string; at: number }[] => [])

export const distribution = subject()

distribution.post('/api/add/visitor', async c => {
  const { share_from, scene_id, type } = await body<{ share_from: string; scene_id: string; type: string }>(c)
  state(c, visits).push({ share_from: text(share_from), scene_id: text(scene_id), type: text(type), at: Date.now() })
  return c.json(ok())
})

distribution.get('/simulator/visits', c => c.json(okList(state(c, visits))))

distribution.post('/api/user/share/binds', async c => {
  const person = user(c)
  const inviter = Number((await body<{ from: number }>(c)).from)
  if (person.parent_user_id) throw new Refusal('您已经有邀请人了')
  if (inviter === person.id || !state(c, people).some(({ id }) => id === inviter)) throw new Refusal('邀请人不存在')
  person.parent_user_id = inviter
  return c.json(ok())
})
