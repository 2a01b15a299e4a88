/*
 * Follows goods from the search and the category list through the choice of a variant into the
 * cart and on to the checkout. Several tests put themselves between the app and the server with
 * routes that refuse, delay or rewrite answers, then compare the number on the screen with the one
 * that is sent. The cart shows a changed number at once and saves it a little later, which is why
 * so much here depends on when a request is awaited. The remaining tests look at a goods page
 * itself: its film, its preview mode and its promise to first buyers.
 */
import { expect, test } from './app'

test('somebody searches, chooses what can be had, and finds it in the cart as he left it', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/shop/search')
  await page.getByRole('searchbox').fill('欧包')
  await page.getByRole('searchbox').press('Enter')
  await page.getByRole('button', { name: '全麦欧包' }).click()
  await page.getByRole('button', { name: '加入购物车' }).click()

  const choice = page.getByRole('dialog', { name: '选择规格' })
  // The page has a button of the same name, so this one is sought inside the dialog. Without a
  // full choice it must only complain.
  await choice.getByRole('button', { name: '加入购物车' }).click()
  await expect(page.getByText('请将规格选择完整')).toBeVisible()
  await choice.getByRole('radio', { name: '核桃' }).click()
  // Which packs can be had depends on the flavour: with 核桃 chosen, 1袋 is ruled out and 3袋 is not.
  await expect(choice.getByRole('radio', { name: '1袋' })).toBeDisabled()
  await choice.getByRole('radio', { name: '3袋' }).click()
  await expect(choice.getByText('已选：核桃 3袋')).toBeVisible()
  // Raises the number from 1 to 2; three more taps in the cart then make the 5 that is expected
  // there.
  await choice.getByRole('button', { name: '增加' }).click()
  await choice.getByRole('button', { name: '加入购物车' }).click()
  await expect(page.getByText('已加入购物车')).toBeVisible()
  await expect(choice).toBeHidden()

  await page.getByRole('button', { name: '购物车', exact: false }).first().click()
  const more = page.getByRole('button', { name: '增加' })
  for (let tap = 0; tap < 3; tap++) await more.click()
  // Earlier pages can stay in the document beneath the open one, so the last section is the one on
  // top. The locator is looked up afresh at each use and still fits after going back.
  const number = page.locator('section.page').last().getByRole('textbox', { name: '数量' })
  await expect(number).toHaveValue('5')
  await page.getByRole('button', { name: '全选' }).click()
  await expect(page.getByText('合计:')).toContainText('444.00')
  // Checking out waits for the last number.
  const saved = page.waitForRequest(request => request.method() === 'PUT' && request.url().includes('/api/shop/carts/'))
  await page.getByRole('button', { name: '结算' }).click()
  // The wait began after the three taps, so the saving must still have been due at that time. It
  // carries the final 5 and nothing else.
  expect((await saved).postDataJSON()).toEqual({ num: 5 })
  await expect(page).toHaveURL(/order\/confirm\/goods$/)
  await page.goBack()
  await expect(number).toHaveValue('5')
})

test('what got into the cart without an answer is counted there', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  await app.open('/shop/goods', { id: '1' })
  await page.getByRole('button', { name: '加入购物车' }).click()
  // Comes after the first tap, which merely opens the dialog, and before the one that really adds
  // the goods.
  await app.loseAnswer('**/api/shop/carts')
  await page.getByRole('dialog', { name: '选择规格' }).getByRole('button', { name: '加入购物车' }).click()
  await expect(page.getByRole('button', { name: /^购物车/ }).first()).toContainText('1')
})

test('a number that the server refuses falls back, and lines that are gone can be cleared away', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/shop/card')
  const row = page.locator('.line', { hasText: '魔芋米饭' })
  // Refuses every change of a single line. Reading the list is untouched, because its address has
  // nothing after `carts`.
  await page.route('**/api/shop/carts/*', route => route.fulfill({ status: 400, json: { error_msg: '商品库存不足' } }))
  await row.getByRole('button', { name: '增加' }).click()
  // The new number shows before the server has answered. The refusal then takes it from 3 back to
  // 2, so the checks have to stand in this order.
  await expect(row.getByRole('textbox')).toHaveValue('3')
  await expect(page.getByText('商品库存不足')).toBeVisible()
  await expect(row.getByRole('textbox')).toHaveValue('2')

  await page.getByRole('button', { name: '管理' }).click()
  await page.getByRole('checkbox', { name: '冻干草莓' }).click()
  await page.getByRole('button', { name: '删除' }).click()
  await expect(page.getByText('冻干草莓')).toBeHidden()
  await expect(page.getByText('一对一饮食指导')).toBeVisible()
})

test('a number in the cart that can’t be had any more is lowered with the order, not by looking at it', async ({
  app,
  page,
}) => {
  await app.as('小满')
  // Lets the real answer through but sets what can be had to 1 on each line. Handing `response` on
  // keeps its status and headers, while `json` replaces the body.
  await page.route('**/api/shop/carts', async route => {
    const response = await route.fetch()
    const json = await response.json()
    for (const { item } of json.list) for (const line of item) line.can_buy_num = 1
    await route.fulfill({ response, json })
  })
  const saved: unknown[] = []
  // Gathers the body of every PUT from the start, so that an early saving would show up as well.
  page.on('request', request => request.method() === 'PUT' && saved.push(request.postDataJSON()))
  await app.open('/pages/shop/card')
  const row = page.locator('.line', { hasText: '魔芋米饭' })
  await expect(row.getByRole('textbox')).toHaveValue('1')
  await app.leaveAndReturn()
  // Saving lags behind a change, so an empty list means something only after a pause.
  await page.waitForTimeout(700)
  expect(saved).toEqual([])
  await row.getByRole('checkbox').click()
  await page.getByRole('button', { name: '结算' }).click()
  await expect(page).toHaveURL(/order\/confirm/)
  // Exactly one saving, made on the way to the checkout, with the lowered number.
  expect(saved).toEqual([expect.objectContaining({ num: 1 })])
})

