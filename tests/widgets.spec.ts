/*
 * Drives the app in a real browser and checks how its shared pieces behave for a user: popups,
 * inputs, pickers, lists, announcements and dates. The tests share no variables; each takes its
 * own `app` from the fixture, opens a page and works on it through roles, labels and visible
 * texts. Whatever must be in force from the first moment, such as a fake clock, a blocked request
 * or seeded announcements, is set before `app.open`. Awaited `expect(locator)` checks retry until
 * they hold, while sizes and positions are read once, so those need a page that has come to rest.
 */
import { expect, test } from './app'

test('a countdown says once that time is up', async ({ app }) => {
  const { page } = app
  // Must come before the page opens, so that the countdown's timers are made by the fake clock and
  // `runFor` can move them.
  await page.clock.install()
  await app.open('/gallery/Widgets')
  const payment = page.getByRole('listitem').filter({ hasText: '支付剩余时间' })
  await expect(payment).toContainText('00:15')
  // It runs on by itself, too.
  await page.clock.runFor(10_000)
  // 15 seconds less 10 leaves 5, and less still if real time has passed meanwhile, so any single
  // digit will do.
  await expect(payment).toContainText(/00:0\d/)
  await page.clock.runFor(5_000)
  await expect(payment).toContainText('已结束')
  await expect(payment).toContainText('响过 1 次')
})

test('tabs are chosen by tap and by arrow keys', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Widgets')
  await page.getByRole('tab', { name: '收藏' }).click()
  await expect(page.getByText('选中了第 3 个')).toBeVisible()
  // The key goes to whatever has the focus, which is the tab clicked above.
  await page.keyboard.press('ArrowLeft')
  await expect(page.getByText('选中了第 2 个')).toBeVisible()
  // The focus moves along with the choice, so that another arrow press would go on from the second
  // tab.
  await expect(page.getByRole('tab', { name: '指标统计' })).toBeFocused()
})

test('only a long text folds', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Widgets')
  const text = page.getByText('早餐一杯无糖豆浆')
  // Measures anew at each call. `boundingBox` gives null for an element that isn't visible, so the
  // text has to be on the page by then.
  const height = async () => (await text.boundingBox())!.height
  // One button on the whole page means that the shorter texts have none. Waiting for it also makes
  // sure that the text is there before it is measured.
  await expect(page.getByRole('button', { name: '展开' })).toHaveCount(1)
  const folded = await height()
  await page.getByRole('button', { name: '展开' }).click()
  expect(await height()).toBeGreaterThan(folded)
  await page.getByRole('button', { name: '收起' }).click()
  expect(await height()).toBe(folded)
})

test('a popup keeps the keyboard to itself, and the back key closes it before it leaves the page', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Widgets')
  const opener = page.getByRole('button', { name: '从下面升起' })
  await opener.click()
  const popup = page.getByRole('dialog', { name: '选择单位' })
  await expect(popup).toBeFocused()
  // Tries to take the focus out of the open popup to the button behind it, which must not get it.
  await opener.focus()
  await expect(opener).not.toBeFocused()
  await page.keyboard.press('Escape')
  await expect(popup).toBeHidden()
  await expect(opener).toBeFocused()

  await opener.click()
  await expect(popup).toBeVisible()
  // The first step back is used up by the popup: the opener is still there, so the page is too.
  // Only the second step leaves for the page with the main navigation.
  await page.goBack()
  await expect(popup).toBeHidden()
  await expect(opener).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
})

test('an empty list’s drawing comes with the app, whatever pictures the server has', async ({ app }) => {
  const { page } = app
  // With every uploaded file answered by 404, the drawing can't come from there.
  await page.route('**/files/**', route => route.fulfill({ status: 404 }))
  // Starts listening before the page opens and is awaited only at the end; awaited here, it would
  // block the steps that cause the response.
  const drawing = page.waitForResponse(/empty-\w+\.svg/)
  await app.as('小满')
  await app.open('/order/mention/list')
  await expect(page.getByText('暂无订单')).toBeVisible()
  expect((await drawing).headers()['content-type']).toMatch('image/svg')
})

test('an empty list says when the phone is offline', async ({ app, context }) => {
  const { page } = app
  await app.open('/gallery/Widgets')
  await expect(page.getByText('暂无订单')).toBeVisible()
  // All of the app has arrived with it.
  await page.getByRole('button', { name: '手机外面的世界' }).waitFor()
  await context.setOffline(true)
  // The list that is already on the page changes its words, without a reload, and changes them
  // back below.
  await expect(page.getByText('暂无网络~')).toBeVisible()
  await context.setOffline(false)
  await expect(page.getByText('暂无订单')).toBeVisible()
})

