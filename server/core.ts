/*
 * Answers the calls the app makes outside any single feature: session start, login status, look,
 * popups, tips, version checks and who invited whom. Each `part` names a piece of stored data and
 * the function that gives its first content; handlers fetch it with `state(c, …)` and change it in
 * place. Handlers built on `user(c)` work for one person, while those using `visitor(c)` also cope
 * with nobody and then write 0 as the id. Closing a popup and listing popups share `popupsOf`, so
 * both replies have the same form.
 */
import { randomBytes } from 'node:crypto'
import { body, DAY, dayOf, ok, okList, Refusal, sessions, state, subject, text, user, visitor } from './frame'
import { ownRecord, people } from './people'
import { banner, picture } from './pictureAddress'
import { unreadMessages } from './webPages'
import { part } from './world'
import type { LoginStatus, PopupConfig, Theme } from '../src/store'

// What the app asks for on its own account, whatever screen is open.

const theme = part('theme', (): Theme => ({
  button_color: '#087F63',
  tag_color: '#D9730D',
  price_color: '#D92D20',
  c_base_setting_login_logo: '/files/logo.svg',
  scale: '',
  userinfo_background: '',
  is_open_coach_consult: 1,
}))

const hover = part('hover', () => ({
  link: '/bodyFat/evaluation/index',
  cover: picture('memo', 'lilac', [220, 220]),
  is_show: 1,
}))

interface CartLine {
  user_id: number
  goods_id: number
  num: number
}

/**
 * `num` counts pieces, so this single line makes person 10086 start with a cart count of 2, not 1.
 */
export const cart = part('cart', (): CartLine[] => [{ user_id: 10086, goods_id: 1, num: 2 }])

/**
 * Windows are set relative to `began`: the first popup opens a day before it, so it is already
 * running at the start, and all three end 365 days after it.
 */
const popups = part('popups', (began): PopupConfig[] => [
  {
    id: 1,
    cover: banner('wrapped-gift', ['新人礼', '上秤就送积分'], {
      button: '去看看',
      size: '590x760',
      colors: 'd9730d-f5b14c',
    }),
    link: 'pages/index/index?navIndex=healthManage',
    position: 1,
    condition: 2,
    expiration_start_time: began - DAY,
    expiration_end_time: began + 365 * DAY,
  },
  // For pages without a position, such as the one where widgets are tried by hand.
  ...[
    { id: 2, condition: 2, emoji: 'tear-off-calendar', lines: ['每天一次', '明天再见'], colors: '' },
    { id: 3, condition: 3, emoji: 'eyes', lines: ['只来一次', '看过就好'], colors: '2f6fb0-7ab0e6' },
  ].map(({ id, condition, emoji, lines, colors }) => ({
    id,
    cover: banner(emoji, lines, { size: '590x700', colors }),
    link: 'login/scheme',
    position: 0,
    condition,
    expiration_start_time: 0,
    expiration_end_time: began + 365 * DAY,
  })),
])

/** When somebody last closed a popup. */
const closedPopups = part('closedPopups', (): { user_id: number; id: number; popup_time: number }[] => [])

const visits = part('visits', (): { share_from: string; scene_id: string; type: string; at: number }[] => [])

/**
 * `code` is the number compared with what the app sends; the `version` text inside `update_info`
 * plays no part in that comparison.
 */
const versions = part('versions', () => ({
  code: 100,
  update_info: {
    version: '1.1.0',
    update_content: '1. 上秤更快，读数更稳\n2. 修复了一些小问题',
    download_url: 'https://example.com/molvi.apk',
    is_coerce: 0,
    package_type: 1,
  },
}))

const updateRecords = part(
  'updateRecords',
  (): { user_id: number; version: string; device_information: string }[] => [],
)

/**
 * From a handed-out code to the id of the person who asked for it.
 */
const userCodes = part('userCodes', (): Record<string, number> => ({}))

/** Upgrades that a person has not been told of yet. */
const upgrades = part('upgrades', (): { user_id: number; up_level: number; up_msg: string }[] => [])

/**
 * By the page's code. A list may have any length, since the day is taken modulo its length.
 */
const TIPS: Record<string, string[] | undefined> = {
  found_page: ['今天也来看看大家的减脂日常吧', '早餐吃够蛋白质，上午不容易饿'],
  healthy_page: ['早上空腹上秤最准哦', '体重会波动，看一周的趋势就好'],
  mall_page: ['轻食专区有新品', '把常买的放进购物车，补货更快'],
  foods_clock: ['先吃菜，再吃肉，最后吃主食'],
}

export const core = subject()

core.get('/api/init', c => {
  const token = randomBytes(20).toString('hex')
  // A new token belongs to user 0, the same id that `/api/status` reports when there is no person.
  state(c, sessions).tokens[token] = { user_id: 0 }
  return c.json({ error_msg: 'ok', token })
})

core.get('/api/status', c => {
  const person = visitor(c)
  const status: LoginStatus = {
    is_user: person ? 1 : 0,
    is_auth: 0,
    is_bind: 0,
    user_id: person?.id ?? 0,
    openid: '',
    // A real server hands out the messaging platform's key here.
    session_key: '',
    is_can_auth_login: 0,
    is_need_perfect_info: 0,
  }
  return c.json(ok(status))
})

