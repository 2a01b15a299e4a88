/*
 * Checks the home and its tabs as a person meets them: what stays in place, what lies over what,
 * and what is fetched when. Most tests register routes or listeners first and open the app
 * afterwards, since much of what they watch happens during the start. Some hold an answer or a
 * file back through a promise and release it later, which turns a matter of speed into a fixed
 * order. Where something must not happen, they wait a while before looking, and often go on to
 * show that it does happen once the hold is lifted.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './app'

test('the bottom bar swaps the tabs in place, and the home keeps its place', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/')
  await expect(page.getByRole('heading', { name: '商城' })).toBeVisible()
  // The month's notice lies over the page and has to go before the bar can be tapped.
  await app.readNotice()
  await page.getByRole('button', { name: '发现' }).click()
  await page.getByRole('tab', { name: '减脂故事' }).click()
  await page.getByRole('button', { name: '健康', exact: true }).click()
  await expect(page.getByText('121.00')).toBeVisible()
  await page.getByRole('button', { name: '发现' }).click()
  // The choice made inside the tab outlives a visit to another tab.
  await expect(page.getByRole('tab', { name: '减脂故事' })).toHaveAttribute('aria-selected', 'true')
})

test('the home’s title bar keeps its ground while another page scrolls over it', async ({ app }) => {
  const { page } = app
  await app.open('/')
  await page.getByRole('button', { name: '发现' }).click()
  // Finds one ground for each page that is open: a single one at first, two while the article lies
  // over the home. Hence `last()` for the upper page.
  const grounds = page.locator('.navigation .background')
  // The function given to `evaluate` runs in the browser and can't see `top` from here, so it is
  // passed as an argument.
  const scroll = (top: number) =>
    page
      .locator('.scroller')
      .last()
      .evaluate((scroller, top) => scroller.scrollTo({ top }), top)
  // A page can be scrolled once its pictures make it long enough.
  await expect(async () => {
    await scroll(300)
    // The short limit lets a failed check give way quickly to another scroll.
    await expect(grounds).toHaveCSS('opacity', '1', { timeout: 200 })
  }).toPass()
  await page.getByRole('button', { name: 'Molvi减脂' }).click()
  await expect(page.getByText('先从三件小事开始')).toBeVisible()
  await expect(async () => {
    await scroll(60)
    // On this page 60 pixels give 0.6 and 0 pixels give 0, so the ground thickens with the way
    // scrolled.
    await expect(grounds.last()).toHaveCSS('opacity', '0.6', { timeout: 200 })
  }).toPass()
  await scroll(0)
  await expect(grounds.last()).toHaveCSS('opacity', '0')
  await page.goBack()
  await expect(grounds).toHaveCount(1)
  // The upper page left its own ground at 0; the home's must still be at 1.
  await expect(grounds).toHaveCSS('opacity', '1')
})

test('the service button and its tip cover no word on any tab', async ({ app }) => {
  const { page } = app
  // A small screen, where the button is likeliest to get in the way of words.
  await page.setViewportSize({ width: 375, height: 667 })
  await app.as('小满')
  await app.open('/')
  await expect(page.getByText('推荐套餐')).toBeVisible()
  await app.readNotice()
  const service = page.getByRole('button', { name: '联系客服' })
  // The third value tells whether the tip is expected on that tab; there the words are checked
  // against the tip as well as the button.
  for (const [tab, words, speaks] of [
    ['发现', '基本信息', true],
    ['健康', '体脂指数', true],
    ['商城', '推荐套餐', true],
    ['消息', '系统公告', false],
    ['我的', '全部订单', false],
  ] as const) {
    await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: tab }).click()
    await expect(page.getByText(words).first()).toBeVisible()
    if (speaks) await expect(service.locator('xpath=preceding-sibling::button')).toBeVisible()
    const covered = await service.evaluate(button => {
      // The button's parent holds the button and its tip, so the boxes of its children are all
      // that could cover something.
      const things = [...button.parentElement!.children].map(thing => thing.getBoundingClientRect())
      const texts = document.createTreeWalker(document.querySelector('main')!, NodeFilter.SHOW_TEXT)
      const found: string[] = []
      while (texts.nextNode()) {
        const text = texts.currentNode as Text
        // Blank text can't be covered, and the words of the tip itself don't count.
        if (!text.data.trim() || button.parentElement!.contains(text)) continue
        const range = document.createRange()
        range.selectNodeContents(text)
        // One box for each line of text, so the empty end of a short line isn't taken for words.
        // The comparisons are strict: a line that ends at 600 where the button begins at 600 is
        // not covered. Text that isn't displayed has no boxes and drops out.
        const isCovered = [...range.getClientRects()].some(line =>
          things.some(
            thing =>
              line.left < thing.right && line.right > thing.left && line.top < thing.bottom && line.bottom > thing.top,
          ),
        )
        if (isCovered) found.push(text.data)
      }
      return found
    })
    // The tab's name is the message on failure, as the loop would otherwise not tell which one it
    // was.
    expect(covered, tab).toEqual([])
  }
})

test('a phone that belongs to a shop asks for that shop’s home', async ({ app }) => {
  const { page } = app
  await page.addInitScript(() => {
    // Stored values are JSON, so a string needs its own quotes inside the JavaScript ones.
    localStorage.setItem('molvi.shop_code', '"M10030"')
    localStorage.setItem('molvi.invite_code', '"M10031"')
  })
  const call = page.waitForRequest('**/api/shop/template/show/6')
  await app.open('/')
  // Playwright gives header names in lower case.
  expect((await call).headers()).toMatchObject({ 'x-isshop': 'M10030', 'x-code': 'M10031' })
})

