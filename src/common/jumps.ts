import { backOrOpen, backPage, openPage, relaunch, replacePage } from '@/kit/pages'

type Params = Record<string, unknown>

const GUARD_MILLISECONDS = 200

const escaped = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')

/** Sets one parameter of a route, as it is written: the value is not encoded. */
export function replaceParamVal(key: string, value: unknown, route: string) {
  const present = new RegExp(`([?&]${escaped(key)}=)[^&]*`, 'g')
  if (present.test(route)) return route.replace(present, (_, start: string) => `${start}${value}`)
  return `${route}${route.includes('?') ? '&' : '?'}${key}=${value}`
}

export const replaceParamVals = (params: Params | undefined, route: string) =>
  Object.entries(params ?? {}).reduce((built, [key, value]) => replaceParamVal(key, value, built), route)

const report = (error: unknown) => console.error('页面跳转失败：', error)

/** Lets only one jump through within 200 ms, whichever page and whichever of the jumps asks: fingers tap twice. */
function jump(navigate: () => Promise<unknown>) {
  if (url.isJump) return
  url.isJump = true
  setTimeout(() => (url.isJump = false), GUARD_MILLISECONDS)
  navigate().catch(report)
}

/**
 * The jumps that a tap makes at once. What comes by itself or later, while a page loads or after an answer, could be
 * taken for a second tap here and dropped: it goes through `openPage`, `replacePage`, `relaunch` and `backPage` of
 * `kit/pages.ts`.
 */
export const url = {
  isJump: false,
  /** Where the page can't be opened the user stays, with all that he has filled in. */
  toUrl: (route: string, params?: Params) => jump(() => openPage(replaceParamVals(params, route))),
  reLaunch: (route: string, params?: Params) => jump(() => relaunch(replaceParamVals(params, route))),
  /** The app has no tab pages of the phone's own. */
  switchTab: (route: string, params?: Params) => jump(() => relaunch(replaceParamVals(params, route))),
  /** A page that lies right below goes on as it was left. */
  backOrTo: (route: string) => jump(() => backOrOpen(route)),
  back: (count?: number) => jump(() => backPage(count || 1)),
  toReplace: (route: string, params?: Params) => jump(() => replacePage(replaceParamVals(params, route))),
  replaceParamVal,
  replaceParamVals,
}
