import { createAdaptorServer } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { readFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { createServer } from './app'
import { SERVER_PATHS } from './paths'

/** The built app and the stand-in server on one port; 0 takes any free one. */
export async function start({ port, file, folder = 'dist/app' }: { port: number; file?: string; folder?: string }) {
  const server = createServer({ file })
  const app = new Hono()
  app.use(compress())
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
    c.header('Cache-Control', 'no-cache')
  })
  app.use(serveStatic({ root: folder, precompressed: true }))
  // Every page of the app has an address of its own.
  app.get('*', c => c.html(readFileSync(`${folder}/index.html`, 'utf8')))

  const http = createAdaptorServer({ fetch: app.fetch })
  await new Promise<void>((resolve, reject) => {
    http.once('error', reject)
    http.listen(port, resolve)
  })
  return {
    world: server.world,
    address: `http://localhost:${(http.address() as AddressInfo).port}`,
    close: () => {
      server.world.write()
      http.close()
    },
  }
}
