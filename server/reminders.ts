import type { Reminder } from '../src/api/reminders'
import { body, flag, nextId, ok, okList, own, state, subject, user, visitor, whole, type Call } from './frame'
import type { Person } from './people'
import { part } from './world'

interface StoredReminder extends Reminder {
  user_id: number
  /** The page that the push opens. */
  url: string
}

/** Minutes after midnight. */
const at = (hours: number, minutes = 0) => hours * 60 + minutes

type Daily = [title: string, content: string, is_open: number, clock_at: number, url: string]

const DAILY: Daily[] = [
  ['起床提醒', '先喝一杯温水，空腹上秤最准', 1, at(7), '/pages/health-manage/health-manage'],
  ['午餐提醒', '先吃菜，再吃肉，最后吃主食', 1, at(11, 50), '/health/larder/larder'],
  ['喝水提醒', '坐久了，起来走两步，喝一杯水', 0, at(15, 30), '/health/clock/drinkingRecord'],
  ['运动提醒', '快走30分钟，微微出汗就好', 1, at(18, 30), '/health/clock/sportList'],
  ['睡觉提醒', '放下手机，睡够7小时，瘦得更稳', 1, at(22, 30), '/health/clock/sleep'],
]

const storedReminders = part('reminders', (): StoredReminder[] => [])

/** Those who don't want to be told of unread messages. */
const withoutChatNotices = part('withoutChatNotices', (): number[] => [])

/** Everybody has the day's reminders, from the moment when they are first looked for. */
function remindersOf(c: Call, { id: user_id }: Person) {
  const all = state(c, storedReminders)
  if (!all.some(one => one.user_id === user_id)) {
    for (const [title, content, is_open, clock_at, url] of DAILY) {
      all.push({ id: nextId(all), user_id, title, content, is_open, clock_at, url })
    }
  }
  return all.filter(one => one.user_id === user_id)
}

export const reminders = subject()

reminders.get('/api/get-app-notice-set-list', c => {
  const person = user(c)
  const list = remindersOf(c, person).map(({ user_id: _owner, url: _url, ...reminder }): Reminder => reminder)
  const is_open_app_notice = state(c, withoutChatNotices).includes(person.id) ? 0 : 1
  return c.json({ error_msg: 'ok', data: { is_open_app_notice }, list })
})

reminders.post('/api/set-app-not-read-notice', c => {
  const { id } = user(c)
  const without = state(c, withoutChatNotices)
  const place = without.indexOf(id)
  if (place < 0) without.push(id)
  else without.splice(place, 1)
  return c.json(ok())
})

reminders.put('/api/set-app-notice/:id', async c => {
  const reminder = own(c, state(c, storedReminders))
  const { is_open, clock_at } = await body<Reminder>(c)
  if (clock_at !== undefined) reminder.clock_at = whole(clock_at, 0, at(24) - 1, '请选择正确的时间')
  if (is_open !== undefined) reminder.is_open = flag(is_open) ? 1 : 0
  return c.json(ok())
})

/** Until a time is chosen the app shows this one. */
const USUAL_TIME = at(7)

/** What the push service brings to a phone in the minute that its clock shows. */
reminders.get('/simulator/reminders', c => {
  c.set('token', c.req.query('token') ?? '')
  const person = visitor(c)
  const minute = Number(c.req.query('minute'))
  const due = person
    ? remindersOf(c, person).filter(({ is_open, clock_at }) => is_open && (clock_at || USUAL_TIME) === minute)
    : []
  return c.json(okList(due.map(({ title, content, url }) => ({ title, content, url }))))
})
