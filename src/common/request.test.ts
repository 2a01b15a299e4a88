/*
 * Runs the app's calls, login and store against a server that answers from a table of paths, and
 * checks what callers hear and what is sent. `newRun` loads the modules afresh on a new storage,
 * so no queue, token or login passes from one run to the next. `ask` notes the callbacks of a call
 * in their order, `settle` moves the fake clock on so that answers and timeouts arrive, and `sent`
 * and `requests` hold what reached the server, oldest first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, watch } from 'vue'
import type { Channel, Page } from '@/kit/pages'
import { stubStorage } from '@/kit/testing'
import type { PopupConfig } from '@/store'

/**
 * "no answer" fails at once as a broken connection does, while "silence" never settles, so that
 * only a time limit of the app can end the call. A promise lets a test choose the moment of the
 * answer.
 */
type Answer = [status: number, body: object | string] | 'no answer' | 'silence' | Promise<[number, object]>

const OK = { error_msg: 'ok' }
const GUEST: Answer = [200, { ...OK, data: { is_user: 0 } }]
const USER: Answer = [200, { ...OK, data: { is_user: 1, user_id: 7 } }]
const refusal = (error_code: string): Answer => [401, { error_code, error_msg: error_code }]

/** What a route answers: always the same, or one after the other and then the last again. */
type Routes = Record<string, Answer | Answer[]>

/** The app's services as they stand at the start of a run, and a server that answers as told. */
async function newRun(routes: Routes, stored: Record<string, unknown> = {}) {
  // Has to come before the imports below: they then create new modules, which find the storage and
  // the transport of this run already in place.
  vi.resetModules()
  const kept = Object.entries(stored).map(([key, value]) => [`molvi.${key}`, JSON.stringify(value)])
  stubStorage(Object.fromEntries(kept))
  const sent: string[] = []
  const requests: Request[] = []
  const { useTransport } = await import('@/kit/http')
  useTransport(async request => {
    const { pathname, search } = new URL(request.url)
    sent.push(pathname + search)
    requests.push(request)
    // The routes of a test come last and so replace the two defaults, a guest and the token "new".
    // A path that is in neither throws, which the app meets as a failed request.
    const given = { '/api/status': GUEST, '/api/init': [200, { ...OK, token: 'new' }], ...routes }[pathname]
    if (!given) throw new Error(`nobody answers ${pathname}`)
    // A single answer is an array too, `[200, {...}]`. Only a first element that is no number
    // marks a list of answers.
    const several = Array.isArray(given) && typeof given[0] !== 'number'
    const list = given as Answer[]
    // `shift` uses the list up until one answer is left, and that one repeats: `[USER, GUEST]`
    // gives a user once and then a guest for the rest of the run.
    const answer = await (several ? (list.length > 1 ? list.shift()! : list[0]!) : (given as Answer))
    if (answer === 'no answer') throw new TypeError('Failed to fetch')
    if (answer === 'silence') return new Promise<never>(() => undefined)
    const [status, body] = answer
    return new Response(typeof body === 'string' ? body : JSON.stringify(body), { status })
  })

  const { tools } = await import('./tools')
  const { session, beginSession, endSession } = await import('./session')
  const { useStore } = await import('@/store')
  const { connectServices } = await import('@/store/services')
  const { networkType } = await import('@/kit/network')
  const { modals } = await import('@/kit/feedback')
  const { loading } = await import('@/kit/loading')
  const { pageStack } = await import('@/kit/pages')
  connectServices(tools)
  vi.spyOn(console, 'error').mockImplementation(() => undefined)

  /** Makes a call and notes what its caller hears. */
  const ask = (url: string, options: object = {}) => {
    // The returned array goes on filling after `ask` has returned, so a test can look at it at
    // several moments. A callback given in `options` replaces the one that notes here.
    const heard: unknown[] = []
    tools.ajax({
      url,
      successFun: (body: { data?: unknown }) => heard.push(['success', body.data]),
      errorFun: ({ error_msg }: { error_msg: string }, status: number) => heard.push(['error', error_msg, status]),
      completeFun: () => heard.push('complete'),
      ...options,
    })
    return heard
  }
  // The async form also lets promises settle between the timers, which a chain of status, token
  // and call needs.
  const settle = (milliseconds = 1000) => vi.advanceTimersByTimeAsync(milliseconds)
  const run = { tools, session, beginSession, endSession, store: useStore(), networkType, modals, loading, pageStack }
  return { ...run, ask, settle, sent, requests }
}

beforeEach(() => void vi.useFakeTimers())

