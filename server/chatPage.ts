/*
 * Serves the chat between two people as an HTML page, a fetch of newer messages and a form post.
 * Each of these requests first goes through talkers, which finds both people or gives nothing. The
 * page's script asks for news with the id of its last bubble, so ids have to rise with time;
 * bubbles draws the first view as well as these later pieces. A post answers without content, and
 * the sender sees his message through the fetch that follows it.
 */
import { html, raw } from 'hono/html'
import { between, markHeard, say, type ChatMessage } from './chats'
import { dayOf, formBody, minuteOf, Refusal, state, subject, visitor, type Call } from './frame'
import { people, type Person } from './people'
import { page } from './webPages'

// The web page on which two people talk. Who reads it proves himself by the token in its address.

const PATH = '/chat/chat/chatting'

/** The two who talk: whose token the address holds, and whom it names. */
function talkers(c: Call): [Person, Person] | undefined {
  c.set('token', c.req.query('token') ?? '')
  const me = visitor(c)
  // A missing or non-numeric friend_id becomes NaN, which equals no id, so there is no friend.
  const friend = state(c, people).find(({ id }) => id === Number(c.req.query('friend_id')))
  // Nobody talks with himself. The comparison is by object, so it needs visitor and the list of
  // people to hand out the same one.
  return me && friend && me !== friend ? [me, friend] : undefined
}

const PAUSE = 5 * 60_000

/**
 * Today's messages lose the first 11 characters of minuteOf's text, older ones only 5, so that
 * these keep more of their date.
 */
const timeOf = (at: number) => minuteOf(at).slice(dayOf(at) === dayOf(Date.now()) ? 11 : 5)

/** What was said after a message; a time stands where the talk has paused. */
function bubbles(said: ChatMessage[], me: Person, friend: Person, after = 0) {
  // Gets the whole talk even when only its end is wanted, since a pause is measured from the
  // message before, shown or not. After one at 10:00, a new one at 10:04 gets no time, one at
  // 10:06 does. The first message is measured from 0 and so gets one.
  return said.flatMap(({ id, from, text, at, key }, place) => {
    // Without a number in the address, after is NaN; no id is at most NaN, so the whole talk comes
    // back.
    if (id <= after) return []
    const who = from === me.id ? me : friend
    return html`<article id="${id}" class="${who === me ? 'mine' : ''}" data-key="${key ?? ''}">
      ${at - (said[place - 1]?.at ?? 0) > PAUSE ? html`<time>${timeOf(at)}</time>` : ''}
      <img src="${who.headimg}" alt="${who.username}" />
      <p>${text}</p>
    </article>`
  })
}

/**
 * The greeting hides as soon as main holds anything, even white space. So main is written without
 * a gap around its bubbles, the script trims what it inserts, and the greeting has to follow main
 * directly.
 */
const STYLES = `
  body { display: flex; flex-direction: column; box-sizing: border-box; min-height: 100vh; padding-bottom: 0; }
  form { position: sticky; bottom: 0; display: flex; flex-wrap: wrap; gap: 10px; margin: auto -16px 0; padding: 10px 16px; background: #fff; }
  article { display: flex; flex-wrap: wrap; gap: 10px; align-items: flex-start; margin-bottom: 14px; }
  article.mine { flex-direction: row-reverse; }
  article img { width: 40px; height: 40px; border-radius: 50%; }
  article p { max-width: calc(100% - 100px); margin: 0; padding: 8px 14px; white-space: pre-wrap; }
  article.mine p { margin: 0; color: #fff; background: #087f63; }
  time { width: 100%; margin: 6px 0 0; }
  aside { width: 100%; color: #b42318; font-size: 13px; text-align: center; }
  aside:has(output:empty) { display: none; }
  aside .login { display: none; margin: 8px auto 0; }
  aside.guest .login { display: block; }
  main:not(:empty) + .empty { display: none; }
`

