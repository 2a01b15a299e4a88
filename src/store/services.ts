import type { HttpAnswer, HttpFailure } from '@/kit/http'

/** What the server answers: `error_msg` is "ok" on success, else the text for the user. */
export interface ApiResponse<Data = any, List = any> {
  error_msg: string
  error_code?: string
  data?: Data
  list?: List
  token?: string
}

export interface PagedList<Item> {
  data: Item[]
  current_page: number
  /** 0 when there are no items. */
  last_page: number
  next_page_url?: string | null
  total: number
  per_page: number
}

/** What stands for a list that the server left out, since there is nothing in it. */
export const noPage = <Item>(): PagedList<Item> => ({ data: [], current_page: 1, last_page: 0, total: 0, per_page: 0 })

export interface AjaxOptions {
  /** Path below the server's address. */
  url: string
  type?: 'GET' | 'POST' | 'PUT' | 'DELETE'
  /** The query of a GET, the body of the other methods. */
  ajaxData?: object | string
  /** Show the masked spinner while the call runs. */
  isLoading?: boolean
  /** Drop the call while nobody is logged in: none of its callbacks runs. */
  checkLogin?: boolean
  /** Show a refusal as a dialog that leads back, in place of `errorFun`. */
  showModal?: boolean
  headers?: Record<string, string>
  /** In milliseconds; without one the call is never given up. */
  timeout?: number
  /** When no answer comes, who has sent it looks himself what has become of it: nothing is said of that. */
  isLookedFor?: boolean
  /** A success without the server's record is a failure: something on the way may answer in its place. */
  wantsRecord?: boolean
  successFun?: (body: any) => void
  errorFun?: (body: ApiResponse, status: number) => void
  completeFun?: (result: HttpAnswer | HttpFailure) => void
}

/** Services that stand above the store; start-up hands them down to it. */
export interface Services {
  ajax: (options: AjaxOptions) => void
  alert: { error: (text?: string) => void }
}

export let services: Services

export function connectServices(given: Services) {
  services = given
}
