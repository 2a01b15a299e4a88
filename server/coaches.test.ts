/*
 * Asks a test server, through phones signed in as different people, how somebody comes to have a
 * coach and what follows from it. The first two tests lead a newcomer or a new account through an
 * invitation, then compare her coach, her parent and whether she can still name somebody. The last
 * one compares the figures that a coach's page shows to his student and to others.
 */
import { expect, test } from 'vitest'
import { COACH, md5, people, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

type Phone = Awaited<ReturnType<typeof phoneOf>>

const NEWCOMER = 10087
/**
 * With my_coach=1 the server goes by who is asking and ignores the 1 in the path; without a coach
 * the answer has no data, hence undefined.
 */
const coachOf = async (phone: Phone) => (await phone.get('/api/scale/coach/one/coach/1?my_coach=1')).body.data?.id

const order = { goods_id: 97, goods_sku_id: 9701, num: 1 }

test.each<[way: string, name: (phone: Phone, invite_code: string) => Promise<unknown>]>([
  ['by his phone', phone => phone.post('/api/user/binds', { phone: '13700137000' })],
  ['by his code', (phone, invite_code) => phone.post('/api/set/user/share_code', { invite_code })],
  ['in an order', phone => phone.post('/api/shop/orders', { ...order, bind_phone: '13700137000' })],
])('who names a coach %s is his student, whoever has invited her', async (_way, name) => {
  // 0 means that nobody invited her. ZHOU's invitation alone already turns can_bind to 0, COACH's
  // doesn't, and neither makes her a student.
  for (const inviter of [0, COACH, ZHOU]) {
    const phone = await phoneOf().as(NEWCOMER)
    // Both phones share one server, so the coach sees what she changes.
    const coach = await phoneOf(phone.server).as(COACH)
    const seen = async () => (await coach.get(`/api/scale/history/data?user_id=${NEWCOMER}`)).status
    // Reading what somebody has shared doesn't name him.
    if (inviter) await phone.post('/api/user/share/binds', { from: inviter })
    expect([await coachOf(phone), await seen()]).toEqual([undefined, 403])
    expect((await phone.get('/api/user/can-binds')).body.data.can_bind).toBe(Number(inviter !== ZHOU))

    await name(phone, `M${COACH}`)
    // Naming him again must end in the same state.
    await name(phone, `M${COACH}`)
    expect([await coachOf(phone), await seen()]).toEqual([COACH, 200])
    const { parent_user_id } = (await phone.get('/api/users')).body.data
    // The inviter stays her parent: 0 gives COACH, but ZHOU remains ZHOU although COACH now looks
    // after her.
    expect(parent_user_id).toBe(inviter || COACH)
    expect((await phone.get('/api/user/can-binds')).body.data.can_bind).toBe(0)
  }
})

test.each([
  ['by a coach’s invitation is his student', undefined, COACH],
  ['by his scanned code is his student', '扫码注册绑定', COACH],
  ['after a page that he has shared can still name him', '文章详情', undefined],
])('who registers %s', async (_way, share_from_link, coach) => {
  const phone = await phoneOf().start()
  const form = { phone: '13712345678', username: '小新', password: md5('secret'), share_from: COACH, share_from_link }
  await phone.post('/api/register/sms', form)
  await phone.post('/api/register/phones', { ...form, verification_code: await phone.lastCode() })
  expect(await coachOf(phone)).toBe(coach)
  expect(phone.server.world.get(people).at(-1)).toMatchObject({ parent_user_id: COACH })
  expect((await phone.get('/api/user/can-binds')).body.data.can_bind).toBe(Number(!coach))
})

test('a student reads how much weight his coach has helped to lose, the coach’s own page how much fat', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const own = (await phone.get('/api/scale/coach/one/coach/1?my_coach=1')).body.data
  const page = (await phone.get(`/api/scale/coach/one/coach/${COACH}`)).body.data
  expect(own.help_less_fat).toBe(page.help_less_weight)
  // Were both sums equal, the comparison above couldn't tell which one his student gets.
  expect(page.help_less_fat).toBeLessThan(page.help_less_weight)
})
