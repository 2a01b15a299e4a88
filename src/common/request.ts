import { $config } from '@/config'
import { HttpFailure, request, upload, type HttpAnswer } from '@/kit/http'
import { showLoading } from '@/kit/loading'
import { compareClocks } from '@/kit/serverClock'
import { useStore } from '@/store'
import type { AjaxOptions, ApiResponse } from '@/store/services'
import { alert } from './alert'
import { cache } from './cache'
import type { Renewal } from './errorHandle'
import { events } from './events'
import { ANSWER_MILLISECONDS, handleRequestError, handleRequestFail } from './failures'
import { fixedHeaders, headersFor } from './headers'
import { setUserAuthInfo } from './loginStatus'
import { setRequestQueue, takeParkedCalls } from './parkedCalls'
import { currentLogin, loginPage, type Call } from './retryQueue'

export interface UploadOptions extends Pick<AjaxOptions, 'url' | 'successFun' | 'errorFun' | 'completeFun'> {
  /** The file as the picker gave it. */
  filePath: string
  name?: string
  fileType?: 'image' | 'video'
  ajaxData?: Record<string, unknown>
  isLoading?: boolean
}

const FINISH_MILLISECONDS = 200
/** A user's patience ends earlier, and he can leave the page; the call itself is never given up. */
const CALL_TIMEOUT = 30_000_000
/** Every other call waits for a token. */
const TOKEN_TIMEOUT = 20_000

export const token = {
  get: (): string => cache.get('Authorization1') || '',
  set(value: string) {
    cache.set('Authorization1', value)
    events.emit('newToken')
  },
  /** Fetches a new token and stores it; rejects when that fails, for whatever reason. */
  init: () =>
    new Promise<void>((resolve, reject) => {
      ajax({
        url: '/api/init',
        timeout: TOKEN_TIMEOUT,
        successFun: (body: ApiResponse) => {
          if (!body.token) return reject(body)
          token.set(body.token)
          resolve()
        },
        errorFun: body => {
          console.error('获取签名失败', body)
          reject(body)
        },
        completeFun: reject,
      })
    }),
}

const renewal: Renewal = {
  init: token.init,
  syncStatus: () =>
    ajax({
      url: '/api/status',
      wantsRecord: true,
      successFun: ({ data }: ApiResponse) => setUserAuthInfo(data),
    }),
}

async function sendRequest(options: AjaxOptions) {
  const sentAt = Date.now()
  const answer = await request({
    url: $config.api.url + options.url,
    method: options.type,
    data: options.ajaxData,
    headers: headersFor(options),
    timeout: options.timeout ?? CALL_TIMEOUT,
  })
  compareClocks(answer.headers.date, sentAt)
  return answer
}

/** One request as a promise of the answer's body, without anything of what `ajax` does around it. */
export const checkRequest = (options: AjaxOptions) => sendRequest(options).then(answer => answer.data as ApiResponse)

let needTokenCheck = true
let tokenChecking = false

/** The one road to the server. */
export function ajax(options: AjaxOptions) {
  const isLogin = LOGINS.includes(options.url)
  const isChange = !isLogin && (options.type ?? 'GET') !== 'GET'
  if (needTokenCheck || tokenChecking || (loginsOnTheirWay && isChange)) {
    setRequestQueue(options)
    if (needTokenCheck && !tokenChecking) void refreshToken()
    return
  }
  if (options.checkLogin && !useStore().status.is_user) return
  const send = isLogin ? sendLogin : sendRequest
  start(options, () => send(options), options.isLoading ? showSpinner() : () => undefined)
}

/** They bind another person to the token. */
const LOGINS = ['/api/logins', '/api/register/phones']

/** Until they are answered nobody knows in whose name something would be changed: that waits. */
let loginsOnTheirWay = 0

/** How many logins lack an answer, also over a restart: each may still reach the server, and bind its person to the token. */
const OPEN_LOGINS = 'openLogins'
const countOpenLogins = (more: number) => cache.set(OPEN_LOGINS, Math.max(0, Number(cache.get(OPEN_LOGINS)) + more))

/** Without an answer the server is asked who is logged in. */
async function sendLogin(options: AjaxOptions) {
  loginsOnTheirWay++
  let isAnswered = false
  countOpenLogins(1)
  try {
    const answer = await sendRequest({ ...options, timeout: options.timeout ?? TOKEN_TIMEOUT })
    isAnswered = answer.status < 500
    return answer
  } finally {
    if (isAnswered) countOpenLogins(-1)
    // By then the page that logs somebody in has heard it.
    setTimeout(() => {
      loginsOnTheirWay--
      if (tokenChecking) return
      if (isAnswered) sendParkedCalls()
      else void refreshToken()
    }, 2 * ANSWER_MILLISECONDS)
  }
}

