import { body, ok, okList, Refusal, subject, text, type Call } from './frame'

// People behind the app: sellers, reviewers, banks. What waits for them lies on their desks, and the panel beside the
// phone decides it.

export interface Job {
  id: number
  name: string
  /** How it stands, in words. */
  state?: string
  actions: [name: string, action: string][]
}

interface Desk {
  title: string
  /** What waits, as far as it concerns the person in the app. */
  jobs: (c: Call) => Job[]
  act: (c: Call, id: number, action: string) => void
}

const desks = new Map<string, Desk>()

/** Puts up a desk for one kind of work. */
export const desk = (kind: string, what: Desk) => void desks.set(kind, what)

export const deskSubject = subject()

deskSubject.get('/simulator/desks', c => {
  c.set('token', c.req.query('token') ?? '')
  return c.json(okList([...desks].map(([kind, { title, jobs }]) => ({ kind, title, jobs: jobs(c) }))))
})

deskSubject.post('/simulator/desks/:kind/:id', async c => {
  const { kind, id } = c.req.param()
  const { action } = await body<{ action: string }>(c)
  const wanted = desks.get(kind)
  if (!wanted) throw new Refusal('没有这项工作')
  c.var.world.wholly(() => wanted.act(c, Number(id), text(action)))
  return c.json(ok())
})
