import { expect, test, type App } from './app'

const button = ({ page }: App, name: string) => page.getByRole('button', { name, exact: true })

test('a draft is there again, and what is published stands in the list', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/service/dynamicCircle/list')
  await expect(page.getByText('暂无相关数据')).toBeVisible()
  await button(app, '发布动态').click()
  await page.getByLabel('标题').fill('第一天')
  await page.getByLabel('正文').fill('今天走了八千步')
  await button(app, '#打卡').click()
  await page.getByRole('button', { name: '返回' }).last().click()
  await page.getByRole('dialog').getByRole('button', { name: '保存', exact: true }).click()
  await expect(page.getByText('草稿保存成功')).toBeVisible()
  await expect(page).toHaveURL(/list$/)

  // Who has changed nothing isn't asked; else the phone's back key asks, too, and the draft outlives a no.
  const title = page.getByLabel('标题')
  await button(app, '发布动态').click()
  await expect(title).toHaveValue('第一天')
  await page.goBack()
  await expect(title).toHaveCount(0)
  await button(app, '发布动态').click()
  await title.fill('第二天')
  await page.goBack()
  await button(app, '不保存').click()
  await expect(title).toHaveCount(0)

  await button(app, '发布动态').click()
  await expect(title).toHaveValue('第一天')
  await expect(button(app, '#打卡')).toHaveAttribute('aria-pressed', 'true')
  await button(app, '发布').click()
  await expect(page.getByText('请至少上传一张图片')).toBeVisible()
  await app.addFile('添加图片')
  await expect(button(app, '删除第1张图片')).toBeVisible()
  // Whoever taps again and again publishes it once.
  await button(app, '发布').evaluate((publish: HTMLElement) => {
    const taps = setInterval(() => publish.click(), 30)
    setTimeout(() => clearInterval(taps), 1000)
  })
  await expect(page.locator('.post-card')).toContainText('今天走了八千步')
  await expect(page.locator('.post-card')).toHaveCount(1)
  await page.locator('.post-card').getByRole('button', { name: '第一天' }).click()
  await expect(page.getByRole('region', { name: '动态详情' })).toContainText('今天走了八千步')
  await expect(button(app, '举报')).toHaveCount(0)
  await page.goBack()
  await expect(page.getByRole('region', { name: '动态详情' })).toHaveCount(0)
  await button(app, '发布动态').click()
  await expect(title).toHaveValue('')
})

async function writePost(app: App) {
  const { page } = app
  await app.as('阿新')
  await app.open('/service/dynamicCircle/list')
  await button(app, '发布动态').click()
  await page.getByLabel('标题').fill('第一天')
  await page.getByLabel('正文').fill('今天走了八千步')
  await app.addFile('添加图片')
  await expect(button(app, '删除第1张图片')).toBeVisible()
}

test('what is published after its author has left the form stands in his list', async ({ app }) => {
  const { page } = app
  await writePost(app)
  let answer = () => {}
  const hasLeft = new Promise<void>(done => (answer = done))
  await page.route('**/api/circle/article/store', call => hasLeft.then(() => call.fallback()))
  const sent = page.waitForRequest('**/api/circle/article/store')
  await button(app, '发布').click()
  await sent
  await page.goBack()
  await expect(page.getByText('暂无相关数据')).toBeVisible()
  answer()
  await expect(page.locator('.post-card')).toContainText('今天走了八千步')
})

test('a post outlasts a restart, and is there once when the answer to it got lost', async ({ app }) => {
  const { page } = app
  await writePost(app)
  await page.reload()
  await expect(page.getByLabel('正文')).toHaveValue('今天走了八千步')
  await expect(button(app, '删除第1张图片')).toBeVisible()
  // A look at the picture, and the forward key, leave all as it was.
  await button(app, '查看第1张图片').click()
  await expect.poll(() => page.evaluate(() => history.state.isLayer)).toBe(true)
  await page.goBack()
  await page.evaluate(() => history.forward())
  await expect.poll(() => page.evaluate(() => Boolean(history.state.isLayer))).toBe(false)
  await expect(button(app, '不保存')).toBeHidden()
  // He is still asked before it goes.
  await page.goBack()
  await expect(button(app, '不保存')).toBeVisible()
  await page.goBack()

  // The app ends while the post is on its way.
  const stores: unknown[] = []
  await page.route('**/circle/article/store', async call => {
    stores.push(await call.fetch())
  })
  await button(app, '发布').click()
  await expect.poll(() => stores.length).toBe(1)
  await page.reload()
  // It ends once more after the answer, before the form has closed.
  await page.evaluate(() => (history.go = () => {}))
  await button(app, '发布').click()
  await expect(page.getByText('动态发布成功')).toBeVisible()
  await page.reload()
  await button(app, '发布').click()
  await expect(page.getByText('动态发布成功')).toBeVisible()
  await expect(page.locator('.post-card')).toHaveCount(1)
  expect(stores).toHaveLength(1)
})

