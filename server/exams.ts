/*
 * Draws, times and marks examination papers and collects the fee for the nutritionist's. A fee
 * record is made when a person of the highest level first needs one, and is settled from the
 * education fund alone or by a payment that the fund tops up. Drawing stores the question ids and
 * the time; handing in finds that paper again, marks it against the bank and keeps the result, so
 * a repeated hand-in gets the same answer. The check, draw and hand-in routes pass through
 * admit(), and a passed nutritionist's paper ends in appointCoach().
 */
import { randomInt } from 'node:crypto'
import type { ExamFee, ExamQuestion, ExamResult, ExamSheet } from '../src/api/exams'
import type { PayRequest } from '../src/api/payments'
import { appointCoach } from './coaches'
import { desk } from './desks'
import { FEE, TOPICS, type BankQuestion, type ExamTopic } from './content/examTable'
import {
  body,
  entries,
  ids,
  ok,
  pagedRows,
  Refusal,
  replaceOrAdd,
  state,
  subject,
  text,
  user,
  visitor,
  type Call,
  type Sent,
} from './frame'
import { balanceOf, KINDS, move } from './ledger'
import { pay, payable, payableFor, payableId, type Payable } from './payments'
import type { Person } from './people'
import { part } from './world'

// Examinations: a paper is drawn, answered and marked. The nutritionist's is for the highest level and costs a fee.

function topicNamed(id: unknown) {
  // The id comes from the address as text. Anything that is no number becomes NaN, which equals no
  // topic, and is refused like an unknown one.
  const topic = TOPICS.find(one => one.id === Number(id))
  if (!topic) throw new Refusal('没有找到这场考试')
  return topic
}

// The fee

const NUTRITIONIST = 2
const HIGHEST_LEVEL = 5

/**
 * One for each person, made by recordFor(). Here isPaid goes from false to true and is not taken
 * back.
 */
interface FeeRecord {
  id: number
  user_id: number
  isPaid: boolean
}

const fees = part('examFees', (): FeeRecord[] => [])

/**
 * Looks without adding a record, so that the route that shows the fee can ask for people of any
 * level.
 */
const feeOf = (c: Call, { id }: Person) => state(c, fees).find(({ user_id }) => user_id === id)

function recordFor(c: Call, person: Person) {
  if (person.level_id !== HIGHEST_LEVEL) throw new Refusal('您的等级无法参加考试，请升级为特约！')
  const known = feeOf(c, person)
  if (known) return known
  // Stored unpaid at once, since payments look the record up again by this id.
  const record = { id: payableId(c), user_id: person.id, isPaid: false }
  state(c, fees).push(record)
  return record
}

/** The education fund pays first. */
const owed = (c: Call, user_id: number) => Math.max(0, FEE - balanceOf(c, user_id, 'education'))

const SUBJECT = '营养师考试费'

/**
 * The amount due is worked out at each call, so it follows the fund: with a fee of 398_000, a fund
 * of 300_000 leaves 98_000 and one of 400_000 leaves 0.
 */
const asPayable = (c: Call, { id, user_id, isPaid }: FeeRecord): Payable => ({
  id,
  user_id,
  due: isPaid ? 0 : owed(c, user_id),
  valid_time: Infinity,
  subject: SUBJECT,
})

function settle(c: Call, record: FeeRecord, fromFund: number) {
  // The fund is charged before the record is marked: if move() throws, the fee stays unpaid.
  move(c, record.user_id, 'education', -fromFund, KINDS.exam)
  record.isPaid = true
}

payable('examFee', {
  find(c, id) {
    const record = state(c, fees).find(one => one.id === id)
    return record && asPayable(c, record)
  },
  // What the payment didn't bring comes from the fund. 98_000 paid of 398_000 takes 300_000 from
  // it, even if it has grown since.
  paid: (c, id, { amount }) =>
    settle(
      c,
      state(c, fees).find(one => one.id === id)!,
      FEE - amount,
    ),
})

/** What is still to be paid for the nutritionist's examination. */
export const examFee = (c: Call) => asPayable(c, recordFor(c, user(c)))

export const examSubject = subject()

