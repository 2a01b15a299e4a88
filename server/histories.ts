/*
 * Builds two message histories and serves them from the newest back, up to 15 at a time. Companion
 * messages aren't stored: they are written again for each request from the person's weigh-ins and
 * finished plans, so their ids have to come out the same each time or paging would lose its place.
 * Business messages are a stored list, filtered by the person's level. Both also feed the news,
 * shortened by asNews.
 */
import type { AssistantMessage } from '../src/api/messages'
import { DAY, dayOf, HOUR, okList, state, subject, user, type Call } from './frame'
import type { Person } from './people'
import { avatar } from './pictureAddress'
import { finishedAt, plansOf } from './planProgress'
import { PLAN_DAYS } from './plans'
import { newsOf } from './readMarks'
import { recordsOf, type StoredRecord } from './scale'
import { BUSINESS_TIPS } from './content/businessTips'
import { part } from './world'

// What the companion assistant and the business experience have written to somebody, the newest first.

const COMPANION_FACE = avatar('robot', 'mint')
const BUSINESS_FACE = avatar('briefcase', 'sky')

/**
 * A kilogram is two jin. Rounded to a tenth, 63.2 kg gives 126.4, and a difference of 0.02 kg
 * gives 0, which wordsAbout treats as no change.
 */
const jin = (kg: number) => Number((kg * 2).toFixed(1))

const PRAISE = ['继续保持', '吃对了就是这样', '稳稳的']

/** What a weigh-in says beside the one before it. */
function wordsAbout({ id, weight, created_at }: StoredRecord, before?: StoredRecord) {
  const now = `${jin(Number(weight))}斤`
  if (!before) return `第一次上秤：${now}。从今天起，我陪你看着它慢慢变化`
  const day = dayOf(created_at) === dayOf(before.created_at + DAY) ? '前一天' : '上次'
  const lost = jin(Number(before.weight) - Number(weight))
  // The record's id picks the praise, so a weigh-in keeps its words however often it is asked for.
  if (lost > 0) return `这次${now}，比${day}轻了${lost}斤，${PRAISE[id % PRAISE.length]}`
  if (lost < 0) return `这次${now}，比${day}重了${-lost}斤。多半是水分，看一周的趋势就好`
  return `这次${now}，和${day}一样稳`
}

const STEP = 5

/** A message for each weigh-in, and one more, that stands out, for every five jin that are gone for the first time. */
function aboutWeighIns(c: Call, person: Person): AssistantMessage[] {
  const weighed = recordsOf(c, person)
  let steps = 0
  return weighed.flatMap((record, place) => {
    const message = { type: 1, send_at: record.created_at, from_user_headimg: COMPANION_FACE }
    // Weigh-ins have even ids and milestones odd ones, so they can't meet: record 7 gives 14 and
    // 15.
    const words = { ...message, id: record.id * 2, text: wordsAbout(record, weighed[place - 1]) }
    // Counts whole steps since the first weigh-in, so the records have to come oldest first. From
    // 80 kg to 74.9 kg are 10.2 jin, which makes 2. steps keeps the highest count so far: weight
    // that returns and goes again brings no second message, and a jump over two steps brings just
    // one.
    const gone = Math.floor(jin(Number(weighed[0]!.weight) - Number(record.weight)) / STEP)
    if (gone <= steps) return words
    steps = gone
    const text = `已经减掉${gone * STEP}斤了，每一斤都是你自己减下来的`
    return [words, { ...message, id: record.id * 2 + 1, text, is_scale_activity: 1 }]
  })
}

const PLAN_DONE = `${PLAN_DAYS}天的减脂方案完成了，辛苦啦！在“我的”里打开“减脂方案”，就能生成你的健康报告`

function aboutPlans(c: Call, person: Person): AssistantMessage[] {
  return plansOf(c, person).flatMap(plan => {
    const send_at = finishedAt(c, person, plan)
    // Weigh-ins have the ids above 0.
    return send_at ? { id: -plan.id, type: 1, send_at, from_user_headimg: COMPANION_FACE, text: PLAN_DONE } : []
  })
}

/** Of the same moment the last comes first: a milestone stands above its weigh-in. */
const companionMessages = (c: Call, person: Person) =>
  [...aboutWeighIns(c, person), ...aboutPlans(c, person)].sort((one, other) => one.send_at - other.send_at).reverse()

const tips = part('businessTips', (began): AssistantMessage[] =>
  BUSINESS_TIPS.map(({ hoursAgo, ...tip }, place) => ({
    ...tip,
    id: BUSINESS_TIPS.length - place,
    send_at: began - hoursAgo * HOUR,
    from_user_headimg: BUSINESS_FACE,
  })),
)

const DEALER = 4

/** Contracts and invoices concern only those who have some. */
const businessMessages = (c: Call, { level_id }: Person) =>
  state(c, tips).filter(({ is_jump }) => !is_jump || level_id >= DEALER)

const asNews = ({ id, send_at, type, text = '' }: AssistantMessage) => ({
  key: id,
  at: send_at,
  text: type === 1 ? text : type === 2 ? '[图片]' : '[视频]',
})

export const companionNews = newsOf('companion', (c, person) => companionMessages(c, person).map(asNews))
export const businessNews = newsOf('business', (c, person) => businessMessages(c, person).map(asNews))

const AT_ONCE = 15

const older = (c: Call, all: AssistantMessage[]) => {
  const last = c.req.query('last_id')
  // An id that isn't found gives -1 + 1 = 0, the same start as no last_id at all. The next line
  // tells the two apart and answers the unknown id with an empty list instead of the first page
  // again.
  const from = last ? all.findIndex(({ id }) => id === Number(last)) + 1 : 0
  return okList(last && !from ? [] : all.slice(from, from + AT_ONCE))
}

export const histories = subject()

histories.get('/api/query-companion-assistant-history-message', c => {
  const person = user(c)
  companionNews.read(c, person)
  return c.json(older(c, companionMessages(c, person)))
})

histories.get('/api/query-business-experience-history-message', c => {
  const person = user(c)
  businessNews.read(c, person)
  return c.json(older(c, businessMessages(c, person)))
})
