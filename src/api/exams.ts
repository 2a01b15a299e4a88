import { call, LONGEST_READ, PAYMENT, type CallOptions } from '@/common/call'
import { completed } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'
import type { PayAnswer, PayMethodFlags, PayRequest } from './payments'

export interface ExamQuestion {
  id: number
  /** 1 one choice, 2 several, 3 text. */
  type: number
  content: string
  /** Only the practice and the marked paper say which are right. */
  answer: { id: number; content: string; is_correct?: number }[]
  desc?: string
  /** What was written, on a marked paper. */
  user_content?: string
  is_correct?: number
}

export interface ExamTopic {
  title: string
  /** HTML. */
  content: string
}

export interface ExamPaper {
  /** In seconds. */
  answer_time: number
  questions: ExamQuestion[]
}

export interface ExamAnswer {
  id: number
  answer: (string | 0)[]
  content: string
}

export interface ExamSheet {
  /** Seconds used. */
  answer_time: number
  topics: ExamAnswer[]
  is_nutritionist?: 1
}

export interface ExamResult {
  data: { score: number; pass_mark: number }
  list: ExamQuestion[]
}

/** What the nutritionist's examination costs; amounts in fen. */
export interface ExamFee {
  nutritionist_money: number
  /** What the education fund holds. */
  education?: number
  /** The topic. */
  nutritionist_exam: number
  is_pay_activity: number
}

/** A text question has no options. */
const whole = (question: ExamQuestion) => completed(question, { answer: [] })

const TOPICS = '/api/agency/topics'
const named = (id: number | string) => encodeURIComponent(id)

export const getPractice = (id: string) =>
  call<{ list: PagedList<ExamQuestion> }>('GET', `${TOPICS}/questions/${named(id)}`, { page: 1 }).then(
    ({ list = noPage() }) => list.data.map(whole),
  )

export const getExamTopic = (id: string) =>
  call<{ data: ExamTopic }>('GET', `${TOPICS}/${named(id)}`).then(({ data }) => data)

export const checkAdmission = (id: string) =>
  call('GET', `${TOPICS}/questions/check/${named(id)}`, undefined, { isLoading: true })

export const drawPaper = (id: string) =>
  call<{ data?: { answer_time?: number }; list: ExamQuestion[] }>(
    'GET',
    `${TOPICS}/questions/random/${named(id)}`,
    { page: 1 },
    { isLoading: true, quiet: true },
  ).then(({ data, list = [] }): ExamPaper => ({ answer_time: data?.answer_time ?? 0, questions: list.map(whole) }))

/** A paper is marked once, however often it arrives. */
export const handIn = (id: string, sheet: ExamSheet) =>
  call<ExamResult>('POST', `${TOPICS}/${named(id)}`, sheet, { timeout: LONGEST_READ }).then(
    ({ data, list = [] }): ExamResult => ({ data, list: list.map(whole) }),
  )

export const getExamFee = (options?: CallOptions) =>
  call<{ data: ExamFee }>('GET', '/api/coach/nutritionist/money', undefined, options).then(({ data }) => data)

const PAY = '/api/coach/nutritionist/pay/method'

/** Pays the whole fee from the education fund. */
export const payExamFromFund = () => call('GET', PAY, { device: 'minimap' }, { isLoading: true })

export const getExamMethods = () =>
  call<{ data?: { pay_methods?: PayMethodFlags } }>('GET', '/api/scale/activity/activity/paymethods', {
    device: 'miniapp',
  }).then(({ data }) => data?.pay_methods ?? {})

/** Pays what the education fund leaves over. The messaging platform pays for the app, not for the mini program. */
export const payExam = (amount: number, request: PayRequest) =>
  call<{ data?: PayAnswer & { nutritionist_exam?: number } }>(
    'POST',
    PAY,
    { device: request.type === 'wechatpay' ? 'app' : 'miniapp', amount, pay_method: 1, ...request },
    PAYMENT,
  ).then(({ data }) => data ?? {})
