/*
 * Tests what all pages lean on: the token and login, the pile of pages and its history,
 * permissions, uploads, loading, restarts and updates. Most tests drive the phone and, where
 * needed, the panel beside it, which switches the network, spoils the token or opens a page.
 * Others change answers with page.route or speak to the simulator directly. Leaving and returning,
 * reloading and going back are told apart throughout, as each keeps a different part of the state.
 * Waits for requests or file choosers are started before the action that causes them.
 */
import { expect, test } from './app'

// Wide enough for the panel that plays the world outside the phone.
test.use({ viewport: { width: 1300, height: 950 } })

test('a fresh browser gets a token and the shop keeper’s colour', async ({ app }) => {
  await app.open('/gallery/Phone')
  await expect(app.page.getByRole('button', { name: '打开下一页' })).toHaveCSS('background-color', 'rgb(8, 127, 99)')
  // Nobody has logged in, yet a token of at least 20 word characters is already stored.
  expect(await app.stored('Authorization1')).toMatch(/^\w{20,}$/)
})

test('a share link is one visit and keeps the inviter', async ({ app }) => {
  await app.open('/gallery/Phone', { id: '3', iv_code: '10010', share_source: '3' })
  await expect(app.page.getByText('出现了 1 次')).toBeVisible()
  await app.leaveAndReturn()
  await expect(app.page.getByText('出现了 2 次')).toBeVisible()
  await app.page.reload()
  // The count lives with the running page: returning raises it from 1 to 2, a reload starts it at
  // 1 again.
  await expect(app.page.getByText('出现了 1 次')).toBeVisible()
  // The array must have exactly one entry, although the page appeared several times. iv_code
  // arrives as share_from, id as scene_id and share_source as type.
  expect(await app.visits()).toMatchObject([{ share_from: '10010', scene_id: '3', type: '3' }])
  expect(await app.stored('iv_code')).toBe('10010')
})

test('a token that the server forgot is renewed without the user noticing', async ({ app }) => {
  await app.open('/gallery/Phone')
  // Kept for comparison: the page must load after the token is spoiled, and a different token must
  // be stored by then.
  const earlier = await app.stored('Authorization1')
  await app.page.getByRole('button', { name: '让它失效' }).click()
  await app.openFromPanel('隐私政策')
  await expect(app.page.getByRole('article')).toContainText('隐私')
  expect(await app.stored('Authorization1')).not.toBe(earlier)
})

test('pages lie over each other, by the app’s own ways and by the browser’s', async ({ app }) => {
  const { page } = app
  // Pages below are hidden, and so nothing that has a role.
  const note = page.getByRole('textbox', { name: '便条' })
  const isAt = async (step: number) => {
    await expect(page.getByRole('heading', { name: `第 ${step} 页` })).toBeVisible()
    // The page that slides away is no longer in the way.
    await expect(page.getByRole('heading', { name: /^第 \d 页$/ })).toHaveCount(1)
  }
  const press = async (name: string) => {
    await page.getByRole('button', { name }).click()
    // Jumps that follow too quickly are taken for a slip of the finger.
    await page.waitForTimeout(250)
  }
  await app.open('/gallery/Phone')
  // Left on page 1 while page 2 lies over it. Finding it again later proves that the lower page
  // was kept, not built anew.
  await note.fill('半张')
  await press('打开下一页')
  await isAt(2)
  await note.fill('苹果')
  await press('带着便条返回')
  await isAt(1)
  await expect(page.getByText('出现了 2 次，带回了：苹果')).toBeVisible()
  await expect(note).toHaveValue('半张')

  await press('打开下一页')
  await isAt(2)
  // Page 3 takes the place of page 2, so the history is 1, 3. That is why back leads from 3 to 1
  // and forward to 3 again, even after a reload in between.
  await press('换成下一页')
  await isAt(3)
  await page.reload()
  await isAt(3)
  await page.goBack()
  await isAt(1)
  await page.goForward()
  await isAt(3)
  // Clears all that lay below page 4, so the way back goes to the home page and not to page 1.
  await press('只留下一页')
  await isAt(4)
  await page.goBack()
  await expect(page).toHaveURL(/\/pages\/index\/index$/)
})