core.get('/api/users', c => c.json(ok(ownRecord(user(c)))))

core.get('/api/get/renovation', c => c.json(ok(state(c, theme))))

core.get('/api/hover', c => c.json(okList(state(c, hover))))

core.get('/api/shop/cart/num', c => {
  const { id } = user(c)
  const lines = state(c, cart).filter(line => line.user_id === id)
  return c.json(ok({ shopcart_count: lines.reduce((sum, line) => sum + line.num, 0) }))
})

core.get('/api/supplier/waitdeal', c => {
  const { id } = user(c)
  const waiting = state(c, upgrades)
  // The first waiting upgrade goes out first, one per call: with two waiting, two calls answer
  // `up_a: 1` and the third `up_a: 0`.
  const upgrade = waiting.find(one => one.user_id === id)
  if (!upgrade) return c.json(ok({ coupon: null, order: null, up_msg: '', up_a: 0, up_level: 0 }))
  // Reading uses the notice up. It has to be cut from the stored array itself, or the person would
  // be told of the same upgrade at each call.
  waiting.splice(waiting.indexOf(upgrade), 1)
  return c.json(ok({ coupon: null, order: null, up_msg: upgrade.up_msg, up_a: 1, up_level: upgrade.up_level }))
})

core.get('/api/query-companion-assistant-message', c => {
  const tips = TIPS[c.req.query('code') ?? ''] ?? []
  // The day of the month picks the tip, so it stays the same all day: on the 17th, with two tips,
  // 17 % 2 takes the second. An unknown code leaves an empty list, whose index is NaN, and the
  // text becomes empty.
  return c.json(ok({ text: tips[Number(dayOf(Date.now()).slice(8)) % tips.length] ?? '' }))
})

core.get('/api/chat/user/query-not-read-message-count', c => {
  return c.json(ok({ message_count: unreadMessages(c, user(c)).length, system_notice_count: 0 }))
})

core.get('/api/popup/config/list', c => c.json(okList(popupsOf(c))))

core.post('/api/popup/config/after/:id', c => {
  const { id: user_id } = user(c)
  const id = Number(c.req.param('id'))
  // An id that isn't a number becomes NaN, equals no popup and is refused here too, before
  // anything is stored.
  if (!state(c, popups).some(popup => popup.id === id)) throw new Refusal('没有找到这条记录')
  const closed = state(c, closedPopups)
  // One record per person and popup: closing again moves its time instead of adding a second,
  // which the `find` in `popupsOf` relies on.
  const earlier = closed.find(one => one.user_id === user_id && one.id === id)
  if (earlier) earlier.popup_time = Date.now()
  else closed.push({ user_id, id, popup_time: Date.now() })
  return c.json(okList(popupsOf(c)))
})

/**
 * Gives the whole list with the caller's own closing times added. Time windows and `condition` are
 * passed on without being judged here.
 */
function popupsOf(c: Parameters<typeof user>[0]) {
  const { id: user_id } = user(c)
  const closed = state(c, closedPopups).filter(one => one.user_id === user_id)
  return state(c, popups).map(popup => {
    // Stays undefined for a popup this person has not closed, and `is_popup` is then 0.
    const popup_time = closed.find(({ id }) => id === popup.id)?.popup_time
    return { ...popup, is_popup: popup_time ? 1 : 0, popup_time }
  })
}

core.get('/api/app/versions', c => {
  const { code, update_info } = state(c, versions)
  // Version 99 gets the update, 100 does not. A missing version turns into NaN, which compares as
  // false, so no update is offered.
  const is_update = Number(c.req.query('version')) < code ? 1 : 0
  return c.json(ok({ is_update, update_info: is_update ? update_info : undefined }))
})

core.post('/api/add/app/versions/record', async c => {
  const record = await body<{ edition_name: string; device_information: string }>(c)
  state(c, updateRecords).push({
    user_id: visitor(c)?.id ?? 0,
    version: text(record.edition_name),
    device_information: text(record.device_information, 2000),
  })
  return c.json(ok())
})

core.post('/api/add/visitor', async c => {
  const { share_from, scene_id, type } = await body<{ share_from: string; scene_id: string; type: string }>(c)
  state(c, visits).push({ share_from: text(share_from), scene_id: text(scene_id), type: text(type), at: Date.now() })
  return c.json(ok())
})

core.get('/simulator/visits', c => c.json(okList(state(c, visits))))

core.get('/api/user/code', c => {
  const code = randomBytes(8).toString('hex')
  // Each call adds another code; earlier ones keep pointing to the same person.
  state(c, userCodes)[code] = user(c).id
  return c.json(ok({ code }))
})

core.post('/api/user/share/binds', async c => {
  const person = user(c)
  const inviter = Number((await body<{ from: number }>(c)).from)
  // An inviter is set once. Later attempts end here, even with the same id.
  if (person.parent_user_id) throw new Refusal('您已经有邀请人了')
  // Refuses oneself and unknown ids alike; a missing `from` becomes NaN and matches nobody.
  if (inviter === person.id || !state(c, people).some(({ id }) => id === inviter)) throw new Refusal('邀请人不存在')
  person.parent_user_id = inviter
  return c.json(ok())
})
