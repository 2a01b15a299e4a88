import {
  inject,
  markRaw,
  nextTick,
  onBeforeUnmount,
  onMounted,
  shallowReactive,
  shallowRef,
  type Component,
  type InjectionKey,
} from 'vue'
import { actionSheet, modals, showToast } from './feedback'

export type Query = Record<string, string>

/** How a page's window looks; what is not set takes the default of `pages.ts`. */
export interface PageWindow {
  title?: string
  /** The page draws its own title bar. */
  customBar?: boolean
  whiteTitle?: boolean
  pullDownRefresh?: boolean
  /** A transparent window; the page below stays visible. */
  overlay?: boolean
  /** The back key leaves the app. */
  quitOnBack?: boolean
  background?: string
}

export interface PageSource {
  window: PageWindow
  load: () => Promise<Component>
}

type Listener = (payload?: any) => void

/** Carries results between a page and the one that opened it; it lives as long as that one opening. */
export class Channel {
  private listeners = new Map<string, Set<Listener>>()

  on(event: string, listener: Listener) {
    const listeners = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, listeners.add(listener))
    return () => void listeners.delete(listener)
  }

  emit(event: string, payload?: unknown) {
    this.listeners.get(event)?.forEach(listener => listener(payload))
  }
}

/** What is done when a page is shown; what it gives back is run as soon as the page is covered or left. */
type ShowHook = () => unknown

/** What a page gives when the messaging platform shares it. */
export interface ShareContent {
  title: string
  imageUrl: string
  path: string
}

let lastKey = 0

// Moves wait for one another: a file that never comes must not keep the user where he is.
const LONGEST_LOAD = 10_000

/** How many page files are on their way. */
export const filesLoading = shallowRef(0)

export class Page {
  readonly route: string
  /** Undecoded, as the address was written. */
  readonly query: Query
  readonly channel = new Channel()
  /** Empty for a page that has not been drawn since the app was reloaded. */
  readonly component = shallowRef<Component>()
  readonly title = shallowRef('')
  readonly shown = shallowRef(false)
  readonly showHooks = new Set<ShowHook>()
  readonly hideHooks = new Set<() => void>()
  readonly bottomHooks = new Set<() => void>()
  readonly refreshHooks = new Set<() => unknown>()
  readonly scrollHooks = new Set<(top: number) => void>()
  /** What lies open over the page, the uppermost last. The page itself takes no taps and keys meanwhile. */
  readonly popups = shallowReactive<{ close: () => void }[]>([])
  /** Time and battery above the page are drawn in white. */
  readonly whiteStatusBar = shallowRef(false)
  scroller?: HTMLElement
  readonly shareContent = shallowRef<() => ShareContent>()
  /** Only the page itself can end it: the back key doesn't, and no other page opens meanwhile. */
  staysOpen = false
  private cleanups = new Map<ShowHook, () => void>()

  constructor(
    readonly address: string,
    readonly source: PageSource,
    /** Names the page in the browser's history, also after a reload. */
    readonly key = ++lastKey,
  ) {
    lastKey = Math.max(lastKey, key)
    const { route, query } = parseAddress(address)
    this.route = route
    this.query = query
    this.title.value = source.window.title ?? ''
    this.whiteStatusBar.value = Boolean(source.window.whiteTitle)
  }

  async wake() {
    if (this.component.value) return
    filesLoading.value++
    let timer: ReturnType<typeof setTimeout>
    const tooLate = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new Error(`页面文件没有到：${this.route}`)), LONGEST_LOAD)
    })
    try {
      this.component.value = markRaw(await Promise.race([this.source.load(), tooLate]))
    } catch (error) {
      showToast({ title: '页面没有打开，请检查网络后再试' })
      throw error
    } finally {
      clearTimeout(timer!)
      filesLoading.value--
    }
  }

  show() {
    if (this.shown.value) return
    this.shown.value = true
    for (const hook of [...this.showHooks]) this.runShowHook(hook)
  }

  runShowHook(hook: ShowHook) {
    const cleanup = hook()
    if (typeof cleanup === 'function') this.cleanups.set(hook, cleanup as () => void)
  }

  /** Stops what a hook has started. */
  endShowHook(hook: ShowHook) {
    const cleanup = this.cleanups.get(hook)
    this.cleanups.delete(hook)
    cleanup?.()
  }

  hide() {
    if (!this.shown.value) return
    this.shown.value = false
    for (const hook of [...this.cleanups.keys()]) this.endShowHook(hook)
    for (const hook of [...this.hideHooks]) hook()
  }
}

