import { html, raw } from 'hono/html'
import { nextId, state, subject, visitor, type Call } from './frame'
import { people, type Person } from './people'
import { part } from './world'

// Web pages of the house that the app shows inside itself. They learn by their address who is looking.

interface Message {
  id: number
  from: number
  to: number
  text: string
  at: number
  isRead: boolean
}

const messages = part('chatMessages', (began): Message[] => [
  {
    id: 1,
    from: 10010,
    to: 10086,
    text: '早呀！昨天的晚餐记录我看了，蛋白质很够。',
    at: began - 3_600_000,
    isRead: true,
  },
])

export const unreadMessages = (c: Call, reader: Person) =>
  state(c, messages).filter(({ to, isRead }) => to === reader.id && !isRead)

const page = (c: Call, title: string, content: unknown) =>
  c.html(
    html`<!doctype html>
      <html lang="zh-CN">
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>${title}</title>
        <style>
          ${raw(STYLES)}
        </style>
        ${content}
      </html>`,
  )

const STYLES = `
  body { margin: 0; padding: 16px 16px 88px; color: #1f2937; background: #f5f5f5; font: 15px/1.6 system-ui, sans-serif; }
  p { width: fit-content; max-width: 78%; margin: 0 0 12px; padding: 8px 14px; border-radius: 16px; background: #fff; overflow-wrap: anywhere; }
  p.mine { margin-left: auto; color: #fff; background: #087f63; }
  time { display: block; margin: 0 0 6px; color: #6b7280; font-size: 12px; text-align: center; }
  h1 { margin: 96px 0 8px; font-size: 20px; text-align: center; }
  h1 + div { color: #6b7280; text-align: center; }
  form { position: fixed; right: 0; bottom: 0; left: 0; display: flex; gap: 10px; padding: 10px 16px; background: #fff; }
  input { flex: 1; min-width: 0; height: 44px; padding: 0 16px; border: 0; border-radius: 22px; background: #f5f5f5; font-size: 16px; }
  button { height: 44px; padding: 0 20px; border: 0; border-radius: 22px; color: #fff; background: #087f63; font: inherit; font-weight: 600; }
`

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

export const webPages = subject()

webPages.get('/chat/chat/chatting', c => {
  const both = talkers(c)
  if (!both) return strangers(c)
  const [me, friend] = both
  for (const message of unreadMessages(c, me)) if (message.from === friend.id) message.isRead = true
  const said = state(c, messages).filter(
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

webPages.post('/chat/chat/chatting', async c => {
  const both = talkers(c)
  if (!both) return strangers(c)
  const text = String((await c.req.parseBody()).text ?? '')
    .trim()
    .slice(0, 500)
  const all = state(c, messages)
  if (text) all.push({ id: nextId(all), from: both[0].id, to: both[1].id, text, at: Date.now(), isRead: false })
  return c.redirect(c.req.url, 303)
})

webPages.get('/shop/official_account/official_account_success', c =>
  page(
    c,
    '公众号',
    html`<h1>关注Molvi减脂公众号</h1>
      <div>在微信里搜索“Molvi减脂”，接收订单通知</div>`,
  ),
)