test('the first calls of a run wait for a tested token and then go out in order, each with its own data', async () => {
  const { ask, settle, sent, requests } = await newRun({
    '/api/status': refusal('AUTHORIZATION_INVALID'),
    '/api/posts': [
      [200, { data: 'one' }],
      [200, { data: 'two' }],
    ],
    '/api/users': [200, { data: 'user' }],
  })
  const first = ask('/api/posts', { ajaxData: { page: 1 } })
  const same = [ask('/api/users'), ask('/api/users')]
  const second = ask('/api/posts', { ajaxData: { page: 2 } })
  const forUsers = ask('/api/orders', { checkLogin: true })
  await settle()
  // The two equal calls for users went out as one. `/api/orders` is not among them: it asks for a
  // login, and nobody is logged in.
  expect(sent).toEqual(['/api/status', '/api/init', '/api/posts?page=1', '/api/users', '/api/posts?page=2'])
  // The first two requests are the status and the new token; the third is the first that a caller
  // asked for.
  expect(requests[2]!.headers.get('Authorization')).toBe('new')
  expect([first, second]).toEqual([
    [['success', 'one'], 'complete'],
    [['success', 'two'], 'complete'],
  ])
  for (const heard of same) expect(heard).toEqual([['success', 'user'], 'complete'])
  // A call that is still parked hears nothing, not even `completeFun`.
  expect(forUsers).toEqual([])
})

test('a failed token check fails the calls that wait, keeps the login, and is made again with the next call', async () => {
  const { ask, settle, sent, tools } = await newRun(
    {
      '/api/status': [
        'no answer',
        [502, '<html>Bad gateway</html>'],
        [500, { error_msg: 'SQLSTATE' }],
        'silence',
        USER,
      ],
      '/api/users': [200, { data: 'user' }],
    },
    { Authorization1: 'mine' },
  )
  const failed = [['error', undefined, 500], 'complete']
  // Each round meets the next answer of `/api/status`: three failures, then the silence, which
  // gives only `complete`, then the user. The 30 seconds are there for the silent one to run out.
  for (const expected of [failed, failed, failed, ['complete'], [['success', 'user'], 'complete']]) {
    const heard = ask('/api/users')
    await settle(30_000)
    expect(heard).toEqual(expected)
  }
  // Four rounds end at the status check, so `/api/users` is reached only in the fifth.
  expect(sent).toEqual([...Array(5).fill('/api/status'), '/api/users'])
  expect(tools.token.get()).toBe('mine')
})

// The server's own words reach the caller here only with 201. Those of 404 and 422 are blanked,
// and a stack trace or a gateway's page gives way to a sentence for the user. A missing login is
// no error to the caller: he hears only that the call is over.
test.each<[string, Answer, unknown[]]>([
  ['created', [201, { error_msg: 'made' }], [['error', 'made', 201], 'complete']],
  ['not found', [404, { error_msg: 'no such path' }], [['error', '', 404], 'complete']],
  ['invalid', [422, { error_msg: 'page must be a number' }], [['error', '', 422], 'complete']],
  ['broken', [500, 'stack trace'], [['error', '抱歉！系统出了点小问题，请联系客服或管理员处理', 500], 'complete']],
  ['busy', [503, '<html>Bad gateway</html>'], [['error', '服务器正忙，请稍后再试', 503], 'complete']],
  ['too large', [413, '<html>Too large</html>'], [['error', '文件太大了，请换一个小一点的', 413], 'complete']],
  ['refused for want of a login', refusal('NO LOGIN'), ['complete']],
])('an answer other than success: %s', async (_, answer, expected) => {
  const { ask, settle } = await newRun({ '/api/x': answer })
  const heard = ask('/api/x')
  await settle()
  expect(heard).toEqual(expected)
})

test.each<[string, Answer | Answer[], unknown]>([
  ['an answer', [200, { data: 1 }], { data: 1 }],
  ['a refusal', [400, { error_msg: '手机号已注册' }], { error_msg: '手机号已注册' }],
  ["a gateway's page with status 200", [200, '<html>Log in to the Wi-Fi</html>'], { error_msg: '' }],
  ['a body that was cut off', [200, '{"error_msg":"o'], { error_msg: '' }],
  ['a record of something else', [200, { state: 'up' }], { error_msg: '' }],
  ['no answer in time', 'silence', { error_code: 'NO_ANSWER', error_msg: '' }],
  ['a refusal that leads to the login page', refusal('NO LOGIN'), { error_code: 'NO LOGIN', error_msg: '' }],
  ['a refusal that asks for a new login', refusal('RESET LOGIN'), { error_code: 'RESET LOGIN', error_msg: '' }],
  ['a new token, then an answer', [refusal('AUTHORIZATION_INVALID'), [200, { data: 2 }]], { data: 2 }],
])('whoever waits for a call hears the end of it: %s', async (_, answer, expected) => {
  const { settle } = await newRun({ '/api/x': answer })
  const { call } = await import('./call')
  const heard = vi.fn()
  // The same function takes success and failure, so the row holds what came in either case, and a
  // promise that stayed open would show as no call at all.
  call('GET', '/api/x').then(heard, heard)
  await settle(60_000)
  expect(heard).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(expected))
})

