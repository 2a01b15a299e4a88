/*
 * Plays weigh-ins from the step on the scale to the stored result, with a simulated scale in the
 * panel beside the phone. Tests set the weight there, then block requests, end logins or restart
 * the app to see whether a reading is lost, doubled or given to the wrong person. The panel takes
 * kilograms and the app shows jin, so 59.3 appears as 118.60. Unsaved readings wait in local
 * storage under measurements, while storedWeights asks the server what has arrived. Routes and
 * ended logins have to be in place before the step they are meant to affect.
 */
import { expect, test, type App } from './app'

// Wide enough for the panel to stand beside the phone as a complementary region, which is the role
// the next helper looks for. On a phone's width it is a dialog.
test.use({ viewport: { width: 1300, height: 950 } })

const panel = (app: App) => app.page.getByRole('complementary', { name: '手机外面的世界' })

/**
 * Waits for the connection before stepping on, so that the app is there to receive the reading. It
 * also serves as the check that the app has connected again after a break.
 */
async function stepOn(app: App) {
  await expect(panel(app).getByText('已连接')).toBeVisible()
  await panel(app).getByRole('button', { name: '站上去' }).click()
}

/**
 * Enters through the health tab and grants the permission on the way. It ends without waiting for
 * the scale; stepOn does that.
 */
async function openScale(app: App, person: string) {
  await app.as(person)
  await app.open('/pages/health-manage/health-manage')
  await app.page.getByRole('button', { name: '立即上秤' }).click()
  await app.page.getByRole('button', { name: '仅在使用中允许' }).click()
}

/**
 * Expects the profile form to be open already. The birthday is confirmed as the picker offers it,
 * and the address stops at the city.
 */
async function giveProfile({ page }: App) {
  await page.getByRole('radio', { name: '男' }).click()
  await page.getByRole('button', { name: /^生日/ }).click()
  await page.getByRole('button', { name: '确认' }).click()
  const height = page.getByRole('slider', { name: '你的身高' })
  // Nobody touches the slider for the target weight; it has to follow the height by itself.
  await height.fill('190')
  // 120 would be refused: too little for him.
  await expect(page.getByRole('slider', { name: '目标体重' })).toHaveValue('150')
  await page.getByRole('button', { name: /请选择地址/ }).click()
  await page.getByRole('button', { name: '浙江省' }).click()
  await page.getByRole('button', { name: '杭州市' }).click()
  await page.getByRole('button', { name: '保存' }).click()
}

test('a new person gives his profile, steps on the scale and sees what it means', async ({ app }) => {
  const { page } = app
  await openScale(app, '阿新')
  await giveProfile(app)

  await page.getByRole('button', { name: '立即上秤' }).click()
  await stepOn(app)
  await expect(page.getByText('数据同步中')).toBeVisible()
  await expect(page.getByText('“初次上秤”')).toBeVisible({ timeout: 15_000 })
  await page.getByRole('button', { name: '关闭' }).click()
  await expect(page.getByRole('heading', { name: '指标说明' })).toBeVisible()
  // The result outlasts a restart, and is stored once.
  await page.reload()
  await expect(page.getByRole('button', { name: '分享数据报告' })).toBeVisible()
  // The scale's preset weight comes to 121 jin. A list of exactly one entry shows that the reload
  // did not send the reading a second time.
  expect(await storedWeights(app)).toEqual([121])
  await page.goBack()
  await expect(page.getByText('121.00')).toBeVisible()
  // Who has left it doesn't keep it.
  await page.goForward()
  // Going forward opens the same result address again, but the measurement was used up when the
  // user left, so the page says so and does not store it anew.
  await expect(page.getByText('这次测量已经处理过了')).toBeVisible()
})

test('what goes wrong on the scale is said, and the next try succeeds', async ({ app }) => {
  const { page } = app
  await openScale(app, '小满')
  // Without bare feet the scale gives a weight but no impedance, which the app must report as a
  // failure of its own kind.
  await panel(app).getByLabel('光脚').uncheck()
  await stepOn(app)
  await expect(page.getByText('未获取阻抗值')).toBeVisible({ timeout: 10_000 })
  await page.getByRole('button', { name: '重新上秤' }).click()

  await stepOn(app)
  await expect(page.getByText('数据同步中')).toBeVisible()
  // Stepping off while the data is still on its way calls for a different message than the missing
  // impedance above.
  await panel(app).getByRole('button', { name: '提前下秤' }).click()
  await expect(page.getByText('未接收到数据')).toBeVisible()
  await page.getByRole('button', { name: '重新上秤' }).click()

  await panel(app).getByLabel('光脚').check()
  // Cuts the connection from the scale's side. The next stepOn waits for it to be back, so the app
  // has to connect again without help.
  await panel(app).getByRole('region', { name: '体脂秤' }).getByRole('button', { name: '断开' }).click()
  await stepOn(app)
  await expect(page.getByText('分享数据报告')).toBeVisible({ timeout: 15_000 })
})