/** Splits "/shop/goods?id=3" into its route "shop/goods" and its query, whose values stay as they were written. */
export function parseAddress(address: string) {
  const [path = '', ...rest] = address.split('?')
  const query: Query = {}
  for (const pair of rest.join('?').split('&')) {
    const end = pair.indexOf('=')
    const key = end < 0 ? pair : pair.slice(0, end)
    if (key) query[key] = end < 0 ? '' : pair.slice(end + 1)
  }
  return { route: path.replace(/^\/+/, ''), query }
}

/** The open pages, the visible one last. */
export const pageStack = shallowReactive<Page[]>([])

export const topPage = () => pageStack[pageStack.length - 1]

let findPage: (route: string) => PageSource | undefined = () => undefined
let entryRoute = ''

/** Whether the app has the page of an address. */
export const hasPage = (address: string) => Boolean(findPage(parseAddress(address).route))

interface HistoryState {
  stack: { key: number; address: string }[]
}

const stackState = (pages: readonly Page[]): HistoryState => ({
  stack: pages.map(({ key, address }) => ({ key, address })),
})

// Below a lone page that is not the entry page lies one more history entry: the way back from it leads to the
// entry page, which alone may be left by the back key.
const entriesBelow = () => (pageStack[0] && pageStack[0].route !== entryRoute ? 1 : 0)

let awaited: (() => void) | undefined

/** Moves in the browser's history without the move being taken for the user's own. */
function travel(steps: number) {
  if (!steps) return Promise.resolve()
  return new Promise<void>(resolve => {
    const done = () => {
      awaited = undefined
      clearTimeout(timer)
      resolve()
    }
    const timer = setTimeout(done, 300)
    awaited = done
    history.go(steps)
  })
}

/** How the pages of a route look; nothing for a route that no page has. */
export const pageWindow = (route: string) => findPage(route)?.window

function newPage(address: string, key?: number) {
  if (topPage()?.staysOpen) throw new Error(`现在不能离开这一页，没有打开：${address}`)
  const source = findPage(parseAddress(address).route)
  if (!source) throw new Error(`没有这个页面：${address}`)
  return new Page(address, source, key)
}

/** The pages that a history entry holds: those still open as they are, the others to be drawn anew. */
const pagesOf = (state: HistoryState | null) =>
  (state?.stack ?? [])
    .filter(({ address }) => findPage(parseAddress(address).route))
    .map(({ key, address }) => pageStack.find(page => page.key === key) ?? newPage(address, key))

let layer: (() => void) | undefined

function dropLayer() {
  const close = layer
  layer = undefined
  close?.()
  return Boolean(close)
}

let lastMove: Promise<unknown> = Promise.resolve()

/** One move after the other: a page's file may still be loading when the next move is asked for. */
function inTurn<T>(move: () => Promise<T>): Promise<T> {
  const result = lastMove.then(async () => {
    if (dropLayer()) await travel(-1)
    return move()
  })
  lastMove = result.catch(() => undefined)
  return result
}

/**
 * Tells that something lies over the page which the back key closes, such as a picture. Gives back the function that
 * closes it; a move to another page closes it too.
 */
export function coverPage(close: () => void) {
  void inTurn(async () => {
    layer = close
    history.pushState(history.state, '')
  })
  return () => void inTurn(async () => undefined)
}

/** Opens a page on top of the current one; the opener hears what the page emits. */
export function openPage(address: string, events: Record<string, Listener> = {}) {
  return inTurn(async () => {
    const page = newPage(address)
    for (const [event, listener] of Object.entries(events)) page.channel.on(event, listener)
    await page.wake()
    topPage()?.hide()
    pageStack.push(page)
    history.pushState(stackState(pageStack), '', `/${page.route}`)
    return page.channel
  })
}

export function replacePage(address: string) {
  return inTurn(async () => {
    if (pageStack.length < 2) return restart(address)
    const page = newPage(address)
    await page.wake()
    topPage()?.hide()
    pageStack.splice(-1, 1, page)
    history.replaceState(stackState(pageStack), '', `/${page.route}`)
  })
}

/** Closes every page and opens this one. */
export const relaunch = (address: string) => inTurn(() => restart(address))

async function restart(address: string) {
  const page = newPage(address)
  await page.wake()
  topPage()?.hide()
  await travel(-(pageStack.length + entriesBelow() - 1))
  pageStack.splice(0, pageStack.length, page)
  writeBottom()
}

function writeBottom() {
  const page = pageStack[0]!
  if (page.route === entryRoute) {
    history.replaceState(stackState([page]), '', `/${page.route}`)
    return
  }
  history.replaceState({ stack: [{ key: 0, address: `/${entryRoute}` }] } satisfies HistoryState, '', `/${entryRoute}`)
  history.pushState(stackState([page]), '', `/${page.route}`)
}

/** Closes the given number of pages; the last one stays. Fails when there is no page below. */
export function backPage(count = 1) {
  return inTurn(async () => {
    const steps = Math.min(count, pageStack.length - 1)
    if (steps < 1) throw new Error('下面没有页面了')
    const left = pageStack.slice(0, -steps)
    await left[left.length - 1]!.wake()
    await travel(-steps)
    await showStack(left)
  })
}

