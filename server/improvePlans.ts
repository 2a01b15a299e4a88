/*
 * Makes plans of daily tasks for a chosen target, shows them and lets their owner tick off the
 * days. A stored plan holds little more than its target, its first midnight and the days done;
 * titles, contents and the state of a day are worked out from these and the TARGETS table when
 * somebody asks. Plans and tasks travel by number, and the number of a task leads back to its plan
 * and day.
 */
import type { CurrentTask, ImprovePlan, ImproveTask, MadePlan } from '../src/api/improvePlans'
import { targetIn } from './assistant'
import {
  body,
  DAY,
  dayOf,
  mine,
  nextId,
  ok,
  okList,
  own,
  Refusal,
  startOfDay,
  state,
  subject,
  text,
  user,
  visitor,
  type Call,
} from './frame'
import { linkedGoods } from './goods'
import { PLAN_LENGTH, TARGETS } from './content/improvePlanTable'
import { refuseWhoMustNotLose } from './scale'
import { part } from './world'

interface StoredPlan {
  id: number
  user_id: number
  target: string
  /** The midnight of its first day. */
  start_at: number
  /** The days that were ticked off. */
  done: number[]
}

const improvePlans = part('improvePlans', (): StoredPlan[] => [])

/** A day's task is named by its plan and its day. */
const taskId = ({ id }: StoredPlan, day_num: number) => id * 100 + day_num

/**
 * Plans keep the name of their target, so a name that stored plans use must stay in TARGETS;
 * without it they can't be shown.
 */
const targetOf = ({ target }: StoredPlan) => TARGETS.find(({ name }) => name === target)!
/**
 * Place counts from 0 and starts over when the table ends: with 7 days in the table, place 9 shows
 * entry 2. The table of a target must not be empty.
 */
const dayOn = (plan: StoredPlan, place: number) => targetOf(plan).days[place % targetOf(plan).days.length]!
/**
 * Counts from 1: 36 hours after the first midnight is 1.5 days, rounded down to 1, so day 2.
 */
const today = ({ start_at }: StoredPlan) => Math.floor((Date.now() - start_at) / DAY) + 1

/**
 * 1 is done, 2 can be ticked off now, 3 is still to come.
 */
const statusOf = (plan: StoredPlan, day_num: number) => {
  if (plan.done.includes(day_num)) return 1
  // What was missed can still be made up for.
  return day_num <= today(plan) ? 2 : 3
}

const running = (c: Call) => mine(c, state(c, improvePlans)).filter(plan => today(plan) <= PLAN_LENGTH)

export const improvePlanSubject = subject()

improvePlanSubject.get('/api/ai/plan/target/list', c => c.json(okList(TARGETS.map(({ name }) => ({ name })))))

/** As long as somebody thinks about it. */
const THOUGHT = 5500

improvePlanSubject.post('/api/ai/workflows/chat/improve', async c => {
  const person = user(c)
  const { target, chat_id } = await body<{ target: string; chat_id: string }>(c)
  const wanted = text(target) || targetIn(c, text(chat_id))
  const found = TARGETS.find(({ name }) => name === wanted)
  // Refused before the wait, so nobody sits through it for a no.
  if (found?.isForLosing) refuseWhoMustNotLose(c, person)
  await new Promise(resolve => setTimeout(resolve, THOUGHT))
  if (!found) return c.json(ok<MadePlan>({ join_plan_id: 0, plan_id: 0, coze_plan_id: 0 }))
  // Looked up after the wait, with no await before the push. Of two calls at once, the second
  // finds the plan of the first and gets it as join_plan_id.
  const followed = running(c).find(plan => plan.target === found.name)
  if (followed) return c.json(ok<MadePlan>({ join_plan_id: followed.id, plan_id: 0, coze_plan_id: 0 }))
  const all = state(c, improvePlans)
  const id = nextId(all)
  all.push({ id, user_id: person.id, target: found.name, start_at: startOfDay(dayOf(Date.now())), done: [] })
  // The same id goes into one of two fields, depending on whether the wish came out of a chat. The
  // detail call accepts either.
  return c.json(ok<MadePlan>(chat_id ? { plan_id: 0, coze_plan_id: id } : { plan_id: id, coze_plan_id: 0 }))
})

improvePlanSubject.get('/api/ai/plan/detail', c => {
  const plan = own(c, state(c, improvePlans), c.req.query('plan_id') ?? c.req.query('coze_plan_id'))
  const { plan_name, introduction } = targetOf(plan)
  const data: ImprovePlan = {
    id: plan.id,
    plan_name,
    introduction,
    daily_tasks: Array.from({ length: PLAN_LENGTH }, (_, place) => ({
      id: taskId(plan, place + 1),
      day_num: place + 1,
      day: `第${place + 1}天`,
      title: dayOn(plan, place)[0],
      is_day: Number(place + 1 === today(plan)),
    })),
  }
  return c.json(ok(data))
})

improvePlanSubject.post('/api/ai/plan/cancel/:id', c => {
  const all = state(c, improvePlans)
  // Relies on own to return a row of this very array: with an index of -1, splice would remove the
  // last plan, whoever it belongs to.
  all.splice(all.indexOf(own(c, all)), 1)
  return c.json(ok())
})

function taskNamed(c: Call, id: unknown) {
  // Undoes taskId: 705 is plan 7, day 5. This holds as long as a plan has fewer than 100 days.
  const plan = own(c, state(c, improvePlans), String(Math.floor(Number(id) / 100)))
  const day_num = Number(id) % 100
  // Written as a negation so that NaN, which fails both comparisons, is refused as well.
  if (!(day_num >= 1 && day_num <= PLAN_LENGTH)) throw new Refusal('没有找到这个任务')
  return { plan, day_num }
}

improvePlanSubject.get('/api/ai/task/detail', c => {
  const { plan, day_num } = taskNamed(c, c.req.query('task_id'))
  const [title, content, goods_id] = dayOn(plan, day_num - 1)
  const data: ImproveTask = {
    plan_id: plan.id,
    plan_name: targetOf(plan).plan_name,
    day_num,
    title,
    content,
    status: statusOf(plan, day_num),
    goods_list: linkedGoods(c, [goods_id]),
  }
  return c.json(ok(data))
})

improvePlanSubject.post('/api/ai/task/clock', async c => {
  const { plan, day_num } = taskNamed(c, (await body<{ task_id: number }>(c)).task_id)
  // Lets through status 2 alone. A day that is done or still to come is refused, so done holds no
  // day twice.
  if (statusOf(plan, day_num) !== 2) throw new Refusal('现在不能打卡')
  plan.done.push(day_num)
  return c.json(ok())
})

improvePlanSubject.get('/api/ai/plan/current/list', c => {
  // The home asks for everybody.
  if (!visitor(c)) return c.json(okList([]))
  const list = running(c).map((plan): CurrentTask => {
    // Lies within the plan, because running has dropped those whose last day is over.
    const day_num = today(plan)
    return {
      task_id: taskId(plan, day_num),
      plan_name: targetOf(plan).plan_name,
      day_num,
      title: dayOn(plan, day_num - 1)[0],
      status: statusOf(plan, day_num),
    }
  })
  return c.json(okList(list))
})
