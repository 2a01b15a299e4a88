/*
 * Serves the questionnaires, keeps what people answer and shows it again. An answer may first be
 * saved as a draft; handing in the sheet checks it against the quiz's own questions, stores it and
 * removes the draft. Reading takes the person's latest sheet and joins each question with its
 * answer, for the person himself, his coach or whoever has the sheet's ticket. Sheets, drafts and
 * share counts are kept as parts of the server's state, while the quizzes themselves are a fixed
 * table.
 */
import { randomBytes } from 'node:crypto'
import type { AnswerDetail, AnswerSheet, EndPage, Question, ResultText, SheetEntry } from '../src/api/questionnaires'
import { profileOf } from './bodyProfile'
import {
  body,
  entries,
  ids,
  mine,
  nextId,
  ok,
  okList,
  paged,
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
import { storedGoods } from './goods'
import { people, type Person } from './people'
import { HEALTH_QUESTIONNAIRE, QUIZZES } from './content/questionTable'
import { storeOnce } from './storeOnce'
import { uploadedAddress, uploadedBy } from './uploads'
import { part } from './world'

interface StoredSheet {
  id: number
  /**
   * 0 when a guest handed it in.
   */
  user_id: number
  questionnaire_id: number
  entries: SheetEntry[]
  created_at: number
  /** Opens it to whoever brings it along. */
  ticket: string
}

/**
 * `latestSheet` takes the last match, so sheets have to stay in the order in which they were
 * stored.
 */
const sheets = part('answerSheets', (): StoredSheet[] => [])
/**
 * One draft at most for each person and quiz. Despite its name, `question_id` holds the id of a
 * questionnaire.
 */
const drafts = part('answerDrafts', (): { user_id: number; question_id: number; value: string }[] => [])
/** How often a quiz was opened from a share, and shared. */
const travels = part('quizTravels', (): { questionnaire_id: number; event: number; share_id: number }[] => [])

/**
 * Takes the id as a number or as text from a path or query. An unknown id ends the request with a
 * refusal, so callers can rely on getting a quiz.
 */
function quizNamed(id: unknown) {
  const quiz = QUIZZES.find(one => one.id === Number(id))
  if (!quiz) throw new Refusal('没有找到这份问卷')
  return quiz
}

const latestSheet = (c: Call, { id }: Person, questionnaire_id: number) =>
  state(c, sheets).findLast(sheet => sheet.user_id === id && sheet.questionnaire_id === questionnaire_id)

/** Whether somebody has answered the health questionnaire. */
export const hasAnswered = (c: Call, person: Person) => Boolean(latestSheet(c, person, HEALTH_QUESTIONNAIRE))

export const questionnaireSubject = subject()

questionnaireSubject.get('/api/scale/activity/user/status', c => {
  const person = user(c)
  const is_question = Number(hasAnswered(c, person))
  return c.json(ok({ is_perfect: profileOf(c, person) ? 1 : 0, is_question, is_answer: is_question }))
})

questionnaireSubject.get('/api/base/config/topic', c => c.json(ok({ question_id: HEALTH_QUESTIONNAIRE })))

questionnaireSubject.get('/api/questionnaires', c => {
  // Quizzes without a `sign` stay out of the list but can still be opened by their id.
  const quizzes = QUIZZES.flatMap(({ id, title, sign }) => (sign ? { id, title, cover: sign } : []))
  return c.json(okList(paged(c, quizzes)))
})

questionnaireSubject.get('/api/questionnaires/:id', c => {
  const { id, title, cover } = quizNamed(c.req.param('id'))
  return c.json(ok({ id, title, cover }))
})

questionnaireSubject.get('/api/questions/', c => c.json(okList(quizNamed(c.req.query('questionnaire_id')).questions)))

// The id in the path is the questionnaire's. Without a draft the value is empty, which is no
// error.
questionnaireSubject.get('/api/questions/draft/:id', c => {
  const draft = mine(c, state(c, drafts)).find(({ question_id }) => question_id === Number(c.req.param('id')))
  return c.json(ok({ value: draft?.value ?? '' }))
})

const LONGEST_DRAFT = 100_000

questionnaireSubject.post('/api/questions/draft', async c => {
  const { id: user_id } = user(c)
  const { question_id, value } = await body<{ question_id: number; value: string }>(c)
  // Reads one character more than is allowed, so that a draft of 100,001 characters or more is
  // noticed and refused below instead of being cut without a word.
  const draft = { user_id, question_id: quizNamed(question_id).id, value: text(value, LONGEST_DRAFT + 1) }
  if (draft.value.length > LONGEST_DRAFT) throw new Refusal('内容太长了，没有保存')
  replaceOrAdd(state(c, drafts), draft, 'user_id', 'question_id')
  return c.json(ok())
})

/** An answer as the sheet has it; photos only of the person himself. */
function entryOf(c: Call, question: Question, sent: Sent<SheetEntry>): SheetEntry {
  const { id, type } = question
  if (type === 7) {
    const uploads = ids(sent.upload_id)
    // A single photo that can't be found refuses the whole sheet, so none gets lost unnoticed.
    if (!uploads.every(upload => uploadedAddress(c, upload, 'body_photo'))) throw new Refusal('图片已失效，请重新上传')
    return { id, upload_id: uploads }
  }
  if (type === 6 || type === 13) return { id, content: text(sent.content, 300) }
  // Anything but a list counts as nothing chosen; whether that is acceptable is decided later, by
  // the check for missing answers.
  const chosen: unknown[] = Array.isArray(sent.option) ? sent.option : []
  if (type === 3) return { id, option: chosen.slice(0, 1).map(answer => text(answer, 1000)) }
  // Goes through the question's own options, so unknown ids and duplicates drop out and the order
  // is the question's: with options 1, 2 and 3, a sent `['3', 1, 9, 1]` becomes `[1, 3]`.
  return {
    id,
    option: (question.option ?? []).map(option => option.id).filter(option => chosen.map(Number).includes(option)),
  }
}

/**
 * An entry can exist and still be empty, for example when none of the chosen options belongs to
 * the question.
 */
const isAnswered = ({ content, option, upload_id }: SheetEntry) =>
  Boolean(content || option?.length || upload_id?.length)

questionnaireSubject.post('/api/sheets', async c => {
  const { questionnaire_id, question: sent } = await body<AnswerSheet>(c)
  const quiz = quizNamed(questionnaire_id)
  // A quiz is for guests, too: the login comes before its result.
  const user_id = quiz.id === HEALTH_QUESTIONNAIRE ? user(c).id : (visitor(c)?.id ?? 0)
  if (!Array.isArray(sent)) throw new Refusal('没有收到答案')
  // The quiz leads, not what was sent: answers to foreign questions are ignored, and of two
  // answers to one question the first counts.
  const answers = quiz.questions.flatMap(question => {
    const entry = entries<SheetEntry>(sent).find(one => Number(one.id) === question.id)
    return entry ? [entryOf(c, question, entry)] : []
  })
  // A required question that isn't shown at first can't be demanded, as the person may never have
  // seen it.
  const missing = quiz.questions.find(
    ({ id, is_must, is_show }) => is_must && is_show && !answers.some(entry => entry.id === id && isAnswered(entry)),
  )
  if (missing) throw new Refusal(`请回答：${missing.content}`)
  const all = state(c, sheets)
  const sheet = await storeOnce(c, all, () => ({
    id: nextId(all),
    user_id,
    questionnaire_id: quiz.id,
    entries: answers,
    created_at: Date.now(),
    ticket: randomBytes(12).toString('hex'),
  }))
  // Only after the sheet is stored does the draft go, so a refusal above leaves it for another
  // try.
  const kept = state(c, drafts)
  const draft = kept.findIndex(one => one.user_id === user_id && one.question_id === quiz.id)
  // Without the check, -1 would make `splice` remove the last draft of the list, which belongs to
  // somebody else.
  if (draft >= 0) kept.splice(draft, 1)
  return c.json(ok({ id: sheet.id }))
})

/** The answer in the form that its kind has on the page. */
function answerOf(c: Call, { type }: Question, { user_id }: StoredSheet, entry?: SheetEntry): Question['answer'] {
  if (type === 6 || type === 13) return entry?.content ?? ''
  if (type !== 7) return entry?.option ?? []
  // Wrapping and flattening accepts a single id as well as a list. Photos are looked up under the
  // sheet's owner, since the one who asks may be his coach; a photo that is gone is left out.
  return [entry?.upload_id ?? []].flat().flatMap(id => {
    const url = uploadedBy(c, user_id, id, 'body_photo')
    return url ? [{ upload_id: Number(id), url }] : []
  })
}

questionnaireSubject.get('/api/answer/detail/:id', c => {
  const asking = user(c)
  const quiz = quizNamed(c.req.param('id'))
  // A missing, zero or unreadable `user_id` means the person who asks.
  const wanted = Number(c.req.query('user_id')) || asking.id
  const person = state(c, people).find(({ id }) => id === wanted)
  const sheet = person && latestSheet(c, person, quiz.id)
  const isOwn = person === asking
  // The sheet has to exist before tickets are compared: otherwise a missing sheet and a missing
  // ticket would both be `undefined`, and so equal.
  const isShown = isOwn || person?.coach_id === asking.id || (sheet && sheet.ticket === c.req.query('ticket'))
  // An unknown person gets the same answer as a forbidden one, so ids can't be probed for
  // accounts.
  if (!person || !isShown) throw new Refusal('只能查看自己或学员的问卷', 'FORBIDDEN', 403)
  const data: AnswerDetail = {
    user_id: person.id,
    user_name: person.username,
    is_can_answer: Number(isOwn),
    ticket: sheet?.ticket,
  }
  // Without a sheet the list is empty, though the person is still named and told whether he may
  // answer.
  const list = sheet
    ? quiz.questions.map(question => ({
        ...question,
        answer: answerOf(
          c,
          question,
          sheet,
          sheet.entries.find(({ id }) => id === question.id),
        ),
      }))
    : []
  return c.json({ ...ok(data), list })
})

questionnaireSubject.post('/api/questionnaire/buried/point', async c => {
  const { questionnaire_id, event, share_id } = await body<Record<'questionnaire_id' | 'event' | 'share_id', number>>(c)
  const all = state(c, travels)
  all.push({
    questionnaire_id: quizNamed(questionnaire_id).id,
    event: Number(event) ? 1 : 0,
    share_id: Number(share_id) || 0,
  })
  // Keeps the latest 1000. With 1003 entries the three oldest go; with 400 the count is -600,
  // which `splice` treats as zero.
  all.splice(0, all.length - 1000)
  return c.json(ok())
})

questionnaireSubject.get('/api/end/page', c => {
  const { title, bands = [] } = quizNamed(c.req.query('questionnaire_id'))
  // Each band ends one point below the start of the next, and the last at 1000: starts of 0 and 60
  // give 0–59 and 60–1000. The bands must therefore be sorted by `from`.
  const list = bands.map(({ from, goods, ...texts }, place) => ({
    ...texts,
    start_score: from,
    end_score: (bands[place + 1]?.from ?? 1001) - 1,
    goods_info: goods.flatMap((id): ResultText['goods_info'] => {
      const found = state(c, storedGoods).find(one => one.id === id)
      // Goods that are no longer stored are skipped; those found need at least one `sku`, whose
      // first entry supplies price and picture.
      if (!found) return []
      const { name, sku } = found
      return [{ goods_id: id, goods_name: name, cost_price: sku[0]!.sale_price, goods_cover: sku[0]!.image }]
    }),
  }))
  const data: EndPage = {
    title,
    is_show_by_score: 1,
    content: '',
    introduced: '',
    goods_info: [],
  }
  return c.json({ ...ok(data), list })
})
