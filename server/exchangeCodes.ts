import { body, ok, Refusal, state, subject, text, user, type Call } from './frame'
import { part } from './world'

/** Codes that were handed out for some goods. */
export const codes = part('exchangeCodes', () => [{ code: 'MOLVI2026', goods_id: 46, used: false }])

export const exchangeCodes = subject()

/** A code that still serves for these goods. */
export function codeFor(c: Call, wanted: unknown, goods_id: number) {
  const code = state(c, codes).find(one => one.code === text(wanted) && one.goods_id === goods_id)
  if (!code) throw new Refusal('兑换码无效')
  if (code.used) throw new Refusal('兑换码已使用')
  return code
}

exchangeCodes.post('/api/ex_change/ex_change', async c => {
  user(c)
  const wanted = await body<{ goods_id: number; code: string }>(c)
  codeFor(c, wanted.code, Number(wanted.goods_id))
  return c.json(ok())
})
