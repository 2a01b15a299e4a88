import { computed, onBeforeUnmount, reactive, ref } from 'vue'
import {
  askAssistant,
  type AideStreamMessage,
  type AssistantQuestion,
  type LinkedFilm,
  type LinkedGoods,
} from '@/api/assistant'
import { cache } from '@/common/cache'
import { isAnsweredByApp } from '@/common/call'
import { BrokenStream, StreamRefusal } from '@/kit/eventStream'
import { showToast } from '@/kit/feedback'
import { parseAnswer } from '@/rules/answers'

export const WAITING = 1
export const PAUSED = 2
const INTERRUPTED = 99

export interface AnswerItem {
  /** 2 answers a question, 6 a report's photo. */
  type: 2 | 6
  /** What has been typed on the screen of what has come. */
  content: string
  totalInfo: string
  /** Nothing more will come. */
  isComplated: boolean
  isPlaying: boolean
  isLoading: boolean
  goodsData: LinkedGoods[]
  video_data: LinkedFilm[]
  target_data: { report_target?: string }
  chat_id: string
  status: number
  errMsg: string
  /** The whole answer lies in the history. */
  isKept: boolean
}

export type DialogItem =
  | AnswerItem
  /** A question; with the status 1 its words are still being made out. */
  | { type: 1; content: string; status?: number }
  /** The cards that offer to read a report and to calculate. */
  | { type: 3 | 4 }
  | { type: 5; path: string }

export const isAnswer = (item?: DialogItem): item is AnswerItem => item?.type === 2 || item?.type === 6

/** Everything has come and stands on the screen. */
export const isFinished = ({ content, totalInfo, isComplated }: AnswerItem) =>
  isComplated && content.length === totalInfo.length

const newAnswer = (type: AnswerItem['type']): AnswerItem => ({
  type,
  content: '',
  totalInfo: '',
  isComplated: false,
  isPlaying: false,
  isLoading: false,
  goodsData: [],
  video_data: [],
  target_data: {},
  chat_id: '',
  status: WAITING,
  errMsg: '',
  isKept: false,
})

const BUSY = '答案生成中无法发送哦~'

const MILLISECONDS_A_LETTER = 10

/** The longer text up to a place that doesn't lie within a letter of two parts. */
function upTo(text: string, length: number) {
  const last = text.charCodeAt(length - 1)
  return text.slice(0, last >= 0xd800 && last < 0xdc00 ? length + 1 : length)
}