test('an upload and what the store fetches take only the records of the server for a success', async () => {
  const page: Answer = [200, '<html>Log in to the Wi-Fi</html>']
  const { settle, tools, store } = await newRun({
    '/api/status': USER,
    '/api/wechat/miniapp/uploads': page,
    '/api/get/renovation': page,
    '/api/shop/cart/num': [page, [200, OK]],
  })
  store.renovationData = { button_color: '#087F63' }
  const successFun = vi.fn()
  const errorFun = vi.fn()
  tools.uploadFile({ url: '/api/wechat/miniapp/uploads', filePath: 'data:,x', successFun, errorFun })
  store.GET_RENOVATION()
  // The cart meets the gateway's page first and then a record without data; after both its number
  // has to be 0.
  for (let times = 0; times < 2; times++) {
    store.GET_CART_NUM()
    await settle()
  }
  expect(successFun).not.toHaveBeenCalled()
  expect(errorFun).toHaveBeenCalledOnce()
  expect([store.renovationData, store.cartNum]).toEqual([{ button_color: '#087F63' }, 0])
})

test('a small shop’s front that comes after one has left it is dropped', async () => {
  let bringFront: (value: [number, object]) => void = () => undefined
  // Keeps the first answer back until `bringFront` is called, so that the second question is
  // answered before it.
  const front = new Promise<[number, object]>(resolve => (bringFront = resolve))
  const whole: Answer = [200, { ...OK, data: { userinfo_background: 'whole' } }]
  const { settle, store } = await newRun({ '/api/get/renovation': [front, whole] }, { shop_code: 'M10030' })
  const { storage } = await import('@/kit/storage')
  store.GET_RENOVATION()
  await settle()
  storage.remove('shop_code')
  store.GET_RENOVATION()
  await settle()
  // Now the older answer comes last. If the last to arrive simply won, `small` would replace
  // `whole`.
  bringFront([200, { ...OK, data: { userinfo_background: 'small' } }])
  await settle()
  expect(store.renovationData).toEqual({ userinfo_background: 'whole' })
})

test('the spinner stays until the last call that asked for it has ended, and is gone when its caller goes on', async () => {
  let answer: (value: [number, object]) => void = () => undefined
  const slow = new Promise<[number, object]>(resolve => (answer = resolve))
  const { ask, settle, loading } = await newRun({ '/api/slow': slow, '/api/quick': [200, {}] })
  const shownAtTheEnd: boolean[] = []
  ask('/api/quick', { isLoading: true })
  // This `completeFun` notes whether the spinner still shows at the moment it runs. The `false`
  // expected below means that the spinner is taken away before the caller goes on.
  ask('/api/slow', { isLoading: true, completeFun: () => shownAtTheEnd.push(Boolean(loading.value)) })
  await settle()
  expect(loading.value).toBeDefined()
  answer([200, {}])
  await settle()
  expect(shownAtTheEnd).toEqual([false])
})

test('the mask lies over the page that waits, as long as anything there needs it', async () => {
  let answer: (value: [number, object]) => void = () => undefined
  const slow = new Promise<[number, object]>(resolve => (answer = resolve))
  const { ask, settle, loading, tools, pageStack } = await newRun({ '/api/slow': slow, '/api/quick': [200, {}] })
  const form = { route: 'service/info' } as Page
  pageStack.push(form)
  // The text is set while the call is ending, and it outlasts the call: it belongs to the page's
  // own work and goes only with `closeLoading`.
  ask('/api/quick', { isLoading: true, successFun: () => tools.alert.loading('上传中...') })
  await settle()
  expect(loading.value).toEqual({ title: '上传中...' })
  ask('/api/slow', { isLoading: true })
  tools.alert.closeLoading()
  await settle()
  // `closeLoading` has taken the text away, but the slow call still needs the mask, which
  // therefore stays with an empty title.
  expect(loading.value).toEqual({ title: '' })
  // The mask belongs to the page that asked for it. Another page on top is free to use, and once
  // it is gone the waiting page is covered again.
  pageStack.push({ route: 'pages/index/index' } as Page)
  expect(loading.value).toBeUndefined()
  pageStack.pop()
  expect(loading.value).toBeDefined()
  answer([200, {}])
  await settle()
  expect(loading.value).toBeUndefined()
})

