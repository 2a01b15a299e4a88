import type { Question, QuestionOption, ScoreBand, SheetEntry } from '@/api/questionnaires'
import { parseAnswer } from './answers'
import { date } from './time'

export const KIND = { one: 1, several: 2, text: 3, about: 6, photos: 7, picture: 12, time: 13 }
export const BIRTHDAY = 5
export const WEIGHT = 7

/** A question of the form with the answer that is being given. */
export interface FormQuestion extends Question {
  /** An option's id, a text, or a list of ids. */
  myAnswer: string | number | number[]
  /** What stands there for it: words, or the photos' addresses. */
  myAnswerContent: string | string[]
}

const isList = ({ type }: Question) => type === KIND.several || type === KIND.photos

export const freshQuestions = (list: Question[]): FormQuestion[] =>
  list.map(question => ({
    ...question,
    myAnswer: isList(question) ? [] : '',
    myAnswerContent: question.type === KIND.photos ? [] : '',
  }))

/** The questions as they are asked now, with what was answered to them earlier. */
export const withAnswers = (questions: FormQuestion[], earlier: FormQuestion[]) =>
  questions.map(question => {
    const known = earlier.find(({ id, type }) => id === question.id && type === question.type)
    if (!known) return question
    const { myAnswer, myAnswerContent, is_show } = known
    return { ...question, myAnswer, myAnswerContent, is_show }
  })

/** Lists were once saved joined. */
const listOf = <Item>(value: unknown, convert: (item: unknown) => Item): Item[] =>
  (Array.isArray(value) ? value : String(value ?? '').split(',')).filter(item => item !== '').map(convert)

/** The form as it was saved; nothing when the text can't be read. */
export function draftQuestions(saved: string): FormQuestion[] | undefined {
  try {
    const list = parseAnswer(saved)
    if (!Array.isArray(list)) return undefined
    return (list as FormQuestion[]).map(question => ({
      ...question,
      myAnswer: isList(question)
        ? listOf(question.myAnswer, Number)
        : (question.option?.find(({ id }) => id === Number(question.myAnswer))?.id ?? question.myAnswer ?? ''),
      myAnswerContent:
        question.type === KIND.photos ? listOf(question.myAnswerContent, String) : (question.myAnswerContent ?? ''),
    }))
  } catch {
    return undefined
  }
}

/** A moment of a day in milliseconds as that day. */
export const answeredDay = (moment: string | number) => (moment && Number(moment) ? date('Y-m-d', Number(moment)) : '')

function readBack(question: Question): Pick<FormQuestion, 'myAnswer' | 'myAnswerContent'> {
  const { type, info_type, answer, option = [] } = question
  if (!Array.isArray(answer)) {
    const text = String(answer ?? '')
    return { myAnswer: text, myAnswerContent: type === KIND.about && info_type === BIRTHDAY ? answeredDay(text) : text }
  }
  if (type === KIND.photos) {
    const photos = answer.flatMap(one => (typeof one === 'object' ? one : []))
    return { myAnswer: photos.map(({ upload_id }) => upload_id), myAnswerContent: photos.map(({ url }) => url) }
  }
  if (type === KIND.several) return { myAnswer: answer.map(Number), myAnswerContent: '' }
  const chosen = option.find(({ id }) => id === Number(answer[0]))
  return { myAnswer: chosen?.id ?? String(answer[0] ?? ''), myAnswerContent: chosen?.content ?? '' }
}

const followerOf = (option?: QuestionOption) => option?.jump_question_id || 0

/** Answers that were sent earlier, with the questions that they brought up. */
export function answeredQuestions(list: Question[]): FormQuestion[] {
  const questions = list.map(question => ({ ...question, ...readBack(question) }))
  const followers = questions
    .filter(({ type }) => type === KIND.one)
    .map(({ option, myAnswer }) => followerOf(option?.find(({ id }) => id === myAnswer)))
  return questions.map(question => (followers.includes(question.id) ? { ...question, is_show: 1 } : question))
}

/** Takes one option. The question that follows it appears, those of the other options vanish with what was typed. */
export function chooseOne(questions: FormQuestion[], question: FormQuestion, chosen: QuestionOption) {
  question.myAnswer = chosen.id
  question.myAnswerContent = chosen.content
  const next = followerOf(chosen)
  const others = (question.option ?? []).map(followerOf).filter(id => id && id !== next)
  for (const one of questions) {
    if (one.id === next) one.is_show = 1
    else if (others.includes(one.id)) one.is_show = 0
  }
}

export const isUnanswered = ({ myAnswer }: FormQuestion) =>
  Array.isArray(myAnswer) ? !myAnswer.length : String(myAnswer).trim() === ''

/** What is asked for first of all that is still missing. */
export function missingAnswer(questions: FormQuestion[]) {
  const question = questions.find(one => one.is_show && one.is_must && isUnanswered(one))
  if (!question) return ''
  const { type, info_type, content = '' } = question
  if (type === KIND.photos) return `请上传${content}`
  const chooses = type === KIND.one || type === KIND.several || (type === KIND.about && info_type === BIRTHDAY)
  return `${chooses ? '请选择' : '请输入'}${content}`
}

/** What is sent: shown questions with an answer, and shown photo questions in any case. */
export const sheetEntries = (questions: FormQuestion[]): SheetEntry[] =>
  questions
    .filter(question => question.is_show && (question.type === KIND.photos || !isUnanswered(question)))
    .map(({ id, type, myAnswer }) => {
      if (type === KIND.photos) {
        const upload_id = [myAnswer].flat().join(',')
        return upload_id ? { id, upload_id } : { id }
      }
      if (type === KIND.about || type === KIND.time) return { id, content: String(myAnswer) }
      return { id, option: [myAnswer].flat() }
    })

/** The form as a text beside the sheet: there a photo question's lists are joined. */
export const sheetText = (questions: FormQuestion[]) =>
  JSON.stringify(
    questions.map(question =>
      question.type === KIND.photos
        ? { ...question, myAnswer: String(question.myAnswer), myAnswerContent: String(question.myAnswerContent) }
        : question,
    ),
  )

/** The band that a score falls into; where two touch, the earlier one. */
export const bandOf = (bands: ScoreBand[], score: number) =>
  bands.find(({ start_score = 0, end_score = Infinity }) => start_score <= score && score <= end_score)
