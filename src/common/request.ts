import { $config } from '@/config'
import { request, upload, HttpFailure, type HttpAnswer } from '@/kit/http'
import { networkType } from '@/kit/network'
import { backOrHome } from '@/kit/pages'
import { hideLoading, showLoading, showModal } from '@/kit/feedback'
import { useStore, type LoginStatus } from '@/store'
import type { AjaxOptions, ApiResponse } from '@/store/services'
import { alert } from './alert'
import { cache } from './cache'
import { errorHandle, type Renewal } from './errorHandle'
import { setUserAuthInfo } from './loginStatus'
import { currentLogin, type Call } from './retryQueue'

export interface UploadOptions {
  url: string
  /** The file as the picker gave it. */
  filePath: string
  name?: string
  fileType?: 'image' | 'video'
  ajaxData?: Record<string, unknown>
  isLoading?: boolean
  successFun?: (body: any) => void
  errorFun?: (body: ApiResponse, status: number) => void
  completeFun?: (result: HttpAnswer | HttpFailure) => void
}

const ANSWER_MILLISECONDS = 20
const FINISH_MILLISECONDS = 200
/** A user's patience ends earlier, and he can leave the page; the call itself is never given up. */
const CALL_TIMEOUT = 30_000_000

const TROUBLE = '抱歉！系统出了点小问题，请联系客服或管理员处理'

export const state = {
  needTokenCheck: true,
  tokenChecking: false,
  requestQueue: [] as { methods_url: string; options: AjaxOptions[] }[],
  loadingShown: false,
  loadingCount: 0,
}