test('calls refused for their token share one new token; an upload goes out again with its file', async () => {
  const invalid = refusal('AUTHORIZATION_INVALID')
  let grant: (answer: [number, object]) => void = () => undefined
  const { ask, settle, sent, requests, tools, loading } = await newRun({
    '/api/init': new Promise(resolve => (grant = resolve)),
    '/api/a': [invalid, [200, { data: 'a' }]],
    '/api/b': [refusal('NO LOGIN'), [200, { data: 'b' }]],
    '/api/wechat/miniapp/uploads': [invalid, [200, { data: { upload_id: 5 } }]],
  })
  // Gets the first check of the token over with. The default guest status is enough for that, so
  // `/api/init`, whose answer is held back, is not needed yet.
  await tools.refreshToken()
  // Emptied in place, since the transport goes on pushing into these same two arrays.
  sent.length = requests.length = 0
  const heard = [ask('/api/b'), ask('/api/a', { isLoading: true })]
  const uploaded = vi.fn()
  const file = `data:image/png;base64,${btoa('picture')}`
  tools.uploadFile({ url: '/api/wechat/miniapp/uploads', filePath: file, successFun: uploaded })
  await settle()
  // The call without a login was told that it is over, while the one with an invalid token hears
  // nothing until the new token has come. Its spinner stays for as long.
  expect(heard).toEqual([['complete'], []])
  expect(Boolean(loading.value)).toBe(true)

  grant([200, { token: 'new' }])
  await settle()
  // `/api/b` was sent again along with the others, so its caller hears `complete` a second time,
  // now after a success. A `completeFun` has to bear being called twice.
  expect(heard).toEqual([
    ['complete', ['success', 'b'], 'complete'],
    [['success', 'a'], 'complete'],
  ])
  expect(Boolean(loading.value)).toBe(false)
  expect(uploaded).toHaveBeenCalledWith({ data: { upload_id: 5 } })
  expect(sent.filter(path => path === '/api/init')).toHaveLength(1)
  // The second request to this path is the repeated one. It needs both the new token and the whole
  // file, not just the fields around it.
  const again = requests.filter(({ url }) => url.endsWith('uploads'))[1]!
  expect(again.headers.get('Authorization')).toBe('new')
  expect(await ((await again.formData()).get('file') as File).text()).toBe('picture')
})

test('a server that refuses every new token, or gives none, is not asked for ever', async () => {
  // Three ways for a renewal to lead nowhere: a token that is refused again, a broken connection,
  // and no answer at all.
  for (const init of [[200, { ...OK, token: 'new' }], 'no answer', 'silence'] as Answer[]) {
    const { ask, settle, sent, tools, loading } = await newRun(
      { '/api/status': USER, '/api/init': init, '/api/a': refusal('AUTHORIZATION_INVALID') },
      { Authorization1: 'old' },
    )
    await tools.refreshToken()
    for (let calls = 0; calls < 2; calls++) {
      const heard = ask('/api/a')
      const uploaded: unknown[] = []
      tools.uploadFile({ url: '/api/a', filePath: 'data:,x', isLoading: true, completeFun: () => uploaded.push(1) })
      await settle(60_000)
      // The refusal itself has to reach the caller in the end, in the second round as in the
      // first; a call that waited on for a token would hear nothing.
      expect(heard).toEqual([['error', 'AUTHORIZATION_INVALID', 401], 'complete'])
      expect([uploaded, Boolean(loading.value)]).toEqual([[1], false])
    }
    // `sent` begins anew with each kind of answer, so the limit holds for two rounds of one call
    // and one upload, with all their checks and repeats.
    expect(sent.length).toBeLessThan(30)
  }
})

test('a picture that can no longer be read is a failed upload', async () => {
  const { settle, tools, loading } = await newRun({})
  const errorFun = vi.fn()
  tools.uploadFile({ url: '/api/wechat/miniapp/uploads', filePath: 'blob:gone', isLoading: true, errorFun })
  await settle()
  // The failure comes from reading the picture, yet the caller has to hear of it as of any failed
  // upload, once, and the mask has to go.
  expect(errorFun).toHaveBeenCalledOnce()
  expect(Boolean(loading.value)).toBe(false)
})