test('a picture is chosen once the permission is given, uploaded and looked at', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Phone')
  const choose = page.getByRole('button', { name: '选择并上传图片' })
  const fromAlbum = page.getByRole('button', { name: '从相册选择' })
  await choose.click()
  await expect(fromAlbum).toBeVisible()
  // The back key closes the sheet first and leaves the page below it where it is.
  await page.goBack()
  await expect(fromAlbum).toBeHidden()
  await choose.click()
  await fromAlbum.click()
  await expect(page.getByText('存储空间/照片权限申请说明')).toBeVisible()
  // The screenshot is a ready-made PNG, so no image file is needed for the upload.
  const photo = await page.screenshot()
  const picker = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await (await picker).setFiles({ name: 'me.png', mimeType: 'image/png', buffer: photo })
  await page.getByRole('img', { name: '已上传的图片' }).click()
  const close = page.getByRole('button', { name: '关闭图片' })
  await expect(close).toBeVisible()
  // As with the sheet, one step back closes the picture alone; the page must still be the first
  // one.
  await page.goBack()
  await expect(close).toBeHidden()
  await expect(page.getByRole('heading', { name: '第 1 页' })).toBeVisible()
})

test('a permission refused for good leads to the system’s settings', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Phone')
  await page.getByRole('button', { name: '申请位置权限' }).click()
  // After this answer the system won't ask again, so the app can only point to the settings.
  await page.getByRole('button', { name: '拒绝，不再询问' }).click()
  await page.getByRole('button', { name: '去设置' }).click()
  await page.getByRole('dialog', { name: '系统设置' }).getByLabel('位置').selectOption('允许')
  await page.getByRole('button', { name: '返回 Molvi减脂' }).click()
  // Coming back with the permission granted closes the explanation by itself, and the next tap
  // works without another question.
  await expect(page.getByText('地理位置权限申请说明')).toBeHidden()
  await page.getByRole('button', { name: '申请位置权限' }).click()
  await expect(page.getByRole('button', { name: '可以使用位置' })).toBeVisible()
})

test('without network, or without an answer, the app says so and goes on when that is over', async ({ app }) => {
  const { page } = app
  const again = page.getByRole('button', { name: '重试' })
  await app.open('/gallery/Phone')
  await page.getByText('断网').click()
  await app.openFromPanel('隐私政策')
  await page.getByRole('alertdialog', { name: '提示' }).getByRole('button', { name: '确定' }).click()
  await expect(again).toBeVisible()
  // No tap on retry here: once the network is back, the page has to load on its own.
  await page.getByText('正常', { exact: true }).click()
  await expect(page.getByRole('article')).toContainText('隐私')

  await page.getByText('拒绝', { exact: true }).click()
  await app.openFromPanel('服务协议')
  await expect(page.getByText('没有加载出来')).toBeVisible()
  // Slow rather than normal, so that the loading sign stays long enough to be seen. After a
  // refused call the user has to tap retry himself.
  await page.getByText('慢', { exact: true }).click()
  await again.click()
  await expect(page.getByRole('status', { name: '加载中' }).first()).toBeVisible()
  await expect(page.getByRole('article')).toContainText('协议')
})

test('a long list goes on as the user scrolls, past a page that failed', async ({ app }) => {
  const { page } = app
  const rows = page.getByText(/全部 \d/)
  await app.open('/gallery/Lists')
  // Two pages fill the screen and what lies below it; the third fails and waits for a tap.
  await expect(rows).toHaveCount(20)
  // Two pages make 20 rows, so 10 a page. The tap fetches the third, which had failed, and
  // scrolling brings the fourth: 40 in all.
  await page.getByRole('button', { name: '点击加载更多' }).click()
  // The wheel acts on what lies under the mouse, so the pointer must be over the list first.
  await rows.first().hover()
  await page.mouse.wheel(0, 3000)
  await expect(rows).toHaveCount(40)
  await expect(page.getByText('没有更多了')).toBeVisible()

  await rows.last().click()
  await expect(page.getByText('其他 1', { exact: true })).toBeInViewport()
})

test('a list that was read to its end is whole again for who comes back to it', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/list')
  await page.getByText('点击加载更多').scrollIntoViewIfNeeded()
  await expect(page.getByText('没有更多了')).toBeVisible()
  await page.getByRole('article').last().click()
  await expect(page).toHaveURL(/order\/detail$/)
  // Both run together because the request may leave while the page is still going back. Asking for
  // page 2 shows that more than the first page is restored.
  await Promise.all([page.waitForRequest(/\/orders\?.*page=2/), page.goBack()])
})

