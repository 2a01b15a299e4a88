/*
 * Tests registration, login and password reset by sending requests as a phone would and reading
 * the answers. Passwords travel as MD5 digests, and codes are fetched through the phone helper in
 * place of a real message. The steps within a test build on each other: tries are counted, codes
 * belong to the phone that asked, and a reset changes which password works afterwards.
 */
import { expect, test } from 'vitest'
import { md5 } from './people'
import { phoneOf } from './testing'

const XIAOMAN = '13800138000'

test('somebody registers, logs out and comes back with the password', async () => {
  const phone = await phoneOf().start()
  await phone.post('/api/register/sms', { phone: '13100001111' })
  // The second request follows at once and must be refused as too frequent.
  expect((await phone.post('/api/register/sms', { phone: '13100001111' })).body.error_msg).toContain('太频繁')
  const form = { phone: '13100001111', username: '小雨', password: md5('abc123'), level_id: 5, share_from: '10086' }
  // A wrong code must not spoil the registration: the same form passes below with the right one.
  expect((await phone.post('/api/register/phones', { ...form, verification_code: 'x' })).status).toBe(400)
  const verification_code = await phone.lastCode()
  const { data } = (await phone.post('/api/register/phones', { ...form, verification_code })).body
  // The form asked for level 5 and got 1, so the level isn't the sender's to choose. The sharer,
  // sent as text, comes back as a number.
  expect((await phone.get('/api/users')).body.data).toMatchObject({
    id: data.user_id,
    username: '小雨',
    level_id: 1,
    parent_user_id: 10086,
  })
  // Searching the whole answer as text finds the field at any depth.
  expect(JSON.stringify((await phone.get('/api/users')).body)).not.toMatch(/"password"/)

  await phone.post('/api/appLogout')
  expect((await phone.get('/api/status')).body.data.is_user).toBe(0)
  expect((await phone.post('/api/logins', { phone: '13100001111', password: md5('abc123') })).status).toBe(200)
  expect((await phone.get('/api/status')).body.data.user_id).toBe(data.user_id)
})

test('after some wrong passwords a captcha is wanted, by whatever token, and after some more a pause', async () => {
  const phone = await phoneOf().start()
  const login = async (password: string, locked_verification_code = '') =>
    (await phone.post('/api/logins', { phone: XIAOMAN, password: md5(password), locked_verification_code })).body
  const typeCaptcha = async () => {
    const picture = (await phone.get(`/api/login/captchas?token=${phone.token}&rand=1`)).body as string
    // The captcha is a picture with one text element for each digit, so the test can read it from
    // the markup.
    return [...picture.matchAll(/>(\d)<\/text>/g)].map(match => match[1]).join('')
  }
  // At once they count as when they come one by one.
  const answers = await Promise.all(Array.from({ length: 5 }, () => login('wrong')))
  // Five tries overlap, yet only three are plainly refused; a count that lagged behind would let
  // more through.
  expect(answers.filter(({ error_code }) => error_code === 'REFUSED')).toHaveLength(3)
  await phone.start()
  // Even the right password needs the captcha now, since the tries are counted apart from the
  // token.
  expect((await login('molvi123')).error_code).toBe('NEED_LOCKED_VERIFICATION_CODE')
  expect((await login('molvi123', await typeCaptcha())).error_msg).toBe('ok')

  for (let tries = 0; tries < 10; tries++) await login('wrong', await typeCaptcha())
  // The password and captcha are both right, so only the pause can refuse this.
  expect((await login('molvi123', await typeCaptcha())).error_msg).toContain('次数过多')
})

test('a code opens a reset for who sends it, also when answers get lost, and never with an empty password', async () => {
  const phone = await phoneOf().start()
  // A second phone on the same server, already logged in.
  const lost = await phoneOf(phone.server).as(10086)
  const path = '/api/user/register/forget/passwords'
  await phone.post('/api/user/register/forget/password/sms', { phone: XIAOMAN })
  const verification_code = await phone.lastCode()
  const prove = (by = phone) => by.post(path, { step: 1, phone: XIAOMAN, verification_code })
  // This answer is dropped as if it had been lost; the same code must then work once more.
  await prove()
  const { edit_password_token } = (await prove()).body.data
  // The right code fails from a phone that didn't ask for it.
  expect((await prove(lost)).status).toBe(400)

  const finish = (digest: string, of = XIAOMAN, by = phone) =>
    by.post(path, { step: 2, phone: of, edit_password_token, password: digest })
  // The server sees only a digest, so an empty password has to be recognised by its digest.
  expect((await finish(md5(''))).body.error_msg).toBe('请输入密码')
  // The token was given for one number and must not change the password of another.
  expect((await finish(md5('newone1'), '13900139000')).status).toBe(400)
  // Sent twice, because the answer to the last step may get lost as well.
  for (let tries = 0; tries < 2; tries++) expect((await finish(md5('newone1'))).status).toBe(200)
  expect((await finish(md5('another'), XIAOMAN, lost)).status).toBe(400)
  // The reset has ended the session that the other phone held.
  expect((await lost.get('/api/users')).body.error_code).toBe('RESET LOGIN')
  // The old password is dead, and the next line shows that the refused attempt with another one
  // changed nothing.
  expect((await phone.post('/api/logins', { phone: XIAOMAN, password: md5('molvi123') })).status).toBe(400)
  expect((await phone.post('/api/logins', { phone: XIAOMAN, password: md5('newone1') })).status).toBe(200)
})