test('a token that the server has forgotten is renewed once', async ({ app }) => {
  const { page } = app
  const renewals: string[] = []
  page.on('request', request => request.url().endsWith('/api/init') && renewals.push(request.url()))
  await page.addInitScript(() => {
    const key = 'molvi.Authorization1'
    // This script runs again at every load of a page, and must not put the forgotten token over a
    // renewed one.
    if (!localStorage.getItem(key)) localStorage.setItem(key, '"forgotten"')
  })
  await app.open('/')
  await expect(page.getByText('全麦欧包 0蔗糖 500g')).toBeVisible()
  // The home makes several calls as it starts; together they may ask for just one new token.
  expect(renewals).toHaveLength(1)
})

test('an article that somebody has shared is read once, and by his link, however late the login is known', async ({
  app,
}) => {
  const { page } = app
  const reads: string[] = []
  await app.as('小满')
  await page.route('**/api/status', async route => {
    // Holds the login state back for six seconds, longer than an expectation waits by default,
    // which is why the article below gets ten.
    await new Promise(resolve => setTimeout(resolve, 6000))
    await route.fallback()
  })
  page.on('request', request => /articles\/25/.test(request.url()) && reads.push(new URL(request.url()).search))
  await app.open('/bodyFat/growingGrass/detail', { id: '25', iv_code: '10086' })
  await expect(page.getByText('三分钟做好隔夜燕麦').first()).toBeVisible({ timeout: 10_000 })
  // The sharer from `iv_code` goes along as `from`. A second reading once the login is known would
  // add another entry.
  expect(reads).toEqual(['?from=10086'])
})

test('another template changes the home without a change in the app', async ({ app }) => {
  const { page, server } = app
  const bare = [
    { key: 'a', moduleName: 'blanks', data: { content: { text: '今天休息' }, options: {}, style: { height: 80 } } },
  ]
  // Puts the list of modules as a JSON string where the server keeps template 6, the one that the
  // home asks for. It has to be there before the app opens.
  server.world.get<Record<string, string>>({ name: 'templates', seed: () => ({}), version: 2 })[6] =
    JSON.stringify(bare)
  await app.open('/')
  await expect(page.getByText('今天休息')).toBeVisible()
  await expect(page.getByRole('navigation', { name: '主导航' })).toHaveCount(0)
  // Without a header of its own the page still has a title, and doesn't begin under the clock.
  await expect(page.getByRole('heading', { name: '首页' })).toBeVisible()
})