test('a restart finds the home’s tab, and the back key what lay below, whatever was open', async ({ app }) => {
  const { page } = app
  const tab = page.getByRole('button', { name: '健康', exact: true })
  await app.as('小满')
  await app.open('/pages/index/index')
  await app.readNotice()
  // The tab isn't part of the address that was opened, so the reload below has to find it by what
  // the app remembers.
  await tab.click()
  await expect(page.getByRole('button', { name: '立即上秤' })).toBeVisible()
  // An announcement that has just been closed is still leaving the history.
  await page.waitForTimeout(500)
  await page.reload()
  await expect(page.getByRole('button', { name: '立即上秤' })).toBeVisible()

  await app.openFromPanel('/gallery/Phone')
  await page.getByRole('button', { name: '选择并上传图片' }).click()
  const picker = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '从相册选择' }).click()
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await (await picker).setFiles({ name: 'me.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await page.getByRole('img', { name: '已上传的图片' }).click()
  await expect(page.getByRole('button', { name: '关闭图片' })).toBeVisible()
  // Reloaded with a picture open on top of a page on top of the home. The picture is gone
  // afterwards, and one step back must reach the home with its health tab, not a leftover of the
  // closed layers.
  await page.reload()
  await expect(page.getByRole('heading', { name: '第 1 页' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('button', { name: '立即上秤' })).toBeVisible()
})

test('an update is offered, installed, and reported with the next start', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Phone')
  // The switch takes effect with the next start, hence the reload before the offer is awaited.
  await page.getByLabel('装着旧版本').check()
  await page.reload()
  await page.getByRole('button', { name: '立即更新' }).click({ timeout: 10_000 })
  await page.getByRole('button', { name: '安装' }).click()
  await expect(page.getByText('更新完成')).toBeVisible()
  // Set up before leaving, since returning is what sends the report.
  const report = page.waitForRequest('**/api/add/app/versions/record')
  await app.leaveAndReturn()
  expect((await report).postDataJSON()).toMatchObject({ edition_name: '1.1.0' })
})

test('a guest is asked to log in once, and finds his way back down', async ({ app }) => {
  const { page } = app
  await app.open('/pages/index/index')
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
  await app.openFromPanel('/health/improve-info')
  await expect(page).toHaveURL(/login\/login$/)
  await page.goBack()
  // Back from the login shows a notice in the page instead of opening the login again, which would
  // trap the guest between the two.
  await expect(page.getByRole('heading', { name: '登录后查看' })).toBeVisible()
  await page.getByRole('button', { name: '去登录' }).click()
  await expect(page).toHaveURL(/login\/login$/)
  await page.goBack()
  await expect(page).toHaveURL(/improve-info$/)
  // Uses the page's own back button, not the browser's, and must arrive at the home without
  // passing the login again.
  await page.getByRole('region', { name: '完善信息' }).getByRole('button', { name: '返回' }).click()
  await expect(page).toHaveURL(/pages\/index\/index$/)
  // Where only a part of the page is his own, that part says so.
  await app.openFromPanel('/subPackages/tendencies/index')
  await expect(page).toHaveURL(/login\/login$/)
  await page.goBack()
  await expect(page.getByText('登录后查看').first()).toBeVisible()
})

test('who declines to log in again isn’t asked by each page below', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/list')
  await expect(page.getByRole('tab', { name: '待付款' })).toBeVisible()
  await app.openFromPanel('/coupon/list')
  await expect(page.getByText('领券中心')).toBeVisible()
  // Takes the person away from the token on the server while the app still believes it is logged
  // in. It finds out when it returns and the visible page asks again.
  await page.request.post(`${app.server.address}/simulator/person`, { data: { token: 'phone', user_id: 0 } })
  await app.leaveAndReturn()
  await expect(page).toHaveURL(/login\/login$/)
  await page.goBack()
  await expect(page.getByRole('heading', { name: '登录后查看' })).toBeVisible()
  // The order list below needs a login as well, but shows its notice in place: having declined
  // once counts for it too.
  await page.goBack()
  await expect(page).toHaveURL(/order\/list$/)
  await expect(page.getByRole('heading', { name: '登录后查看' })).toBeVisible()
})

