import { body, ok, Refusal, state, subject, text, user } from './frame'
import { part } from './world'

/** Codes that were handed out for some goods. */
const codes = part('exchangeCodes', () => [{ code: 'MOLVI2026', goods_id: 46, used: false }])

export const exchangeCodes = subject()

exchangeCodes.post('/api/ex_change/ex_change', async c => {
  user(c)
  const wanted = await body<{ goods_id: number; code: string }>(c)
  const code = state(c, codes).find(one => one.code === text(wanted.code) && one.goods_id === Number(wanted.goods_id))
  if (!code) throw new Refusal('兑换码无效')
  if (code.used) throw new Refusal('兑换码已使用')
  return c.json(ok())
})