async function showStack(pages: Page[]) {
  const top = pages[pages.length - 1]!
  await top.wake()
  if (top !== topPage()) topPage()?.hide()
  pageStack.splice(0, pageStack.length, ...pages)
  // The page that was left ends before the one below it shows.
  await nextTick()
  top.show()
}

/** The user went back or forward with the browser's or the phone's own keys. */
async function followHistory(state: HistoryState | null) {
  const stay = () => history.pushState(stackState(pageStack), '', `/${topPage()!.route}`)
  // A dialog wants its answer; anything else that lies over the page is closed first.
  const popup = topPage()?.popups.at(-1)
  const isCovered = modals.length || actionSheet.value || popup
  if (!modals.length) {
    if (actionSheet.value) actionSheet.value.answer(-1)
    else popup?.close()
  }
  if (isCovered || topPage()?.staysOpen) return stay()
  const pages = pagesOf(state)
  if (pages.length) await showStack(pages).catch(stay)
}

/**
 * Opens the first page: the one that was on top before a reload, else the one that the address names,
 * else the entry page. Resolves with the query that the app was started with.
 */
export function startPages(options: { find: typeof findPage; entry: string }): Promise<Query> {
  findPage = options.find
  entryRoute = options.entry
  addEventListener('popstate', event => {
    if (awaited) return awaited()
    if (dropLayer()) return void actionSheet.value?.answer(-1)
    void inTurn(() => followHistory(event.state as HistoryState | null))
  })

  return inTurn(async () => {
    const earlier = pagesOf(history.state as HistoryState | null)
    if (earlier.length) {
      await earlier[earlier.length - 1]!.wake()
      pageStack.push(...earlier)
      return {}
    }
    const { route, query } = parseAddress(location.pathname + location.search)
    const source = findPage(route)
    // What lies over a page is the app's own affair: a link must not bring its own update, for instance.
    const isOpenToLinks = source && !source.window.overlay
    const page = newPage(`/${isOpenToLinks ? route : entryRoute}${location.search}`)
    await page.wake()
    pageStack.push(page)
    writeBottom()
    return query
  })
}

/** The way back of every title bar: one page back, or to the entry page where nothing lies below. */
export const backOrHome = () => (pageStack.length > 1 ? backPage() : relaunch(`/${entryRoute}`))

// What a page's own code calls

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that the calling component stands on. */
export function usePage() {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage belongs in the setup of a page or of a component on it')
  return page
}

/** Time and battery stand on something dark for as long as the calling component lives. */
export function useWhiteStatusBar({ whiteStatusBar } = usePage()) {
  const before = whiteStatusBar.value
  whiteStatusBar.value = true
  onBeforeUnmount(() => (whiteStatusBar.value = before))
}

function attach<T>(hooks: Set<T>, hook: T) {
  hooks.add(hook)
  onBeforeUnmount(() => hooks.delete(hook))
}

/**
 * Runs whenever the page comes to the front: at first, on the way back to it and when the app returns to the
 * foreground. What the hook starts it stops by giving back a function.
 */
export function onShow(hook: ShowHook) {
  const page = usePage()
  // A component that appears while its page is in front has missed that page's show.
  const late = page.shown.value
  attach(page.showHooks, hook)
  // A component may go while its page stays, a tab's for instance.
  onBeforeUnmount(() => page.endShowHook(hook))
  if (late) onMounted(() => page.shown.value && page.runShowHook(hook))
}

export function onHide(hook: () => void) {
  attach(usePage().hideHooks, hook)
}

export function onReachBottom(hook: () => void) {
  attach(usePage().bottomHooks, hook)
}

/** Hears the distance from the page's top in px, at most once a frame. */
export function onScroll(hook: (top: number) => void) {
  attach(usePage().scrollHooks, hook)
}

/** The refresh indicator stays until the promise that the hook gives back has settled. */
export function onPullDownRefresh(hook: () => unknown) {
  attach(usePage().refreshHooks, hook)
}

/**
 * Gives a function that does something later, unless the user has left the page by then. While he looks at another app
 * it waits for his return.
 */
export function useLater() {
  const page = usePage()
  const timers = new Set<ReturnType<typeof setTimeout>>()
  onBeforeUnmount(() => timers.forEach(clearTimeout))
  const due: (() => void)[] = []
  onShow(() => due.splice(0).forEach(action => action()))
  return (milliseconds: number, action: () => void) => {
    const timer = setTimeout(() => {
      timers.delete(timer)
      if (page.shown.value) action()
      else if (page === topPage()) due.push(action)
    }, milliseconds)
    timers.add(timer)
  }
}
