import type { PlanStatus } from '../src/api/scale'
import { ageOf, type Profile } from './bodyProfile'
import { DAY, dayOf, ok, okList, Refusal, startOfDay, state, subject, user, type Call } from './frame'
import { ZHOU, type Person } from './people'
import { part } from './world'

export const plans = part('plans', (began): { user_id: number; id: number; start_at: number; end_at: number }[] => {
  const start_at = startOfDay(dayOf(began)) - 5 * DAY
  return [{ user_id: ZHOU, id: 1, start_at, end_at: start_at + 20 * DAY }]
})

/** Pick-up orders that hold the goods which a plan needs. */
const planOrders = part('planOrders', () => [{ order_sn: '20261201000000000001', user_id: ZHOU }])

/** The plan that can be begun, and the goods that it needs. */
const OFFER = { scale_fat_reduction_plan_id: 1, good_id: 1 }

const OF_AGE = 18
const SMALLEST = 105

/** How far somebody is on the way to a plan. The order counts: the first that holds is the answer. */
export function planStatus(c: Call, person: Person, profile?: Profile): PlanStatus {
  const now = Date.now()
  const plan = state(c, plans).find(one => one.user_id === person.id && one.end_at > now)
  const hasGoods = state(c, planOrders).some(order => order.user_id === person.id)
  const steps: [status: string, holds: boolean][] = [
    ['no_height', !profile?.height],
    ['no_birthday', !profile?.birthday],
    ['exist_no_start_scale_fat_reduction_plan', Boolean(plan && plan.start_at > now)],
    ['no_enough_height', Number(profile?.height) < SMALLEST],
    ['no_enough_age', Number(ageOf(profile)) < OF_AGE],
    ['exist_doing_scale_fat_reduction_plan', Boolean(plan)],
    ['no_goods', !hasGoods],
  ]
  const status = steps.find(([, holds]) => holds)?.[0] ?? 'exist_goods'
  return { ...OFFER, ...(plan && { scale_fat_reduction_plan_id: plan.id }), status }
}

export const planSubject = subject()

planSubject.get('/api/scale/fat/reduction/plan/check/order', c => {
  user(c)
  const isKnown = state(c, planOrders).some(order => order.order_sn === c.req.query('order_sn'))
  if (!isKnown) throw new Refusal('订单不存在或没有减脂方案商品')
  return c.json(ok())
})

planSubject.get('/api/ai/plan/current/list', c => c.json(okList([])))