test('an account error starts the app again with a new token, but not for ever', async () => {
  const { ask, settle, sent, store } = await newRun({
    '/api/status': [USER, GUEST],
    '/api/a': refusal('ACCOUNT_ERROR'),
  })
  // Imported after `newRun`, so this is the copy of the module that the app of this run uses; one
  // imported earlier would not be.
  const relaunch = vi.spyOn(await import('@/kit/pages'), 'relaunch').mockResolvedValue({} as Channel)
  for (let restarts = 1; restarts <= 3; restarts++) {
    // Two different calls are refused together, and the app still starts again only once: after
    // round 2 the count is 2, not 4.
    const heard = [ask('/api/a'), ask('/api/a', { type: 'POST' })]
    await settle()
    expect(heard).toEqual([['complete'], ['complete']])
    expect(relaunch).toHaveBeenCalledTimes(restarts)
    expect(relaunch).toHaveBeenLastCalledWith('/pages/index/index')
  }
  expect(store.status.is_user).toBe(0)
  const heard = ask('/api/a')
  await settle()
  // After three restarts, each with its own new token, the fourth refusal is handed to the caller
  // as an error.
  expect(heard).toEqual([['error', 'ACCOUNT_ERROR', 401], 'complete'])
  expect(sent.filter(path => path === '/api/init')).toHaveLength(3)
})

test.each([
  ['order/detail', ['/pages/login/login?isBack=true']],
  ['pages/login/register', []],
])('calls for users on %s lead to %j', async (route, opened) => {
  const { ask, settle, tools, pageStack } = await newRun({ '/api/a': refusal('NO LOGIN') })
  // The promise never settles, so the login page is still opening when the second refusal arrives.
  // That one must not open it again.
  const open = vi.spyOn(await import('@/kit/pages'), 'openPage').mockReturnValue(new Promise(() => undefined))
  pageStack.push({ route } as Page)
  // A tap has just led here; the page makes two calls.
  tools.url.isJump = true
  for (let calls = 0; calls < 2; calls++) ask('/api/a')
  await settle()
  // The page opens although `isJump` is set, so this way must not go through the guard of `url`,
  // which would drop it. On the registration page nothing opens.
  expect(open.mock.calls.map(([address]) => address)).toEqual(opened)
})

test('who has left the login page is led there again by what he asks then, not by a late answer', async () => {
  let answerLate: (answer: [number, object]) => void = () => undefined
  const { ask, settle, pageStack } = await newRun({
    '/api/a': refusal('NO LOGIN'),
    '/api/late': new Promise(resolve => (answerLate = resolve)),
  })
  // Opening succeeds, but the mock leaves `pageStack` alone: to the app the user is on the order
  // page again, as if he had left the login page.
  const open = vi.spyOn(await import('@/kit/pages'), 'openPage').mockResolvedValue({} as Channel)
  pageStack.push({ route: 'order/detail' } as Page)
  ask('/api/a')
  ask('/api/late')
  await settle()
  // This call was made before the login page opened, so its refusal tells nothing new. Only the
  // call made after it leads there a second time.
  answerLate([401, { error_code: 'NO LOGIN', error_msg: '' }])
  await settle()
  expect(open).toHaveBeenCalledTimes(1)
  ask('/api/a')
  await settle()
  expect(open).toHaveBeenCalledTimes(2)
})

test('what one person asked for and saw never reaches the next', async () => {
  let answerLate: (answer: [number, object]) => void = () => undefined
  const { ask, settle, sent, store, session, tools, beginSession, endSession } = await newRun(
    {
      '/api/status': USER,
      '/api/save': refusal('NO LOGIN'),
      '/api/users': new Promise(resolve => (answerLate = resolve)),
      '/api/a': [refusal('AUTHORIZATION_INVALID'), [200, {}]],
    },
    { Authorization1: 'old', shop_code: 'shop', phone: '13800138000' },
  )
  const late = ask('/api/users', { isLoading: true })
  ask('/api/save', { type: 'POST' })
  await settle()
  store.setCartNum(3)
  // The call for users is still open here, and the refused change has not been repeated. Neither
  // may have any effect after this.
  void endSession('logout')
  await settle()
  answerLate([200, { data: 'the last person' }])
  await settle()
  // The late answer is dropped, but the caller still hears the end, so nothing keeps waiting for
  // it.
  expect(late).toEqual(['complete'])
  expect(store.status).toMatchObject({ is_user: 0, user_id: 0 })
  expect(store.cartNum).toBe(0)
  expect([tools.cache.get('shop_code'), tools.cache.get('phone')]).toEqual(['shop', ''])

  store.SET_PAGE_POPUP_LIST([{} as PopupConfig])
  beginSession({ user_id: 8, phone: '13900139000' })
  // Read without `settle`: the new person stands in the store as soon as `beginSession` returns,
  // and the popups of the last one are gone by then.
  expect([store.status, store.popup_img]).toEqual([{ is_user: 1, user_id: 8 }, []])
  await settle()
  // The stubbed server still names person 7, and its word replaces the id that `beginSession` was
  // given.
  expect(session.status.user_id).toBe(7)
  ask('/api/a')
  await settle()
  // Two requests prove that the token was renewed and waiting calls were repeated. So the single
  // `/api/save` below was really dropped and did not just lack an occasion.
  expect(sent.filter(path => path === '/api/a')).toHaveLength(2)
  expect(sent.filter(path => path === '/api/save')).toHaveLength(1)
})