test('whoever comes to the scale past the health tab is asked for what finding it needs', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/fat-scale/body-data/auto-link')
  // After this answer the app can't bring up the permission question again, which is why the way
  // on leads through the system settings.
  await page.getByRole('button', { name: '拒绝，不再询问' }).click()
  await page.getByRole('button', { name: '取消' }).click()
  await expect(panel(app).getByText('应用没有在找秤')).toBeVisible()
  await page.getByRole('button', { name: '去允许' }).click()
  await page.getByRole('button', { name: '去设置' }).click()
  const settings = page.getByRole('dialog', { name: '系统设置' })
  await settings.getByLabel('位置').selectOption('granted')
  await settings.getByRole('button', { name: /返回/ }).click()
  // Coming back from the settings is enough: the search starts without another tap in the app.
  await expect(page.getByText('请上秤')).toBeVisible()
  await stepOn(app)
  await expect(page.getByText('分享数据报告')).toBeVisible({ timeout: 15_000 })
})

test('a result that could not be saved is not lost, nor one that came while the user looked away', async ({ app }) => {
  const { page } = app
  await openScale(app, '小满')
  // An aborted request never reaches the server, unlike loseAnswer further down, where the server
  // acts and only the reply is missing.
  await page.route('**/api/scale/historys', route => route.abort())
  await stepOn(app)
  await expect(page.getByText('数据同步完成')).toBeVisible({ timeout: 10_000 })
  // The app is out of sight just when the result is due, so both troubles of the title meet in one
  // run.
  await app.leaveAndReturn()
  const again = page.getByRole('button', { name: '再保存一次' })
  await again.waitFor()
  await page.unroute('**/api/scale/historys')
  await again.click()
  await expect(page.getByText('分享数据报告')).toBeVisible()
  // One measurement, one result: the way back leads to where it began.
  await page.goBack()
  await expect(page.getByRole('button', { name: '立即上秤' })).toBeVisible()
})

test('a measurement outlives a result page that does not come, a failed save and a restart', async ({ app }) => {
  const { page } = app
  await openScale(app, '小满')
  await panel(app).getByLabel('体重').fill('59.3')
  // Two failures at once: the result page can't load and the save can't go out. Each is lifted on
  // its own below, to show that the reading survives either.
  await page.route(/parse-data/, route => route.abort())
  await page.route('**/api/scale/historys', route => route.abort())
  await stepOn(app)
  await page.getByRole('button', { name: '查看结果' }).waitFor({ timeout: 15_000 })
  await page.unroute(/parse-data/)
  // Now the result page opens, but saving is still blocked, so it offers to try again.
  await page.getByRole('button', { name: '查看结果' }).click()
  await expect(page.getByRole('button', { name: '再保存一次' })).toBeVisible()
  await page.unroute('**/api/scale/historys')
  // The retry button is left alone. Opening the health page has to be enough for the reading to
  // appear, 59.3 kg as 118.60 jin.
  await app.open('/pages/health-manage/health-manage')
  await expect(page.getByText('118.60')).toBeVisible()
})

/** What the server has of who holds the phone, the latest first, in jin. */
async function storedWeights(app: App) {
  // Uses the login the phone holds at this moment, so after a change of person the same call
  // answers for the new one. Requests made through page.request pass by the routes that tests put
  // on the page.
  const headers = { Authorization: await app.stored('Authorization1') }
  const answer = await app.page.request.get(`${app.server.address}/api/scale/history/data`, { headers })
  // The server gives kilograms as text; "59.3" becomes 118.6.
  return (await answer.json()).list.data.map(({ weight }: { weight: string }) => 2 * Number(weight))
}

