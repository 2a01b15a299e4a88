import type { SystemNotice } from '../src/api/messages'
import { DAY, HOUR, ok, okList, paged, Refusal, state, subject, visitor, type Call } from './frame'
import { XIAOMAN, type Person } from './people'
import { picture } from './pictureAddress'
import { part } from './world'

interface StoredNotice {
  id: number
  title: string
  created_at: number
  content: string
}

/** The newest first. */
const storedNotices = part(
  'notices',
  (began): StoredNotice[] => [
    {
      id: 4,
      title: '元旦三天客服照常在线，订单照常发货',
      created_at: began - HOUR,
      content: `<p>元旦放假的三天里，我们都在：</p>
        <table>
          <tr><th>服务</th><th>时间</th></tr>
          <tr><td>在线客服</td><td>9:00 到 21:00</td></tr>
          <tr><td>督导答疑</td><td>9:00 到 21:00</td></tr>
          <tr><td>发货</td><td>每天 16:00 前的订单当天发出</td></tr>
        </table>
        <p>假期聚餐多，记住三句话就不怕：<b>先吃菜，再吃肉，最后吃主食</b>。第二天照常上秤，数字涨一点多半是水分。</p>`,
    },
    {
      id: 3,
      title: '本周体脂营第12期开始报名，名额300位',
      created_at: began - 5 * DAY,
      content: `<img src="${picture('beating-heart', 'rose', [700, 320])}" alt="" width="700" height="320">
        <p>21 天，每天三件事：上秤、记三餐、动一动。小组里有督导每晚点评。</p>
        <ul><li>报名后先填一份健康问卷</li><li>孕期、哺乳期和未满 18 岁的朋友请不要报名</li></ul>`,
    },
    {
      id: 2,
      title: '食物库新增 320 种家常菜的营养数据',
      created_at: began - 11 * DAY,
      content: '<p>番茄炒蛋、地三鲜、清蒸鲈鱼……常做的家常菜现在都能直接搜到，按份或按克记都可以。</p>',
    },
    {
      id: 1,
      title: '体脂秤固件更新：连接更快了',
      created_at: began - 19 * DAY,
      content: '<p>下次上秤时会自动更新，大约一分钟。更新时请不要取出电池。</p>',
    },
  ],
  2,
)

/** Which notices somebody has read, by his id. */
const readNotices = part('readNotices', (): Record<number, number[] | undefined> => ({ [XIAOMAN]: [1, 2, 3] }))

/** What was told before somebody came is no news for him. */
const isRead = (c: Call, notice: StoredNotice, person?: Person) =>
  Boolean(person && (notice.created_at < person.created_at || state(c, readNotices)[person.id]?.includes(notice.id)))

function markRead(c: Call, person: Person, ids: number[]) {
  const read = state(c, readNotices)
  read[person.id] = [...new Set([...(read[person.id] ?? []), ...ids])]
}

export const noticeNews = {
  of: (c: Call, person: Person) =>
    state(c, storedNotices).map(notice => ({
      at: notice.created_at,
      text: notice.title,
      isRead: isRead(c, notice, person),
    })),
  read: (c: Call, person: Person) =>
    markRead(
      c,
      person,
      state(c, storedNotices).map(({ id }) => id),
    ),
}

const tickerOfTheShop = part('shopMessages', () => [
  { id: 2, title: '全麦欧包补货到仓，下单当天发出' },
  { id: 1, title: '新人礼：首次上秤送50积分' },
])

export const notices = subject()

notices.get('/api/query-message-swiper', c =>
  c.json(okList(state(c, storedNotices).map(({ title }) => ({ context: title })))),
)
notices.get('/api/shop/log/messages', c => c.json(okList(paged(c, state(c, tickerOfTheShop)))))

notices.get('/api/system/notices', c => {
  const reader = visitor(c)
  const list = state(c, storedNotices).map((notice): SystemNotice => ({
    id: notice.id,
    title: notice.title,
    created_at: notice.created_at,
    is_read: Number(isRead(c, notice, reader)),
  }))
  return c.json(okList(paged(c, list)))
})

notices.get('/api/system/notices/:id', c => {
  const notice = state(c, storedNotices).find(({ id }) => id === Number(c.req.param('id')))
  if (!notice) throw new Refusal('没有找到这条公告')
  const reader = visitor(c)
  if (reader) markRead(c, reader, [notice.id])
  return c.json(ok({ ...notice, is_read: 1 }))
})