test('a home that did not come is asked for again, and so are its articles', async ({ app }) => {
  const { page } = app
  // With `times: 1` only the first call fails, and the next one reaches the server.
  await page.route(
    '**/api/shop/template/show/6',
    route => route.fulfill({ status: 400, json: { error_msg: '维护中' } }),
    { times: 1 },
  )
  await page.route('**/api/query/template/index/info', route => route.abort(), { times: 1 })
  await app.open('/')
  await page.getByText('维护中').first().click()
  await page.getByRole('button', { name: '重试' }).click()
  await page.getByRole('button', { name: '发现' }).click()
  await expect(page.getByText('今天做什么')).toBeVisible()
  // The tab itself is already there, so the missing articles are due to their one failed call.
  // Leaving and returning asks for them again.
  await expect(page.getByText('读一读')).toHaveCount(0)
  await app.leaveAndReturn()
  await expect(page.getByText('读一读')).toBeVisible()
})

test('what lies over the home comes one after another, and the back key closes it before it leaves the app', async ({
  app,
}) => {
  const { page } = app
  await app.meetAnnouncements()
  await page.route('**/api/month/fixed/popup', async route => {
    // The announcement could be there long before.
    await new Promise(resolve => setTimeout(resolve, 800))
    await route.fulfill({ json: { error_msg: 'ok', list: [{ content: '第一条' }, { content: '第二条' }] } })
  })
  const newGoods = { is_show: 1, path: '/shop/goods?id=2' }
  await page.route('**/api/goods/popup/status', route => route.fulfill({ json: { error_msg: 'ok', data: newGoods } }))
  // Keeps the announcements' answer waiting until this function is called.
  let bringAnnouncements = () => {}
  const brought = new Promise<void>(resolve => (bringAnnouncements = resolve))
  await page.route('**/api/popup/config/list', route => brought.then(() => route.fallback()))
  await app.as('小满')
  // Gives the history an entry before the app, so that the last step back has somewhere to go.
  await app.open('/icon.svg')
  await app.open('/')
  const dialogs = page.getByRole('alertdialog').or(page.getByRole('dialog'))
  await expect(dialogs).toHaveCount(1)
  // It wants its answer.
  await page.goBack()
  for (const text of ['第一条', '第二条']) {
    // A list of one pattern demands exactly one dialog as well as the right text, so the second
    // notice must not show beside the first.
    await expect(dialogs).toHaveText([new RegExp(text)])
    await page.getByRole('button', { name: '我已知晓' }).click()
  }
  // Their turn is kept until they are there.
  await page.waitForTimeout(1000)
  // The recommended goods have had their answer all along, yet they mustn't jump ahead of the
  // announcements.
  await expect(dialogs).toHaveCount(0)
  bringAnnouncements()
  for (const name of ['公告', '商品推荐']) {
    const dialog = page.getByRole('dialog', { name })
    await expect(dialog).toBeVisible()
    await expect(dialogs).toHaveCount(1)
    // Each step back closes one dialog and stays in the app, which lets the next one appear; only
    // the step after the last dialog leaves.
    await page.goBack()
    await expect(dialog).toBeHidden()
  }
  await page.goBack()
  await expect(page).toHaveURL(/icon\.svg$/)
})

test('the number of unread messages goes away by itself, also while another page is open', async ({ app }) => {
  const { page } = app
  const unread = { message_count: 3, system_notice_count: 1 }
  await page.route('**/query-not-read-message-count', route =>
    route.fulfill({ json: { error_msg: 'ok', data: unread } }),
  )
  await app.as('小满')
  const bubble = page.getByText('+ 3')
  // It may have come and gone before a slow machine calls the page open.
  const seen = expect(bubble).toBeVisible({ timeout: 30_000 })
  await app.open('/')
  await seen
  await page.getByRole('button', { name: '我已知晓' }).click()
  await expect(page).toHaveURL(/micropage$/)
  // As long as it would be seen.
  await page.waitForTimeout(3000)
  await page.goBack()
  await expect(page.getByLabel('有新消息')).toBeVisible()
  // The three seconds passed while another page was open. The bubble must be gone almost at once,
  // though the sign of new messages stays.
  await expect(bubble).toBeHidden({ timeout: 1000 })
})

