import { inject, markRaw, onBeforeUnmount, onMounted, shallowReactive, shallowRef, type Component, type InjectionKey } from 'vue'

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

/** What a page does when it is shown; what it gives back is run as soon as the page is covered or left. */
type ShowHook = () => unknown

let lastKey = 0

export class Page {
  readonly key = ++lastKey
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
  scroller?: HTMLElement
  private cleanups: (() => void)[] = []

  constructor(
    readonly address: string,
    readonly source: PageSource,
  ) {
    const { route, query } = parseAddress(address)
    this.route = route
    this.query = query
    this.title.value = source.window.title ?? ''
  }

  async wake() {
    this.component.value ??= markRaw(await this.source.load())
  }

  show() {
    if (this.shown.value) return
    this.shown.value = true
    for (const hook of [...this.showHooks]) this.runShowHook(hook)
  }

  runShowHook(hook: ShowHook) {
    const cleanup = hook()
    if (typeof cleanup === 'function') this.cleanups.push(cleanup as () => void)
  }

  hide() {
    if (!this.shown.value) return
    this.shown.value = false
    for (const cleanup of this.cleanups.splice(0)) cleanup()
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

function newPage(address: string) {
  const source = findPage(parseAddress(address).route)
  if (!source) throw new Error(`没有这个页面：${address}`)
  return new Page(address, source)
}

let lastMove: Promise<unknown> = Promise.resolve()

/** One move after the other: a page's file may still be loading when the next move is asked for. */
function inTurn<T>(move: () => Promise<T>): Promise<T> {
  const result = lastMove.then(move, move)
  lastMove = result.catch(() => undefined)
  return result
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
    await travel(-steps)
    await uncover(pageStack.length - steps)
  })
}

async function uncover(length: number) {
  await pageStack[length - 1]!.wake()
  topPage()?.hide()
  pageStack.splice(length)
  topPage()?.show()
}

async function followHistory(state: HistoryState | null) {
  const wanted = state?.stack
  if (!wanted?.length) return
  const last = wanted[wanted.length - 1]!
  const open = pageStack.findIndex(page => page.key === last.key)
  if (open >= 0) return open === pageStack.length - 1 ? undefined : uncover(open + 1)
  // A step forward to a page that was closed, or back from a lone page to the entry page.
  const page = newPage(last.address)
  await page.wake()
  topPage()?.hide()
  if (wanted.length > pageStack.length) pageStack.push(page)
  else pageStack.splice(0, pageStack.length, page)
  history.replaceState(stackState(pageStack), '', `/${page.route}`)
}

/**
 * Opens the first page: the one that was on top before a reload, else the one that the address names,
 * else the entry page. Resolves with the query that the app was started with.
 */
export async function startPages(options: { find: typeof findPage; entry: string }): Promise<Query> {
  findPage = options.find
  entryRoute = options.entry
  addEventListener('popstate', event => {
    if (awaited) return awaited()
    void inTurn(() => followHistory(event.state as HistoryState | null))
  })

  const earlier = (history.state as HistoryState | null)?.stack?.filter(({ address }) => findPage(parseAddress(address).route))
  if (earlier?.length) {
    const pages = earlier.map(({ address }) => newPage(address))
    await pages[pages.length - 1]!.wake()
    pageStack.push(...pages)
    history.replaceState(stackState(pageStack), '')
    return {}
  }
  const started = parseAddress(location.pathname + location.search)
  const page = newPage(findPage(started.route) ? location.pathname + location.search : `/${entryRoute}${location.search}`)
  await page.wake()
  pageStack.push(page)
  writeBottom()
  return started.query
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

/** Gives a function that does something later, unless the user has left the page by then. */
export function useLater() {
  const page = usePage()
  const timers = new Set<ReturnType<typeof setTimeout>>()
  onBeforeUnmount(() => timers.forEach(clearTimeout))
  return (milliseconds: number, action: () => void) => {
    const timer = setTimeout(() => {
      timers.delete(timer)
      if (page.shown.value) action()
    }, milliseconds)
    timers.add(timer)
  }
}