/** What was measured and stored so far lies a day back. */
async function passNight(app: App) {
  // One day in milliseconds. Server and phone are both moved by it, so that a reading known to
  // both still carries matching times.
  const DAY = 86_400_000
  const records = app.server.world.get<{ created_at: number }[]>({ name: 'scaleRecords', seed: () => [], version: 4 })
  // Changes the records themselves in place, so nothing needs to be written back.
  for (const record of records) record.created_at -= DAY
  await app.page.evaluate(day => {
    const key = 'molvi.measurements'
    const kept = JSON.parse(localStorage.getItem(key) ?? '[]')
    // Both fields are times in milliseconds, the id included. A reading that was never sent has no
    // sentAt and must stay that way: undefined minus a day would be NaN, which JSON stores as
    // null.
    for (const one of kept) for (const time of ['id', 'sentAt']) if (one[time]) one[time] -= day
    localStorage.setItem(key, JSON.stringify(kept))
  }, DAY)
}

test('who goes back at once finds the new weight there, also when the answer gets lost', async ({ app }) => {
  const { page } = app
  await openScale(app, '小满')
  await panel(app).getByLabel('体重').fill('58.7')
  await stepOn(app)
  await page.getByText('数据同步完成').waitFor()
  // Leaves as soon as the data has been received, without waiting for the result page to finish.
  await page.goBack()
  await expect(page.getByRole('button', { name: '立即上秤' })).toBeVisible()
  await expect(page.getByText('117.40')).toBeVisible()

  await page.getByRole('button', { name: '立即上秤' }).click()
  await panel(app).getByLabel('体重').fill('58.4')
  // The server stores this reading, but the app doesn't hear of it and must take it for unsaved.
  await app.loseAnswer('**/api/scale/historys')
  // With the history out of reach, the 116.80 expected below can only come from what the phone has
  // kept.
  await page.route('**/api/scale/history/data*', route => route.abort())
  await stepOn(app)
  await page.getByRole('button', { name: '再保存一次' }).waitFor({ timeout: 15_000 })
  await page.goBack()
  await expect(page.getByText('116.80')).toBeVisible()
  expect(await app.stored('measurements')).toHaveLength(1)
  await page.unroute('**/api/scale/history/data*')
  await app.leaveAndReturn()
  // Back in front, the app finds its reading on the server and clears it from the phone.
  await expect.poll(() => app.stored('measurements')).toEqual([])
  // 58.4 kg stands there once as 116.8, although the app had reason to send it again.
  expect((await storedWeights(app)).slice(0, 3)).toEqual([116.8, 117.4, 121])
})

test('a weigh-in of yesterday is stored once, and under today only if its person says so', async ({ app }) => {
  // Three weigh-ins, each with its own wait, need more than the usual time; this triples the
  // limit.
  test.slow()
  const { page } = app
  await openScale(app, '小满')
  await page.route('**/api/scale/history/data*', route => route.abort())
  // The first one arrives, though nobody hears of it.
  await page.route('**/api/scale/historys', route => route.abort())
  // Set after the abort on the same address, since Playwright asks the latest route first. In the
  // other order the first save would be cut off before the server saw it.
  await app.loseAnswer('**/api/scale/historys')
  for (const weight of ['58.7', '58.5', '58.4']) {
    await panel(app).getByLabel('体重').fill(weight)
    await stepOn(app)
    // Those after the first aren't tried.
    await page.getByRole('button', { name: weight === '58.7' ? '再保存一次' : '再试一次' }).waitFor({ timeout: 15_000 })
    await page.goBack()
    await page.getByRole('button', { name: '立即上秤' }).click()
  }
  await passNight(app)
  await page.unroute('**/api/scale/history/data*')
  await page.unroute('**/api/scale/historys')
  await app.open('/pages/health-manage/health-manage')
  // Two and not three: 58.7 turns out to be on the server already, so it needs no question.
  const question = page.getByRole('alertdialog', { name: '有2次测量没有保存' })
  // 58.5 kg and 58.4 kg, the older first. The [^]* between them also matches line breaks.
  await expect(question).toContainText(/117斤[^]*116.80斤/)
  // Nothing of yesterday may be stored under today before the person has agreed; only the reading
  // that had arrived is there.
  expect((await storedWeights(app)).slice(0, 2)).toEqual([117.4, 121])
  await question.getByRole('button', { name: '算作今天' }).click()
  await expect.poll(() => app.stored('measurements')).toEqual([])
  await expect(page.getByText('116.80', { exact: true })).toBeVisible()
  // After the consent each reading stands there once, the latest first: 58.4, 58.5 and 58.7 kg
  // doubled.
  expect((await storedWeights(app)).slice(0, 4)).toEqual([116.8, 117, 117.4, 121])
})