test('a login that got no answer leaves its token behind once the server says that nobody is logged in', async () => {
  const { ask, settle, sent, requests } = await newRun(
    { '/api/status': [GUEST, 'no answer', GUEST], '/api/logins': 'no answer', '/api/a': [200, { data: 'a' }] },
    { Authorization1: 'old' },
  )
  ask('/api/logins', { type: 'POST' })
  await settle()
  // The login may have reached the server although its answer was lost, so the status is asked at
  // once. That fails too, and the question stays open for the next call.
  expect(sent).toEqual(['/api/status', '/api/logins', '/api/status'])
  ask('/api/a', { type: 'POST' })
  await settle()
  // The status now names nobody, so the token that the lost login went out with is replaced before
  // the change is sent.
  expect(sent.slice(3)).toEqual(['/api/status', '/api/init', '/api/a'])
  expect(requests.at(-1)!.headers.get('Authorization')).toBe('new')
})

test('the same holds where the app ended before the login was answered', async () => {
  const first = await newRun({ '/api/logins': 'silence' }, { Authorization1: 'old' })
  first.ask('/api/logins', { type: 'POST' })
  await first.settle()
  // `newRun` sets up a new storage and puts the prefix before each key itself, so what the first
  // run left is read out here without prefix and handed over.
  const kept = Object.entries(localStorage).map(([key, text]) => [key.replace('molvi.', ''), JSON.parse(text)])
  const { ask, settle, sent } = await newRun({ '/api/a': [200, {}] }, Object.fromEntries(kept))
  ask('/api/a', { type: 'POST' })
  await settle()
  expect(sent).toEqual(['/api/status', '/api/init', '/api/a'])
})

test('of two logins at once only a lost one costs the token', async () => {
  const { ask, settle, sent } = await newRun({
    '/api/status': GUEST,
    '/api/logins': [200, {}],
    '/api/register/phones': [[200, {}], 'no answer'],
  })
  const both = () => ['/api/logins', '/api/register/phones'].forEach(path => ask(path, { type: 'POST' }))
  both()
  await settle()
  // The count of logins without an answer is back at 0 only when both have been answered.
  expect(localStorage.getItem('molvi.openLogins')).toBe('0')
  both()
  await settle()
  // In the second round the registration gets no answer. The one login that was answered must not
  // hide this: the status is asked, names nobody, and a new token follows.
  expect(sent.slice(-2)).toEqual(['/api/status', '/api/init'])
})

test('while somebody logs in nothing is changed, and what another one wanted to be changed never is', async () => {
  const { ask, settle, sent, store, pageStack } = await newRun({
    '/api/status': [GUEST, USER],
    '/api/logins': 'silence',
    '/api/a': [200, { data: 'a' }],
  })
  ask('/api/logins', { type: 'POST', timeout: undefined })
  await settle()
  // A page left open by person 8. When the status names 7, `endPagesOfOthers` finds it and drops
  // the parked changes; without such a page the change would not be dropped there.
  pageStack.push({ owner: 8, end: () => undefined } as Page)
  const [change, read] = [ask('/api/a', { type: 'POST' }), ask('/api/a')]
  await settle()
  // The `/api/a` in this list is the reading call; the change waits until it is known who is
  // logged in.
  expect(sent).toEqual(['/api/status', '/api/logins', '/api/a'])
  await settle(20_000)
  expect(store.status.user_id).toBe(7)
  // `dropParkedChanges` calls only `completeFun`, so the dropped change hears neither success nor
  // error.
  expect([change, read]).toEqual([['complete'], [['success', 'a'], 'complete']])
  expect(sent.slice(3)).toEqual(['/api/status'])
  // The same change made now is the person's own and goes out at once, without another status
  // check.
  ask('/api/a', { type: 'POST' })
  await settle()
  expect(sent.slice(4)).toEqual(['/api/a'])
})

