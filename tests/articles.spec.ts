/*
 * Follows articles and recipes through the built app: a guest who logs in and comments, sound that
 * stops with its page, and a like that outlasts a late answer. The app fixture starts a server for
 * each test, so nothing recorded in one shows in another. The first test begins without a login,
 * while the recipe test names its user by app.as before it opens anything, because the token is
 * put in place when a page loads.
 */
import { expect, test } from './app'

test('a shared article leads a guest to the login and back; his comment waits for approval', async ({ app, page }) => {
  // The approval button is looked for in the panel beside the phone, so the window is made wide
  // enough for both.
  await page.setViewportSize({ width: 1300, height: 900 })
  await app.open('/bodyFat/growingGrass/detail', { id: '25', iv_code: '10020' })
  await expect(page.getByRole('heading', { name: '三分钟做好隔夜燕麦' })).toBeVisible()
  await expect(page.getByRole('button', { name: '返回' })).toHaveCount(0)
  // The film can be moved through.
  const film = page.locator('video')
  await film.evaluate((video: HTMLVideoElement) => (video.currentTime = 10))
  // While the film still seeks, the expression gives true; only afterwards does it give the
  // position, so the poll waits for exactly 10.
  await expect.poll(() => film.evaluate((video: HTMLVideoElement) => video.seeking || video.currentTime)).toBe(10)

  await page.getByRole('button', { name: '去登录' }).click()
  await page.getByLabel('手机号码').fill('13800138000')
  await page.getByLabel('密码', { exact: true }).fill('molvi123')
  await page.getByRole('checkbox', { name: '我已阅读并同意协议' }).click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  // The article has opened anew over the one that he left.
  const comment = page.getByRole('textbox', { name: '评论内容' })
  await comment.fill('  ')
  await page.getByRole('button', { name: '发送评论' }).click()
  await expect(page.getByText('请输入评论内容')).toBeVisible()
  await comment.fill('明早就做')
  await page.getByRole('button', { name: '发送评论' }).click()
  await expect(page.getByText('评论审核中，审核通过将显示')).toBeVisible()
  await expect(comment).toHaveValue('')
  await page.getByRole('complementary').getByRole('button', { name: '通过' }).click()
  await page.reload()
  await expect(page.getByRole('region', { name: '文章详情' }).getByText('明早就做')).toBeVisible()
})

test('an article’s sound plays, can be moved through, and ends with its page', async ({ app, page }) => {
  await app.open('/categoryList/categoryList', { catId: '1', catSubId: '14' })
  await page.getByRole('button', { name: '跟着节拍快走，三分钟热身' }).click()
  const box = page.getByRole('region', { name: '音频' })
  await expect(box).toContainText('03:00')
  // A handle holds on to the element itself, which can then still be asked after its page has
  // gone; a locator would search the document again.
  const sound = await box.locator('audio').elementHandle()
  await box.getByRole('button', { name: '播放' }).click()
  await expect(box).toContainText('00:01')
  await box.getByLabel('播放进度').fill('50')
  // Half of 180 seconds is 01:30, and one second more shows that the sound plays on from there.
  await expect(box).toContainText('01:31')
  await page.goBack()
  expect(await sound!.evaluate(audio => (audio as HTMLAudioElement).paused)).toBe(true)
})

test('a recipe is liked for itself, and another one opens over it', async ({ app, page }) => {
  await app.as('小满')
  // More recipes are on their way, with this one as it stood before he likes it.
  let letGo = () => {}
  await page.route('**/recipe/1?page=2', async call => {
    const response = await call.fetch()
    await new Promise<void>(done => (letGo = done))
    await call.fulfill({ response })
  })
  await app.open('/bodyFat/recipe/detail', { id: '1' })
  await page.getByText(/加载/).scrollIntoViewIfNeeded()
  await expect(page.getByText('正在加载...')).toBeVisible()
  const like = page.locator('.footer').last().getByRole('button', { name: '点赞' })
  await like.click()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  letGo()
  // More than ten cards mean that the held answer has been taken in; only now can it have
  // overwritten the like.
  await expect.poll(() => page.locator('.content-card').count()).toBeGreaterThan(10)
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  expect(await app.stored('upDateIndexInfo')).toMatchObject({ id: 1, is_my_like: 1 })
  await page.getByRole('button', { name: '玉米虾仁豌豆粒' }).click()
  await expect(page.getByRole('heading', { name: '玉米虾仁豌豆粒' }).first()).toBeVisible()
  await page.goBack()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
})
