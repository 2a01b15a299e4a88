import { HttpFailure } from '@/kit/http'
import type { AjaxOptions, ApiResponse } from '@/store/services'
import { alert } from './alert'
import { ajax } from './request'

interface CallOptions extends Pick<AjaxOptions, 'isLoading' | 'checkLogin' | 'headers'> {
  /** The screen says itself what went wrong. */
  quiet?: boolean
}

/** What a call's own type names stands in place of the general record's. */
type Answer<Body> = Omit<ApiResponse, keyof Body> & Body

/**
 * A call to the server as a promise of the answer's body. A refusal shows the server's text, then rejects with it.
 * What the request layer keeps to itself (a call dropped for want of a login, a refusal that leads to the login page)
 * never settles, so nothing that the user sees may wait on it alone.
 */
export function call<Body extends object = object>(
  type: NonNullable<AjaxOptions['type']>,
  url: string,
  ajaxData?: object,
  { quiet, ...options }: CallOptions = {},
) {
  return new Promise<Answer<Body>>((resolve, reject) => {
    ajax({
      ...options,
      type,
      url,
      ajaxData,
      successFun: resolve,
      errorFun: body => {
        if (!quiet) alert.error(body.error_msg)
        reject(body)
      },
      // No answer came, and the user has been told so.
      completeFun: result => {
        if (result instanceof HttpFailure) reject({ error_code: 'NO_ANSWER', error_msg: '' } satisfies ApiResponse)
      },
    })
  })
}
