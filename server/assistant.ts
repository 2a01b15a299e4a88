import { dayOf, ok, subject } from './frame'

const TIPS: Record<string, string[] | undefined> = {
  found_page: ['今天也来看看大家的减脂日常吧', '早餐吃够蛋白质，上午不容易饿'],
  healthy_page: ['早上空腹上秤最准哦', '体重会波动，看一周的趋势就好'],
  mall_page: ['轻食专区有新品', '把常买的放进购物车，补货更快'],
  foods_clock: ['先吃菜，再吃肉，最后吃主食'],
}

export const assistant = subject()

assistant.get('/api/query-companion-assistant-message', c => {
  const tips = TIPS[c.req.query('code') ?? ''] ?? []
  return c.json(ok({ text: tips[Number(dayOf(Date.now()).slice(8)) % tips.length] ?? '' }))
})
