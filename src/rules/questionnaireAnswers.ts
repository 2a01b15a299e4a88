import type { Question, QuestionOption, SheetEntry } from '@/api/questionnaires'
import { BIRTHDAY, KIND, WEIGHT } from './questionnaires'

export const HEIGHT = 6

/** What somebody has answered so far; what doesn't belong to the question's kind stays as it is. */
export interface QuizAnswer {
  /** The chosen options; of one choice at most one. */
  options: number[]
  text: string
  /** On the ruler. */
  value: number
  /** Year, month and day as the wheels say them. */
  day: string[]
  photo?: { upload_id: number; url: string }
}

const ABOUT = [BIRTHDAY, HEIGHT, WEIGHT]

export const emptyAnswer = ({ info_type }: Question): QuizAnswer => ({
  options: [],
  text: '',
  value: info_type === WEIGHT ? 50 : 160,
  day: ['1990', '01', '01'],
})

/** What was answered earlier, as far as the question still offers it. */
export function answerTo(question: Question, earlier: Record<number, QuizAnswer>): QuizAnswer {
  const answer = earlier[question.id] ?? emptyAnswer(question)
  return { ...answer, options: answer.options.filter(chosen => question.option?.some(({ id }) => id === chosen)) }
}

export const isOnRuler = ({ type, info_type }: Question) =>
  type === KIND.about && (info_type === HEIGHT || info_type === WEIGHT)

export const isTyped = ({ type, info_type }: Question) => type === KIND.about && !ABOUT.includes(info_type ?? 0)

const isChoice = ({ type }: Question) => type !== KIND.about && type !== KIND.photos

/** The options after a tap on one of them: a second tap takes it back, unless something has to stay chosen. */
export function chosenOptions({ type }: Question, options: number[], { id, is_must }: QuestionOption) {
  const isOne = type !== KIND.several
  if (!options.includes(id)) return isOne ? [id] : [...options, id]
  return isOne && is_must ? options : options.filter(one => one !== id)
}

/** What keeps somebody from the next question. */
export function quizObstacle(question: Question, { options, text }: QuizAnswer) {
  if (!question.is_must) return ''
  if (isTyped(question) && !text.trim()) return '请输入'
  return isChoice(question) && !options.length ? '请选择' : ''
}

function contentOf({ info_type }: Question, { text, value, day }: QuizAnswer) {
  const [year, month, date] = day.map(Number)
  if (info_type === BIRTHDAY) return `${year}年${month}月${date}日`
  if (info_type === HEIGHT) return `${value}cm`
  return info_type === WEIGHT ? `${value}kg` : text.trim()
}

/** What is sent of a question; without an answer its id alone. */
export function quizEntry(question: Question, answer: QuizAnswer): SheetEntry {
  const { id, type } = question
  if (type === KIND.photos) return answer.photo ? { id, upload_id: [answer.photo.upload_id] } : { id }
  if (type === KIND.about) {
    const content = contentOf(question, answer)
    return content ? { id, content } : { id }
  }
  return answer.options.length ? { id, option: answer.options } : { id }
}

/** The points of the chosen options; a question about the person has its own. */
export const totalScore = (answered: [question: Question, answer: QuizAnswer][]) =>
  answered.reduce((total, [{ type, score, option = [] }, { options }]) => {
    if (type === KIND.about) return total + (Number(score) || 0)
    const chosen = option.filter(({ id }) => options.includes(id))
    return total + chosen.reduce((sum, one) => sum + (Number(one.score) || 0), 0)
  }, 0)
