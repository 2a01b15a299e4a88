/*
 * Drives the profile, account, reminder, block and feedback pages in a browser and compares what
 * the user sees with what goes over the network. A test chooses its person before it opens a page,
 * then works through labels and roles as a user would. Listeners for requests, responses and file
 * choosers are set up ahead of the click that sets them off, since they don't hear what is already
 * past. Refused and lost answers are staged with routes, and some tests reload to tell stored
 * state from what merely stands on the screen.
 */
import { expect, test, type App } from './app'

/**
 * Held in memory, so that the file chooser can be answered without a file on disk.
 */
const PICTURE = {
  name: 'me.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}

const button = ({ page }: App, name: string | RegExp) => page.getByRole('button', { name })

/**
 * Returns once the nickname field holds the stored name. A test that typed earlier could have its
 * text replaced when the profile arrives.
 */
async function openProfile(app: App, name: string) {
  await app.as(name)
  await app.open('/')
  await app.readNotice()
  await app.page.getByRole('button', { name: '我的', exact: true }).click()
  // On the face: in the middle stand his badges, which lead elsewhere.
  await app.page.getByRole('button', { name: new RegExp(`^${name}`) }).click({ position: { x: 30, y: 30 } })
  await expect(app.page.getByLabel('昵称')).toHaveValue(name)
}

test('a new face, name, region and referrer are kept, and the personal centre knows them', async ({ app }) => {
  const { page } = app
  await openProfile(app, '阿新')
  const name = page.getByLabel('昵称')
  const saves: unknown[] = []
  // Keeps the bodies of PUT requests in the order they are sent, so saves[0] is the rename and
  // saves[1] the picture. Listening starts after the profile is open.
  page.on('request', call => void (call.method() === 'PUT' && saves.push(call.postDataJSON())))

  // An empty name must be stopped on the phone. Had it been sent, the list below would hold two
  // saves and not the single one expected.
  await name.fill('')
  await name.press('Enter')
  await page.getByText('请填写昵称！').click()
  await name.fill('阿新同学')
  await name.press('Enter')
  await expect.poll(() => saves).toEqual([{ username: '阿新同学' }])

  await button(app, '头像').click()
  // Not awaited here: the chooser opens only after the album is chosen and the permission granted,
  // so awaiting it at once would block the very clicks that lead to it.
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('从相册选择').click()
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await (await chooser).setFiles(PICTURE)
  await page.getByRole('button', { name: '完成', exact: true }).click()
  // The save for the picture carries the name as well, and it must be the new one. The picture
  // itself goes as a number that the server hands out, hence any number will do.
  await expect.poll(() => saves[1]).toEqual({ username: '阿新同学', headimg: expect.any(Number) })

  await button(app, /^所在地区/).click()
  for (const region of ['浙江省', '杭州市', '西湖区']) await page.getByText(region, { exact: true }).click()
  await expect(button(app, /^所在地区/)).toContainText('浙江省 杭州市 西湖区')

  await button(app, /^TJ人/).click()
  // Five digits are refused with a message while the form stays open, so the same field can be
  // filled again with a full number.
  await page.getByLabel('TJ人的手机号').fill('13700')
  await button(app, '确认').click()
  await page.getByText('请输入正确的手机号码').click()
  await page.getByLabel('TJ人的手机号').fill('13700137000')
  await button(app, '确认').click()
  await expect(button(app, /^TJ人/)).toContainText('林教练')

  // Going back without a reload shows that the personal centre takes over the new name and picture
  // by itself.
  await page.goBack()
  await expect(button(app, /^阿新同学/)).toBeVisible()
  await expect(page.locator('.person img').first()).toHaveAttribute('src', /uploads/)
})

test('a name that was typed when the login had ended is stored after the next one', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/service/info')
  const name = page.getByLabel('昵称')
  await expect(name).toHaveValue('小满')
  // The login ends while the page is already open, so the app learns of it only when it tries to
  // save.
  await app.endLogin()
  await name.fill('小满同学')
  // Only a PUT with a successful status counts. One that is turned away for the ended login
  // doesn't resolve this, so the wait lasts until the name is really stored.
  const stored = page.waitForResponse(answer => answer.request().method() === 'PUT' && answer.ok())
  await name.press('Enter')
  await app.logInAgain()
  await stored
  await expect(name).toHaveValue('小满同学')
  // The field would show the typed text even if nothing had been saved; after a reload it has to
  // come from the stored profile.
  await page.reload()
  await expect(name).toHaveValue('小满同学')
})

test('whoever closes his account leaves nothing on the phone, and may come back', async ({ app }) => {
  const { page } = app
  await openProfile(app, '小满')
  // Plants a shop code so that there is one to be removed. The inner quotes belong to the value,
  // which is kept as JSON.
  await page.evaluate(() => localStorage.setItem('molvi.shop_code', '"S1"'))
  await button(app, '账号注销').click()
  await button(app, '注销账号').click()
  // Declining once must leave the account open and let the question be asked again.
  await button(app, '我再想想').click()
  await button(app, '注销账号').click()
  // Awaited from before the confirmation, so that it catches the first such request after it. A
  // shop code still held in memory would show in that request's headers, even with local storage
  // already cleared.
  const front = page.waitForRequest('**/api/get/renovation')
  await button(app, '确认注销').click()
  await expect(page.getByText('注销成功')).toBeVisible()
  await expect(page.getByLabel('手机号码')).toBeVisible()
  // Other keys with this prefix may remain; the check is for the four that tell of the person or
  // the shop.
  const kept = await page.evaluate(() => Object.keys(localStorage).filter(key => key.startsWith('molvi.')))
  for (const key of ['userInfo', 'phone', 'user_id', 'shop_code']) expect(kept).not.toContain(`molvi.${key}`)
  expect((await front).headers()).not.toHaveProperty('x-isshop')
})