test('after a login that ended, the result is about the measurement just taken, and each is saved once', async ({
  app,
}) => {
  const { page } = app
  await app.as('小满')
  // Stays in force through both weigh-ins, so neither is saved until the end of the test.
  await page.route('**/api/scale/historys', route => route.abort())
  const weigh = async (weight: string) => {
    await panel(app).getByLabel('体重').fill(weight)
    await stepOn(app)
  }
  await app.open('/health/fat-scale/body-data/auto-link')
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await weigh('59.3')
  await page.getByRole('button', { name: '再保存一次' }).waitFor({ timeout: 15_000 })
  // The first reading was taken under a valid login and is still unsaved; the second will be taken
  // without one.
  await app.endLogin()
  await app.open('/health/fat-scale/body-data/auto-link')
  await weigh('61.2')
  // It waits for whoever logs in for it, also over a restart.
  await expect(page.getByLabel('手机号码')).toBeVisible()
  await page.reload()
  await app.logInAgain()
  await page.getByRole('button', { name: '再试一次' }).waitFor()
  // It is hers now, and stays with her over a restart.
  await page.unroute('**/api/scale/historys')
  await page.reload()
  await expect(page.getByText('分享数据报告')).toBeVisible()
  // 61.2 kg is the later reading. Showing 118.60 here would mean that the result belongs to the
  // older one still waiting.
  await expect(page.getByText('122.40')).toBeVisible()
  expect((await storedWeights(app)).slice(0, 3)).toEqual([122.4, 118.6, 121])
})

/** On the page that is in front; while another one slides away, there are two. */
async function findTryAgain({ page }: App) {
  const button = page.getByRole('button', { name: '再试一次' })
  // Waits for the page that slides away to be gone; with two matches a click would fail.
  await expect(button).toHaveCount(1)
  return button
}

/** Somebody doesn't log in for it. */
async function weighAsGuest(app: App, weight: string) {
  await panel(app).getByLabel('体重').fill(weight)
  await stepOn(app)
  await expect(app.page.getByLabel('手机号码')).toBeVisible({ timeout: 15_000 })
  // Going back declines the login. The reading stays on the phone, and its page offers another
  // try.
  await app.page.goBack()
  await findTryAgain(app)
}

test("a guest's weigh-in doesn't go to somebody who opens her own result again", async ({ app }) => {
  const { page } = app
  await app.open('/health/fat-scale/body-data/auto-link')
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await weighAsGuest(app, '59.3')
  // The login starts from its own page and not from the weigh-in, so it says nothing about whose
  // the guest's reading is.
  await app.open('/pages/login/login')
  await app.logInAgain()
  await expect(page).toHaveURL(/pages\/index\/index$/)
  await app.open('/health/fat-scale/body-data/auto-link')
  await panel(app).getByLabel('体重').fill('62.1')
  await stepOn(app)
  await expect(page.getByText('分享数据报告')).toBeVisible({ timeout: 15_000 })
  await page.reload()
  await expect(page.getByText('124.20')).toBeVisible()
  // 62.1 kg is hers. Had the guest's 59.3 kg been given to her as well, 118.6 would stand between
  // these two.
  expect((await storedWeights(app)).slice(0, 2)).toEqual([124.2, 121])
})

test('who logs in for one of two weigh-ins gets both, in their order', async ({ app }) => {
  const { page } = app
  await app.open('/health/fat-scale/body-data/auto-link')
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await weighAsGuest(app, '59.3')
  // Opens a second measuring page on top of the first, which is why one step back below leads to
  // the earlier weigh-in.
  await app.openFromPanel('body-data/auto-link')
  await weighAsGuest(app, '59.1')
  await page.goBack()
  // Logs in for the first reading only; the second is expected to follow without being asked for.
  await (await findTryAgain(app)).click()
  await app.logInAgain()
  await expect(page.getByRole('button', { name: '分享数据报告' })).toBeVisible()
  // 59.1 kg was measured last and so comes first, as 118.2, before the 118.6 of the earlier
  // reading.
  expect((await storedWeights(app)).slice(0, 3)).toEqual([118.2, 118.6, 121])
})

