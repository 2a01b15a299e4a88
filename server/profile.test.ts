/*
 * Exercises the server from outside through simulated phones, each signed in as one account. A
 * bare `phoneOf()` starts the scene, and passing `phone.server` to a second one puts another
 * device or person into the same world. Tests check the answers and what later requests show, so
 * the order of calls within a test matters.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { DAY } from './frame'
import { md5 } from './people'
import { phoneOf } from './testing'

// The first test moves the clock by weeks; without this the tests after it would run with the
// shifted date.
afterEach(() => void vi.useRealTimers())

test('an account that is being closed comes back with a login, and after 15 days no more', async () => {
  // Only `Date` is faked, so real timers keep running and the awaited requests can finish.
  vi.useFakeTimers({ toFake: ['Date'] })
  const phone = await phoneOf().as(10086)
  const tablet = await phoneOf(phone.server).as(10086)
  const logIn = () => phone.post('/api/logins', { phone: '13800138000', password: md5('molvi123') })
  await phone.post('/api/log-off')
  expect((await phone.get('/api/status')).body.data.is_user).toBe(0)
  // Closing ends the session on every other device, while the phone that asked stays connected as
  // a guest.
  expect((await tablet.get('/api/users')).status).toBe(401)

  // Day 14 is within the 15 days, so the login works and withdraws the closing. Two more days make
  // day 16, past the first deadline: a login that merely succeeded without withdrawing it would
  // fail there.
  vi.setSystemTime(Date.now() + 14 * DAY)
  expect((await logIn()).status).toBe(200)
  vi.setSystemTime(Date.now() + 2 * DAY)
  expect((await logIn()).status).toBe(200)

  await phone.post('/api/log-off')
  // The faked date stands still between calls, so this lands exactly on `closes_at`: the deadline
  // itself already counts as closed.
  vi.setSystemTime(Date.now() + 15 * DAY)
  const newcomer = await phoneOf(phone.server).as(10087)
  expect((await newcomer.post('/api/user/binds', { phone: '13800138000' })).body.error_msg).toBe('邀请人不存在')
  expect((await logIn()).status).toBe(400)
  // His number is free for a new account.
  expect((await phone.post('/api/register/sms', { phone: '13800138000' })).status).toBe(200)

  // This account isn't allowed to close itself at all.
  const coach = await phoneOf(phone.server).as(10010)
  expect((await coach.post('/api/log-off')).status).toBe(400)
})

test('a profile takes a name, a picture that was uploaded for it, and a district', async () => {
  const phone = await phoneOf().as(10087)
  const put = (form: object) => phone.put('/api/users', form)
  const form = new FormData()
  form.set('upload_type', 'headimg')
  // `latin1` keeps `\x89` a single byte, so the file begins with the PNG signature; UTF-8 would
  // turn it into two.
  form.set('file', new File([Buffer.from('\x89PNG\r\n\x1a\nrest', 'latin1')], 'me.png'))
  const { upload_id, url } = (await phone.post('/api/wechat/miniapp/uploads', form)).body.data
  // `level_id` is sent along but must be ignored: the profile below still has level 1.
  expect((await put({ username: '阿新同学', headimg: upload_id, level_id: 5 })).status).toBe(200)
  await put({ area_id: 330106 })
  expect((await phone.get('/api/users')).body.data).toMatchObject({
    username: '阿新同学',
    headimg: url,
    level_id: 1,
    province_id: 33,
    province: '浙江省',
    city: '杭州市',
    area: '西湖区',
  })
  // In turn: a blank name, an upload that doesn't exist, a province alone, a city that has
  // districts, and a code no region has.
  for (const wrong of [{ username: ' ' }, { headimg: 999 }, { area_id: 33 }, { area_id: 3301 }, { area_id: 999_999 }]) {
    expect((await put(wrong)).status, JSON.stringify(wrong)).toBe(400)
  }
  // A city without districts is a whole place.
  expect((await put({ area_id: 4604 })).status).toBe(200)
  // An upload belongs to whoever sent it, so another account can't use its id.
  const other = await phoneOf(phone.server).as(10086)
  expect((await other.put('/api/users', { headimg: upload_id })).status).toBe(400)
})

test('a referrer is named once, and is neither oneself nor somebody whom one brought', async () => {
  const phone = await phoneOf().as(10010)
  const bind = (of: string) => phone.post('/api/user/binds', { phone: of })
  for (const wrong of ['', '13111112222', '13700137000', '13800138000']) expect((await bind(wrong)).status).toBe(400)
  // Refused attempts don't use up the one chance to name a referrer.
  expect((await phone.get('/api/user/can-binds')).body.data.can_bind).toBe(1)
  expect((await bind('13600136000')).status).toBe(200)
  expect((await phone.get('/api/users')).body.data.parent_user.username).toBe('周代理')
  expect((await phone.get('/api/user/can-binds')).body.data.can_bind).toBe(0)
  expect((await bind('13500135000')).status).toBe(400)
})

test('a blocked user leaves the list when the block is lifted, and nobody else sees the list', async () => {
  const phone = await phoneOf().as(10086)
  const names = async (of = phone) =>
    (await of.get('/api/query-content-block-list')).body.list.map((one: { username: string }) => one.username)
  const set = (form: object) => phone.post('/api/set-content-block', form)
  await set({ id: '10052', type: '3', method: '0' })
  // Blocking the same person twice must list him once. The call before sends its numbers as
  // strings, which count as well; method 0 lifts a block and 1 sets it.
  await set({ id: 10020, type: 3, method: 1 })
  await set({ id: 10020, type: 3, method: 1 })
  expect(await names()).toEqual(['七天瘦十斤', '夜宵搭子', '周代理'])
  expect(await names(await phoneOf(phone.server).as(10087))).toEqual([])
  expect((await set({ id: 10086, type: 3, method: 1 })).status).toBe(400)
})

test('a reminder is due in its minute for its owner, who alone may change it', async () => {
  const phone = await phoneOf().as(10086)
  const due = async (minute: number) =>
    (await phone.get(`/simulator/reminders?token=${phone.token}&minute=${minute}`)).body.list
  const { list } = (await phone.get('/api/get-app-notice-set-list')).body
  // `of` lets another person's phone try to change the reminder of the first one.
  const set = (form: object, of = phone) => of.put(`/api/set-app-notice/${list[0].id}`, form)
  expect(await due(420)).toMatchObject([{ title: '起床提醒' }])
  await set({ clock_at: 450 })
  expect([(await due(420)).length, (await due(450)).length]).toEqual([0, 1])
  await set({ is_open: 0 })
  expect(await due(450)).toEqual([])
  // Minutes of the day are whole numbers from 0 to 1439, so 1440, which would be midnight of the
  // next day, is refused.
  for (const clock_at of [1440, -1, 7.5]) expect((await set({ clock_at })).status).toBe(400)
  expect((await set({ is_open: 1 }, await phoneOf(phone.server).as(10087))).status).toBe(400)
})
