import { clock, setClock } from './clock'
import { bind, body, ok, okList, Refusal, sessions, state, subject, text, within } from './frame'
import { people } from './people'
import { KEPT, messages } from './sms'

// What the world outside the phone knows and does. Only the stand-in server has this.

export const simulator = subject()

simulator.get('/simulator/messages', c =>
  c.json(
    okList(
      state(c, messages)
        .slice(0, KEPT)
        .map(({ phone, purpose, code, sent_at }) => ({ phone, purpose, code, sent_at })),
    ),
  ),
)

simulator.get('/simulator/clock', c => c.json(ok(state(c, clock))))

simulator.post('/simulator/clock', async c => {
  const { days } = await body<{ days: number }>(c)
  Object.assign(state(c, clock), { days: within(days, 0, 3650, '日期有误') })
  setClock(state(c, clock).days)
  return c.json(ok())
})

simulator.post('/simulator/reset', c => {
  setClock(0)
  c.var.world.reset()
  return c.json(ok())
})

simulator.post('/simulator/revoke', async c => {
  const { token } = await body<{ token: string }>(c)
  delete state(c, sessions).tokens[text(token)]
  return c.json(ok())
})

simulator.get('/simulator/people', c =>
  c.json(
    okList(
      state(c, people)
        .filter(({ role }) => role)
        .map(({ id, username, role, phone, headimg }) => ({ id, username, role, phone, headimg })),
    ),
  ),
)

/** Puts a person behind a token without a password; 0 puts nobody there. */
simulator.post('/simulator/person', async c => {
  const form = await body<{ token: string; user_id: number }>(c)
  const token = text(form.token)
  // A phone that has no token yet sends none: everybody else without one would be that person too.
  if (!token) throw new Refusal('手机还没有连上服务器')
  c.set('token', token)
  bind(c, Number(form.user_id))
  return c.json(ok())
})