test('who has left a post before its answer got lost isn’t asked to keep what is published', async ({ app }) => {
  const { page } = app
  await writePost(app)
  let lose: (() => void) | undefined
  await page.route('**/circle/article/store', async call => {
    await call.fetch()
    lose = () => void call.abort()
  })
  await button(app, '发布').click()
  await expect.poll(() => lose).toBeDefined()
  await page.goBack()
  await expect(page.getByText('暂无相关数据')).toBeVisible()
  lose!()
  await expect(page.getByText('动态发布成功')).toBeVisible()
  await expect(page.getByRole('alertdialog')).toHaveCount(0)
  await expect(page.locator('.post-card')).toHaveCount(1)
})

test('who leaves the form too early still keeps what he wrote', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/service/dynamicCircle/list')
  await button(app, '发布动态').click()
  let answer = () => {}
  const hold = () => new Promise<void>(done => (answer = done))
  await page.route('**/uploads', call => hold().then(() => call.fallback()), { times: 1 })
  const uploading = page.waitForRequest('**/uploads')
  await app.addFile('添加图片')
  await uploading
  await page.goBack()
  answer()
  // Beside the question he stays.
  await expect(button(app, '不保存')).toBeVisible()
  await page.goBack()
  await page.getByLabel('标题').fill('第一天')
  await page.getByLabel('正文').fill('今天走了八千步')
  await expect(button(app, '删除第1张图片')).toBeVisible()

  const refusal = { status: 400, json: { error_code: 'REFUSED', error_msg: '内容含有敏感词' } }
  await page.route('**/circle/article/store', call => hold().then(() => call.fulfill(refusal)), { times: 1 })
  const publishing = page.waitForRequest('**/circle/article/store')
  await button(app, '发布').click()
  await publishing
  await page.goBack()
  await expect(page.getByText('暂无相关数据')).toBeVisible()
  answer()
  await expect(page.getByRole('alertdialog')).toContainText('内容含有敏感词')
  await button(app, '存为草稿').click()
  await expect(page.getByText('草稿保存成功')).toBeVisible()
  await button(app, '发布动态').click()
  await expect(page.getByLabel('正文')).toHaveValue('今天走了八千步')
})

for (const [who, phone, isAsked] of [
  ['its writer', '13800138000', true],
  ['somebody else', '13900139000', false],
] as const) {
  test(`a draft whose answer comes after a logout: ${who} ${isAsked ? 'is' : "isn't"} asked for it`, async ({
    app,
  }) => {
    const { page } = app
    await app.as('小满')
    await app.open('/service/dynamicCircle/releaseDynamic')
    await page.getByLabel('正文').fill('今天走了八千步')
    let lose = () => {}
    const stores: string[] = []
    await page.route('**/circle/article/store', call => {
      stores.push(call.request().postData()!)
      lose = () => void call.abort()
    })
    await button(app, '保存草稿').click()
    await expect.poll(() => stores.length).toBe(1)
    await page.goBack()
    await app.readNotice()
    await button(app, '我的').click()
    // What the home lays over itself may come first.
    await expect(async () => {
      await page.getByRole('button', { name: /^小满/ }).press('Enter')
      await button(app, '退出登录').click({ timeout: 3000 })
    }).toPass()
    await expect(page).toHaveURL(/login\/login$/)
    lose()
    await app.logInAgain(phone)
    await expect(page).toHaveURL(/pages\/index\/index$/)
    const question = page.getByText('刚才写的内容要存为草稿吗？')
    if (isAsked) await expect(question).toBeVisible()
    // By then she would have been asked.
    else await page.waitForTimeout(1000)
    await expect(question).toHaveCount(isAsked ? 1 : 0)
  })
}

test('the pen leaves the buttons of the posts below it free', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/service/my_dynamic')
  const pen = button(app, '发布动态')
  await expect(page.getByText('没有更多了')).toBeAttached()
  const last = await page.locator('.post-card').last().getByRole('button', { name: '分享' }).boundingBox()
  // So high that the last post's buttons lie beside the pen.
  await page.setViewportSize({ width: 375, height: Math.round(last!.y + 100) })
  await page.locator('.post-card').last().getByRole('button', { name: '分享' }).click({ trial: true })
  const right = last!.x + last!.width
  await expect.poll(async () => (await pen.boundingBox())!.x).toBeGreaterThanOrEqual(right)
  // At the end it has room of its own.
  await page.getByText('没有更多了').hover()
  await page.mouse.wheel(0, 500)
  await expect.poll(async () => (await pen.boundingBox())!.width).toBeGreaterThan(50)
})

