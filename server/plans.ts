import { DAY, dayOf, HOUR, startOfDay, state, type Call } from './frame'
import { XIAOMAN, ZHOU, type Person } from './people'
import { portrait } from './scenes'
import { part } from './world'

/** A picture as forms name it and as it is seen. */
export interface PlanPhoto {
  id: number | string
  url: string
}

export interface StoredPlan {
  id: number
  user_id: number
  /** The order that it was bought with; it is good for one plan. */
  order_sn: string
  start_at: number
  /** What begins on its last day's midnight is no longer part of it; a plan that was stopped ends there and then. */
  end_at: number
  is_stopped?: boolean
  photos: [before?: PlanPhoto, after?: PlanPhoto]
  /** Opens its report to whoever brings it along. */
  ticket: string
}

export const PLAN_DAYS = 20

const photosOf = (face: string, breadths: number[]): StoredPlan['photos'] => {
  const [before, after] = breadths.map((breadth, place) => {
    const url = portrait(face, place ? 'park' : 'room', breadth, place ? 6 : 1, place > 0)
    return { id: url, url }
  })
  return [before, after]
}

export const plans = part(
  'plans',
  (began): StoredPlan[] => {
    const today = startOfDay(dayOf(began))
    const plan = (id: number, user_id: number, daysAgo: number, more: Partial<StoredPlan> = {}): StoredPlan => ({
      id,
      user_id,
      order_sn: `2026110100000000000${id}`,
      start_at: today - daysAgo * DAY,
      end_at: today - (daysAgo - PLAN_DAYS) * DAY,
      photos: [],
      ticket: '',
      ...more,
    })
    return [
      plan(1, ZHOU, 5, { photos: photosOf('man-light', [62]) }),
      plan(2, XIAOMAN, 32, { photos: photosOf('woman-light', [48, 30]) }),
      plan(3, XIAOMAN, 11, { end_at: today - 9 * DAY, is_stopped: true }),
    ]
  },
  2,
)

/** The plan that somebody follows at a moment. */
export const planOn = (c: Call, { id }: Person, moment: number) =>
  state(c, plans).find(({ user_id, start_at, end_at }) => user_id === id && start_at <= moment && end_at > moment)

export interface Feeling {
  id: number
  user_id: number
  plan_id: number
  content: string
  created_at: number
}

export const feelings = part('planFeelings', (began): Feeling[] => {
  const evening = startOfDay(dayOf(began)) - 3 * HOUR
  const written: [user_id: number, plan_id: number, daysAgo: number, content: string][] = [
    [XIAOMAN, 2, 32, '第一天，把家里的零食都送给同事了。'],
    [XIAOMAN, 2, 27, '五天调整期结束，下午不再犯困，晚上也不饿。'],
    [XIAOMAN, 2, 20, '停了两天没掉秤，有点急。教练说是正常的，继续。'],
    [XIAOMAN, 2, 13, '最后一天！去年的牛仔裤又能穿了。'],
    [ZHOU, 1, 4, '早起快走40分钟，比想象中轻松。'],
    [ZHOU, 1, 2, '应酬没喝酒，给自己点个赞。'],
  ]
  return written.map(([user_id, plan_id, daysAgo, content], place) => ({
    id: place + 1,
    user_id,
    plan_id,
    content,
    created_at: evening - (daysAgo - 1) * DAY,
  }))
})