examSubject.get('/api/coach/nutritionist/money', c => {
  // Somebody who isn't logged in may look too: he sees a fund of 0 and an unpaid fee.
  const person = visitor(c)
  return c.json(
    ok<ExamFee>({
      nutritionist_money: FEE,
      education: person ? balanceOf(c, person.id, 'education') : 0,
      nutritionist_exam: NUTRITIONIST,
      is_pay_activity: Number(Boolean(person && feeOf(c, person)?.isPaid)),
    }),
  )
})

examSubject.get('/api/coach/nutritionist/pay/method', c => {
  // This way takes the whole fee from the fund, not what owed() would leave open, so a fund that
  // falls short pays no part of it.
  const record = recordFor(c, user(c))
  // Whoever asks twice pays once.
  if (!record.isPaid) settle(c, record, FEE)
  return c.json(ok())
})

examSubject.post('/api/coach/nutritionist/pay/method', async c => {
  const form = await body<PayRequest & { amount: number }>(c)
  const fee = payableFor(c, 'examFee', recordFor(c, user(c)).id)
  // The fund may have changed since the app showed the amount. A missing amount becomes NaN,
  // differs from any sum due and is refused as well.
  if (Number(form.amount) !== fee.due) throw new Refusal('应付金额有变化，请返回后重新付款')
  return c.json(ok({ ...(await pay(c, 'examFee', fee, form)), nutritionist_exam: NUTRITIONIST }))
})

desk('educationFund', {
  title: '教育基金',
  jobs(c) {
    const person = visitor(c)
    if (person?.level_id !== HIGHEST_LEVEL) return []
    // Hides the imported state() within this function. Balances are in hundredths of a yuan:
    // 300_000 reads 3000.00.
    const state = `现有 ${(balanceOf(c, person.id, 'education') / 100).toFixed(2)} 元`
    return [{ id: person.id, name: person.username, state, actions: [['发放 1000 元', 'grant']] }]
  },
  // 100_000 hundredths are the 1000 yuan on the button; the id is the person's, as jobs() gave it.
  act: (c, id) => move(c, id, 'education', 100_000, '系统发放'),
})

// Papers

function admit(c: Call, topic: ExamTopic) {
  // Other topics skip the fee check altogether. For the nutritionist's, recordFor() refuses a
  // lower level first, so such a person isn't asked for money.
  const person = user(c)
  if (topic.id === NUTRITIONIST && !recordFor(c, person).isPaid) throw new Refusal('请先支付考试费')
  return person
}

/**
 * One per person and topic. It holds ids in the order drawn; texts and solutions are looked up in
 * the bank when it is marked.
 */
interface Paper {
  user_id: number
  topic_id: number
  questions: number[]
  drawn_at: number
  /** Once it is marked. */
  result?: ExamResult
}

const papers = part('examPapers', (): Paper[] => [], 2)

/**
 * The form in which a drawn paper leaves the server, without isRight and desc. Options are
 * numbered from 1, and answers come back with these numbers.
 */
const plain = ({ id, type, content, options }: BankQuestion): ExamQuestion => ({
  id,
  type,
  content,
  answer: options.map((option, place) => ({ id: place + 1, content: option.content })),
})

/**
 * Keeps the numbering of plain() and adds the solution, for the practice list and for marked
 * papers.
 */
const solved = (question: BankQuestion): ExamQuestion => ({
  ...plain(question),
  answer: question.options.map(({ content, isRight }, place) => ({
    id: place + 1,
    content,
    is_correct: Number(isRight),
  })),
  desc: question.desc,
})

/**
 * Draws without repeating: each pick is taken out of a copy. Asked for 5 out of 3 it gives all 3
 * in random order, and the caller's list stays whole.
 */
function drawn<T>(from: T[], count: number) {
  const rest = [...from]
  return Array.from({ length: Math.min(count, rest.length) }, () => rest.splice(randomInt(rest.length), 1)[0]!)
}

/**
 * Also the order of the paper: questions of type 1 come first, then 2, then 3.
 */
const TYPES = [1, 2, 3] as const
/** The practice page asks for one page only. */
const WHOLE_BANK = 100

examSubject.get('/api/agency/topics/questions/check/:id', c => {
  admit(c, topicNamed(c.req.param('id')))
  return c.json(ok())
})

