import { backPage, openPage, relaunch, replacePage } from '@/kit/pages'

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

/** Lets only one jump through within 200 ms, whichever page and whichever of the jumps asks. */
function jump(navigate: () => Promise<unknown>) {
  if (url.isJump) return
  url.isJump = true
  setTimeout(() => (url.isJump = false), GUARD_MILLISECONDS)
  navigate().catch(report)
}

export const url = {
  isJump: false,
  /** A page that can't be opened over the others takes their place; one that can't be had at all changes nothing. */
  toUrl(route: string, params?: Params) {
    const address = replaceParamVals(params, route)
    jump(() => openPage(address).catch(() => relaunch(address)))
  },
  reLaunch: (route: string, params?: Params) => jump(() => relaunch(replaceParamVals(params, route))),
  /** The app has no tab pages of the phone's own. */
  switchTab: (route: string, params?: Params) => jump(() => relaunch(replaceParamVals(params, route))),
  back: (count?: number) => jump(() => backPage(count || 1)),
  toReplace: (route: string, params?: Params) => jump(() => replacePage(replaceParamVals(params, route))),
  replaceParamVal,
  replaceParamVals,
}
