import { randomBytes } from 'node:crypto'
import { streamSSE } from 'hono/streaming'
import type {
  AideStreamMessage,
  AssistantConfig,
  AssistantTalk,
  LabValueName,
  LinkedFilm,
  Turn,
} from '../src/api/assistant'
import { answerTo, type Answer } from './assistantAnswers'
import {
  body,
  DAY,
  dayOf,
  flag,
  mine,
  nextId,
  ok,
  okList,
  paged,
  Refusal,
  state,
  subject,
  text,
  user,
  visitor,
  type Call,
} from './frame'
import { linkedGoods } from './goods'
import { indicators, keepIndicators, LAB_REPORTS, readingOf } from './labReports'
import { people, XIAOMAN } from './people'
import { voiceConfig } from './speech'
import { SOON } from './storeOnce'
import { uploadedAddress, uploads } from './uploads'
import { wordsIn } from './voiceWords'
import { part } from './world'

const TIPS: Record<string, string[] | undefined> = {
  found_page: ['今天也来看看大家的减脂日常吧', '早餐吃够蛋白质，上午不容易饿'],
  healthy_page: ['早上空腹上秤最准哦', '体重会波动，看一周的趋势就好'],
  mall_page: ['轻食专区有新品', '常买的放进购物车，补货更快'],
  foods_clock: ['先吃菜，再吃肉，最后吃主食'],
}

export const assistant = subject()

assistant.get('/api/query-companion-assistant-message', c => {
  const tips = TIPS[c.req.query('code') ?? ''] ?? []
  return c.json(ok({ text: tips[Number(dayOf(Date.now()).slice(8)) % tips.length] ?? '' }))
})

const values = (texts: string[]) => texts.map(value => ({ value }))

assistant.get('/api/ai/dialogue/config', c => {
  const { username, coach_id } = user(c)
  const coach = state(c, people).find(({ id }) => id === coach_id)
  const data: AssistantConfig = {
    a_call_title: `${username}，你好`,
    a_call: '吃什么、怎么动、报告看不懂，都可以问我。你的体重和打卡我也看得到，答案会按你自己的数字来。',
    first_screen_question: values(['晚上饿了怎么办？', '我最近瘦了多少？', '我早上常吃油条，三餐怎么换？']),
    health_calculation_questions: values([
      '我每天该吃多少热量？',
      '我的BMI正常吗？',
      '多久能到目标体重？',
      '我每天该喝多少水？',
    ]),
    health_report_questions: [
      { id: 1, value: '生成改善方案' },
      { id: 2, value: '这些异常有什么影响？' },
      { id: 3, value: '多久复查一次？' },
    ],
    ...(coach && { user_coach: { id: coach.id, headimg: coach.headimg } }),
  }
  return c.json(ok(data))
})

interface StoredConversation extends AssistantTalk {
  user_id: number
  isCalculation: boolean
  /** The report that it is about. */
  report?: string
  turns: Turn[]
  /** When the line broke before the first word of its last answer; 0 once somebody has heard one. */
  unheard_at?: number
}

const conversations = part('assistantConversations', (began): StoredConversation[] => [
  {
    id: 1,
    user_id: XIAOMAN,
    conversation_id: 'c1',
    type: 1,
    content: '早餐吃什么不容易饿？',
    report_name: '',
    isCalculation: false,
    created_at: began - 3 * DAY,
    turns: [
      { is_user: 1, type: 1, content: '早餐吃什么不容易饿？' },
      {
        is_user: 0,
        type: 1,
        content:
          '**一份蛋白质加一份粗粮。**比如：\n\n- 水煮蛋 1 个，全麦面包 2 片，牛奶 1 杯\n- 无糖豆浆 1 杯，菜包子 1 个，鸡蛋 1 个',
      },
    ],
  },
])

