/*
 * Handles the requests around a fat-loss plan: checking the order behind it, creating, listing,
 * stopping and showing it, keeping its daily feelings and photos, and turning it into a story.
 * Handlers look up the stored plan, throw a Refusal when a rule isn't met, and leave status and
 * figures to planProgress. Plans, feelings and stories are lists taken from state and changed in
 * place. A plan has to be finished before its story can be made, and that story in turn opens the
 * shared report to everybody.
 */
import { randomBytes } from 'node:crypto'
import { labelsOf } from './community'
import {
  body,
  DAY,
  dayOf,
  nextId,
  ok,
  own,
  pagedRows,
  Refusal,
  startOfDay,
  state,
  subject,
  text,
  user,
  visitor,
  type Call,
} from './frame'
import { people, type Person } from './people'
import {
  isOpen,
  isUsed,
  openPlan,
  PLAN_GOODS,
  PLAN_TEXT,
  planDetail,
  planObstacle,
  planRow,
  plansOf,
  planState,
  STATES,
  stopPlan,
  unusedOrder,
} from './planProgress'
import { feelings, PLAN_DAYS, plans, type StoredPlan } from './plans'
import { ordersWith } from './orders'
import { personAskedFor } from './scale'
import { storeOnce } from './storeOnce'
import { asTold, storedStories } from './stories'
import { uploadedAddress } from './uploads'
import { part } from './world'

/** Orders that were picked up in a shop, by the number on their receipt. */
const receipts = part('planReceipts', () => [
  { order_sn: '20261201000000000001' },
  { order_sn: '20261201000000000002' },
])

const PLAN = '/api/scale/fat/reduction/plan'

export const planSubject = subject()

/** The number of an order that is good for a plan. */
function entitlement(c: Call, order_sn: string) {
  const isSold =
    state(c, receipts).some(receipt => receipt.order_sn === order_sn) ||
    ordersWith(c, user(c).id, PLAN_GOODS).some(order => order.order_sn === order_sn)
  if (!isSold) throw new Refusal('订单不存在或没有减脂方案商品')
  if (isUsed(c, order_sn)) throw new Refusal('这个订单已经创建过减脂方案')
  return order_sn
}

planSubject.get(`${PLAN}/check/order`, c => {
  entitlement(c, text(c.req.query('order_sn')))
  return c.json(ok())
})

planSubject.get(`${PLAN}/get/config/desc`, c => c.json(ok(PLAN_TEXT)))

planSubject.post(`${PLAN}/create`, async c => {
  const person = user(c)
  const { order_sn } = await body<{ order_sn: string }>(c)
  const all = state(c, plans)
  await storeOnce<StoredPlan>(c, all, () => {
    // This function has no await, so nothing else can run between the look for an open plan and
    // the return of the new one.
    const obstacle = planObstacle(c, person)
    if (obstacle === 'no_enough_weight') throw new Refusal('体重偏低，不适合减脂，请咨询医生')
    if (obstacle) throw new Refusal('请先完善身体信息，未成年人请咨询营养师')
    if (openPlan(c, person)) throw new Refusal('您已有一个减脂方案')
    // A number that was sent must pass entitlement. Without one, only the person's own orders are
    // searched, so the number of a shop receipt has to be sent.
    const order = order_sn ? entitlement(c, text(order_sn)) : unusedOrder(c, person)?.order_sn
    if (!order) throw new Refusal('请先购买减脂方案商品')
    // It begins at the next midnight.
    const start_at = startOfDay(dayOf(Date.now())) + DAY
    // The end is exclusive. With 20 days, a plan created on Monday afternoon begins on Tuesday at
    // 0:00, and end_at is the midnight right after its twentieth day.
    const end_at = start_at + PLAN_DAYS * DAY
    return { id: nextId(all), user_id: person.id, order_sn: order, start_at, end_at, photos: [], ticket: '' }
  })
  return c.json(ok())
})

planSubject.get(`${PLAN}/list`, c => {
  const person = personAskedFor(c)
  const status = c.req.query('status')
  // The status is still text here, so '0' counts as given and finds the plans that haven't begun.
  const found = plansOf(c, person)
    .filter(plan => !status || planState(c, person, plan) === Number(status))
    .sort((one, other) => other.start_at - one.start_at)
  const list = pagedRows(c, found, plan => planRow(c, person, plan))
  return c.json({ ...ok({ status: STATES.map((name, id) => ({ id, name })) }), list })
})

planSubject.get(`${PLAN}/stop`, c => {
  const plan = own(c, state(c, plans), c.req.query('id'))
  // Without this, stopping a finished plan would move its end_at and show it as stopped.
  if (!isOpen(c, user(c), plan)) throw new Refusal('方案已经结束')
  stopPlan(plan)
  return c.json(ok())
})

const ownerOf = (c: Call, { user_id }: StoredPlan): Person => state(c, people).find(({ id }) => id === user_id)!

const storyOf = (c: Call, { id }: StoredPlan) => state(c, storedStories).find(story => story.plan === id)

function detailOf(c: Call, plan: StoredPlan) {
  const detail = planDetail(c, ownerOf(c, plan), plan)
  detail.data.is_same_fat_article = storyOf(c, plan) ? 1 : 0
  return detail
}

