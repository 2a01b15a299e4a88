import {
  inject,
  markRaw,
  nextTick,
  onBeforeUnmount,
  onMounted,
  shallowReactive,
  shallowRef,
  watch,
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
  /** The title stands on the page's own ground. */
  plainBar?: boolean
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

  /** Gives back whether anybody heard it: a page that has been loaded again has no opener that listens. */
  emit(event: string, payload?: unknown) {
    const listeners = this.listeners.get(event)
    listeners?.forEach(listener => listener(payload))
    return Boolean(listeners?.size)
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

/** What is shared, and where to. */
export interface ShareRequest {
  /** The platform's own menu, or a button on the page. */
  from: 'menu' | 'button'
  /** Into a chat, or among the posts that all friends see. */
  to: 'friend' | 'timeline'
  /** What the button stands beside, a story for instance. */
  id?: number | string
}

// Each run begins later than all others: no page takes the key of one that another run or tab has left.
let lastKey = Date.now() * 1000

/** Another app is in front: a page that opens or comes back meanwhile is shown with the user's return. */
let isAway = false

// Moves wait for one another: a file that never comes must not keep the user where he is.
const LONGEST_LOAD = 10_000

/** How many page files are on their way. */
export const filesLoading = shallowRef(0)

/** A page didn't open: its file hasn't come, which the user has been told, or he has gone back meanwhile. */
export class PageFailure extends Error {}

/** Gives up the page file that is on its way. There is only one, since moves wait for one another. */
let stopWaiting = () => {}

/** Fetches a file without which a page can't open. One that didn't come is fetched anew the next time. */
async function fetchFile<File>(route: string, load: () => Promise<File>) {
  filesLoading.value++
  let timer: ReturnType<typeof setTimeout>
  let isWanted = true
  const noFile = new Promise<never>((_, reject) => {
    const giveUp = () => reject(new Error(`页面文件没有到：${route}`))
    timer = setTimeout(giveUp, LONGEST_LOAD)
    stopWaiting = () => {
      isWanted = false
      giveUp()
    }
  })
  try {
    return await Promise.race([load(), noFile])
  } catch (cause) {
    if (isWanted) showToast({ title: '页面没有打开，请检查网络后再试' })
    throw new PageFailure(`页面没有打开：${route}`, { cause })
  } finally {
    clearTimeout(timer!)
    filesLoading.value--
  }
}

/** The frame that a page is pulled down in. */
export async function loadPullRefresh() {
  const [{ PullRefresh }] = await Promise.all([
    import('vant/es/pull-refresh'),
    import('vant/es/pull-refresh/style/index'),
  ])
  return PullRefresh
}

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
  readonly shareContent = shallowRef<(request: ShareRequest) => ShareContent>()
  /** Whether its content stands there; the page's frame says so. */
  readonly isDrawn = shallowRef(true)
  /** The run began with it; no page has led here. */
  isStart = false
  /** Only the page itself can end it: the back key doesn't, and no other page opens meanwhile. */
  staysOpen = false
  /** Has its say before the user goes back from the page; gives whether he stays for now. */
  asksToStay?: () => boolean
  private isEnded = false
  private cleanups = new Map<ShowHook, () => void>()

  constructor(
    readonly address: string,
    readonly source: PageSource,
    /** Names the page in the browser's history, also after a reload. */
    readonly key = ++lastKey,
    /** Who was logged in when it was opened, or later on it; 0 nobody. */
    public owner = 0,
  ) {
    const { route, query } = parseAddress(address)
    this.route = route
    this.query = query
    this.title.value = source.window.title ?? ''
    this.whiteStatusBar.value = Boolean(source.window.whiteTitle)
  }

  /** What it gives when it is shared now: nothing before it has loaded, or when it couldn't. */
  get sharing() {
    return this.isDrawn.value ? this.shareContent.value : undefined
  }

  async wake() {
    if (this.component.value || this.isEnded) return
    const { load, window } = this.source
    const [component] = await fetchFile(this.route, () =>
      Promise.all([load(), window.pullDownRefresh && loadPullRefresh()]),
    )
    this.component.value = markRaw(component)
  }

  show() {
    if (this.shown.value || isAway) return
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

  /** Nothing of it goes on or is drawn again, though it lies in the stack for another moment. */
  end() {
    this.hide()
    this.isEnded = true
    this.owner = 0
    this.staysOpen = false
    this.component.value = undefined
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

export function leaveApp() {
  isAway = true
  topPage()?.hide()
}

export function returnToApp() {
  isAway = false
  topPage()?.show()
}

type FindPage = (route: string) => PageSource | undefined

export interface AppPages {
  /** The page that the app starts with; it is there at once. */
  entry: { route: string; source: PageSource }
  /** Fetches the table of all the others. */
  loadTable: () => Promise<FindPage>
  /** The id of the person who is logged in, or 0. */
  user: () => number
}

let appPages: AppPages
let entryRoute = ''
let findInTable: FindPage | undefined

/** The first page that isn't the entry page needs the table; it opens sooner when the table is there before. */
export async function loadPageTable() {
  findInTable ??= await appPages.loadTable()
}

const findPage: FindPage = route => (route === entryRoute ? appPages.entry.source : findInTable?.(route))

/**
 * Whether the app has the page of an address that a link brings along. What lies over a page is the app's own affair: a
 * link must not bring its own update, for instance.
 */
export function canLinkOpen(address: string) {
  const source = findPage(parseAddress(address).route)
  return Boolean(source && !source.window.overlay)
}

interface HistoryState {
  stack: { key: number; address: string; owner?: number }[]
  isDoubled?: boolean
  /** Something lies over the page which the back key closes; a restart has closed it as well. */
  isLayer?: boolean
}

/** The entry page lies twice in the history, since something has opened over it. */
let isDoubled = false

const stackState = (pages: readonly Page[]): HistoryState => ({
  stack: pages.map(({ key, address, owner }) => ({ key, address, owner })),
  isDoubled,
})

// Below a lone page that is not the entry page lies one more history entry: the way back from it leads to the
// entry page, which alone may be left by the back key.
const entriesBelow = () => (isDoubled || (pageStack[0] && pageStack[0].route !== entryRoute) ? 1 : 0)

/** How many of the app's history entries lie below the one that is to show the open pages. */
const position = () => pageStack.length - 1 + entriesBelow()

/** The same for the entry that the browser stands on: quick keys may have led further than the pages have followed. */
function positionInHistory() {
  // A first page that didn't open has written none.
  if (!history.state) return 0
  const { stack, isDoubled, isLayer }: HistoryState = history.state
  const isOverEntry = isDoubled || parseAddress(stack[0]!.address).route !== entryRoute
  return stack.length - 1 + Number(isOverEntry) + Number(Boolean(isLayer))
}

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

async function sourceOf(address: string) {
  const { route } = parseAddress(address)
  if (route !== entryRoute && !findInTable) await fetchFile(route, loadPageTable)
  return findPage(route)
}

async function newPage(address: string, key?: number, owner = appPages.user()) {
  if (topPage()?.staysOpen) throw new Error(`现在不能离开这一页，没有打开：${address}`)
  const source = await sourceOf(address)
  if (!source) throw new Error(`没有这个页面：${address}`)
  return new Page(address, source, key, owner)
}

/** Whether two ids are those of two people; 0 is nobody's. */
export const isOther = (one?: number, another?: number) => Boolean(one && another && one !== another)

/** The pages that a history entry holds: those still open as they are, the others to be drawn anew. */
async function pagesOf({ stack }: HistoryState) {
  const user = appPages.user()
  // Somebody else's aren't drawn anew in the name of who is logged in now.
  if (stack.some(({ owner }) => isOther(owner, user))) return []
  const pages: Page[] = []
  for (const { key, address, owner } of stack) {
    const open = pageStack.find(page => page.key === key)
    // An update may have taken a page away.
    if (!open && !(await sourceOf(address))) return []
    pages.push(open ?? (await newPage(address, key, owner || user)))
  }
  return pages
}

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
export function closeOnBack(close: () => void) {
  void inTurn(async () => {
    layer = close
    history.pushState({ ...history.state, isLayer: true }, '')
  })
  return () => void inTurn(async () => undefined)
}

/** A dialog, a sheet or a popup of the page: the back key closes that first. */
const hasPopup = () => Boolean(modals.length || actionSheet.value || topPage()?.popups.length)

/** Nothing lies below the entry page: the back key would leave the app, and not close what lies over it. */
function keepFromLeaving() {
  // This is closed by the key anyway.
  if (layer) return
  void inTurn(async () => {
    if (pageStack.length !== 1 || topPage()!.route !== entryRoute || isDoubled === hasPopup()) return
    isDoubled = !isDoubled
    await stay()
  })
}

/** Pages on their way, by address. */
const opening = new Map<string, Promise<Channel>>()

/** While a page's file is on its way, another tap doesn't open the page once more. */
function open(address: string, move: (isWanted: () => boolean) => Promise<Page>) {
  const earlier = opening.get(address)
  if (earlier) return earlier
  const isWanted = () => opening.get(address) === result
  const result: Promise<Channel> = inTurn(async () => (await move(isWanted)).channel).finally(() => {
    if (isWanted()) opening.delete(address)
  })
  opening.set(address, result)
  return result
}

/** The next page, ready to be drawn. Who goes back while its file is on its way doesn't want it any more. */
async function nextPage(address: string, isWanted: () => boolean) {
  const page = await newPage(address)
  await page.wake()
  if (!isWanted()) throw new PageFailure(`返回在先，没有打开：${address}`)
  topPage()?.hide()
  return page
}

// These four are for jumps that come by themselves or later, while a page loads or after an answer, and for an opener
// that listens to its page. What a tap opens at once goes through `url` in `common/jumps.ts`, which drops a second tap.

/** Opens a page on top of the current one; the opener hears what the page emits. */
export const openPage = (address: string, events: Record<string, Listener> = {}) =>
  open(address, async isWanted => {
    const page = await nextPage(address, isWanted)
    for (const [event, listener] of Object.entries(events)) page.channel.on(event, listener)
    pageStack.push(page)
    history.pushState(stackState(pageStack), '', `/${page.route}`)
    return page
  })

export const replacePage = (address: string) =>
  open(address, async isWanted => {
    if (pageStack.length < 2) return restart(address)
    const page = await nextPage(address, isWanted)
    pageStack.splice(-1, 1, page)
    history.replaceState(stackState(pageStack), '', `/${page.route}`)
    return page
  })

/** Closes every page and opens this one. */
export const relaunch = (address: string) => open(address, () => restart(address))

async function restart(address: string) {
  const page = await newPage(address)
  await page.wake()
  topPage()?.hide()
  await travel(-positionInHistory())
  isDoubled = false
  pageStack.splice(0, pageStack.length, page)
  writeBottom()
  return page
}

/** Ends every page at once, with its questions and what was about to open; then the entry page takes their place. */
export function startOver() {
  opening.clear()
  stopWaiting()
  modals.length = 0
  actionSheet.value = undefined
  for (const page of pageStack) page.end()
  return relaunch(`/${entryRoute}`)
}

function writeBottom() {
  const page = pageStack[0]!
  if (page.route === entryRoute) {
    history.replaceState(stackState([page]), '', `/${page.route}`)
    return
  }
  history.replaceState(
    { stack: [{ key: ++lastKey, address: `/${entryRoute}` }] } satisfies HistoryState,
    '',
    `/${entryRoute}`,
  )
  history.pushState(stackState([page]), '', `/${page.route}`)
}

/** Closes the given number of pages; the last one stays. Fails when there is no page below. */
export function backPage(count = 1) {
  // What was to open won't any more, and who taps again means it.
  opening.clear()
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

/** Leads the history back to the open pages. Entries below are written at once: a next back key must not leave the app. */
async function stay() {
  const steps = positionInHistory() - position()
  if (steps > 0) return travel(-steps)
  for (let left = -steps - 1; left >= 0; left--) {
    const pages = pageStack.slice(0, pageStack.length - left)
    history.pushState(stackState(pages), '', `/${pages.at(-1)!.route}`)
  }
}

/** The user went back or forward with the browser's or the phone's own keys. */
async function followHistory() {
  // What lay over a page isn't there any more when the forward key leads to it.
  if (history.state?.isLayer) await travel(-1)
  const state: HistoryState | null = history.state
  const steps = state ? positionInHistory() - position() : 0
  if (!state || !steps) return
  // A dialog wants its answer; anything else that lies over the page is closed first.
  if (hasPopup()) {
    await stay()
    if (modals.length) return
    if (actionSheet.value) actionSheet.value.answer(-1)
    else topPage()?.popups.at(-1)?.close()
    return
  }
  const { key, staysOpen, asksToStay } = topPage()!
  if (staysOpen || state.stack.at(-1)!.key === key || (steps < 0 && asksToStay?.())) return stay()
  try {
    const pages = await pagesOf(state)
    if (!pages.length) return await stay()
    isDoubled = Boolean(state.isDoubled)
    await showStack(pages)
  } catch {
    await stay()
  }
}

/**
 * Opens the first page: the one that was on top before a reload, else the one that the address names,
 * else the entry page. Resolves with the query that the app was started with.
 */
export function startPages(pages: AppPages): Promise<Query> {
  appPages = pages
  entryRoute = pages.entry.route
  watch([topPage, hasPopup], keepFromLeaving)
  addEventListener('popstate', () => {
    if (awaited) return awaited()
    opening.clear()
    if (dropLayer()) actionSheet.value?.answer(-1)
    void inTurn(followHistory)
  })

  return inTurn(async () => {
    if (history.state?.isLayer) await travel(-1)
    const state: HistoryState | null = history.state
    if (state) {
      let earlier = await pagesOf(state)
      if (earlier.length) isDoubled = Boolean(state.isDoubled)
      else {
        earlier = [await newPage(`/${entryRoute}`)]
        await travel(-positionInHistory())
        history.replaceState(stackState(earlier), '', `/${entryRoute}`)
      }
      await earlier[earlier.length - 1]!.wake()
      for (const page of earlier) page.isStart = true
      pageStack.push(...earlier)
      return {}
    }
    const { route, query } = parseAddress(location.pathname + location.search)
    if (route) await sourceOf(route)
    // Nobody has done anything on it yet, whoever was logged in last.
    const page = await newPage(`/${canLinkOpen(route) ? route : entryRoute}${location.search}`, undefined, 0)
    await page.wake()
    page.isStart = true
    pageStack.push(page)
    writeBottom()
    return query
  })
}

/** One page back, or to the entry page where nothing lies below. */
export const backOrHome = () => (pageStack.length > 1 ? backPage() : relaunch(`/${entryRoute}`))

/** The arrow of every title bar: the page has its say first, as with the back key. */
export const leavePage = async () => topPage()?.asksToStay?.() || backOrHome()

export const liesBelow = (address: string) => pageStack.at(-2)?.route === parseAddress(address).route

/** Puts a page in this one's place, or goes back to it where it lies right below, as it was left. */
export const backOrReplace = (address: string) => (liesBelow(address) ? backPage() : replacePage(address))

/** Opens a page, or goes back to it in the same way. */
export const backOrOpen = (address: string) => (liesBelow(address) ? backPage() : openPage(address))

// What a page's own code calls

export const pageKey: InjectionKey<Page> = Symbol('page')

/** Whether Vue caught an error while it drew something, by what it tells of the place; built apps hear a number. */
export const isFromDrawing = (info: string) =>
  /^(setup function|render function|component update)$|#runtime-(0|1|15)$/.test(info)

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