test('one dialog tells that a new login is needed, or that the phone is offline', async () => {
  const { ask, settle, modals, store, networkType, pageStack } = await newRun({
    '/api/status': USER,
    '/api/a': refusal('RESET LOGIN'),
    '/api/b': 'no answer',
  })
  ask('/api/a')
  ask('/api/a', { type: 'POST' })
  await settle()
  // Both calls were refused, but the user is asked once.
  expect(modals).toHaveLength(1)
  expect(modals[0]!.options).toMatchObject({ content: 'RESET LOGIN', confirmText: '重新登录' })
  pageStack.push({ route: 'pages/login/login' } as Page)
  modals[0]!.answer(true)
  await settle()
  expect(store.status.is_user).toBe(0)

  networkType.value = 'none'
  const heard = [ask('/api/b'), ask('/api/b')]
  await settle()
  // The answered dialog has left the list, and two failures without a network share one new
  // dialog.
  expect(modals.map(({ options }) => options.content)).toEqual(['暂无网络, 请检查网络'])
  expect(heard).toEqual([['complete'], ['complete']])
  // Somebody else has taken the phone.
  modals.length = 0
  // The dialog vanished without an answer. The next failure has to open one again instead of
  // taking the lost one for still open.
  ask('/api/b')
  await settle()
  expect(modals).toHaveLength(1)
})

test('whoever reads that his login could not be read may leave it at that', async () => {
  const { settle, session, modals, sent } = await newRun({ '/api/status': [USER, [400, { error_msg: '系统繁忙' }]] })
  void session.getStatus()
  await settle()
  // The numbers are totals. Two status calls are made before the first dialog; "true" asks a third
  // time, and the repeated refusal opens the dialog again; "false" leaves it at three.
  for (const [again, calls] of [
    [true, 3],
    [false, 3],
  ] as const) {
    expect(modals).toHaveLength(1)
    modals[0]!.answer(again)
    await settle()
    expect(sent).toHaveLength(calls)
  }
  expect(modals).toEqual([])
})

test('after a payment the way back is taken unless a notice opens, also when the question fails', async () => {
  const notice = [200, { ...OK, data: { up_a: 1, up_level: 5, up_msg: '升级' } }] as Answer
  const { settle, store, tools } = await newRun({
    '/api/supplier/waitdeal': [[200, { ...OK, data: {} }], [400, { error_msg: '系统繁忙' }], 'no answer', notice],
  })
  const open = vi.spyOn(await import('@/kit/pages'), 'replacePage').mockResolvedValue({} as Channel)
  // A tap has led to the paying page only just now.
  tools.url.isJump = true
  const callback = vi.fn()
  // The answers are an empty record, a refusal, a broken connection and the notice. The first
  // three each call back; with the fourth the count stays at 3, because the page opens instead.
  for (const calls of [1, 2, 3, 3]) {
    store.GET_WAITDEAL_STATUS({ flag: true, loading: true, callback })
    await settle()
    expect(callback).toHaveBeenCalledTimes(calls)
  }
  expect(open).toHaveBeenCalledWith('/subPackages/upTips/upAB?type=1')
})

// The columns are `shop_code`, `iv_code` and `qz`. A logout keeps the first, a registration all
// three, a cancellation none; the phone number and the old token go in each case.
test.each([
  ['logout', ['shop', '', '']],
  ['registration', ['shop', '9', '1']],
  ['cancellation', ['', '', '']],
] as const)('after a %s the phone keeps shop, inviter and his claim as %j', async (reason, kept) => {
  const stored = { Authorization1: 'old', shop_code: 'shop', iv_code: '9', qz: '1', phone: '13800138000' }
  const { settle, tools, endSession } = await newRun({}, stored)
  void endSession(reason)
  await settle()
  expect(['shop_code', 'iv_code', 'qz'].map(tools.cache.get)).toEqual(kept)
  expect(['phone', 'Authorization1'].map(tools.cache.get)).toEqual(['', 'new'])
})

test('a login that has run out takes along who its person is to the messaging platform', async () => {
  const status: Answer = [200, { ...OK, data: { is_user: 1, user_id: 7, openid: 'hers', session_key: 'key' } }]
  const { ask, settle, tools } = await newRun({ '/api/status': status, '/api/a': refusal('NO LOGIN') })
  const known = () => ['user_id', 'openid', 'session_key'].map(tools.cache.get)
  await tools.refreshToken()
  // `setUserAuthInfo` has stored these from the status answer. The refusal below has to remove
  // them, although no new status has said that the login is over.
  expect(known()).toEqual([7, 'hers', 'key'])
  ask('/api/a')
  await settle()
  expect(known()).toEqual(['', '', ''])
})

test('with a closed account only its own weigh-ins go, not those that wait for others', async () => {
  const measurements = [{ user_id: 7 }, { user_id: 8 }]
  const { settle, tools, endSession } = await newRun({}, { Authorization1: 'old', user_id: 7, measurements })
  void endSession('cancellation')
  await settle()
  // Person 7 is the one whose account is closed; the entry of 8 still waits for its owner.
  expect(tools.cache.get('measurements')).toEqual([{ user_id: 8 }])
})