/** Sends one file, without token check or login test. */
export function uploadFile(options: UploadOptions) {
  if (options.isLoading) alert.loading('上传中...')
  const { url, filePath, name = 'file', ajaxData: formData } = options
  const sendFile = () => upload({ url: $config.api.url + url, filePath, name, formData, headers: fixedHeaders() })
  // Also where the screen itself has shown the spinner.
  start({ ...options, wantsRecord: true }, sendFile, alert.closeLoading)
}

/**
 * Tests the stored token once in a run, fetches a new one where it is refused or a lost login could still bind it to
 * somebody, then sends what was parked.
 */
export async function refreshToken() {
  tokenChecking = true
  let failure: HttpFailure | undefined
  try {
    const { status, data } = await sendRequest({ url: '/api/status', timeout: TOKEN_TIMEOUT })
    // A server in trouble says nothing about the token, which holds the user's login.
    if (status >= 500) throw new HttpFailure('request:fail busy')
    if (!data?.error_msg) throw new HttpFailure('request:fail no status')
    const isAccepted = data.error_msg === 'ok'
    if (!isAccepted || (cache.get(OPEN_LOGINS) && !data.data?.is_user)) {
      const { token: fresh } = await checkRequest({ url: '/api/init', timeout: TOKEN_TIMEOUT })
      if (!fresh) throw new HttpFailure('request:fail no token')
      token.set(fresh)
    }
    cache.del(OPEN_LOGINS)
    setUserAuthInfo(isAccepted ? data.data : undefined)
  } catch (error) {
    console.error('签名检查失败', error)
    failure = error as HttpFailure
  }
  // After a failure the next call tests the token again, and the parked ones fail as calls without an answer do.
  needTokenCheck = Boolean(failure)
  sendParkedCalls(failure)
}

function sendParkedCalls(failure?: HttpFailure) {
  tokenChecking = false
  for (const options of takeParkedCalls()) {
    if (!failure) ajax(options)
    else {
      handleRequestFail(failure, options)
      complete(options, failure)
    }
  }
}

function start(options: Call['options'], request: Call['request'], hideSpinner: () => void) {
  const call: Call = {
    options,
    request,
    hideSpinner,
    login: currentLogin(),
    isPersonal: Boolean(useStore().login),
    loginPages: loginPage.openings,
    staysHere: loginPage.staysClosed,
    renewals: 0,
    pending: false,
    send: () => void send(call),
    refuse(body) {
      options.errorFun?.(body, 401)
      finish(call, new HttpFailure('request:fail no token'))
    },
    drop: () => finish(call, new HttpFailure('request:fail another login')),
  }
  call.send()
}

async function send(call: Call) {
  const { options } = call
  call.pending = false
  // Who asked has logged out meanwhile.
  const isOver = () => call.isPersonal && call.login !== currentLogin()
  let result: HttpAnswer | HttpFailure
  try {
    const answer = (result = await call.request())
    if (isOver()) return call.drop()
    if (options.wantsRecord && answer.status === 200 && !isRecord(answer.data)) {
      throw new HttpFailure('request:fail no record')
    }
    if (answer.status === 200) setTimeout(() => options.successFun?.(answer.data), ANSWER_MILLISECONDS)
    else handleRequestError(answer, call, renewal)
  } catch (error) {
    if (isOver()) return call.drop()
    result = error as HttpFailure
    handleRequestFail(result, options)
  }
  // A call that waits for a new token has not finished yet.
  if (!call.pending) finish(call, result)
}

const RECORD_FIELDS = ['error_msg', 'data', 'list', 'token']

/** A gateway's page, or an answer that was cut off, comes with status 200 as well. */
const isRecord = (body: unknown) =>
  typeof body === 'object' && body !== null && RECORD_FIELDS.some(field => field in body)

function finish(call: Call, result: HttpAnswer | HttpFailure) {
  call.hideSpinner()
  complete(call.options, result)
}

function complete({ completeFun }: Call['options'], result: HttpAnswer | HttpFailure) {
  setTimeout(() => completeFun?.(result), FINISH_MILLISECONDS)
}

/** Gives back the function that ends it, a moment after the call: a next one takes it over without a flicker. */
function showSpinner() {
  const end = showLoading()
  return () => void setTimeout(end, FINISH_MILLISECONDS)
}