/** Questions and answers. Each stream writes into its own answer, whatever is asked after it. */
export function useAssistantTalk(loginEnded: (question?: string) => void) {
  // Each opening of the page begins anew, also after a reload.
  cache.del('conversation_id')
  const items = ref<DialogItem[]>([])
  const loading = ref(false)
  let isLeft = false
  let running: { answer: AnswerItem; abort: AbortController } | undefined

  // Typing

  let frame = 0
  let typed: AnswerItem | undefined
  let since = 0

  /** Once a frame, as many letters as are due: what is typed is set anew each time. */
  function type(now: number) {
    frame = 0
    if (!typed) return
    const { content, totalInfo } = typed
    const due = Math.max(0, Math.floor((now - since) / MILLISECONDS_A_LETTER))
    since += due * MILLISECONDS_A_LETTER
    if (due) typed.content = upTo(totalInfo, content.length + due)
    if (typed.content.length < totalInfo.length) frame = requestAnimationFrame(type)
  }

  function goOnTyping(answer: AnswerItem) {
    if (frame) return
    typed = answer
    since = performance.now()
    frame = requestAnimationFrame(type)
  }

  /** What is still to be typed stands there at once. */
  function typeRest() {
    cancelAnimationFrame(frame)
    frame = 0
    if (typed) typed.content = typed.totalInfo
  }

  // Answers

  function receive(text: string, answer: AnswerItem) {
    let message: AideStreamMessage
    try {
      message = parseAnswer(text)
      if (message.type === 'answer') {
        answer.totalInfo += message.content ?? ''
        if (message.conversation_id) cache.set('conversation_id', message.conversation_id)
        if (answer.type === 6 && message.chat_id) cache.set('chat_id', (answer.chat_id = message.chat_id))
        goOnTyping(answer)
      } else if (message.type === 'goods') answer.goodsData = parseAnswer(message.goods_data!)
      else if (message.type === 'video') answer.video_data = parseAnswer(message.video_data!)
      else if (message.status === 'completed') answer.isComplated = true
      else if (message.type === 'target') answer.target_data = parseAnswer(message.goods_data!)
    } catch (error) {
      console.error('看不懂的消息：', text, error)
    }
  }

  /** Why an answer ends before its end. */
  function interrupt(answer: AnswerItem, error?: unknown) {
    answer.status = INTERRUPTED
    answer.isComplated = true
    answer.isKept = error instanceof BrokenStream
    if (answer.isKept) answer.errMsg = answer.totalInfo ? '后面的没有收到，' : '答案已生成，'
    else if (!error) answer.errMsg = '没有收到答案，请再问一次'
    else if (error instanceof StreamRefusal) answer.errMsg = error.message || '没有收到答案，请再问一次'
    else answer.errMsg = '没有连上服务器，请检查网络后再问一次'
  }

  async function ask(question: AssistantQuestion, answer: AnswerItem) {
    // A photo or a recording may have been on its way while the page was left.
    if (isLeft) return
    typeRest()
    const abort = new AbortController()
    const isMine = () => running?.abort === abort
    running = { answer, abort }
    loading.value = true
    try {
      for await (const text of askAssistant(question, abort)) {
        if (!isMine()) return
        receive(text, answer)
      }
      if (!isMine()) return
      if (answer.totalInfo.trim()) answer.isComplated = true
      else interrupt(answer)
    } catch (error) {
      if (!isMine()) return
      console.error('答案中断了：', error)
      interrupt(answer, error)
      if (error instanceof StreamRefusal && (error.status === 401 || isAnsweredByApp(error.error_code))) {
        loginEnded('content' in question ? question.content : '')
      }
    }
    stop()
  }

  /** What still comes for the answer is nobody's. */
  function stop() {
    const ended = running
    running = undefined
    loading.value = false
    ended?.abort.abort()
    return ended?.answer
  }

  /** Shows why nothing can be asked at this moment. */
  function isBusy() {
    if (loading.value) showToast({ title: BUSY })
    return loading.value
  }

  /** Gives back whether the question was sent. */
  function send(content: string, isCalculation = false) {
    if (!content.trim() || isBusy()) return false
    const answer = reactive(newAnswer(2))
    items.value.push({ type: 1, content }, answer)
    const conversation_id: string = cache.get('conversation_id')
    void ask({ content, conversation_id, ...(isCalculation && { is_count: 1 }) }, answer)
    return true
  }

  function sendReport(upload_id: number, path: string) {
    if (isBusy()) return
    const answer = reactive(newAnswer(6))
    items.value.push({ type: 5, path }, answer)
    void ask({ upload_id }, answer)
  }

  /** A spoken question stands there without words until they are known; what is given back takes it away again. */
  function awaitWords() {
    const waiting: DialogItem = reactive({ type: 1, content: '', status: WAITING })
    items.value.push(waiting)
    return () => void (items.value = items.value.filter(one => one !== waiting))
  }

  /** The user has read enough: what has come stays. */
  function pause() {
    typeRest()
    const answer = stop()
    if (answer) answer.status = PAUSED
  }

  /** One of the cards begins a new conversation. */
  function begin(type: 3 | 4) {
    if (isBusy()) return
    typeRest()
    items.value = [{ type }]
    cache.del('conversation_id')
  }

  const last = computed(() => items.value.at(-1))
  /** Something is still being answered, or typed. */
  const isAnswering = computed(() => {
    const answer = last.value
    return isAnswer(answer) && answer.status !== PAUSED && !isFinished(answer)
  })

  onBeforeUnmount(() => {
    isLeft = true
    stop()
    typeRest()
    cache.del('conversation_id')
  })

  return { items, loading, isAnswering, isBusy, send, sendReport, awaitWords, pause, begin }
}