examSubject.get('/api/agency/topics/questions/random/:id', c => {
  const topic = topicNamed(c.req.param('id'))
  const { id: user_id } = admit(c, topic)
  const questions = TYPES.flatMap(type =>
    drawn(
      topic.bank.filter(question => question.type === type),
      topic.paper[type],
    ),
  )
  const paper: Paper = { user_id, topic_id: topic.id, questions: questions.map(({ id }) => id), drawn_at: Date.now() }
  // A new draw replaces the earlier paper for this topic together with its result, and so starts a
  // new attempt with a new clock.
  replaceOrAdd(state(c, papers), paper, 'user_id', 'topic_id')
  return c.json({ ...ok({ answer_time: topic.answer_time }), list: questions.map(plain) })
})

examSubject.get('/api/agency/topics/questions/:id', c => {
  const { bank } = topicNamed(c.req.param('id'))
  return c.json({ ...ok(), list: pagedRows(c, bank, solved, WHOLE_BANK) })
})

examSubject.get('/api/agency/topics/:id', c => {
  const { title, content } = topicNamed(c.req.param('id'))
  return c.json(ok({ title, content }))
})

type SentAnswer = Sent<ExamSheet['topics'][number]>

/**
 * There are no half points. A question left unanswered arrives without sent and is marked like an
 * empty answer.
 */
function isRight({ type, options, words }: BankQuestion, sent?: SentAnswer) {
  if (type === 3) {
    // Only the written text is put in lower case, so the words in the bank have to be in lower
    // case to be found.
    const written = text(sent?.content, 2000).toLowerCase()
    // Each group needs one of its words: for [['a', 'b'], ['c']] the text 'b, c' is right, while
    // 'a, b' lacks the second group.
    return words.every(group => group.some(word => written.includes(word)))
  }
  const chosen = ids(sent?.answer)
  // Every option must agree, chosen or not. If 2 and 3 are right, [3, 2] passes, while [2] and [1,
  // 2, 3] fail.
  return options.every((option, place) => option.isRight === chosen.includes(place + 1))
}

/** The app hands in by itself when the time is up: that takes its time on a slow line, or a second try. */
const ON_THE_WAY = 2 * 60_000

examSubject.post('/api/agency/topics/:id', async c => {
  const topic = topicNamed(c.req.param('id'))
  const person = admit(c, topic)
  const paper = state(c, papers).find(one => one.user_id === person.id && one.topic_id === topic.id)
  if (!paper) throw new Refusal('没有找到你的试卷，请重新开始考试')
  // Who hands in again didn't hear the first answer.
  if (paper.result) return c.json({ ...ok(), ...paper.result })
  // Checked after the stored result, so a repeated hand-in is answered however late. A paper of
  // 600 seconds is taken until 720 seconds after its draw.
  if (Date.now() > paper.drawn_at + topic.answer_time * 1000 + ON_THE_WAY) {
    throw new Refusal('考试时间已过，请返回后重新考试')
  }
  const { topics } = await body<ExamSheet>(c)
  if (!Array.isArray(topics)) throw new Refusal('没有收到答案')
  const sent: SentAnswer[] = entries(topics)
  // Goes by the questions drawn, not by the answers sent: a missing answer counts as wrong, and
  // one to a question outside the paper is ignored.
  const list = paper.questions.flatMap((id): ExamQuestion[] => {
    const question = topic.bank.find(one => one.id === id)
    // A question that has left the bank since the draw drops out, and the score is reckoned over
    // the others.
    if (!question) return []
    // If a question is answered twice, the first answer counts.
    const answer = sent.find(one => Number(one.id) === id)
    return [
      {
        ...solved(question),
        user_content: question.type === 3 ? text(answer?.content, 2000) : '',
        is_correct: Number(isRight(question, answer)),
      },
    ]
  })
  const right = list.filter(({ is_correct }) => is_correct).length
  paper.result = {
    data: { score: Math.round((right / list.length) * 100), pass_mark: topic.pass_mark },
    list,
  }
  // The rounded score decides, and reaching the pass mark exactly is enough.
  if (topic.id === NUTRITIONIST && paper.result.data.score >= topic.pass_mark) appointCoach(c, person)
  return c.json({ ...ok(), ...paper.result })
})