test('an upgrade is told of once the month’s notice has been read', async ({ app }) => {
  const { page } = app
  const asked = page.waitForResponse('**/api/supplier/waitdeal')
  await app.as('小满')
  // Speaks to the server directly, past the page, and gives back the parsed answer.
  const post = async (path: string, data: object) =>
    (await page.request.post(app.server.address + path, { headers: { Authorization: 'phone' }, data })).json()
  const set = { goods_id: 100, goods_sku_id: 10001, num: 1, user_address_id: 1 }
  // Each call needs the one before: the order gives its id, paying for it gives a trade number,
  // and that number settles the payment. All this happens before the app opens.
  const { order_id } = (await post('/api/shop/orders', set)).data
  const { sign } = (await post('/api/shop/order/pay', { type: 'wechatpay', order_id })).data
  await post('/simulator/payment', { out_trade_no: sign.out_trade_no })
  await app.open('/')
  const notice = page.getByRole('button', { name: '我已知晓' })
  await expect(notice).toBeVisible()
  await asked
  await page.waitForTimeout(500)
  // The answer about the upgrade is in, but the unread notice still keeps the app on the home.
  await expect(page).toHaveURL(/\/$|index$/)
  await app.readNotice()
  await expect(page).toHaveURL(/upAB$/)
})

test('nothing that one sees on a tab is pushed away by what comes later', async ({ app }) => {
  const { page } = app
  // Pop-ups get empty answers so that none of them lies over the tabs.
  await page.route(/api\/.*popup/, route => route.fulfill({ json: { error_msg: 'ok', list: [] } }))
  // Every answer takes another while, as on the way to work.
  let calls = 0
  await page.route(/\/api\/.*/, async route => {
    // The delays go round through 200, 400, 600 and 0 milliseconds, so answers overtake one
    // another. Of two matching routes the later one runs first, so a pop-up's call is delayed here
    // and then falls back to the route above.
    await new Promise(resolve => setTimeout(resolve, (++calls % 4) * 200))
    await route.fallback()
  })
  await page.addInitScript(() => {
    const jumps: number[] = []
    Object.assign(window, { jumps })
    // `buffered` also delivers shifts from before the observer began.
    new PerformanceObserver(list => {
      for (const entry of list.getEntries()) jumps.push((entry as PerformanceEntry & { value: number }).value)
    }).observe({ type: 'layout-shift', buffered: true })
  })
  await app.as('小满')
  await app.open('/')
  await expect(page.getByText('全麦欧包 0蔗糖 500g')).toBeVisible()
  for (const [tab, last] of [
    ['发现', '我的体脂督导'],
    ['健康', '我的体脂督导'],
  ] as const) {
    await page.getByRole('button', { name: tab, exact: true }).click()
    // The same words close both tabs, and the tab left behind may still be in the document, so
    // only the visible ones count.
    await expect(page.getByText(last).filter({ visible: true })).toBeVisible()
  }
  const jumps = await page.evaluate(() => (window as unknown as { jumps: number[] }).jumps)
  // A font that comes moves words by a hair.
  expect(Math.max(0, ...jumps)).toBeLessThan(0.01)
})

/** Keeps files back until the function that this gives back is called. */
async function hold(page: Page, files: string | RegExp) {
  let release = () => {}
  const released = new Promise<void>(resolve => (release = resolve))
  // Once released, the promise stays resolved, so later requests for these files pass straight
  // through.
  await page.route(files, route => released.then(() => route.fallback()))
  return release
}

test('a link’s goods come before the app has, and what nobody sees yet after their picture', async ({ app }) => {
  const { page, server } = app
  const asked: string[] = []
  page.on('request', request => asked.push(request.url()))
  const bringApp = await hold(page, /assets\/index-.*\.js/)
  const bringPicture = await hold(page, /still\/bread/)
  const picture = page.waitForRequest(/still\/bread/)
  // Returns as soon as the document begins to arrive, since a full load would wait for the files
  // held back here.
  await page.goto(`${server.address}/shop/goods?id=2`, { waitUntil: 'commit' })
  // The app's script is still held, so this request can't come from the app itself.
  await picture
  bringApp()
  await expect(page.getByRole('heading', { name: '全麦欧包' })).toBeVisible()
  await page.waitForTimeout(1000)
  const waits = /assets\/(panel|ChatTips|PagePopup)/
  // The goods are on the screen but their picture isn't, and so long the chat tip, the panel and
  // the pop-up must wait.
  expect(asked.filter(address => waits.test(address))).toEqual([])
  bringPicture()
  await expect(page.getByRole('button', { name: '联系客服' })).toBeVisible()
})