export const token = {
  get: (): string => cache.get('Authorization1') || '',
  set: (value: string) => cache.set('Authorization1', value),
  /** Fetches a new token and stores it; rejects when that fails, for whatever reason. */
  init: () =>
    new Promise<void>((resolve, reject) => {
      ajax({
        url: '/api/init',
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

const fixedHeaders = () => ({ Authorization: token.get(), 'X-ISAPI': '1', 'X-ISAPP': '0', 'X-ISAPPS': '1' })

function headersFor({ url, headers }: AjaxOptions) {
  const all: Record<string, string> = { ...fixedHeaders(), 'X-CODE': String(cache.get('invite_code') ?? '') }
  if (url.includes('/api/in/distribution')) all['X-ISDISTRIBUTION'] = String(cache.get('watch') ?? '')
  const shopCode = useStore().shop_code || cache.get('shop_code')
  if (shopCode) all['X-ISSHOP'] = String(shopCode)
  return { ...all, ...headers }
}

const sendRequest = (options: AjaxOptions) =>
  request({
    url: $config.api.url + options.url,
    method: options.type,
    data: options.ajaxData,
    headers: headersFor(options),
    timeout: CALL_TIMEOUT,
  })

/** One request as a promise of the answer's body, without anything of what `ajax` does around it. */
export const checkRequest = (options: AjaxOptions) => sendRequest(options).then(answer => answer.data as ApiResponse)

/** The one road to the server. */
export function ajax(options: AjaxOptions) {
  if (state.needTokenCheck || state.tokenChecking) {
    setRequestQueue(options)
    if (state.needTokenCheck && !state.tokenChecking) void refreshToken()
    return
  }
  if (options.checkLogin && !useStore().status.is_user) return
  const call = newCall(options, () => void send(call, options))
  call.send()
}

/**
 * Parks a call until the token has been tested. An equal call that waits already goes out only once, in the later
 * one's place, and everyone who made it hears the answer.
 */
export function setRequestQueue(options: AjaxOptions) {
  const { type = 'GET', url, ajaxData = {}, checkLogin = false } = options
  const methods_url = `${type}_${url}_${checkLogin}_${JSON.stringify(ajaxData)}`
  const waiting = state.requestQueue.find(entry => entry.methods_url === methods_url)
  if (waiting) state.requestQueue.splice(state.requestQueue.indexOf(waiting), 1)
  state.requestQueue.push({ methods_url, options: [...(waiting?.options ?? []), options] })
}

function together(calls: AjaxOptions[]): AjaxOptions {
  const last = calls[calls.length - 1]!
  if (calls.length === 1) return { ...last }
  return {
    ...last,
    isLoading: calls.some(call => call.isLoading),
    successFun: body => calls.forEach(call => call.successFun?.(structuredClone(body))),
    errorFun: (body, status) => calls.forEach(call => call.errorFun?.({ ...body }, status)),
    completeFun: result => calls.forEach(call => call.completeFun?.(result)),
  }
}

/** Tests the stored token once in a run, fetches a new one where it is refused, then sends what was parked. */
export async function refreshToken() {
  state.needTokenCheck = false
  state.tokenChecking = true
  let failure: HttpFailure | undefined
  try {
    const status = await checkRequest({ url: '/api/status' })
    // A gateway's page says nothing about the token, which holds the user's login.
    if (!status?.error_msg) throw new HttpFailure('request:fail no status')
    if (status.error_msg === 'ok') setUserAuthInfo(status.data)
    else {
      const { token: fresh } = await checkRequest({ url: '/api/init' })
      if (!fresh) throw new HttpFailure('request:fail no token')
      token.set(fresh)
    }
  } catch (error) {
    console.error('签名检查失败', error)
    failure = error as HttpFailure
  }
  // After a failure the next call tests the token again, and the parked ones fail as calls without an answer do.
  state.needTokenCheck = Boolean(failure)
  state.tokenChecking = false
  for (const { options } of state.requestQueue.splice(0)) {
    if (!failure) ajax(together(options))
    else for (const call of options) fail(call, failure)
  }
}

function fail(options: AjaxOptions, failure: HttpFailure) {
  handleRequestFail(failure, options)
  setTimeout(() => options.completeFun?.(failure), FINISH_MILLISECONDS)
}

/** `send` repeats the call as it was made: an upload goes out again as an upload, with its file. */
function newCall(options: AjaxOptions | UploadOptions, send: () => void): Call {
  return {
    options,
    login: currentLogin(),
    renewals: 0,
    pending: false,
    send,
    refuse(body) {
      options.errorFun?.(body, 401)
      options.completeFun?.(new HttpFailure('request:fail no token'))
    },
  }
}

async function send(call: Call, options: AjaxOptions) {
  call.pending = false
  if (options.isLoading) {
    state.loadingCount++
    if (!state.loadingShown) {
      state.loadingShown = true
      showLoading('', true)
    }
  }
  let result: HttpAnswer | HttpFailure
  try {
    const answer = await sendRequest(options)
    result = answer
    if (answer.status === 200) setTimeout(() => options.successFun?.(answer.data), ANSWER_MILLISECONDS)
    else if (options.showModal && !errorHandle[answer.data?.error_code]) void refuse(answer.data?.error_msg)
    else handleRequestError(answer, call)
  } catch (error) {
    result = error as HttpFailure
    handleRequestFail(result, options)
  }

  if (options.isLoading) state.loadingCount--
  setTimeout(() => {
    if (state.loadingShown && state.loadingCount <= 0) {
      state.loadingCount = 0
      state.loadingShown = false
      hideLoading()
    }
  }, FINISH_MILLISECONDS)
  finish(call, options, result)
}

/** A call that waits for a new token has not finished yet. */
function finish(call: Call, options: AjaxOptions | UploadOptions, result: HttpAnswer | HttpFailure) {
  if (!call.pending) setTimeout(() => options.completeFun?.(result), FINISH_MILLISECONDS)
}

async function refuse(content?: string) {
  await showModal({ title: '温馨提示', content, showCancel: false })
  await backOrHome()
}

/** Sends one file, without token check or login test. */
export function uploadFile(options: UploadOptions) {
  if (options.isLoading) alert.loading('上传中...')
  const call = newCall(options, () => void sendFile(call, options))
  call.send()
}

async function sendFile(call: Call, options: UploadOptions) {
  call.pending = false
  let result: HttpAnswer | HttpFailure
  try {
    const answer = await upload({
      url: $config.api.url + options.url,
      filePath: options.filePath,
      name: options.name ?? 'file',
      formData: options.ajaxData,
      headers: fixedHeaders(),
    })
    result = answer
    if (answer.status === 200) setTimeout(() => options.successFun?.(answer.data), ANSWER_MILLISECONDS)
    else handleRequestError(answer, call)
  } catch (error) {
    result = error as HttpFailure
    handleRequestFail(result, options)
  }
  if (!call.pending) alert.closeLoading()
  finish(call, options, result)
}

let resolveRenewed: () => void = () => undefined

/** Settles once a token was renewed and the calls that waited for it were sent again. */
export const tokenRenewed = new Promise<void>(resolve => (resolveRenewed = resolve))

const renewal: Renewal = {
  init: token.init,
  syncStatus: () =>
    ajax({ url: '/api/status', successFun: ({ data }: ApiResponse<LoginStatus>) => setUserAuthInfo(data) }),
  renewed: () => resolveRenewed(),
}

/** An answer other than 200: the app's own handling of the code, or the screen's. */
function handleRequestError({ status, data }: HttpAnswer, call: Call) {
  const body: ApiResponse = data && typeof data === 'object' ? data : { error_msg: status >= 500 ? TROUBLE : '' }
  if (status === 500) body.error_msg = TROUBLE
  if (status === 404 || status === 422) body.error_msg = ''
  if (status === 500 || status === 404 || status === 422) console.error('请求失败：', status, call.options.url)
  let outcome = 'refused'
  try {
    // What was asked for under an earlier login has no part in this one.
    const handler = call.login === currentLogin() ? errorHandle[body.error_code ?? ''] : undefined
    outcome = handler?.(call, body, renewal) ?? 'refused'
  } catch (error) {
    console.error('错误处理失败：', error)
  }
  if (outcome === 'refused') setTimeout(() => call.options.errorFun?.(body, status), ANSWER_MILLISECONDS)
}

let offlineTold = false

/** No answer came: the user is told why, and the screen only where he can do something about it. */
function handleRequestFail(failure: HttpFailure, options: Pick<AjaxOptions, 'errorFun'>) {
  setTimeout(() => {
    if (networkType.value === 'none') {
      // One dialog, however many calls fail at once.
      if (!offlineTold) void alert.info('暂无网络, 请检查网络', () => (offlineTold = false))
      offlineTold = true
    } else if (failure.errMsg.includes('timeout')) {
      alert.message('网络超时，请刷新页面')
    } else {
      cache.del('app_init')
      alert.message('网络开小差了，请刷新页面', 3000)
      options.errorFun?.({ error_code: 'ACCOUNT_ERROR' } as ApiResponse, 500)
    }
  }, ANSWER_MILLISECONDS)
}