/** What was said before in a conversation; one that has been deleted meanwhile begins anew. */
function conversationFor(c: Call, conversation_id: unknown, begun: Partial<StoredConversation>) {
  const known = mine(c, state(c, conversations)).find(one => one.conversation_id === conversation_id)
  if (known) return known
  const all = state(c, conversations)
  const conversation: StoredConversation = {
    id: nextId(all),
    user_id: user(c).id,
    conversation_id: randomBytes(8).toString('hex'),
    type: 1,
    content: '',
    report_name: '',
    isCalculation: false,
    created_at: Date.now(),
    turns: [],
    ...begun,
  }
  all.push(conversation)
  return conversation
}

/** The account's report that a photo shows, as the panel beside the phone says. */
const photographed = part('photographedReports', (): Record<number, string> => ({}))

const reportNamed = (wanted?: string) => LAB_REPORTS.find(({ id }) => id === wanted)
const reportShown = (c: Call) => reportNamed(state(c, photographed)[visitor(c)?.id ?? 0]) ?? LAB_REPORTS[0]!

/** What could be improved by the report that a turn of a conversation is about. */
export function targetIn(c: Call, chat_id: string) {
  const [id] = chat_id.split('-')
  return reportNamed(mine(c, state(c, conversations)).find(one => one.id === Number(id))?.report)?.target
}

const FILM: LinkedFilm = { video_id: 1, video_url: '/files/film/meal.webm' }

/** As somebody reads and thinks first, and then writes a few words at a time. */
const THOUGHT = 700
const PAUSE = 35
const PIECE = 9

assistant.post('/api/ai/workflows/chat', async c => {
  const person = user(c)
  const form = await body<Record<'content' | 'conversation_id' | 'is_count' | 'upload_id', unknown>>(c)
  let conversation: StoredConversation
  let answer: Answer
  let target = ''
  if (form.upload_id) {
    const path = uploadedAddress(c, form.upload_id, 'body_photo')
    if (!path) throw new Refusal('没有收到照片，请重新上传')
    const report = reportShown(c)
    const isReport = Boolean(report.target)
    conversation = conversationFor(c, undefined, {
      type: 2,
      report_name: isReport ? report.name : '没有认出报告的照片',
      ...(isReport && { report: report.id }),
    })
    conversation.turns.push({ is_user: 1, type: 2, content: '', path })
    answer = {
      text: isReport
        ? readingOf(report)
        : '**这张照片里没有看到化验单。**把报告铺平，四个角都拍进来，光线亮一点，再传一次。',
    }
    target = report.target
    if (isReport) keepIndicators(c, person.id, report)
  } else {
    const question = text(form.content, 500).trim()
    if (!question) throw new Refusal('请输入问题')
    const isCalculation = flag(form.is_count)
    // Asked again since no word of its answer came, a question stands in the history once. Who began a conversation
    // with it doesn't know that one's name.
    const unheard = mine(c, state(c, conversations)).find(
      ({ conversation_id, unheard_at = 0, turns }) =>
        Date.now() - unheard_at < SOON &&
        turns.at(-2)?.content === question &&
        (form.conversation_id ? conversation_id === form.conversation_id : turns.length === 2),
    )
    unheard?.turns.splice(-2)
    conversation = unheard ?? conversationFor(c, form.conversation_id, { content: question, isCalculation })
    conversation.isCalculation ||= isCalculation
    const earlier = conversation.turns.flatMap(({ is_user, content }) => (is_user && content ? [content] : []))
    conversation.turns.push({ is_user: 1, type: 1, content: question })
    answer = answerTo({ c, person, question, earlier, report: reportNamed(conversation.report) })
  }
  const goods = linkedGoods(c, answer.goods)
  const films = answer.hasFilm ? [FILM] : []
  // Whoever goes away meanwhile finds the whole answer in the history.
  conversation.turns.push({ is_user: 0, type: 1, content: answer.text, video_list: films, goods_list: goods })
  conversation.unheard_at = 0
  const ids = {
    conversation_id: conversation.conversation_id,
    chat_id: `${conversation.id}-${conversation.turns.length}`,
  }

  return streamSSE(c, async stream => {
    const say = (message: AideStreamMessage) => stream.writeSSE({ data: JSON.stringify(message) })
    await stream.sleep(THOUGHT)
    if (stream.aborted) conversation.unheard_at = Date.now()
    const letters = [...answer.text]
    for (let from = 0; from < letters.length && !stream.aborted; from += PIECE) {
      await say({ type: 'answer', content: letters.slice(from, from + PIECE).join(''), ...ids })
      await stream.sleep(PAUSE)
    }
    if (goods.length) await say({ type: 'goods', goods_data: JSON.stringify(goods) })
    if (films.length) await say({ type: 'video', video_data: JSON.stringify(films) })
    if (target) await say({ type: 'target', goods_data: JSON.stringify({ report_target: target }) })
    await say({ status: 'completed' })
  })
})

