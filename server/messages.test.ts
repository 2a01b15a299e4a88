import { expect, test } from 'vitest'
import type { Conversation } from '../src/api/messages'
import { phoneOf } from './testing'

const chatOf = (token: string, friend: number) => `friend_id=${friend}&token=${token}`
const XIN = 10087
const AGENT = 10020

/** Whoever has something unread, with how much. */
async function unread(phone: Awaited<ReturnType<ReturnType<typeof phoneOf>['as']>>) {
  const { top_mixed_message_list, message_list } = (await phone.get('/api/chat/user/address/book')).body.data
  const all: Conversation[] = [...top_mixed_message_list, ...message_list]
  return Object.fromEntries(
    all.flatMap(({ username, new_chat_message: last }) =>
      last?.not_read_message_count ? [[username, last.not_read_message_count]] : [],
    ),
  )
}

test('what one says reaches only the other, as it was typed, and counts until he sees it', async () => {
  const agent = await phoneOf().as(AGENT)
  const newcomer = await phoneOf(agent.server).as(XIN)
  const said = new FormData()
  said.set('text', '<b>早</b>')
  said.set('key', 'one')
  // Sent again by somebody whom no answer has reached.
  for (let tries = 0; tries < 2; tries++) {
    expect((await agent.post(`/chat/chat/chatting?${chatOf(agent.token, XIN)}`, said)).status).toBe(204)
  }
  expect(await unread(newcomer)).toEqual({ 周代理: 1 })
  expect((await newcomer.get('/api/chat/user/query-new-message')).body.data).toMatchObject({
    new_shop_message: [],
    new_coach_chat_message: [],
    new_address_book_message: [{ user_id: AGENT, new_chat_message: { chat_message: '<b>早</b>' } }],
  })

  const stranger = await phoneOf(agent.server).as(10030)
  for (const token of [stranger.token, 'unknown', '']) {
    expect((await newcomer.get(`/chat/chat/messages?${chatOf(token, XIN)}&after=0`)).body).not.toContain('早')
  }
  const news = `/chat/chat/messages?${chatOf(newcomer.token, AGENT)}&after=`
  const { body } = await newcomer.get(`${news}0`)
  expect(body).toContain('&lt;b&gt;早&lt;/b&gt;')
  expect((await newcomer.get(news + /id="(\d+)"/.exec(body)![1])).body).toBe('')
  expect(await unread(newcomer)).toEqual({})
})

test('what happens to an order is told to its buyer, until he has read it', async () => {
  const member = await phoneOf().as(10086)
  const newest = async () => (await member.get('/api/messages')).body.list.data[0]
  const badge = async () => (await member.get('/api/users')).body.data.unread_num
  await newest()
  const others = await badge()
  for (const [action, title] of [
    ['send', '商品已发货'],
    ['deliver', '商品已送达'],
  ]) {
    await member.post('/simulator/desks/orders/902', { action })
    expect(await unread(member)).toMatchObject({ 商城消息: 1 })
    expect(await badge()).toBe(others + 1)
    expect(await newest()).toMatchObject({ title, order_id: 902, jump_type: 1, jump_param: { id: 902 } })
    expect(await unread(member)).not.toHaveProperty('商城消息')
  }
})

test('clearing reads everything at once; the app’s badge counts what is left', async () => {
  const member = await phoneOf().as(10086)
  const counts = async () => (await member.get('/api/chat/user/query-not-read-message-count')).body.data
  const before = await unread(member)
  expect(before).toMatchObject({ 系统公告: 1, 林教练: 3 })
  const sum = Object.values<number>(before).reduce((one, other) => one + other)
  expect(await counts()).toEqual({ message_count: sum - 1, system_notice_count: 1 })
  await member.post('/api/chat/user/clear-not-read-message')
  expect(await unread(member)).toEqual({})
  expect(await counts()).toEqual({ message_count: 0, system_notice_count: 0 })
})

test('a history goes back message by message to its beginning', async () => {
  const member = await phoneOf().as(10086)
  const ids: number[] = []
  for (let last = ''; ; last = `?last_id=${ids.at(-1)}`) {
    const { list } = (await member.get(`/api/query-companion-assistant-history-message${last}`)).body
    if (!list.length) break
    ids.push(...list.map(({ id }: { id: number }) => id))
  }
  expect(ids.length).toBeGreaterThan(30)
  expect(new Set(ids).size).toBe(ids.length)
})
