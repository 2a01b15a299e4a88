import { Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { cors } from 'hono/cors'
import { clock, setClock } from './clock'
import { Refusal, refuseInherited, sessions, visitor, type Env } from './frame'
import { noteVisit } from './shopVisits'
import { largestUpload, UPLOADS } from './uploads'
import { World } from './world'

/** Whatever a file of this folder exports as a subject answers calls; nothing else has to know of it. */
const files = import.meta.glob<Record<string, unknown>>(
  ['./*.ts', '!./*.test.ts', '!./{app,main,development,testing}.ts'],
  { eager: true },
)
const subjects = Object.values(files)
  .flatMap(file => Object.values(file))
  .filter(exported => exported instanceof Hono)

/** Calls that bring no token in their header: the first of all, and pictures that are loaded by their address. */
const WITHOUT_TOKEN = ['/api/init', '/api/login/captchas']

const MEGABYTE = 1024 * 1024

export function createServer({ file }: { file?: string } = {}) {
  setClock(0)
  const world = new World(file)
  setClock(world.get(clock).days)
  const app = new Hono<Env>()

  app.use(
    cors({
      origin: '*',
      allowHeaders: [
        'Authorization',
        'Content-Type',
        'X-ISAPI',
        'X-ISAPP',
        'X-CODE',
        'X-ISAPPS',
        'X-ISSHOP',
        'X-ISDISTRIBUTION',
        'token',
      ],
      exposeHeaders: ['Date'],
    }),
  )

  // Whoever reaches the panel can be anybody: it answers its own pages, and calls that come from no page.
  app.use('/simulator/*', (c, next) => {
    const origin = c.req.header('Origin')
    if (origin && origin.replace(/^https?:\/\//, '') !== new URL(c.req.url).host) {
      throw new Refusal('只有模拟器可以使用这个接口', 'FORBIDDEN', 403)
    }
    return next()
  })

  app.use(async (c, next) => {
    c.set('world', world)
    c.set('token', c.req.header('Authorization') ?? '')
    await next()
    // Days that were skipped count, too: phones go by this clock.
    c.header('Date', new Date(Date.now()).toUTCString())
    if (!c.req.path.startsWith('/files/')) world.keep()
  })

  // Measured while it arrives: what is too large never lies in memory as a whole.
  const atMost = (maxSize: number) =>
    bodyLimit({
      maxSize,
      onError: () => {
        throw new Refusal('文件太大了')
      },
    })
  const [uploads, guestUploads, others] = [atMost(largestUpload(true)), atMost(largestUpload(false)), atMost(MEGABYTE)]
  app.use((c, next) => {
    if (c.req.path !== UPLOADS) return others(c, next)
    return (visitor(c) ? uploads : guestUploads)(c, next)
  })

  app.use((c, next) => {
    const { pathname, searchParams } = new URL(c.req.url)
    for (const name of [...pathname.split('/'), ...searchParams.values()]) refuseInherited(name)
    return next()
  })

  app.use('/api/*', async (c, next) => {
    if (!WITHOUT_TOKEN.includes(c.req.path) && !Object.hasOwn(world.get(sessions).tokens, c.var.token)) {
      throw new Refusal('登录信息已失效', 'AUTHORIZATION_INVALID', 401)
    }
    noteVisit(c)
    await next()
  })

  for (const subject of subjects) app.route('/', subject)

  app.onError((error, c) => {
    if (error instanceof Refusal) return c.json({ error_code: error.code, error_msg: error.message }, error.status)
    console.error(`${c.req.method} ${c.req.path}`, error)
    return c.json({ error_code: 'SERVER_ERROR', error_msg: '服务器出错了' }, 500)
  })
  app.notFound(c => c.json({ error_code: 'NOT_FOUND', error_msg: '没有这个接口' }, 404))

  return { fetch: (request: Request) => Promise.resolve(app.fetch(request)), routes: app.routes, world }
}
