import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import { token } from '@/common/request'
import { $config } from '@/config'
import { events } from '@/kit/eventStream'
import { noPage, type PagedList } from '@/store/services'

export interface AssistantConfig {
  a_call_title: string
  a_call: string
  first_screen_question: { value: string }[]
  health_calculation_questions: { value: string }[]
  /** What one may ask after a report. 1 makes a plan of it, the others are questions. */
  health_report_questions: { id: number; value: string }[]
  user_coach?: { id: number; headimg: string }
}

/** Goods that an answer speaks of. */
export interface LinkedGoods {
  goods_id: number
  goods_image: string
  goods_name: string
  /** In fen. */
  goods_price: number
}

export interface LinkedFilm {
  video_id: number
  video_url: string
}

/** One event of an answer on its way. */
export interface AideStreamMessage {
  type?: 'answer' | 'goods' | 'video' | 'target'
  /** The next piece of the text. */
  content?: string
  conversation_id?: string
  chat_id?: string
  /** JSON text: goods, or with the type "target" what a plan could aim at. */
  goods_data?: string
  /** JSON text. */
  video_data?: string
  /** "completed" at the end of the answer. */
  status?: string
}

export type AssistantQuestion = { content: string; conversation_id?: string; is_count?: 1 } | { upload_id: number }

export interface AssistantTalk {
  id: number
  conversation_id: string
  /** 1 questions, 2 a report. */
  type: number
  content: string
  report_name: string
  created_at: number
}

export interface Turn {
  is_user: number
  /** Of what the user sent: 1 a question, 2 a photo. */
  type: number
  content: string
  path?: string
  video_list?: LinkedFilm[]
  goods_list?: LinkedGoods[]
}

export type LabValueName = 'systolic_pressure' | 'diastolic_pressure' | 'blood_sugar' | 'uric_acid' | 'blood_fat'

/** What one report said; it holds only what was measured. */
export type IndicatorRow = { created_at: number } & Partial<Record<LabValueName, number>>

export interface VoiceConfig {
  token: string
  app_key: string
}

/** One without words can't be asked. */
const asked = <Question extends { value: string }>(questions: Question[] = []) => questions.filter(({ value }) => value)

export const getAssistantConfig = () =>
  call<{ data?: Partial<AssistantConfig> }>('GET', '/api/ai/dialogue/config', {}, { isLoading: true }).then(
    ({ data = {} }): AssistantConfig => ({
      a_call_title: '',
      a_call: '',
      ...data,
      first_screen_question: asked(data.first_screen_question),
      health_calculation_questions: asked(data.health_calculation_questions),
      health_report_questions: asked(data.health_report_questions),
    }),
  )

/** The texts of the answer's events as they come. */
export const askAssistant = (question: AssistantQuestion, abort: AbortController) =>
  events(`${$config.api.url}/api/ai/workflows/chat`, {
    headers: { Authorization: token.get(), 'X-ISAPPS': '1' },
    data: deleteObj(question),
    abort,
  })

/** `cate` 2 are reports, 3 calculations; without it all come. */
export const getTalks = (page: number, cate?: number) =>
  call<{ list: PagedList<AssistantTalk> }>(
    'GET',
    '/api/ai/dialogue/history',
    { cate, page },
    { isLoading: page === 1 },
  ).then(({ list = noPage() }) => list)

export const getTurns = (conversation_id: string) =>
  call<{ list: PagedList<Turn> }>('GET', '/api/ai/dialogue/detail', { conversation_id }, { isLoading: true }).then(
    // What was said without words, pictures or goods has nothing to show.
    ({ list = noPage() }) => list.data.filter(turn => turn.content || turn.path || turn.goods_list || turn.video_list),
  )

export const deleteTalk = (conversation_id: string) =>
  call('POST', '/api/ai/dialogue/delete', { conversation_id }, { isLoading: true })

export const getIndicators = (type: number, cate: number) =>
  call<{ list: IndicatorRow[] }>('GET', '/api/ai/report/index/list', { type, cate }, { isLoading: true }).then(
    ({ list = [] }) => list,
  )

export const getVoiceConfig = () =>
  call<{ data: VoiceConfig }>('GET', '/api/ai/voice/config', {}, { quiet: true }).then(({ data }) => data)

/** Nobody waits longer to see his own words. */
const LONGEST_RECOGNITION = 30_000

/** What was said, or why it wasn't understood. */
export const recogniseVoice = (upload_id: number) =>
  call<{ data: { is_success: boolean; content: string } }>(
    'POST',
    '/api/ai/voice/recognition',
    { upload_id },
    { timeout: LONGEST_RECOGNITION },
  ).then(({ data }) => data)
