import type { ExamAnswer, ExamQuestion } from '@/api/exams'

export const SINGLE = 1
export const SEVERAL = 2
export const WRITTEN = 3

export const TYPE_NAMES: Record<number, string> = { [SINGLE]: '单选', [SEVERAL]: '多选', [WRITTEN]: '问答题' }

/** A question as pages keep it while somebody reads or answers it. */
export interface QuestionItem {
  id: number
  title: string
  type: number
  opts: { value: number; label: string }[]
  /** The chosen options, as texts. */
  val: string[]
  /** What was written. */
  content: string
  /** Where the right options stand, from 0, and why they are right. */
  answer: { val: number[]; info: string }
  /** -1 not marked, 0 wrong, 1 right. */
  istrue: number
}

const rightOnes = ({ answer }: ExamQuestion) => answer.flatMap(({ is_correct }, place) => (is_correct ? place : []))

const optionsOf = ({ answer }: ExamQuestion) => answer.map(({ id, content }) => ({ value: id, label: content }))

const unanswered = ({ id, type, content }: ExamQuestion): QuestionItem => ({
  id,
  title: content,
  type,
  opts: [],
  val: [],
  content: '',
  answer: { val: [], info: '' },
  istrue: -1,
})

/** Asks. */
export const toAnswer = (question: ExamQuestion): QuestionItem => ({
  ...unanswered(question),
  opts: optionsOf(question),
})

/** Shows what is right. */
export const toPractise = (question: ExamQuestion): QuestionItem => ({
  ...toAnswer(question),
  val: rightOnes(question).map(place => String(question.answer[place]!.id)),
  answer: { val: rightOnes(question), info: question.desc ?? '' },
})

/** Says whether the answer was right, and what would have been. */
export const marked = (question: ExamQuestion): QuestionItem => ({
  ...unanswered(question),
  content: question.user_content ?? '',
  answer: { val: rightOnes(question), info: question.desc ?? '' },
  istrue: Number(question.is_correct),
})

const DIGITS = ['', '一', '二', '三', '四', '五', '六', '七', '八', '九']

/** From 1 to 100; beyond that there is no word. */
export function chineseNumeral(number: number) {
  if (number === 100) return '一百'
  if (number > 100) return ''
  const tens = Math.floor(number / 10)
  return `${tens > 1 ? DIGITS[tens] : ''}${tens ? '十' : ''}${DIGITS[number % 10]}`
}

export const letterOf = (place: number) => String.fromCharCode(65 + place)

/** What keeps a paper from being handed in by hand. */
export function paperObstacle(items: QuestionItem[]) {
  for (const [place, { type, val, content }] of items.entries()) {
    if (type === WRITTEN && !content) return `第${place + 1}道题未输入答案！`
    if (type !== WRITTEN && !val.length) return `第${place + 1}道题未选择答案！`
    if (type === SEVERAL && val.length < 2) return `第${place + 1}是多选题,请至少选择2个答案！`
  }
  return ''
}

/** As the server reads them; a choice without an answer is left out. */
export const answersOf = (items: QuestionItem[]) =>
  items.flatMap(({ id, type, val, content }): ExamAnswer[] => {
    if (type === WRITTEN) return [{ id, answer: [0], content }]
    return val.length ? [{ id, answer: val, content: '' }] : []
  })