test('a weigh-in waits until a new person has given his profile, and goes with it', async ({ app }) => {
  const { page } = app
  await app.open('/health/fat-scale/body-data/auto-link')
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await stepOn(app)
  // This number belongs to somebody without a profile, so the reading can't be evaluated yet. The
  // app has to say that it is kept.
  await app.logInAgain('13900139000')
  await page.getByRole('alertdialog', { name: '秤端解析失败' }).getByRole('button').click()
  await expect(page.getByText('这次的读数还在，不用重新上秤。')).toBeVisible()
  // No result page is open any more.
  await app.open('/health/improve-info')
  await giveProfile(app)
  // Polled, because no result page is there to show when the save is done.
  await expect.poll(() => storedWeights(app)).toEqual([121])
})

// Makes two tests of one body. The ending in the title keeps them apart, as Playwright doesn't
// accept two with the same name in a file.
for (const restarts of [false, true]) {
  const when = restarts ? ', also after a restart' : ''
  test(`who logs in for his weigh-in on somebody else's pages gets it, though these end${when}`, async ({ app }) => {
    const { page } = app
    await openScale(app, '小满')
    await panel(app).getByLabel('体重').fill('78.2')
    // The person on the phone loses her login before the weigh-in, and declines a new one below,
    // so the reading that follows is taken with nobody logged in.
    await app.endLogin()
    // She is asked to log in again, and declines.
    await app.openFromPanel('improve-info')
    await expect(page.getByLabel('手机号码')).toBeVisible()
    await page.goBack()
    await expect(page).toHaveURL(/improve-info$/)
    await page.goBack()
    await stepOn(app)
    // The restart comes while the login page is open, so the claim on the reading has to outlast
    // the loss of everything in memory.
    if (restarts) {
      await expect(page.getByLabel('手机号码')).toBeVisible()
      await page.reload()
    }
    await app.logInAgain('13600136000')
    // The pages underneath were opened by somebody else, so the login ends at the start page and
    // not on a result.
    await expect(page).toHaveURL(/pages\/index\/index$/)
    // 78.2 kg doubled. It is polled because the save goes on behind a page that shows nothing of
    // it.
    await expect.poll(async () => (await storedWeights(app))[0]).toBe(156.4)
    await expect.poll(() => app.stored('measurements')).toEqual([])
  })
}

test('a weigh-in that the server refuses again and again keeps no later one from its result', async ({ app }) => {
  const { page } = app
  await openScale(app, '小满')
  // Refuses one weight and lets the others through, so the stubborn reading can be told from the
  // one after it. The app sends the weight as text.
  await page.route('**/api/scale/historys', route =>
    route.request().postDataJSON().weight === '58.7' ? route.fulfill({ status: 500, json: {} }) : route.continue(),
  )
  await panel(app).getByLabel('体重').fill('58.7')
  await stepOn(app)
  await page.getByRole('alertdialog', { name: '解析失败' }).getByRole('button').click()
  await page.goBack()
  await page.getByRole('button', { name: '立即上秤' }).click()
  await panel(app).getByLabel('体重').fill('58.5')
  await stepOn(app)
  // The earlier reading is still unsaved at this point, yet 58.5 must get its result.
  await expect(page.getByText('分享数据报告')).toBeVisible({ timeout: 15_000 })

  await passNight(app)
  await app.open('/pages/health-manage/health-manage')
  const question = page.getByRole('alertdialog', { name: '有一次测量没有保存' })
  await expect(question).toContainText('117.40斤')
  // The route still refuses, so agreeing doesn't help; the app has to name the reading and say
  // that it was not saved.
  await question.getByRole('button', { name: '算作今天' }).click()
  await expect(page.getByRole('alertdialog', { name: '测量没有保存' })).toContainText(/测得 117.40斤：抱歉/)
})

test('who logs in after somebody else has stepped on the scale hears nothing of it', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/fat-scale/body-data/auto-link')
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await panel(app).getByLabel('体重').fill('61.2')
  // Unlike in the pair of tests about somebody else's pages, nobody has declined a new login
  // before the step.
  await app.endLogin()
  await stepOn(app)
  await app.logInAgain('13700137000')
  await expect(page).toHaveURL(/pages\/index\/index$/)
  // His profile has come by then.
  await page.waitForTimeout(1500)
  // The check for hidden text passes at once if nothing is there yet, so it needs the pause before
  // it to catch a late message.
  await expect(page.getByText('秤端解析失败')).toBeHidden()
  // The reading is neither handed to the newcomer nor thrown away.
  expect(await app.stored('measurements')).toHaveLength(1)
})
