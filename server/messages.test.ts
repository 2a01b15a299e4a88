import { expect, test } from 'vitest'
import { phoneOf } from './testing'

test('a conversation shows only to the two who have it, and its texts as they were typed', async () => {
  const member = await phoneOf().as(10086)
  const chatOf = (token: string, friend: number) => `/chat/chat/chatting?friend_id=${friend}&token=${token}`
  const form = new FormData()
  form.set('text', '<b>早</b>')
  expect((await member.post(chatOf(member.token, 10010), form)).status).toBe(303)

  const coach = await phoneOf(member.server).as(10010)
  const unread = async () => (await coach.get('/api/chat/user/query-not-read-message-count')).body.data.message_count
  expect(await unread()).toBe(1)
  expect((await coach.get(chatOf(coach.token, 10086))).body).toContain('&lt;b&gt;早&lt;/b&gt;')
  expect(await unread()).toBe(0)
  const other = await phoneOf(member.server).as(10087)
  for (const token of [other.token, 'unknown', '']) {
    expect((await other.get(chatOf(token, 10010))).body).not.toContain('早')
  }
})
