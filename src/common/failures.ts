import { modals, showModal } from '@/kit/feedback'
import type { HttpAnswer, HttpFailure } from '@/kit/http'
import { networkType } from '@/kit/network'
import { backOrHome } from '@/kit/pages'
import type { AjaxOptions, ApiResponse } from '@/store/services'
import { alert } from './alert'
import { cache } from './cache'
import { errorHandle, type Renewal } from './errorHandle'
import { currentLogin, type Call } from './retryQueue'

/** The callbacks of an answer run a moment after it. */
export const ANSWER_MILLISECONDS = 20

const TROUBLE = '抱歉！系统出了点小问题，请联系客服或管理员处理'

const BUSY = '服务器正忙，请稍后再试'
/** What stands between app and server answers so, without any words for the user. */
const REASONS: Record<number, string> = { 413: '文件太大了，请换一个小一点的', 502: BUSY, 503: BUSY, 504: BUSY }

/** An answer other than 200: the whole app's handling of its code, else the screen's own. */
export function handleRequestError({ status, data }: HttpAnswer, call: Call, renewal: Renewal) {
  const { options } = call
  // What was asked for under an earlier login has no part in this one.
  const handler = call.login === currentLogin() ? errorHandle[data?.error_code] : undefined
  if (options.showModal && !handler) return void leave(data?.error_msg || REASONS[status] || TROUBLE)

  const body: ApiResponse = data && typeof data === 'object' ? data : { error_msg: '' }
  body.error_msg ||= REASONS[status] ?? (status > 500 ? TROUBLE : '')
  if (status === 500) body.error_msg = TROUBLE
  if (status === 404 || status === 422) body.error_msg = ''
  if (status >= 500 || status === 404 || status === 422) console.error('请求失败：', status, options.url)
  try {
    if (handler?.(call, body, renewal) === 'kept') return
  } catch (error) {
    console.error('错误处理失败：', error)
  }
  setTimeout(() => options.errorFun?.(body, status), ANSWER_MILLISECONDS)
}

/** A refusal that leaves nothing to do on the page. */
async function leave(content: string) {
  await showModal({ title: '温馨提示', content, showCancel: false })
  await backOrHome()
}

const OFFLINE = '暂无网络, 请检查网络'

/** The dialog ends without an answer when somebody else takes the phone. */
const isOfflineTold = () => modals.some(({ options }) => options.content === OFFLINE)

/** No answer came: the user is told why, and the screen only where he can do something about it. */
export function handleRequestFail(
  { errMsg }: HttpFailure,
  { errorFun, isLookedFor }: Pick<AjaxOptions, 'errorFun' | 'isLookedFor'>,
) {
  if (isLookedFor) return
  setTimeout(() => {
    if (networkType.value === 'none') {
      // One dialog, however many calls fail at once.
      if (!isOfflineTold()) void alert.info(OFFLINE)
    } else if (errMsg.includes('timeout')) {
      alert.message('网络超时，请再试一次')
    } else {
      cache.del('app_init')
      alert.message(errMsg.includes('busy') ? BUSY : '网络开小差了，请再试一次', 3000)
      errorFun?.({ error_code: 'ACCOUNT_ERROR' } as ApiResponse, 500)
    }
  }, ANSWER_MILLISECONDS)
}