test('an account without a phone is asked to bind one first', async ({ app }) => {
  await app.as('微信用户')
  await app.open('/service/info', { isPay: '1' })
  await expect(button(app, /绑定手机/)).toContainText('去绑定')
  // Comes after the check for the binding entry, because a count of zero would also hold on a page
  // that has not been drawn yet.
  await expect(button(app, /支付密码/)).toHaveCount(0)
})

test('a reminder rings at its new minute, also after a reload, and leads to its page', async ({ app }) => {
  const { page } = app
  // Takes away the handlers for this address, so that the app's request for its reminders is no
  // longer caught on the way.
  await page.unroute('**/simulator/reminders?*')
  // Installed before the app opens, so that its timers run on this clock. It starts at half past
  // the minute, 90 seconds before the 21:32 chosen below.
  await page.clock.install({ time: '2026-05-06T21:30:30+08:00' })
  await app.as('小满')
  await app.open('/subPackages/app-setting/remind-setting')
  const sleep = page.getByRole('switch', { name: '睡觉提醒' })
  await button(app, '修改睡觉提醒的时间').click()
  const wheel = (place: number) => page.locator('.van-picker-column').nth(place)
  // A finger turns the wheel until the number is in sight.
  const choose = async (hour: string, minute: string) => {
    await wheel(0).getByText(hour, { exact: true }).dispatchEvent('click')
    await wheel(1).getByText(minute, { exact: true }).dispatchEvent('click')
  }
  // Midnight is refused and the wheel stays open, so the second choice is made in the same picker.
  await choose('00', '00')
  await button(app, '确认').click()
  await expect(page.getByText('不能设在00:00，请换个时间')).toBeVisible()
  await choose('21', '32')
  await button(app, '确认').click()
  await expect(page.getByText('修改成功')).toBeVisible()
  await expect(button(app, '修改睡觉提醒的时间')).toContainText('21:32')

  await page.reload()
  await expect(sleep).toBeChecked()
  // From 21:30:30, a further 100 seconds lead to 21:32:10 at the earliest, just past the
  // reminder's minute. The reload before it proves that the time was stored and not only held by
  // the open page.
  await page.clock.runFor(100_000)
  await button(app, /^睡觉提醒\s*放下手机/).click()
  await page.clock.runFor(2000)
  await expect(page).toHaveURL(/sleep$/)
})

test('a refused reminder shows what still holds, and without notices none is switched', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/subPackages/app-setting/remind-setting')
  const chat = page.getByRole('switch', { name: '是否开启未读消息提醒' })
  const sport = page.getByRole('switch', { name: '运动提醒' })
  const refuse = { status: 400, json: { error_code: 'REFUSED', error_msg: '现在不行' } }
  // The shorter pattern also matches the set-app-not address used further down, so one route
  // refuses both switches.
  await page.route(/set-app-no/, route => route.fulfill(refuse))
  for (const one of [chat, sport]) {
    await one.click()
    await page.getByText('现在不行').click()
    // After a refusal the switch has to show the state that still holds, which is on.
    await expect(one).toBeChecked()
  }
  await page.unroute(/set-app-no/)
  // The server has switched it over, though the phone never hears so.
  await app.loseAnswer(/set-app-not/)
  await chat.click()
  await expect(chat).not.toBeChecked()
  await sport.click()
  await expect(page.getByText('已关闭18:30提醒')).toBeVisible()
  await expect(sport).not.toBeChecked()
})

test('a block is lifted, and feedback goes out with its pictures in order', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/subPackages/app-setting/block-users')
  await button(app, '取消屏蔽月月代购').click()
  await button(app, '确定').click()
  await expect(page.getByText('已取消')).toBeVisible()
  await expect(page.getByRole('listitem')).toContainText(['七天瘦十斤', '夜宵搭子'])

  await app.open('/service/feedback')
  await button(app, '确认提交').click()
  await page.getByText('请输入反馈事项').click()
  await page.getByRole('textbox', { name: '反馈事项' }).fill('希望能看见每周的平均体重')
  const chooser = page.waitForEvent('filechooser')
  await button(app, '添加图片').click()
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  // They travel side by side: whichever arrives first has the lowest id.
  const ids: Record<string, number> = {}
  page.on('response', async answer => {
    // Other answers pass through here too. For uploads the full picture address becomes the key,
    // which is the form in which the page's images carry it.
    if (!answer.url().endsWith('/uploads')) return
    const { url, upload_id } = (await answer.json()).data
    ids[app.server.address + url] = upload_id
  })
  await (await chooser).setFiles([PICTURE, PICTURE, PICTURE])
  const pictures = page.getByRole('button', { name: /^查看第/ }).locator('img')
  await expect(pictures).toHaveCount(3)
  // The second picture is skipped because it is deleted next. If the uploads got the ids 12, 10
  // and 11 in the order shown, the feedback must send "12,11", neither sorted nor in order of
  // arrival.
  const [first, , third] = await pictures.evaluateAll(all => all.map(picture => picture.getAttribute('src')!))
  await button(app, '删除第2张图片').click()
  const sent = page.waitForRequest('**/api/feedbacks')
  await button(app, '确认提交').click()
  expect((await sent).postDataJSON()).toEqual({
    content: '希望能看见每周的平均体重',
    upload_ids: `${ids[first!]},${ids[third!]}`,
  })
  await page.getByText('提交成功,感谢您的反馈').click()
  // A sent form starts afresh: the counter is back at zero and the pictures have left the list.
  await expect(page.getByText('0/300字')).toBeVisible()
  await expect(page.getByRole('listitem')).toHaveCount(1)
})
