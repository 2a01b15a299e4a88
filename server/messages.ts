import type { Conversation, Conversations, NewMessages } from '../src/api/messages'
import { heardBy, isUnreadBy, markHeard } from './chats'
import { DAY, dayOf, minuteOf, ok, startOfDay, state, subject, user, type Call } from './frame'
import { businessNews, companionNews } from './histories'
import { noticeNews } from './notices'
import { people, type Person } from './people'
import { picture } from './pictureAddress'
import { shopNews } from './shopMessages'

const [NOTICES, SHOP, COMPANION, PERSON, BUSINESS] = [1, 2, 3, 4, 6]

/** The house's own entries of the message tab. */
const SERVICES = [
  { type: NOTICES, username: '系统公告', headimg: picture('bell', 'sand'), news: noticeNews },
  { type: SHOP, username: '商城消息', headimg: picture('shopping-bags', 'peach'), news: shopNews },
  { type: COMPANION, username: '陪伴助手', headimg: picture('robot', 'mint'), news: companionNews },
  { type: BUSINESS, username: '生意经', headimg: picture('briefcase', 'sky'), news: businessNews },
]

const WEEKDAYS = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

/** Today's time, then the day, as short as it can be told. */
function told(at: number) {
  const day = dayOf(at)
  const daysAgo = (startOfDay(dayOf(Date.now())) - startOfDay(day)) / DAY
  if (daysAgo < 1) return minuteOf(at).slice(11)
  if (daysAgo < 2) return '昨天'
  if (daysAgo < 7) return WEEKDAYS[new Date(day).getUTCDay()]!
  const [, month, date] = day.split('-').map(Number)
  return `${month}月${date}日`
}

const last = (not_read_message_count: number, at: number, chat_message: string) => ({
  new_chat_message: { not_read_message_count, send_at: told(at), chat_message },
})

function services(c: Call, person: Person): Conversation[] {
  return SERVICES.map(({ news, ...service }) => {
    const all = news.of(c, person)
    const unread = all.filter(({ isRead }) => !isRead).length
    return { ...service, user_id: 0, ...(all[0] && last(unread, all[0].at, all[0].text)) }
  })
}

/**
 * Those whom somebody has talked with, the last first; then his coach, his students, and who came to the app through
 * whom.
 */
function contacts(c: Call, person: Person) {
  const heard = heardBy(c, person).reverse()
  const isKnown = (one: Person) =>
    [one.coach_id, one.parent_user_id].includes(person.id) || [person.coach_id, person.parent_user_id].includes(one.id)
  const all = state(c, people)
  const known = all.filter(one => one !== person && isKnown(one)).map(({ id }) => id)
  const ids = new Set([...heard.map(({ from, to }) => (from === person.id ? to : from)), ...known])
  return [...ids].flatMap(id => {
    const friend = all.find(one => one.id === id)
    if (!friend) return []
    const said = heard.filter(({ from, to }) => from === id || to === id)
    const unread = said.filter(isUnreadBy(person)).length
    const { username, headimg, is_coach } = friend
    const entry: Conversation = {
      type: PERSON,
      user_id: id,
      username,
      headimg,
      ...(said[0] && last(unread, said[0].at, said[0].text)),
    }
    return { entry, isCoach: Boolean(is_coach) }
  })
}

const unreadOf = ({ new_chat_message }: Conversation) => new_chat_message?.not_read_message_count ?? 0

export const messages = subject()

messages.get('/api/chat/user/address/book', c => {
  const person = user(c)
  const all = contacts(c, person)
  const coaches = all.filter(({ isCoach }) => isCoach).map(({ entry }) => entry)
  return c.json(
    ok<Conversations>({
      top_mixed_message_list: services(c, person).toSpliced(-1, 0, ...coaches),
      message_list: all.filter(({ isCoach }) => !isCoach).map(({ entry }) => entry),
    }),
  )
})

/** Everything unread: the app knows by the counts what of it is new to it. */
messages.get('/api/chat/user/query-new-message', c => {
  const person = user(c)
  const news = services(c, person).filter(unreadOf)
  const service = (type: number): Conversation | [] => news.find(one => one.type === type) ?? []
  const unread = contacts(c, person).filter(({ entry }) => unreadOf(entry))
  return c.json(
    ok<NewMessages>({
      new_shop_message: service(SHOP),
      new_companion_assistant_message: service(COMPANION),
      new_business_experience_message: service(BUSINESS),
      // The app puts each of them before the one that came earlier.
      new_coach_chat_message: unread
        .filter(({ isCoach }) => isCoach)
        .map(({ entry }) => entry)
        .reverse(),
      new_address_book_message: unread.filter(({ isCoach }) => !isCoach).map(({ entry }) => entry),
    }),
  )
})

messages.post('/api/chat/user/clear-not-read-message', c => {
  const person = user(c)
  markHeard(heardBy(c, person), person)
  for (const { news } of SERVICES) news.read(c, person)
  return c.json(ok())
})

messages.get('/api/chat/user/query-not-read-message-count', c => {
  const person = user(c)
  const [notices = 0, ...others] = services(c, person).map(unreadOf)
  const chats = heardBy(c, person).filter(isUnreadBy(person)).length
  const message_count = others.reduce((sum, count) => sum + count, chats)
  return c.json(ok({ message_count, system_notice_count: notices }))
})
