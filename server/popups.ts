/*
 * Tells the phone which popups and notices there are and whether this person should see them.
 * Popups are sent in full with the time the person last closed them, and it is left to the phone
 * what to make of that. Monthly notices work the other way round: the server remembers whom it has
 * told and leaves them out. The remaining routes answer from a fixed text, the visitor's level or
 * earlier purchases.
 */
import type { PopupConfig } from '../src/store'
import { DAY, dayOf, mine, ok, okList, Refusal, replaceOrAdd, state, subject, user, visitor, type Call } from './frame'
import { purchases } from './goods'
import { banner } from './pictureAddress'
import { part } from './world'

/**
 * Times are counted from `began`, so the popups are current whenever the world starts. `condition`
 * is passed on and not evaluated here.
 */
const storedPopups = part('popups', (began): PopupConfig[] => [
  {
    id: 1,
    cover: banner('wrapped-gift', ['首次上秤', '送50积分'], {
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

const monthlyNotices = part('monthlyNotices', () => [
  { id: 1, content: '这个月的减脂小课上新了：先从三件小事开始。', path: '/pages/micropage/micropage?id=12' },
])

/** Each notice reaches a person once in a month. */
const noticesTold = part('monthlyNoticesTold', (): { user_id: number; id: number; month: string }[] => [])

export const popups = subject()

popups.get('/api/popup/config/list', c => c.json(okList(popupsOf(c))))

popups.post('/api/popup/config/after/:id', c => {
  const { id: user_id } = user(c)
  const id = Number(c.req.param('id'))
  // Checked before storing, so no closing is kept for a popup that does not exist; an id that is
  // no number matches none either.
  if (!state(c, storedPopups).some(popup => popup.id === id)) throw new Refusal('没有找到这条记录')
  // Person and popup together are the key: closing again renews the time instead of adding a row.
  replaceOrAdd(state(c, closedPopups), { user_id, id, popup_time: Date.now() }, 'user_id', 'id')
  return c.json(okList(popupsOf(c)))
})

function popupsOf(c: Call) {
  const closed = mine(c, state(c, closedPopups))
  return state(c, storedPopups).map(popup => {
    const popup_time = closed.find(({ id }) => id === popup.id)?.popup_time
    // Closed popups stay in the list, marked with `is_popup` 1. For the others `popup_time` is
    // undefined and so missing from the JSON.
    return { ...popup, is_popup: popup_time ? 1 : 0, popup_time }
  })
}

popups.get('/api/month/fixed/popup', c => {
  const { id: user_id } = user(c)
  // The first seven characters are year and month, so a notice becomes new again when the month
  // changes.
  const month = dayOf(Date.now()).slice(0, 7)
  const told = state(c, noticesTold)
  const isTold = (id: number) => told.some(one => one.user_id === user_id && one.id === id && one.month === month)
  const list = state(c, monthlyNotices).filter(({ id }) => !isTold(id))
  // Asking already counts as being told: a second request in the same month gets an empty list.
  // `list` is complete before the first push, so these entries cannot affect it.
  for (const { id } of list) told.push({ user_id, id, month })
  return c.json(okList(list.map(({ content, path }) => ({ content, path }))))
})

popups.get('/api/dravik/fixed/popup', c =>
  c.json(ok({ is_open: 1, content: '走步机由厂家直发，大件送货上楼，请保持电话畅通。' })),
)

/** Whoever has bought nothing yet is shown what to begin with. */
popups.get('/api/popup/status', c => {
  // Without a visitor the comparison is false and the purchases are not looked at, so someone not
  // signed in is not taken for new.
  const isNew = visitor(c)?.level_id === 1 && !mine(c, state(c, purchases)).length
  return c.json(ok({ is_show: isNew ? 1 : 0 }))
})

/** Members of a higher level hear of new goods first. */
popups.get('/api/goods/popup/status', c => {
  // No visitor counts as level 0, and level 1 is not enough either.
  const is_show = (visitor(c)?.level_id ?? 0) > 1 ? 1 : 0
  return c.json(ok({ is_show, path: is_show ? '/shop/goods?id=53' : '' }))
})