// These calls stand in `src/ahead.js`, too. Where the app makes another one, the page waits for both.
for (const [address, data, words] of [
  ['/', /template\/show\/6/, '大家都在找'],
  ['/', /goodses\?/, '全麦欧包 0蔗糖 500g'],
  ['/shop/goods?id=2', /goodses\/2/, '全麦欧包 0蔗糖 500g'],
  ['/group/index?id=1', /group\/buy\/details\/1(?!.*page=2)/, '立即参与林小鹿的拼单'],
  ['/service/losefatStory/detail?id=1', /article\/show/, '四个月瘦了21斤，没有饿过一顿'],
  ['/bodyFat/recipe/detail?id=1', /recipe\/1/, '鲜虾西兰花，十五分钟出锅'],
  ['/bodyFat/growingGrass/detail?id=25', /articles\/25/, '三分钟做好隔夜燕麦'],
] as const)
  test(`what ${address} shows is asked for once: ${data.source}`, async ({ app }) => {
    const { page } = app
    const answers: string[] = []
    // Only successful answers to the address in question count. For the group page the pattern
    // passes over the call for page 2, which is a different question.
    page.on('response', answer => answer.ok() && data.test(answer.url()) && answers.push(answer.url()))
    await app.as('小满')
    await app.open(address)
    await expect(page.getByText(words).first()).toBeVisible()
    expect(answers).toHaveLength(1)
  })

test('nothing else is fetched while the home’s place is still held', async ({ app }) => {
  const { page } = app
  const asked: string[] = []
  page.on('request', request => asked.push(request.url()))
  let bringHome = () => {}
  const brought = new Promise<void>(resolve => (bringHome = resolve))
  await page.route(/template\/show/, route => brought.then(() => route.fallback()))
  await app.open('/')
  await expect(page.getByRole('status', { name: '加载中' }).first()).toBeVisible()
  await page.waitForTimeout(1000)
  // A function, so that `poll` below can look at the growing list again and again.
  const waits = () => asked.filter(address => /assets\/(panel|pages)-/.test(address))
  expect(waits()).toEqual([])
  bringHome()
  // Proves that the files are fetched after all, and that the empty list above was a matter of
  // order.
  await expect.poll(waits).not.toEqual([])
})

test('a page that one taps early comes before the files that nobody has asked for', async ({ app }) => {
  const { page } = app
  const asked: string[] = []
  page.on('request', request => asked.push(request.url()))
  const bringTable = await hold(page, '**/assets/pages-*.js')
  const bringPage = await hold(page, '**/assets/discount_goods-*.js')
  await app.open('/')
  // The tap comes while the table of pages is still held, so the app has to remember it until the
  // table is there.
  await page.getByRole('button', { name: '一周轻食礼包' }).click()
  const tapped = page.waitForRequest('**/assets/discount_goods-*.js')
  bringTable()
  await tapped
  await page.waitForTimeout(1000)
  const tabs = () => asked.filter(address => /assets\/(HealthManage|PersonalIndex)-/.test(address))
  // With the tapped page's own file still under way, no file of another tab may have been asked
  // for.
  expect(tabs()).toEqual([])
  bringPage()
  await expect(page).toHaveURL(/discount_goods$/)
  await expect.poll(tabs).not.toEqual([])
})

test('a tab that is chosen when no picture comes any more has its icon, and the person a face', async ({
  app,
  page,
}) => {
  await app.as('小满')
  await app.open('/')
  await app.readNotice()
  const tab = page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '我的' })
  const icons = tab.locator('img')
  // The second icon belongs to the chosen state and must have loaded before pictures are cut off;
  // the tap can't fetch it any more.
  await expect(icons.nth(1)).toHaveJSProperty('complete', true)
  await page.route('**/files/**', route => route.abort())
  await tab.click()
  // A picture that failed to load has a natural width of 0.
  await expect(icons.filter({ visible: true })).not.toHaveJSProperty('naturalWidth', 0)
  const face = page.locator('.person-face')
  // Without its picture the face falls back to a drawn one, and no broken image may remain beside
  // it.
  await expect(face.locator('svg')).toBeVisible()
  await expect(face.locator('img')).toHaveCount(0)
})
