import { okList, paged, state, subject } from './frame'
import { part } from './world'

const storedNotices = part('notices', () => [
  { id: 3, title: '本周体脂营第12期开始报名，名额300位' },
  { id: 2, title: '食物库新增 320 种家常菜的营养数据' },
  { id: 1, title: '体脂秤固件更新：连接更快了' },
])

const shopMessages = part('shopMessages', () => [
  { id: 2, title: '全麦欧包补货到仓，下单当天发出' },
  { id: 1, title: '会员日：积分双倍' },
])

export const notices = subject()

notices.get('/api/query-message-swiper', c =>
  c.json(okList(state(c, storedNotices).map(({ title }) => ({ context: title })))),
)
notices.get('/api/shop/log/messages', c => c.json(okList(paged(c, state(c, shopMessages)))))
notices.get('/api/system/notices', c => c.json(okList(paged(c, state(c, storedNotices)))))