test('a like given in the detail shows on the card behind it, and what is reported is gone', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/')
  await app.readNotice()
  await button(app, '发现').click()
  const card = page.locator('.content-card', { hasText: '清晨五公里' })
  const likes = card.getByRole('button', { name: '点赞' })
  await expect(likes).toHaveText('157')
  // A tap on the order that holds already reads the list anew.
  await Promise.all([page.waitForRequest('**/circle/article?*'), button(app, '最新').click()])
  await card.getByRole('button', { name: /清晨五公里/ }).click()
  await page.getByRole('region', { name: '动态详情' }).locator('.footer').getByRole('button', { name: '点赞' }).click()
  await expect(page.getByText('点赞成功')).toBeVisible()
  await page.goBack()
  await expect(likes).toHaveText('158')
  await expect(likes).toHaveAttribute('aria-pressed', 'true')

  await card.getByRole('button', { name: /清晨五公里/ }).click()
  await button(app, '举报').click()
  await button(app, '确定').click()
  await expect(page.getByText('举报成功')).toBeVisible()
  // Before he is taken there.
  await page.goBack()
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
  await expect(card).toHaveCount(0)
})

for (const [what, route] of [
  ['post', '/service/dynamicCircle/detail'],
  ['story', '/service/losefatStory/detail'],
] as const) {
  test(`a like for a ${what} stays given when its answer got lost and one taps again`, async ({ app }) => {
    const { page } = app
    await app.as('小满')
    await app.open(route, { id: '2' })
    const like = page.locator('.footer').getByRole('button', { name: '点赞' })
    await app.loseAnswer('**/like')
    await like.click()
    await expect(page.getByText('网络开小差了')).toBeVisible()
    await like.click()
    await expect(like).toHaveAttribute('aria-pressed', 'true')
    await page.reload()
    await expect(like).toHaveAttribute('aria-pressed', 'true')
    await like.click()
    await expect(like).toHaveAttribute('aria-pressed', 'false')
  })
}

for (const [where, route, query] of [
  ['a post', '/service/dynamicCircle/detail', { id: '1' }],
  ['a story', '/service/losefatStory/detail', { id: '1' }],
  ['a list', '/shop/search-fat', { keywords: '没有饿过一顿' }],
] as const) {
  test(`a guest who logs in to like ${where} takes no earlier like of his back`, async ({ app }) => {
    const { page } = app
    await app.open(route, query)
    const like = page.locator('.footer, .story-item').getByRole('button', { name: '点赞' })
    await expect(like).toHaveAttribute('aria-pressed', 'false')
    await like.click()
    await page.getByLabel('手机号码').fill('13800138000')
    await page.getByLabel('密码', { exact: true }).fill('molvi123')
    await page.getByRole('checkbox', { name: '我已阅读并同意协议' }).click()
    await button(app, '登录').click()
    await expect(page).toHaveURL(new RegExp(`${route}$`))
    // A list keeps its place and asks when he taps.
    if (where === 'a list') await like.click()
    await expect(like).toHaveAttribute('aria-pressed', 'true')
    await page.reload()
    await expect(like).toHaveAttribute('aria-pressed', 'true')
  })
}

test('a heart that shows how it was takes no like back, and a blocked writer leaves the feed', async ({ app }) => {
  const { page } = app
  await page.setViewportSize({ width: 1300, height: 900 })
  await app.as('小满')
  await app.open('/')
  await app.readNotice()
  await button(app, '发现').click()
  await page.getByRole('tab', { name: '减脂故事' }).click()
  const story = page.locator('.story-item', { hasText: '从爬三楼就喘' })
  const heart = story.getByRole('button', { name: '点赞' })
  await expect(heart).toHaveAttribute('aria-pressed', 'false')
  await page.waitForLoadState('networkidle')
  await story.getByRole('button').first().click()
  const there = page.getByRole('region', { name: /的减脂故事$/ }).getByRole('button', { name: '点赞' })
  await there.click()
  await expect(there).toHaveAttribute('aria-pressed', 'true')
  await page.goBack()
  await expect(heart).toHaveCount(1)
  await heart.click()
  await expect(heart).toHaveAttribute('aria-pressed', 'true')
  const { address } = app.server
  const answer = await page.request.get(`${address}/api/fat/article/show?id=2`, { headers: { Authorization: 'phone' } })
  expect(Number((await answer.json()).data.data.is_my_like)).toBe(1)

  await app.openFromPanel('/service/losefatStory/detail?id=2')
  await button(app, '屏蔽').click()
  await button(app, '屏蔽该用户动态').click()
  await button(app, '确定').click()
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
  await expect(story).toHaveCount(0)
})