test.each([
  ['that nobody is logged in', 'forgotten', GUEST],
  ['that a login is needed', 'forgotten', refusal('NO LOGIN')],
  ['nothing', 'kept', 'no answer'],
] as [string, string, Answer][])('when the server says %s, the person is %s', async (_, expected, answer) => {
  const answers = { '/api/status': [USER, answer] }
  const { settle, session, store, tools } = await newRun(answers, { Authorization1: 'old', user_id: 7 })
  // The first answer establishes person 7, the second is the one under test. Only a clear word
  // from the server ends the login; a broken connection proves nothing.
  void session.getStatus()
  await settle()
  expect(store.login ? 'kept' : 'forgotten').toBe(expected)
  expect(tools.cache.get('user_id') ? 'kept' : 'forgotten').toBe(expected)
})

test("a gateway's page in place of the login status ends no login", async () => {
  const { session, store, settle } = await newRun(
    { '/api/status': [USER, [200, '<html>Log in to the Wi-Fi</html>']] },
    { Authorization1: 'old', user_id: 7 },
  )
  // This call makes the run use up the first status, so that `getStatus` below meets the gateway's
  // page.
  store.GET_CART_NUM()
  await settle()
  const status = session.getStatus()
  await settle()
  expect(await status).toMatchObject({ result: false })
  // Both places have to keep the id: the store for this run, and the storage for the next start.
  expect([store.status.user_id, JSON.parse(localStorage.getItem('molvi.user_id')!)]).toEqual([7, 7])
})

test('whoever holds something of a person hears of the next login, and nothing of the last stays', async () => {
  const { store, session, settle, tools, beginSession } = await newRun(
    { '/api/status': [USER, USER, GUEST] },
    { Authorization1: 'old', user_id: 7, phone: '13800138000', level: 2, userInfo: '{"id":7}' },
  )
  void session.getStatus()
  await settle()
  const heard = vi.fn()
  watch(() => store.login, heard)
  beginSession({ user_id: 8, phone: '13900139000' })
  await nextTick()
  // The old login ends and the new one begins within one tick, and Vue runs such a watcher once
  // per tick, so no state without a login is heard in between.
  expect(heard).toHaveBeenCalledOnce()
  expect(['phone', 'level'].map(tools.cache.get)).toEqual(['13900139000', ''])
  // The server has ended the login meanwhile.
  await settle()
  // The third status names a guest, which also ends the login that has just begun, along with the
  // phone number it had stored.
  expect(store.login).toBe(0)
  expect(['user_id', 'phone', 'level', 'userInfo'].map(tools.cache.get)).toEqual([0, '', '', ''])
})

// The status goes from guest to user and back to guest. A guest's status alone must not clear the
// history; it is the end of a login that does.
test('what a guest has searched for stays over a start and into his login, and goes with it', async () => {
  const { session, settle, tools, beginSession } = await newRun(
    { '/api/status': [GUEST, GUEST, USER, GUEST] },
    { Authorization1: 'old', historyList: '[{"title":"燕麦"}]' },
  )
  const hasHistory = async () => {
    await settle()
    return Boolean(tools.cache.get('historyList'))
  }
  void session.getStatus()
  expect(await hasHistory()).toBe(true)
  beginSession({ user_id: 7, phone: '13800138000' })
  expect(await hasHistory()).toBe(true)
  void session.getStatus()
  expect(await hasHistory()).toBe(false)
})

test('a login status that was changed in place is heard', async () => {
  const { store, session } = await newRun({})
  const heard = vi.fn()
  store.GET_STATUS(session.status)
  watch(() => store.status, heard, { flush: 'sync' })
  session.status.is_user = 1
  store.GET_STATUS(session.status)
  // The old value `{}` shows that the store keeps a copy. If it held the same object, old and new
  // would be identical and the watcher would not run.
  expect(heard).toHaveBeenCalledWith({ is_user: 1 }, {}, expect.anything())
})

test('the tree of regions is asked for until it has come, and then kept', async () => {
  const { settle, store, sent } = await newRun({
    '/api/areajs': ['no answer', [200, 'var areas = [{"n":"北京市","v":11}];']],
  })
  const asked = [store.getArea()]
  // The expectation is attached before the clock moves, so that the rejection has a handler when
  // it happens.
  const failure = expect(asked[0]).rejects.toThrow()
  await settle()
  await failure
  asked.push(store.getArea())
  await settle()
  asked.push(store.getArea())
  // The server sends a script, and the caller gets the list inside it. The third question adds no
  // request: of the two counted below, one failed and one was kept.
  expect(await asked[2]).toEqual([{ n: '北京市', v: 11 }])
  expect(sent.filter(path => path === '/api/areajs')).toHaveLength(2)
})