test('a category narrows down by price and by what stands below it', async ({ app }) => {
  const { page } = app
  await app.open('/shop/classilyscreen', { goods_cat_id_first: '1', title: '食品' })
  await page.getByRole('button', { name: '筛选' }).click()
  await page.getByRole('textbox', { name: '最低价' }).fill('100')
  await page.getByRole('button', { name: '高蛋白', exact: true }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByRole('button', { name: '三文鱼排' })).toBeVisible()
  // Absence is checked after the salmon has appeared; before the narrowed list is there it would
  // prove nothing.
  await expect(page.getByRole('button', { name: '全麦欧包' })).toHaveCount(0)

  const words = page.getByRole('searchbox')
  await words.fill('鸡胸肉')
  await words.press('Enter')
  await expect(page.getByRole('button', { name: '三文鱼排' })).toHaveCount(0)
  await page.getByRole('button', { name: '清除' }).click()
  // Clearing leaves the cursor in the field, so Enter can search again at once, now without a
  // word. The salmon returns.
  await expect(words).toBeFocused()
  await words.press('Enter')
  await expect(page.getByRole('button', { name: '三文鱼排' })).toBeVisible()
})

test('where a timeline previews some goods one can only look', async ({ app }) => {
  const { page } = app
  // Runs before the page's own scripts, so the app finds the scene when it starts.
  await page.addInitScript(() => localStorage.setItem('simulator', JSON.stringify({ launchScene: 1154 })))
  await app.as('阿新')
  await app.open('/shop/goods', { id: '2' })
  // One object serves twice: as the name of the button that stands in for buying, and as the
  // message that a tap on it brings up.
  const mask = { name: '请前往小程序体验完整服务' }
  await page.getByRole('button', mask).click()
  await expect(page.getByText(mask.name)).toBeVisible()
  await page.getByRole('button', { name: /^规格/ }).click()
  await page.getByRole('dialog').getByRole('button', mask).click()
})

test('a slow server neither takes back what was changed in the cart nor opens a checkout that was left', async ({
  app,
}) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/shop/card')
  const row = page.locator('.line', { hasText: '魔芋米饭' })
  const number = row.getByRole('textbox', { name: '数量' })
  await expect(number).toHaveValue('2')
  const saved = () => page.waitForResponse(answer => answer.request().method() === 'PUT')

  // The list that comes back is older than the number.
  let release = () => {}
  // Hands the promise's resolver to the outside, so the test decides when the held answer may go.
  const held = new Promise<void>(resolve => (release = resolve))
  await page.route('**/api/shop/carts', async route => {
    // Fetched before the wait, so the answer still has the number 2 although it arrives after 3
    // has been saved.
    const response = await route.fetch()
    await held
    await route.fulfill({ response })
  })
  const read = page.waitForRequest('**/api/shop/carts')
  await app.leaveAndReturn()
  await read
  const first = saved()
  await row.getByRole('button', { name: '增加' }).click()
  await first
  const readAgain = page.waitForRequest('**/api/shop/carts')
  release()
  // The outdated list must make the app read once more. By now the hold is lifted, so this second
  // answer passes without delay and confirms the 3.
  await readAgain
  await expect(number).toHaveValue('3')

  // Saving takes a second from here on, which leaves time to go back while the checkout is still
  // waiting for it.
  await page.route('**/api/shop/carts/*', async route => {
    await new Promise(resolve => setTimeout(resolve, 1000))
    await route.continue()
  })
  await row.getByRole('checkbox').click()
  await row.getByRole('button', { name: '增加' }).click()
  const last = saved()
  await page.getByRole('button', { name: '结算' }).click()
  await page.goBack()
  await last
  // Once the saving is through, a checkout that had not been given up would open within this
  // pause.
  await page.waitForTimeout(500)
  await expect(page).not.toHaveURL(/order/)
})

test('a film that didn’t come plays at a tap once the line is back', async ({ app, page }) => {
  await page.route('**/*.webm', route => route.abort())
  const failure = page.waitForEvent('requestfailed', request => request.url().endsWith('.webm'))
  await app.open('/shop/goods', { id: '1' })
  // Only after the first try has surely failed is the block lifted; otherwise the film might
  // simply load by itself.
  await failure
  await page.unroute('**/*.webm')
  await page.getByRole('button', { name: '播放', exact: true }).click()
  await expect(page.getByRole('button', { name: '暂停', exact: true })).toBeVisible()
})

test('a guest who logs in on a goods’ page is promised no first order that he has had', async ({ app }) => {
  const { page } = app
  await app.open('/shop/goods', { id: '13' })
  const promise = page.getByText('首单购买1件，额外赠送软尺')
  await expect(promise).toBeVisible()
  await page.getByRole('button', { name: '立即购买' }).click()
  await app.logInAgain()
  await expect(page).toHaveURL(/shop\/goods$/)
  // The button shows that the page is there again, so the missing promise isn't just an empty
  // page.
  await expect(page.getByRole('button', { name: '立即购买' })).toBeVisible()
  await expect(promise).toHaveCount(0)
})
