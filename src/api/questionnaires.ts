import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'

export interface QuestionOption {
  id: number
  content: string
  score?: number
  /** The question that follows when this is chosen. */
  jump_question_id?: number
  /** In a quiz a second tap doesn't take it back. */
  is_must?: number | boolean
  /** Stands before it in a quiz. */
  index?: string
}

export interface Photo {
  upload_id: number
  url: string
}

/** 1 one choice, 2 several, 3 text, 6 about the person, 7 photos, 12 a choice of pictures, 13 a time of day. */
export interface Question {
  id: number
  type: number
  /** Of 6: 5 birthday, 6 height, 7 weight. */
  info_type?: number
  content: string
  is_must?: number
  is_show?: number
  score?: number
  /** One for each option of a choice of pictures. */
  images?: string[]
  option?: QuestionOption[]
  /** What was answered, by kind. */
  answer?: string | (string | number | Photo)[]
}

export interface Questionnaire {
  id: number
  title: string
  cover: string
}

export interface SheetEntry {
  id: number
  content?: string
  option?: (string | number)[]
  upload_id?: string | number[]
}

export interface AnswerSheet {
  questionnaire_id: number | string
  question: SheetEntry[]
  answer_text: string
  answer_detail?: string
}

export interface AnswerDetail {
  user_id: number
  user_name: string
  is_can_answer: number
  /** Opens the answers to whoever gets it with a link. */
  ticket?: string
}

/** THE health questionnaire. */
export const getHealthQuestionnaire = () =>
  call<{ data?: { question_id?: number } }>('GET', '/api/base/config/topic').then(({ data }) => data?.question_id)

export const getQuestions = (questionnaire_id: number | string) =>
  call<{ list: Question[] }>('GET', '/api/questions/', { questionnaire_id }).then(({ list }) =>
    // One without questions can't be answered.
    list?.length ? list : undefined,
  )

/** The text that was saved, or nothing. */
export const getAnswerDraft = (questionnaire_id: number | string) =>
  call<{ data?: { value?: string } }>('GET', `/api/questions/draft/${encodeURIComponent(questionnaire_id)}`).then(
    ({ data }) => data?.value ?? '',
  )

export const saveAnswerDraft = (question_id: number | string, value: string) =>
  call('POST', '/api/questions/draft', { question_id, value }, { isLoading: true })

/** One's own answers, or those of somebody who has shared them. */
export const getAnswers = (questionnaire_id: number | string, user_id?: string, ticket?: string) =>
  call<{ data: AnswerDetail; list: Question[] }>(
    'GET',
    `/api/answer/detail/${encodeURIComponent(questionnaire_id)}`,
    deleteObj({ user_id, ticket }),
  )

export const sendSheet = (sheet: AnswerSheet) =>
  call<{ data?: { id?: number } }>('POST', '/api/sheets', sheet, { isLoading: true }).then(({ data = {} }) => data)

export const getQuestionnaire = (id: string, share_from?: string) =>
  call<{ data: Questionnaire }>('GET', `/api/questionnaires/${encodeURIComponent(id)}`, deleteObj({ share_from }), {
    quiet: true,
  }).then(({ data }) => data)

/** The quizzes, which are for fun. */
export const getQuizzes = (page: number) =>
  call<{ list: PagedList<Questionnaire> }>('GET', '/api/questionnaires?type_id=1', { page }).then(
    ({ list = noPage() }) => list,
  )

/** Counts how far a quiz travels: 1 opened from a share, 0 shared. */
export const countQuiz = (questionnaire_id: string, event: 0 | 1, share_id: string | number) =>
  call('POST', '/api/questionnaire/buried/point', { questionnaire_id, event, share_id }, { quiet: true }).catch(
    () => undefined,
  )

export interface RecommendedGoods {
  goods_id: number
  goods_name: string
  /** In fen. */
  cost_price: number
  goods_cover: string
}

/** What a result says, and what would help. */
export interface ResultText {
  content: string
  introduced: string
  goods_info: RecommendedGoods[]
}

export interface ScoreBand extends ResultText {
  start_score: number
  end_score: number
}

export interface EndPage extends ResultText {
  title: string
  is_show_by_score: number
}

export const getEndPage = (questionnaire_id: string, sheet_id?: string) =>
  call<{ data: EndPage; list: ScoreBand[] }>('GET', '/api/end/page', deleteObj({ questionnaire_id, sheet_id })).then(
    ({ data, list = [] }) => ({ data, list }),
  )