const KINDS: Record<string, (conversation: StoredConversation) => boolean> = {
  2: ({ type }) => type === 2,
  3: ({ isCalculation }) => isCalculation,
}

assistant.get('/api/ai/dialogue/history', c => {
  const isWanted = KINDS[c.req.query('cate') ?? ''] ?? (() => true)
  const list = mine(c, state(c, conversations))
    .filter(isWanted)
    .toReversed()
    .map(({ id, conversation_id, type, content, report_name, created_at }): AssistantTalk => ({
      id,
      conversation_id,
      type,
      content,
      report_name,
      created_at,
    }))
  return c.json(okList(paged(c, list, 15)))
})

function conversationNamed(c: Call, conversation_id: unknown) {
  const found = mine(c, state(c, conversations)).find(one => one.conversation_id === conversation_id)
  if (!found) throw new Refusal('没有找到这段对话')
  return found
}

assistant.get('/api/ai/dialogue/detail', c => {
  const { turns } = conversationNamed(c, c.req.query('conversation_id'))
  // The app shows the first page alone.
  return c.json(okList(paged(c, turns, Math.max(1, turns.length))))
})

assistant.post('/api/ai/dialogue/delete', async c => {
  const { conversation_id } = await body<{ conversation_id: string }>(c)
  const all = state(c, conversations)
  all.splice(all.indexOf(conversationNamed(c, conversation_id)), 1)
  return c.json(ok())
})

const FIELDS: Record<string, LabValueName[] | undefined> = {
  1: ['systolic_pressure', 'diastolic_pressure'],
  2: ['blood_sugar'],
  3: ['uric_acid'],
  4: ['blood_fat'],
}
/** 1 are the latest ones, however old. */
const SPANS: Record<string, number | undefined> = { 2: 30 * DAY, 3: 365 * DAY }
const LATEST = 7

assistant.get('/api/ai/report/index/list', c => {
  const fields = FIELDS[c.req.query('cate') ?? ''] ?? FIELDS[1]!
  const span = SPANS[c.req.query('type') ?? '']
  const rows = mine(c, state(c, indicators)).filter(row => fields.some(field => row[field]))
  const shown = span ? rows.filter(({ created_at }) => created_at > Date.now() - span) : rows.slice(-LATEST)
  return c.json(
    okList(
      shown.map(row => ({
        created_at: row.created_at,
        ...Object.fromEntries(fields.map(field => [field, row[field] ?? ''])),
      })),
    ),
  )
})

assistant.get('/api/ai/voice/config', c => {
  user(c)
  return c.json(ok(voiceConfig))
})

assistant.post('/api/ai/voice/recognition', async c => {
  const { upload_id } = await body<{ upload_id: number }>(c)
  if (!uploadedAddress(c, upload_id, 'chat_voice')) throw new Refusal('没有收到录音，请再说一次')
  const { name } = state(c, uploads).find(({ id }) => id === Number(upload_id))!
  const content = wordsIn(c.var.world.readUpload(name))
  return c.json(ok({ is_success: Boolean(content), content: content || '没有听清，请再说一次' }))
})

/** What photos of a report can show, and what the person's next one does. */
assistant.get('/simulator/reports', c => {
  c.set('token', c.req.query('token') ?? '')
  return c.json(ok({ reports: LAB_REPORTS.map(({ id, name }) => ({ id, name })), shown: reportShown(c).id }))
})

assistant.post('/simulator/reports', async c => {
  const { token, report } = await body<{ token: string; report: string }>(c)
  c.set('token', text(token))
  state(c, photographed)[user(c).id] = text(report)
  return c.json(ok())
})
