import { createAdaptorServer } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { readFileSync } from 'node:fs'
import { isIP, type AddressInfo } from 'node:net'
import { createServer } from './app'
import { ownFile } from './ownFile'
import { SERVER_PATHS } from './paths'
import { speak } from './speech'

interface Options {
  /** 0 takes any free one. */
  port: number
  /** Who may call: this machine alone, unless another address is named. */
  host?: string
  /** Where the state is kept; without it, it ends with the server. */
  file?: string
  folder?: string
}

/** A page from elsewhere could have given its own name the address of this machine: only names that are known count. */
const isOwnName = (name: string, host: string) =>
  isIP(name.replace(/[[\]]/g, '')) > 0 || /^(.+\.)?localhost$/.test(name) || name === host

/** The built app and the stand-in server on one port. */
export async function start({ port, host = '127.0.0.1', file: wanted, folder = 'dist/app' }: Options) {
  const own = wanted ? await ownFile(wanted) : undefined
  const server = createServer({ file: own?.file })
  const app = new Hono()
  app.use(compress())
  app.use('/simulator/*', async (c, next) => {
    const { hostname } = new URL(c.req.url)
    if (isOwnName(hostname, host)) return next()
    return c.json({ error_code: 'FORBIDDEN', error_msg: `模拟器不认识地址 ${hostname}，请用 IP 地址打开` }, 403)
  })
  app.use((c, next) => (SERVER_PATHS.test(c.req.path) ? server.fetch(c.req.raw) : next()))
  app.use(
    '/assets/*',
    serveStatic({
      root: folder,
      precompressed: true,
      // Their names change with their content.
      onFound: (_path, c) => c.header('Cache-Control', 'public, max-age=31536000, immutable'),
    }),
  )
  // A page that was opened before an update asks for files that are gone: it must hear so, not get a page in their place.
  app.get('/assets/*', c => c.notFound())
  app.use(async (c, next) => {
    await next()
    c.header('Cache-Control', c.req.path.startsWith('/drawings/') ? 'public, max-age=86400' : 'no-cache')
  })
  app.use(serveStatic({ root: folder, precompressed: true }))
  // Every page of the app has an address of its own.
  app.get('*', c => c.html(readFileSync(`${folder}/index.html`, 'utf8')))

  const http = createAdaptorServer({ fetch: app.fetch })
  http.on('upgrade', speak)
  await new Promise<void>((resolve, reject) => {
    http.once('error', reject)
    http.listen(port, host, resolve)
  }).catch(error => {
    own?.release()
    throw error
  })
  return {
    world: server.world,
    address: `http://localhost:${(http.address() as AddressInfo).port}`,
    close: () => {
      server.world.write()
      own?.release()
      http.close()
    },
  }
}
