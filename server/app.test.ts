/*
 * Sends requests to a whole server the way a phone would, and checks the status, the error code
 * and the data that come back. A test first calls start for a token without a user, or as for one
 * with a user, since calls under /api are refused without a known token. Through phone.server a
 * test also reaches the world behind the answers, to change stored state directly, write it out or
 * compare it after a second server has read the same file.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { createServer } from './app'
import { SERVER_PATHS } from './paths'
import { people } from './people'
import { phoneOf } from './testing'
import { part } from './world'

test('a call without a known token is refused, and one for a user needs a login', async () => {
  const phone = phoneOf()
  // No token was fetched yet, so the check in createServer answers before a route is reached.
  expect(await phone.get('/api/status')).toMatchObject({ status: 401, body: { error_code: 'AUTHORIZATION_INVALID' } })
  await phone.start()
  expect((await phone.get('/api/status')).body).toMatchObject({ error_msg: 'ok', data: { is_user: 0, user_id: 0 } })
  expect(await phone.get('/api/users')).toMatchObject({ status: 401, body: { error_code: 'NO LOGIN' } })
  await phone.post('/simulator/revoke', { token: phone.token })
  expect((await phone.get('/api/status')).body.error_code).toBe('AUTHORIZATION_INVALID')
})

test('every call reaches the route that was written for it, whichever subject comes first', () => {
  // Middleware added with app.use is listed under the method ALL. It is left out because it passes
  // calls on and would match nearly everything.
  const routes = createServer().routes.filter(({ method }) => method !== 'ALL')
  // Turns a route pattern into an expression: /api/a/:id becomes ^/api/a/[^/]+$. A rule in braces
  // after a parameter is dropped, so the comparison is wider than the router's own.
  const matches = (path: string, called: string) =>
    new RegExp(`^${path.replace(/:\w+(\{[^}]+\})?/g, '[^/]+').replace('*', '.*')}$`).test(called)
  const lost = routes.filter(({ method, path }, place) => {
    const called = path.replace(/:\w+/g, 'x')
    if (!SERVER_PATHS.test(called)) return true
    // Hono asks routes in the order they were added, so the first match answers. If /api/a/:id
    // stood before /api/a/new, the call /api/a/new would find the earlier place and the later
    // route would count as lost.
    return routes.findIndex(one => one.method === method && matches(one.path, called)) !== place
  })
  // Without this, an empty list of routes would pass the check below.
  expect(routes.length).toBeGreaterThan(50)
  expect(lost.map(({ method, path }) => `${method} ${path}`)).toEqual([])
})

test('whose account was cancelled on another phone hears so with the next call', async () => {
  const phone = await phoneOf().as(10087)
  // Takes the person out of the stored list but leaves the token known. That is why the answer is
  // ACCOUNT_ERROR and not AUTHORIZATION_INVALID.
  phone.server.world.get(people).splice(1, 1)
  expect(await phone.get('/api/status')).toMatchObject({ status: 401, body: { error_code: 'ACCOUNT_ERROR' } })
})

test('what was changed survives a restart, the rest follows newer seeds, and a reset forgets all', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'server-'))
  const file = join(folder, 'state.json')
  const phone = await phoneOf(createServer({ file })).as(10087)
  await phone.post('/api/user/share/binds', { from: 10086 })
  const { url } = (await phone.post('/api/wechat/miniapp/uploads', picked('\x89PNG\r\n\x1a\nrest'))).body.data
  // A part made up for this test. It is read but not changed, so the second server must take its
  // new seed instead of the old one.
  const offers = (seed: string[]) => part('offers', () => seed)
  phone.server.world.get(offers(['old']))
  // Writes at once, because the next server reads the file as soon as it is created.
  phone.server.world.write()

  const again = phoneOf(createServer({ file }))
  expect(again.server.world.get(offers(['new']))).toEqual(['new'])
  await again.as(10087)
  expect((await again.get('/api/users')).body.data.parent_user_id).toBe(10086)
  expect((await again.get(url)).status).toBe(200)
  await again.post('/simulator/reset')
  await again.as(10087)
  expect((await again.get('/api/users')).body.data.parent_user_id).toBe(0)
  again.server.world.write()
  // Even after another write nothing lies beside the state: the picture uploaded above is gone
  // with the reset.
  expect(readdirSync(folder)).toEqual(['state.json'])
  rmSync(folder, { recursive: true })
})

/**
 * The content is encoded as latin1, so that \x89 stays one byte; UTF-8 would make two of it and
 * spoil the PNG signature. File name and type are the same for whatever content, so neither can
 * tell a test's cases apart.
 */
