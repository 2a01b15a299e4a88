import { PageFailure } from '@/kit/pages'
import type { AjaxOptions, ApiResponse } from '@/store/services'
import { alert } from './alert'
import { errorHandle } from './errorHandle'
import { events } from './events'
import { ajax } from './request'

export interface CallOptions extends Pick<
  AjaxOptions,
  'isLoading' | 'isLookedFor' | 'checkLogin' | 'headers' | 'timeout'
> {
  /** The screen says itself what went wrong. */
  quiet?: boolean
  /** It only asks or counts, a price or a visit for instance, though its method is that of a change. */
  reads?: boolean
  /** Stands for the reason of a refusal that gives none. A page says itself that it lacks its data. */
  noReason?: string
}

/** What a call's own type names stands in place of the general record's. */
type Answer<Body> = Omit<ApiResponse, keyof Body> & Body

/** After that a screen offers another try. What is saved may take as long as it likes: it must not be sent twice. */
export const LONGEST_READ = 20_000

/**
 * A call to the server as a promise of the answer's body. A refusal shows the server's text, then rejects with it. The
 * text is empty where there is nothing to say, since the user knows already (no answer came) or the app goes on by
 * itself (to the login page, for instance). Only a `checkLogin` call that nobody is logged in for never settles.
 */
export function call<Body extends object = object>(
  type: NonNullable<AjaxOptions['type']>,
  url: string,
  ajaxData?: object,
  { quiet, reads = type === 'GET', noReason = reads ? '' : FAILED, ...options }: CallOptions = {},
) {
  const timeout = reads ? LONGEST_READ : undefined
  const answer = answerOf<Answer<Body>>(
    callbacks => ajax({ timeout, ...options, type, url, ajaxData, wantsRecord: true, ...callbacks }),
    reason => !quiet && (!options.isLookedFor || isFinal(reason)),
    noReason,
  )
  if (!reads) {
    const begun = performance.now()
    const tell = () => void events.emit('changeEnded', begun)
    // Also after a failure: the answer alone may have got lost.
    answer.then(tell, tell)
  }
  return answer
}

const FAILED = '没有成功，请再试一次'

/** How orders are sent: who sends them looks what has become of them when no answer comes, and says it. */
export const LOOKED_FOR = { isLoading: true, isLookedFor: true }

/** How it is looked then: whoever does so says also that he has learnt nothing. */
export const QUIET_LOOK = { quiet: true, isLookedFor: true }

/** How payments are sent: the same, also after a refusal, and he doesn't wait for ever. */
export const PAYMENT = { ...LOOKED_FOR, quiet: true, timeout: 30_000 }

/** The end of a call as a promise, however it ends. */
export function answerOf<Body>(
  send: (callbacks: Pick<AjaxOptions, 'successFun' | 'errorFun' | 'completeFun'>) => void,
  tells: (reason: ApiResponse) => boolean = () => true,
  noReason = FAILED,
) {
  return new Promise<Body>((resolve, reject) => {
    send({
      successFun: resolve,
      errorFun: (body, status) => {
        const error_msg = body.error_msg || (isTold(body) ? '' : noReason)
        const reason = { ...body, status, error_msg }
        if (tells(reason)) alert.error(error_msg)
        reject(reason)
      },
      // After an answer this comes too late to matter.
      completeFun: result => {
        const error_code = 'data' in result ? result.data?.error_code : 'NO_ANSWER'
        reject({ error_code, error_msg: '' } satisfies ApiResponse)
      },
    })
  })
}

/** Whether the app answers a refusal by itself, with the login page for instance. */
export const isAnsweredByApp = (code?: string) => Boolean(code && errorHandle[code])

/** Whether nothing is left to say about a call that failed, or about a page that didn't open. */
export function isTold(reason: unknown) {
  if (reason instanceof PageFailure) return true
  const code = (reason as Partial<ApiResponse> | undefined)?.error_code
  return code === 'NO_ANSWER' || isAnsweredByApp(code)
}

/**
 * The end of what failed after a tap. Mostly the user has read why; where the code is at fault, or the server gives no
 * reason, he hears at least that it failed.
 */
export function endFailure(reason: unknown, text = FAILED) {
  if (isTold(reason) || (reason as ApiResponse | undefined)?.error_msg) return
  console.error(text, reason)
  alert.message(text)
}

/** What was asked for isn't in the answer, and wouldn't be in the next one. */
export const NOTHING = { error_code: 'NOTHING', error_msg: '没有找到要看的内容', status: 404 }

/** Whether the server has read what was sent and won't have it: another try would end alike. */
export function isFinal(reason: unknown) {
  const { error_code, status = 0 } = (reason ?? {}) as Partial<ApiResponse> & { status?: number }
  // What stands between app and server has no such codes.
  return Boolean(error_code) && status >= 400 && status < 500 && !isTold(reason)
}

/** Why the server won't show something, now or at another try; empty where that may help, or no reason was given. */
export function refusalOf(reason: unknown) {
  const { error_msg = '', status } = (reason ?? {}) as Partial<ApiResponse> & { status?: number }
  // What is gone comes without words, and stays gone.
  if (status === 404 && !isTold(reason)) return error_msg || NOTHING.error_msg
  return isFinal(reason) ? error_msg : ''
}

/** What a page or a part of it says when it lacks its data. */
export const troubleText = (reason: unknown) =>
  refusalOf(reason) || (reason as Partial<ApiResponse> | undefined)?.error_msg || '请检查网络后再试'

/** Whether a call failed because nobody is logged in. The login page has been opened by then. */
export const isForUsers = (reason: unknown) => (reason as ApiResponse | undefined)?.error_code === 'NO LOGIN'
