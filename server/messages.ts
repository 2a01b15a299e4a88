import { html } from 'hono/html'
import { nextId, ok, state, subject, user, visitor, type Call } from './frame'
import { COACH, XIAOMAN, people, type Person } from './people'
import { page } from './webPages'
import { part } from './world'

interface Message {
  id: number
  from: number
  to: number
  text: string
  at: number
  isRead: boolean
}

const chatMessages = part('chatMessages', (began): Message[] => [
  {
    id: 1,
    from: COACH,
    to: XIAOMAN,
    text: '早呀！昨天的晚餐记录我看了，蛋白质很够。',
    at: began - 3_600_000,
    isRead: true,
  },
])

const unreadMessages = (c: Call, reader: Person) =>
  state(c, chatMessages).filter(({ to, isRead }) => to === reader.id && !isRead)

const TIME = new Intl.DateTimeFormat('zh-CN', { timeZone: 'Asia/Shanghai', dateStyle: 'medium', timeStyle: 'short' })

/** The two who talk: whose token the address holds, and whom it names. */
function talkers(c: Call): [Person, Person] | undefined {
  c.set('token', c.req.query('token') ?? '')
  const me = visitor(c)
  const friend = state(c, people).find(({ id }) => id === Number(c.req.query('friend_id')))
  return me && friend && me !== friend ? [me, friend] : undefined
}

const strangers = (c: Call) =>
  page(
    c,
    '聊天',
    html`<h1>打不开这个会话</h1>
      <div>请登录后再试</div>`,
  )

export const messages = subject()

messages.get('/api/chat/user/query-not-read-message-count', c => {
  return c.json(ok({ message_count: unreadMessages(c, user(c)).length, system_notice_count: 0 }))
})

messages.get('/chat/chat/chatting', c => {
  const both = talkers(c)
  if (!both) return strangers(c)
  const [me, friend] = both
  for (const message of unreadMessages(c, me)) if (message.from === friend.id) message.isRead = true
  const said = state(c, chatMessages).filter(
    ({ from, to }) => (from === me.id && to === friend.id) || (from === friend.id && to === me.id),
  )
  return page(
    c,
    friend.username,
    html`${said.map(
        ({ from, text, at }) =>
          html`<time>${TIME.format(at)}</time>
            <p class="${from === me.id ? 'mine' : ''}">${text}</p>`,
      )}
      ${
        said.length
          ? ''
          : html`<h1>${friend.username}</h1>
              <div>打个招呼吧</div>`
      }
      <form method="post">
        <input name="text" aria-label="消息" placeholder="发消息给${friend.username}" maxlength="500" required />
        <button>发送</button>
      </form>
      <script>
        scrollTo(0, document.body.scrollHeight)
      </script>`,
  )
})

messages.post('/chat/chat/chatting', async c => {
  const both = talkers(c)
  if (!both) return strangers(c)
  const text = String((await c.req.parseBody()).text ?? '')
    .trim()
    .slice(0, 500)
  const all = state(c, chatMessages)
  if (text) all.push({ id: nextId(all), from: both[0].id, to: both[1].id, text, at: Date.now(), isRead: false })
  return c.redirect(c.req.url, 303)
})