test('a mobile number can be pasted and corrected in its middle', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Forms')
  const phone = page.getByLabel('手机号码')
  await phone.fill('+86 139-0000-1111')
  await expect(phone).toHaveValue('139 0000 1111')
  for (let steps = 0; steps < 4; steps++) await phone.press('ArrowLeft')
  // The first press takes away the blank, which comes back at once.
  await phone.press('Backspace')
  // The caret now stands behind 139 0000, so this takes the last of those zeros and the 7 goes in
  // its place. A caret that jumped to the end after reformatting would put the 7 behind the 1111.
  await phone.press('Backspace')
  await phone.pressSequentially('7')
  await expect(phone).toHaveValue('139 0007 1111')
})

test('a page that was opened alone leads back to the entry page', async ({ app }) => {
  const { page } = app
  await app.open('/pages/login/login')
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page).toHaveURL(/\/pages\/index\/index$/)
})

test('a district is chosen level by level, also after the provinces failed to come', async ({ app }) => {
  const { page } = app
  // Only the first request fails, so the tap on the error message below can load the provinces.
  await page.route('**/api/areas?*', route => route.abort(), { times: 1 })
  await app.open('/gallery/Inputs')
  await page.getByText('网络开小差了').click()
  await page.getByRole('button', { name: '到区县' }).click()
  for (const name of ['浙江省', '杭州市']) await page.getByRole('button', { name }).click()
  const path = page.getByRole('navigation', { name: '已选地区' })
  await path.getByRole('button', { name: '浙江省' }).click()
  await page.getByRole('button', { name: '江苏省' }).click()
  // Another province drops the city chosen under the old one. A list of texts checks number and
  // order too, so no 杭州市 may be left over.
  await expect(path.getByRole('button')).toHaveText(['江苏省', '请选择'])
  for (const name of ['南京市', '玄武区']) await page.getByRole('button', { name }).click()
  await expect(page.getByText('江苏省 南京市 玄武区')).toBeVisible()
})

test('a keypad gives the digits once they are complete, and starts anew', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Inputs')
  const opener = page.getByRole('button', { name: '输入验证码' })
  const keypad = page.getByRole('dialog', { name: '请输入验证码' })
  await opener.click()
  // 1, 2, 9, delete, 3 leaves 123, and the 450 typed on the real keyboard makes it 123450. Names
  // must match exactly, as a part of a longer name would do otherwise.
  for (const name of ['1', '2', '9', '删除', '3']) await keypad.getByRole('button', { name, exact: true }).click()
  await page.keyboard.type('450')
  await page.getByText('输入完成：123450').click()
  await expect(keypad).toBeHidden()
  await opener.click()
  await expect(keypad.getByRole('status')).toHaveText('')
})

test('a stepper never shows a number that it did not take', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Inputs')
  const amount = page.getByRole('textbox', { name: '数量' })
  // Twice: the second time nothing changes for the page, yet the field must not keep the 9.
  for (const typed of ['9', '9', 'abc']) {
    await amount.fill(typed)
    await amount.press('Enter')
    await expect(amount).toHaveValue('5')
  }
  // 5 is the top here, so a step up brings the message only.
  await page.getByRole('button', { name: '增加' }).click()
  await expect(page.getByText('亲，不能再加了')).toBeVisible()
})

test('announcements come one after the other, as often as they are meant to', async ({ app }) => {
  const { page, server, announcement } = app
  await app.meetAnnouncements()
  await app.as('小满')
  // As the steps below show, condition 2 comes once a day, 3 a single time and 1 at each visit.
  // The period runs from 0 to the largest safe integer, so moving the clock by a day ends none of
  // them.
  const announce = (id: number, condition: number, cover: string) => ({
    id,
    condition,
    cover: `/icon.svg?${cover}`,
    link: 'login/scheme',
    position: 0,
    expiration_start_time: 0,
    expiration_end_time: Number.MAX_SAFE_INTEGER,
  })
  const seed = () => [announce(1, 2, 'daily'), announce(2, 3, 'once'), announce(3, 1, 'always')]
  server.world.get({ name: 'popups', seed })
  const shows = (cover: string) => expect(announcement.locator('img')).toHaveAttribute('src', `/icon.svg?${cover}`)
  const close = () => announcement.getByRole('button', { name: '关闭' }).click()

  await app.open('/gallery/Inputs')
  await shows('daily')
  // Following the link counts as having seen it: on the way back the next one comes, not this one
  // again.
  await announcement.getByRole('button', { name: '查看详情' }).click()
  await expect(page).toHaveURL(/\/login\/scheme$/)
  await page.goBack()
  await shows('once')
  await close()
  await shows('always')
  await close()

  await page.reload()
  await shows('always')
  // 86,400,000 ms are one day. The daily one is due again, while the single one stays away and
  // 'always' follows directly.
  await app.setTime(Date.now() + 86_400_000)
  await page.reload()
  await shows('daily')
  await close()
  await shows('always')
})