test('a save without an answer holds nobody, and closes nothing when it comes late', async ({ app }) => {
  const { page } = app
  // Installed before the app opens, so that its timers run on this clock and can be moved forward
  // later.
  await page.clock.install()
  await app.as('小满')
  await app.open('/pages/index/index')
  await app.readNotice()
  await app.openFromPanel('/health/improve-info')
  let answer = () => {}
  // Hands the promise's resolve function out to answer, so that the test decides when the held
  // request goes on to the server.
  const hasLeft = new Promise<void>(resolve => (answer = resolve))
  await page.route('**/api/scale/refine/information', route => hasLeft.then(() => route.continue()))
  await page.getByRole('button', { name: '保存' }).click()
  const mask = page.getByRole('status', { name: '加载中' })
  await expect(mask).toBeVisible()
  // Skips ten seconds without waiting for them; by then the mask must offer a way out.
  await page.clock.fastForward(10_000)
  await page.getByRole('button', { name: '不等了，返回' }).click()
  await expect(page).toHaveURL(/pages\/index\/index$/)
  await expect(mask).toBeHidden()
  await app.openFromPanel('服务协议')
  const saved = page.waitForResponse('**/api/scale/refine/information')
  // Lets the save through when its page is long closed. A late success that still stepped back
  // would close the agreement now on screen.
  answer()
  await saved
  // Longer than the way back would take.
  await page.waitForTimeout(1000)
  await expect(page.getByRole('article')).toContainText('协议')
})

test('a server that leaves things out, and writes ids as text, stops nobody', async ({ app, page }) => {
  await app.as('小满')
  const nothing = { error_msg: 'ok', data: null, list: null }
  // Two calls give null for both data and list, although they report success.
  await page.route(/scale\/(top\/information|activity\/user\/status)/, route => route.fulfill({ json: nothing }))
  await page.route(/api\/(status|users|scale\/users)$/, async route => {
    const answer = await route.fetch()
    // Puts quotes round the digits: "user_id":12 becomes "user_id":"12". The opening quote in the
    // pattern keeps longer names that merely end in id, such as "goods_id":5, as they are.
    const text = (await answer.text()).replace(/"((?:user_)?id|is_user)":(\d+)/g, '"$1":"$2"')
    await route.fulfill({ response: answer, body: text })
  })
  await app.open('/subPackages/body-round/index')
  await page.getByRole('button', { name: '开始测量' }).click()
  await page.getByRole('button', { name: '手动记录' }).click()
  // The known height has to appear although the ids no longer have the type of a number.
  await expect(page.getByRole('slider', { name: '你的身高' })).toHaveValue('165')
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page.getByRole('button', { name: '开始测量' })).toBeVisible()
})

test('an order shows what it costs where the server names neither coupons nor gifts', async ({ app, page }) => {
  await page.route('**/api/shop/order/confirm', async route => {
    const { data } = await (await route.fetch()).json()
    const nothing = { coupon_list: null, gift_info: null, full_gift_activity_info: null }
    // The nulls are spread last and so replace the server's values, while the prices stay as they
    // came.
    await route.fulfill({ json: { error_msg: 'ok', data: { ...data, ...nothing } } })
  })
  await app.as('小满')
  await app.open('/order/confirm/goods', { goods_id: '14', goods_sku_id: '1401', num: '1' })
  await expect(page.getByText('商品金额')).toBeVisible()
  await expect(page.getByText('运费')).toBeVisible()
})

test('a page that can’t be drawn offers another try', async ({ app, page }) => {
  await page.route(
    '**/api/shop/goodses/2',
    async route => {
      const answer = await route.fetch()
      const { data } = await answer.json()
      // The cover is no longer what the page expects, which makes the drawing fail, not the
      // loading. The route applies to one call, so the retry gets the server's own answer.
      await route.fulfill({ json: { error_msg: 'ok', data: { ...data, cover: 'none' } } })
    },
    { times: 1 },
  )
  await app.open('/shop/goods', { id: '2' })
  await page.getByRole('button', { name: '重试' }).click()
  await expect(page.getByRole('button', { name: '立即购买' })).toBeVisible()
})
