/*
 * Checks how long a login code lasts, how many tries it survives and when it may be asked for or
 * used again. The clock stands still except where later moves it, so limits can be probed to the
 * second.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { phoneOf } from './testing'

// Only Date is replaced; real timers keep running, so requests that wait on them still finish.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

const later = (seconds: number) => void vi.setSystemTime(Date.now() + seconds * 1000)

/**
 * Asks for a code and reads it by way of lastCode, after making sure that the answer to the phone
 * doesn't give it away.
 */
async function codeSent() {
  const phone = await phoneOf().start()
  const ask = () => phone.post('/api/login/sms', { phone: '13800138000' })
  const login = async (verification_code: string) =>
    (await phone.post('/api/logins', { phone: '13800138000', verification_code })).status
  const answer = await ask()
  const code = await phone.lastCode()
  expect(JSON.stringify(answer.body)).not.toContain(code)
  return { phone, ask, login, code, lastCode: phone.lastCode }
}

test('a code lasts five minutes', async () => {
  const { login, code } = await codeSent()
  // One second past the 300 that five minutes have.
  later(301)
  expect(await login(code)).toBe(400)
})

test('a code is worthless after five wrong tries', async () => {
  const { login, code } = await codeSent()
  for (let tries = 0; tries < 5; tries++) expect(await login('x')).toBe(400)
  expect(await login(code)).toBe(400)
})

test('a minute later a new code takes the place of the first', async () => {
  const { ask, login, code, lastCode } = await codeSent()
  // After 58 seconds a new request is refused, after 59 it is accepted.
  later(58)
  expect((await ask()).status).toBe(400)
  later(1)
  expect((await ask()).status).toBe(200)
  expect(await login(code)).toBe(400)
  expect(await login(await lastCode())).toBe(200)
})

test('however many others ask for codes, neither the pause nor the wrong tries are forgotten', async () => {
  const { phone, ask, login, code } = await codeSent()
  for (let tries = 0; tries < 5; tries++) await login('x')
  // Sixty different numbers, 13200000000 to 13200000059, ask in between. What is remembered about
  // the first number must outlast them all.
  for (let other = 0; other < 60; other++) {
    const { status } = await phone.post('/api/register/sms', { phone: String(13200000000 + other) })
    expect(status).toBe(200)
  }
  expect((await ask()).body.error_msg).toContain('太频繁')
  expect(await login(code)).toBe(400)
})

test('a used code serves again only at once, from the same phone, and for who knows it', async () => {
  const { phone, login, code } = await codeSent()
  const other = await phoneOf(phone.server).start()
  expect(await login(code)).toBe(200)
  // The wrong code comes between two right ones to show that a login just made doesn't open the
  // door to whatever is typed next.
  expect(await login('x')).toBe(400)
  expect(await login(code)).toBe(200)
  expect((await other.post('/api/logins', { phone: '13800138000', verification_code: code })).status).toBe(400)
  later(91)
  expect(await login(code)).toBe(400)
})