/**
 * Finds anybody's plan, so each caller has to decide who may see it. An id that isn't a number
 * becomes NaN and matches none.
 */
function planNamed(c: Call) {
  const plan = state(c, plans).find(({ id }) => id === Number(c.req.param('id')))
  if (!plan) throw new Refusal('没有找到这个方案')
  return plan
}

planSubject.get(`${PLAN}/detail/:id`, c => {
  const asking = user(c)
  const plan = planNamed(c)
  const isOwn = plan.user_id === asking.id
  if (!isOwn && ownerOf(c, plan).coach_id !== asking.id) {
    throw new Refusal('只能查看自己或学员的方案', 'FORBIDDEN', 403)
  }
  const { data, list } = detailOf(c, plan)
  // Made at the owner's first look and stored with the plan, so later looks give the same ticket.
  // A coach gets the details without it.
  if (isOwn) data.ticket = plan.ticket ||= randomBytes(12).toString('hex')
  return c.json({ ...ok(data), list })
})

planSubject.get(`${PLAN}/share/detail/:id`, c => {
  const plan = planNamed(c)
  // Any one is enough: being owner or coach, knowing the ticket, or the plan having a story. The
  // -1 stands in for a visitor without an account, since undefined would match a missing coach_id.
  const isShown =
    [plan.user_id, ownerOf(c, plan).coach_id].includes(visitor(c)?.id ?? -1) ||
    (plan.ticket && plan.ticket === c.req.query('ticket')) ||
    storyOf(c, plan)
  if (!isShown) throw new Refusal('这份报告没有公开', 'FORBIDDEN', 403)
  const { data, list } = detailOf(c, plan)
  return c.json({ ...ok({ ...data, label: labelsOf(plan.user_id) }), list })
})

/** Long enough for a day's feeling. */
const LONGEST = 200

function written(content: unknown) {
  const feeling = text(content, LONGEST).trim()
  if (!feeling) throw new Refusal('请写点什么')
  return feeling
}

planSubject.post(`${PLAN}/today/feel`, async c => {
  const { content, fat_reduction_plan_id } = await body<{ content: string; fat_reduction_plan_id: number }>(c)
  const { id: plan_id, user_id } = own(c, state(c, plans), String(fat_reduction_plan_id))
  const all = state(c, feelings)
  const feeling = { user_id, plan_id, content: written(content), created_at: Date.now() }
  await storeOnce(c, all, () => ({ id: nextId(all), ...feeling }))
  return c.json(ok())
})

planSubject.put(`${PLAN}/today/feel/:id`, async c => {
  own(c, state(c, feelings)).content = written((await body<{ content: string }>(c)).content)
  return c.json(ok())
})

planSubject.delete(`${PLAN}/today/feel/:id`, c => {
  const all = state(c, feelings)
  // Needs own to return the very element of this list; for a copy indexOf would give -1, and
  // splice would remove the last feeling.
  all.splice(all.indexOf(own(c, all)), 1)
  return c.json(ok())
})

planSubject.post(`${PLAN}/upload/image`, async c => {
  const { img_use_type, image, id } = await body<{ img_use_type: number; image: number; id: number }>(c)
  const plan = own(c, state(c, plans), String(id))
  const url = uploadedAddress(c, image, 'feedback_img')
  // Use 1 goes to place 0 and use 2 to place 1, which planDetail reads as before and after. Any
  // other number gives -1 and is refused.
  const place = [1, 2].indexOf(Number(img_use_type))
  if (!url || place < 0) throw new Refusal('图片已失效，请重新上传')
  plan.photos[place] = { id: Number(image), url }
  return c.json(ok())
})

planSubject.post(`${PLAN}/same/fat/article`, async c => {
  const person = user(c)
  const plan = own(c, state(c, plans), String((await body<{ id: number }>(c)).id))
  if (STATES[planState(c, person, plan)] !== '已完成') throw new Refusal('方案完成后才能同步')
  if (storyOf(c, plan)) throw new Refusal('已经同步过了')
  const { data, list } = planDetail(c, person, plan)
  const reading = (record: typeof data.fat_reduction_before_weight_list) => (record ? asTold(record) : undefined)
  // Days come latest first and are turned round to read as a diary. Lines marked strong come from
  // the scale and are left out.
  const diary = list.scale_fat_reduction_plan_today_feel_list
    .toReversed()
    .flatMap(day => day.list.filter(({ strong }) => strong === 'false').map(({ content }) => content))
  const all = state(c, storedStories)
  // The title tells kilograms as jin with one decimal: 3.46 kg gives 69.2, rounded to 69, shown as
  // 6.9.
  all.push({
    id: nextId(all),
    user_id: person.id,
    title: `${PLAN_DAYS}天，瘦了${Math.round(data.fat_reduction_weight * 20) / 10}斤`,
    content: diary.join('\n').slice(0, 300) || '我完成了5+15减脂方案。',
    type: 2,
    plan: plan.id,
    before: reading(data.fat_reduction_before_weight_list),
    after: reading(data.fat_reduction_behind_weight_list),
    photos: plan.photos,
    topics: [],
    created_at: Date.now(),
    is_draft: false,
    likes: 0,
    shares: 0,
  })
  return c.json(ok())
})