function picked(content: string, upload_type = 'headimg') {
  const form = new FormData()
  form.set('upload_type', upload_type)
  form.set('file', new File([Buffer.from(content, 'latin1')], '../../me.png', { type: 'image/png' }))
  return form
}

test('an upload is judged by its content and gets a name of its own; films are counted', async () => {
  const phone = await phoneOf().as(10086)
  const upload = (content: string, upload_type?: string) =>
    phone.post('/api/wechat/miniapp/uploads', picked(content, upload_type))
  expect((await upload('<script>alert(1)</script>')).status).toBe(400)
  expect((await upload('\x89PNG\r\n\x1a\nrest', 'anything')).status).toBe(400)
  const { data } = (await upload('\x89PNG\r\n\x1a\nrest')).body
  expect(data.url).toMatch(/^\/files\/uploads\/[0-9a-f]+\.png$/)
  expect((await phone.get(data.url)).status).toBe(200)

  const film = () => phone.post('/api/wechat/miniapp/uploads', picked('\x1a\x45\xdf\xa3film', 'feedback_img'))
  // Twenty films pass in a day, and the next one is put off until tomorrow.
  for (let count = 0; count < 20; count++) expect((await film()).status).toBe(200)
  expect((await film()).body.error_msg).toContain('请明天再试')
  await phone.start()
  expect((await film()).body.error_code).toBe('NO LOGIN')
  for (let count = 0; count < 200; count++) expect((await upload('\x89PNG\r\n\x1a\nrest')).status).toBe(200)
  // A fresh token does not start the count again: 200 pictures came with the token before, and the
  // next is refused with this one.
  await phone.start()
  expect((await upload('\x89PNG\r\n\x1a\nrest')).body.error_msg).toContain('请登录后再上传')
})

test('what no phone sends is refused', async () => {
  const phone = await phoneOf().as(10086)
  const broken = { Authorization: phone.token, 'Content-Type': 'multipart/form-data; boundary=x' }
  const url = 'http://server/api/wechat/miniapp/uploads'
  const form = new Request(url, { method: 'POST', headers: broken, body: '--x\r\nno end' })
  // constructor and toString are names that plain objects inherit, so a bare lookup in a table
  // would find something for them. The id further down cannot be turned into a number or a text,
  // since its valueOf and toString are not functions. The last form never closes its boundary.
  const answers = [
    await phone.get('/files/film/constructor'),
    await phone.get('/api/user/tips?code=toString'),
    await phone.post('/api/wechat/miniapp/uploads', picked('GIF89a', 'constructor')),
    await phone.post('/api/scale/diet/motion/del', { id: { valueOf: 1, toString: 1 } }),
    await phone.server.fetch(form),
  ]
  expect(answers.map(({ status }) => status)).toEqual(answers.map(() => 400))
})

test('a body without end is refused while it arrives', async () => {
  const phone = await phoneOf().start()
  // Delivers another 64 KB whenever it is asked and never closes, so the call can only end if the
  // size is counted on the way. The limit here is one megabyte: 16 pieces fill it exactly, the
  // 17th goes over.
  const endless = new ReadableStream({ pull: stream => stream.enqueue(new Uint8Array(64 * 1024)) })
  // Node demands duplex for a body that is a stream; the cast below lets the extra field pass the
  // type check.
  const call = { method: 'POST', headers: { Authorization: phone.token }, body: endless, duplex: 'half' }
  const answer = await phone.server.fetch(new Request('http://server/api/logins', call as RequestInit))
  expect(await answer.json()).toMatchObject({ error_msg: '文件太大了' })
})

test('regions go down to the street', async () => {
  const phone = await phoneOf().start()
  const below = async (id?: number) => (await phone.get(`/api/areas${id ? `?parent_id=${id}` : ''}`)).body.list
  const [beijing] = await below()
  expect(beijing).toMatchObject({ id: 11, name: '北京市', children: [1101] })
  const [district] = await below(1101)
  expect(district.name).toBe('东城区')
  // An empty children list marks the last level; above it, children holds the ids to ask for next.
  expect((await below(district.id))[0]).toMatchObject({ name: '东华门街道', children: [] })
  expect((await phone.get('/api/areajs')).body).toMatch(/^var areas = \[\{"n":"北京市"/)
})