test('a picture is cropped to a square before it is sent, and a file that is none is refused', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Inputs')
  const choose = async () => {
    await page.getByRole('button', { name: '选择并裁剪图片' }).click()
    // Listens before the click that opens the chooser, or the event could be missed. The returned
    // promise is resolved by the async function, so callers get the chooser itself.
    const picker = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: '从相册选择' }).click()
    return picker
  }
  // Not awaited yet: the permission question comes up in between and has to be answered before the
  // chooser can open. The second time it isn't asked.
  const first = choose()
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  // Name and type claim a PNG, so only the contents can give it away.
  await (await first).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('not a picture') })
  await page.getByText('这张图片打不开').click()

  await (await choose()).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await page.getByRole('dialog', { name: '裁剪图片' }).getByRole('button', { name: '完成' }).click()
  const sizeOf = (picture: HTMLImageElement) => [picture.naturalWidth, picture.naturalHeight]
  // Natural sizes are 0 until a picture has loaded, hence the polling. The screenshot's own shape
  // doesn't matter; the result is 640 by 640.
  await expect.poll(() => page.getByRole('img', { name: '新头像' }).evaluate(sizeOf)).toEqual([640, 640])
})

test('a floating button can be dragged out of the way without being tapped', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Inputs')
  const cart = page.getByRole('button', { name: '购物车', exact: true })
  const before = (await cart.boundingBox())!
  await cart.hover()
  await page.mouse.down()
  await page.mouse.move(60, 300, { steps: 5 })
  await page.mouse.up()
  const after = (await cart.boundingBox())!
  expect(after.x).toBeLessThan(before.x - 100)
  // Letting go at the end of a drag must not open the cart; a plain click afterwards still does.
  await expect(page).toHaveURL(/Inputs$/)
  await cart.click()
  await expect(page).toHaveURL(/\/pages\/shop\/card$/)
})

test('a ruler is pushed by hand or by keyboard, and stops at its ends', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Inputs')
  const water = page.getByRole('slider', { name: '饮水' })
  await expect(water).toHaveValue('200')
  await water.press('ArrowRight')
  await expect(page.getByText('201 ml')).toBeVisible()

  // The mouse works in viewport coordinates, so the ruler must be in view before its box is read.
  await water.scrollIntoViewIfNeeded()
  const { x, y, width } = (await water.boundingBox())!
  await page.mouse.move(x + width / 2, y + 10)
  await page.mouse.down()
  // 80 pixels to the left raise the value from 201 to 211, which is 8 pixels for each ml.
  await page.mouse.move(x + width / 2 - 80, y + 10, { steps: 8 })
  // Held still before it is let go, it doesn't glide on.
  await page.waitForTimeout(100)
  await page.mouse.up()
  await expect(page.getByText('211 ml')).toBeVisible()

  await water.press('End')
  await expect(page.getByText('2000 ml')).toBeVisible()

  await page.getByRole('button', { name: '卷尺量一次' }).click()
  await expect(page.getByText('84.3 cm')).toBeVisible()
})

test('a day is reached by steps and by the calendar, and days to come are not', async ({ app }) => {
  const { page } = app
  // Set before opening, so that 2 January 2024 is today: there is no next day to step to, and 3
  // January is disabled in the calendar.
  await app.setTime(Date.parse('2024-01-02T10:00:00+08:00'))
  await app.open('/gallery/Days')
  const bar = page.getByRole('group', { name: '日期' }).first()
  await expect(bar.getByRole('button', { name: '后一天' })).toHaveCount(0)
  await bar.getByRole('button', { name: '前一天' }).click()
  await expect(page.getByText('过去的日子只能看')).toBeVisible()
  await bar.getByRole('button', { name: '2024/01/01' }).click()
  const calendar = page.getByRole('dialog', { name: '选择日期' })
  await expect(calendar.getByRole('button', { name: '1月3日' })).toBeDisabled()
  // Goes back over the turn of the year, so the year has to change along with the month.
  await calendar.getByRole('button', { name: '上个月' }).click()
  await expect(calendar.getByRole('heading', { name: '2023年12月' })).toBeVisible()
  await calendar.getByRole('button', { name: '12月31日，有记录' }).click()
  await expect(calendar).toBeHidden()
  await bar.getByRole('button', { name: '2023/12/31' }).click()
  await calendar.getByRole('button', { name: '回今天' }).click()
  await expect(bar).toContainText('2024/01/02')
  await expect(page.getByText('这一天可以记录')).toBeVisible()
})

test('a text from outside keeps its struck words and phone links, and the slices of a picture touch', async ({
  app,
}) => {
  const { page } = app
  await app.open('/gallery/Widgets')
  await expect(page.getByText('39.90')).toHaveCSS('text-decoration-line', 'line-through')
  await expect(page.getByRole('link', { name: '400 800 1234' })).toHaveAttribute('href', 'tel:4008001234')
  // Both boxes are measured in one call, so no scrolling can come between them. `evaluateAll`
  // doesn't wait for elements; the checks above have done so.
  const [first, second] = await page
    .getByAltText('切片')
    .evaluateAll(pictures => pictures.map(picture => picture.getBoundingClientRect()))
  // Precision 0 allows less than half a pixel between the bottom of one slice and the top of the
  // next.
  expect(second!.top).toBeCloseTo(first!.bottom, 0)
})