test('the one vote moves from one entry to another, after a question', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/')
  await app.readNotice()
  await button(app, '发现').click()
  await button(app, '#打卡').click()
  const votes = (name: string) =>
    page.locator('.content-card', { hasText: `${name}的对比照` }).getByRole('button', { name: '点赞' })
  // The list goes on as one scrolls.
  await expect(async () => {
    await page.mouse.wheel(0, 3000)
    await expect(votes('晚晚')).toBeVisible({ timeout: 300 })
  }).toPass()
  await votes('阿梨').click()
  await expect(votes('阿梨')).toHaveText('232')
  await votes('晚晚').click()
  await expect(page.getByText('是否取消用户阿梨的投票，为当前用户投票？')).toBeVisible()
  await button(app, '确定').click()
  await expect(votes('晚晚')).toHaveText('306')
  await expect(votes('阿梨')).toHaveText('231')

  // Among her posts it is the same vote.
  await app.open('/service/dynamicCircle/myList', { userId: '10067' })
  const own = page.locator('.post-card', { hasText: '晚晚的对比照' }).getByRole('button', { name: '点赞' })
  await own.click()
  await expect(page.getByText('取消成功')).toBeVisible()
  await page.reload()
  await expect(own).toHaveText('305')
})

test('a finished plan is published with its photos, and the draft of another story stays', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/service/losefatStory/releaseStory')
  await page.getByLabel('标题').fill('还没写完')
  await button(app, '保存草稿').click()
  await expect(page.getByText('草稿保存成功')).toBeVisible()
  await expect(page).toHaveURL(/pages\/index\/index$/)

  await app.open('/subPackages/fat-plan/index', { id: '2' })
  await button(app, '发布到减脂故事').click()
  await page.getByLabel('标题').fill('二十天')
  await page.getByLabel('正文').fill('晚饭只吃七分饱。')
  // There is one draft only.
  await button(app, '保存草稿').click()
  await expect(page.getByRole('alertdialog')).toContainText('没写完的草稿')
  await button(app, '取消').click()
  // The answer gets lost, but the story is there.
  await app.loseAnswer('**/api/fat/article/store')
  await button(app, '发布').click()
  await expect(page.getByText('动态发布成功')).toBeVisible()
  await expect(page).toHaveURL(/fat-plan\/index$/)

  await app.open('/service/losefatStory/list', { type: '1' })
  const story = page.locator('.story-item')
  await expect(story).toHaveCount(1)
  await expect(story).toContainText('二十天')
  await expect(story.getByRole('button', { name: /的照片$/ }).locator('img')).toHaveCount(2)
  await button(app, '写减脂故事').click()
  await expect(page.getByLabel('标题')).toHaveValue('还没写完')
})

test('a story takes the first and the last weigh-in, and stands among one’s own', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/service/losefatStory/list', { type: '1' })
  await button(app, '写减脂故事').click()
  await expect(page.getByRole('row', { name: /体重/ })).toContainText('7.60')
  await button(app, '发布').click()
  await expect(page.getByText('请输入标题')).toBeVisible()
  await page.getByLabel('标题').fill('五周的变化')
  await page.getByLabel('正文').fill('先吃菜，\n再吃肉。')
  // Who has thought long about the permission taps once more: the browser has forgotten the first tap.
  await page.evaluate(() => {
    const { showPicker } = HTMLInputElement.prototype
    HTMLInputElement.prototype.showPicker = () => {
      HTMLInputElement.prototype.showPicker = showPicker
      throw new DOMException('No tap', 'NotAllowedError')
    }
  })
  await Promise.all([app.addFile('添加减脂前的照片'), button(app, '继续').click()])
  await app.addFile('添加减脂后的照片')
  await expect(button(app, '删除减脂后的照片')).toBeVisible()
  await button(app, '发布').click()
  const story = page.locator('.story-item')
  await expect(story).toContainText('五周的变化')
  await expect(story).toContainText('成功减脂7.6斤')
  await button(app, '删除').click()
  await button(app, '取消').click()
  await expect(story).toHaveCount(1)
})
