import { HttpFailure } from '@/kit/http'
import type { AjaxOptions } from '@/store/services'

/** Calls that wait until it is known whose the token is, oldest first. */
let requestQueue: { methods_url: string; calls: AjaxOptions[] }[] = []

/**
 * Parks a call. An equal call that waits already goes out only once, in the later one's place, and everyone who made it
 * hears the answer.
 */
export function setRequestQueue(options: AjaxOptions) {
  const { type = 'GET', url, ajaxData = {}, checkLogin = false } = options
  const methods_url = `${type}_${url}_${checkLogin}_${JSON.stringify(ajaxData)}`
  const waiting = requestQueue.findIndex(entry => entry.methods_url === methods_url)
  const earlier = waiting < 0 ? [] : requestQueue.splice(waiting, 1)[0]!.calls
  requestQueue.push({ methods_url, calls: [...earlier, options] })
}

/** Empties the queue: equal calls as one. */
export const takeParkedCalls = () => requestQueue.splice(0).map(({ calls }) => together(calls))

/** Ends what somebody wanted to be changed, before it goes out in the next one's name. */
export function dropParkedChanges() {
  const isChange = ({ calls }: (typeof requestQueue)[number]) => (calls[0]!.type ?? 'GET') !== 'GET'
  const changes = requestQueue.filter(isChange)
  requestQueue = requestQueue.filter(entry => !isChange(entry))
  for (const { calls } of changes) together(calls).completeFun?.(new HttpFailure('request:fail another login'))
}

function together(calls: AjaxOptions[]): AjaxOptions {
  const last = calls[calls.length - 1]!
  if (calls.length === 1) return last
  return {
    ...last,
    isLoading: calls.some(call => call.isLoading),
    // Each may change its answer.
    successFun: body => calls.forEach(call => call.successFun?.(structuredClone(body))),
    errorFun: (body, status) => calls.forEach(call => call.errorFun?.({ ...body }, status)),
    completeFun: result => calls.forEach(call => call.completeFun?.(result)),
  }
}
