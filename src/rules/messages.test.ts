/*
 * Checks how news is merged into the two lists of the message tab and how messages are put in
 * reading order. The rows are built by small helpers, and each result is told as a short text of
 * ids and counts, so that order and count are compared at once.
 */
import { expect, test } from 'vitest'
import type { Conversation, NewMessages } from '@/api/messages'
import { oldestFirst, withNews } from './messages'

/**
 * Without a count the row has no new message at all, which differs from a count of 0.
 */
const row = (type: number, user_id: number, count?: number, text = ''): Conversation => ({
  type,
  user_id,
  username: `${user_id}`,
  headimg: '',
  ...(count !== undefined && {
    new_chat_message: { not_read_message_count: count, send_at: '', chat_message: text },
  }),
})

/**
 * An empty array in place of a service means that it has no news, and its entry stays as it is.
 */
const NOTHING: NewMessages = {
  new_shop_message: [],
  new_companion_assistant_message: [],
  new_business_experience_message: [],
  new_coach_chat_message: [],
  new_address_book_message: [],
}

/**
 * A row without a new message reads "1:undefined".
 */
const told = (list: Conversation[]) => list.map(one => `${one.user_id}:${one.new_chat_message?.not_read_message_count}`)

const [NOTICES, SHOP, COMPANION, COACH] = [
  row(1, 0, 4),
  row(2, 0, 0),
  row(3, 0, 0),
  (id: number, n: number) => row(4, id, n),
]
const top = [NOTICES, SHOP, COMPANION, COACH(7, 1), COACH(8, 1)]

// Coaches are taken in turn and each is put right behind the assistant, so the last one ends up
// first. An equal count leaves the old row, its text included. Without an assistant the place
// found is -1 + 1 = 0, the head.
test.each([
  ['a new count moves a coach behind the assistant', top, [COACH(8, 2)], '0:4 0:0 0:0 8:2 7:1'],
  ['an equal count changes nothing', top, [row(4, 8, 1, 'another text')], '0:4 0:0 0:0 7:1 8:1'],
  ['the last of several stands first', top, [COACH(7, 2), COACH(8, 2)], '0:4 0:0 0:0 8:2 7:2'],
  ['without the assistant the head is the place', [NOTICES, COACH(7, 1)], [COACH(9, 1)], '9:1 0:4 7:1'],
])('%s', (_, list, coaches, expected) => {
  const lists = { top_mixed_message_list: list, message_list: [] }
  const { top_mixed_message_list } = withNews(lists, { ...NOTHING, new_coach_chat_message: coaches })
  expect(told(top_mixed_message_list).join(' ')).toBe(expected)
})

// The shop stays second and only its content changes. New people are taken from the last to the
// first, each to the head: 2 goes up, then 3 above it.
test('a service takes what is new in its place; of new people the first stands on top', () => {
  const lists = { top_mixed_message_list: top, message_list: [row(4, 1), row(4, 2, 0)] }
  const news = { ...NOTHING, new_shop_message: row(2, 0, 5), new_address_book_message: [row(4, 3, 1), row(4, 2, 1)] }
  const { top_mixed_message_list, message_list } = withNews(lists, news)
  expect(told(top_mixed_message_list).join(' ')).toBe('0:4 0:5 0:0 7:1 8:1')
  expect(told(message_list).join(' ')).toBe('3:1 2:1 1:undefined')
})

// The list is turned round before it is sorted, and the sort is stable. Without the turn, 3, 2 and
// 1, which share a moment, would stay newest first.
test('messages of one moment keep the order in which they were sent', () => {
  const messages = [3, 2, 1, 0].map(id => ({ id, send_at: id === 0 ? 1 : 5 }))
  expect(oldestFirst(messages).map(({ id }) => id)).toEqual([0, 1, 2, 3])
})
