import { createServer } from './app'
import type { Job } from './desks'

/** A server in memory and somebody who calls it, as a phone would, without a socket. */
export function phoneOf(server = createServer(), headers: Record<string, string> = {}) {
  let token = ''
  const send = async (method: string, path: string, data?: object | FormData) => {
    const answer = await server.fetch(
      new Request(`http://server${path}`, {
        method,
        headers: {
          Authorization: token,
          ...headers,
          ...(data && !(data instanceof FormData) && { 'Content-Type': 'application/json' }),
        },
        body: data instanceof FormData ? data : data && JSON.stringify(data),
      }),
    )
    const isJson = answer.headers.get('Content-Type')?.includes('json')
    return { status: answer.status, body: isJson ? await answer.json() : await answer.text() }
  }
  const phone = {
    server,
    get token() {
      return token
    },
    get: (path: string) => send('GET', path),
    post: (path: string, data?: object | FormData) => send('POST', path, data),
    put: (path: string, data: object) => send('PUT', path, data),
    delete: (path: string, data?: object) => send('DELETE', path, data),
    /** Gets a token as the app does at its start. */
    async start() {
      token = (await phone.get('/api/init')).body.token
      return phone
    },
    /** Somebody of the seeded people holds the phone. */
    async as(user_id: number) {
      await phone.start()
      await phone.post('/simulator/person', { token, user_id })
      return phone
    },
    /** What lies on somebody's desk behind the app because of the person who holds the phone. */
    async jobs(desk: string): Promise<Job[]> {
      const { list } = (await phone.get(`/simulator/desks?token=${token}`)).body as {
        list: { kind: string; jobs: Job[] }[]
      }
      return list.find(({ kind }) => kind === desk)!.jobs
    },
    decide: (desk: string, id: number, action: string) => phone.post(`/simulator/desks/${desk}/${id}`, { action }),
    async lastCode() {
      return (await phone.get('/simulator/messages')).body.list[0].code as string
    },
  }
  return phone
}