/** Fetches what is new again and again, and sends without leaving the page. */
const SCRIPT = `
  const [list, form, trouble] = ['main', 'form', 'output'].map(name => document.querySelector(name))
  const toEnd = () => scrollTo(0, document.body.scrollHeight)
  const isAtEnd = () => innerHeight + scrollY > document.body.scrollHeight - 80
  // A connection that has gone silent holds up neither what is new nor the next message.
  const ask = (address, options) => fetch(address, { ...options, signal: AbortSignal.timeout(8000) })
  let looking
  const look = () => (looking ??= fetchNew().catch(() => undefined).finally(() => (looking = undefined)))
  async function fetchNew() {
    const after = list.lastElementChild?.id ?? 0
    const answer = await ask('/chat/chat/messages' + location.search + '&after=' + after)
    const news = answer.ok ? await answer.text() : ''
    const follow = isAtEnd()
    list.insertAdjacentHTML('beforeend', news.trim())
    if (news.trim() && follow) toEnd()
  }
  setInterval(() => document.hidden || look(), 1500)
  let sent = {}
  form.addEventListener('submit', async event => {
    event.preventDefault()
    const field = form.elements.text
    const text = field.value.trim()
    if (!text || form.inert) return
    form.inert = true
    // Whoever tries again sends the same message.
    if (sent.text !== text) sent = { text, key: Math.random().toString(36).slice(2) }
    const answer = await ask(location.href, { method: 'POST', body: new URLSearchParams(sent) }).catch(() => undefined)
    await looking
    await look()
    // It may have arrived although its answer didn't.
    const isThere = answer?.ok || list.querySelector('[data-key="' + sent.key + '"]')
    form.inert = false
    const isGuest = !isThere && answer?.status === 401
    trouble.value = isThere ? '' : isGuest ? '登录已失效，请重新登录' : '没有发出去，请再试一次'
    trouble.parentElement.className = isGuest ? 'guest' : ''
    if (isThere) {
      field.value = ''
      sent = {}
    }
    field.focus()
    toEnd()
  })
  toEnd()
`

/** The app that shows the page opens its login. */
const loginButton = html`<button type="button" class="login" onclick="parent.postMessage({ needsLogin: true }, '*')">
  去登录
</button>`

/** Who comes back from the login finds the chat. */
const WAIT = `
  const look = () => fetch('/chat/chat/messages' + location.search).then(answer => answer.ok && location.reload())
  setInterval(() => look().catch(() => undefined), 1500)
`

export const chatPage = subject()

chatPage.get(PATH, c => {
  const both = talkers(c)
  if (!both) {
    // Tells the two failures apart: a known visitor lacks a partner, an unknown one gets the login
    // button and a script that reloads the page once the messages can be fetched.
    const content = visitor(c)
      ? html`<h1>打不开这个会话</h1>
          <div>没有找到这个人</div>`
      : html`<h1>打不开这个会话</h1>
          <div>请登录后再试<br /><br />${loginButton}</div>
          <script>
            ${raw(WAIT)}
          </script>`
    return page(c, '聊天', content)
  }
  const [me, friend] = both
  const said = between(c, me, friend)
  // Changes the stored messages themselves, since between filters the list but copies no message.
  markHeard(said, me)
  const content = html`<style>
      ${raw(STYLES)}
    </style>
    <main>${bubbles(said, me, friend)}</main>
    <div class="empty">
      <h1>${friend.username}</h1>
      <div>打个招呼吧</div>
    </div>
    <form>
      <aside><output></output>${loginButton}</aside>
      <input
        name="text"
        aria-label="消息"
        placeholder="发消息给${friend.username}"
        maxlength="500"
        autocomplete="off"
      />
      <button>发送</button>
    </form>
    <script>
      ${raw(SCRIPT)}
    </script>`
  return page(c, friend.username, content)
})

/** What was said since; who gets it has read it. */
chatPage.get('/chat/chat/messages', c => {
  const both = talkers(c)
  if (!both) throw new Refusal('请先登录', 'NO LOGIN', 401)
  const said = between(c, ...both)
  markHeard(said, both[0])
  return c.html(html`${bubbles(said, ...both, Number(c.req.query('after')))}`)
})

chatPage.post(PATH, async c => {
  const both = talkers(c)
  if (!both) throw new Refusal('请先登录', 'NO LOGIN', 401)
  const { text, key } = await formBody(c)
  // Trimmed before it is cut, so white space at the start uses up none of the 500 characters. If
  // nothing is left, nothing is stored, and the answer is still 204.
  const said = String(text ?? '')
    .trim()
    .slice(0, 500)
  // The script looks for a bubble with its full key, so a key longer than 20 characters would be
  // cut here and not be found again.
  if (said) say(c, ...both, said, String(key ?? '').slice(0, 20))
  return c.body(null, 204)
})
