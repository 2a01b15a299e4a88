/*
 * Takes weight-loss plans through their life: made from a receipt, run day by day, finished,
 * stopped, reported and shared. Time moves by the panel beside the phone, and weights reach the
 * server directly as if from a scale, so an open page learns of them by a reload or by coming back
 * to the front. Several tests lose an answer or end the login halfway, and check that nothing is
 * lost or shown to the wrong person. The last ones replace the plan's detail answer to fix its
 * exact content.
 */
import { expect, test, type App } from './app'

// The panel beside the phone lets days pass.
test.use({ viewport: { width: 1300, height: 950 } })

const button = (app: App, name: string | RegExp) => app.page.getByRole('button', { name })

/** Somebody's scale sends a weight. */
async function weigh(app: App, weight: string) {
  // The weight is sent in kilograms, while the pages show 斤, which is half of one: 61 appears as
  // 122.00斤.
  const headers = { Authorization: 'phone' }
  const data = { impedance: '480', weight, fat: '28' }
  await app.page.request.post(`${app.server.address}/api/scale/historys`, { headers, data })
}

async function pass(app: App, name: '到明天' | '过一周', today: string) {
  // Waiting for the new day number keeps the next step from starting on a page that still shows
  // the old day.
  await app.passDays(name)
  await expect(app.page.getByText(`，快了${today}天`)).toBeVisible()
}

test('a plan is made from a receipt, runs its twenty days and ends as a report and a story', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/health-manage/health-manage')
  await button(app, /^减脂方案/).click()
  await page.getByLabel('自提订单编号').fill('20261201 000000000001')
  await button(app, '开始减脂').click()
  await button(app, '确认知晓').click()
  await expect(page.getByText('您的减脂方案已创建完成！')).toBeVisible()
  await expect(page.getByRole('status', { name: '加载中' })).toHaveCount(0)
  await page.goBack()
  await button(app, /^减脂方案/).click()
  await expect(page.getByRole('timer')).toBeVisible()

  await pass(app, '到明天', '1')
  await app.open('/subPackages/fat-plan/past')
  await button(app, '查看进行中的方案').click()
  // Who doesn't want to weigh in now taps beside each reminder.
  const reminder = page.getByRole('dialog')
  const beside = page.locator('.van-overlay').last()
  await expect(reminder).toHaveText(/^请先完成上秤打卡！/)
  // More than one reminder may come up in turn, and an overlay may still be moving. The short
  // timeouts let a failed try end soon, so that the whole step can be repeated until no dialog is
  // left.
  await expect(async () => {
    await beside.click({ position: { x: 30, y: 700 }, timeout: 500 })
    await expect(reminder).toHaveCount(0, { timeout: 500 })
  }).toPass()
  await weigh(app, '61')
  await page.reload()
  await expect(page.getByText('第1天')).toBeVisible()
  await page.getByRole('button', { name: '添加今日感受' }).first().click()
  await expect(button(app, '发布').last()).toBeDisabled()
  await page.getByRole('textbox', { name: '今日感受' }).fill('开始啦')
  await button(app, '发布').last().click()
  await expect(page.getByText('“开始啦”')).toBeVisible()

  // The count goes from 1 to 8 and 15 by weeks, then day by day up to 21, where the closing
  // check-ins are asked for. One more day ends the plan.
  for (const day of ['8', '15']) await pass(app, '过一周', day)
  for (const day of ['16', '17', '18', '19', '20', '21']) await pass(app, '到明天', day)
  await expect(page.getByText('请先完成上秤打卡以及睡眠打卡')).toBeVisible()
  // Once the weight is in, the reminder must shrink to the sleep check-in alone.
  await weigh(app, '58')
  await page.reload()
  await expect(page.getByText('请先完成睡眠打卡')).toBeVisible()
  await pass(app, '到明天', '22')

  await app.open('/subPackages/fat-plan/past')
  await button(app, '查看已完成的方案').first().click()
  // From 61 to 58 kilograms are 3 kilograms, so 6斤.
  await expect(page.getByText('成功减重6斤')).toBeVisible()
  await button(app, '生成报告').click()
  await expect(page.getByText('请上传减脂前照片！')).toBeVisible()
})

test('a finished plan becomes a story that leads everybody to its report', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/subPackages/fat-plan/index', { id: '2' })
  await button(app, '生成报告').click()
  await expect(page.getByRole('heading', { name: '健康营养分析' })).toBeVisible()
  // The answer gets lost. He does it again.
  await app.loseAnswer('**/same/fat/article')
  await button(app, '同步到减脂故事').click()
  await button(app, '确定').click()
  await expect(page.getByText('网络开小差了')).toBeVisible()
  await button(app, '同步到减脂故事').click()
  await button(app, '确定').click()
  // Leaving the report is the sign that the second try went through, although the server had
  // already handled the first.
  await expect(page.getByRole('heading', { name: '健康营养分析' })).toHaveCount(0)
  await app.as('周代理')
  await app.open('/service/losefatStory/list', { type: '2', userId: '10086' })
  // Another user reads the story in the author's list, so it was really published.
  await expect(page.getByText('20天，瘦了4.8斤')).toBeVisible()
})

test('a report opens for a guest, also when another has passed it on', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/subPackages/fat-plan/report', { isShare: 'true', id: '2' })
  await button(app, '转发').click()
  // The report is passed on twice: first with the login ended, then from the page that the guest
  // has opened by the link. In both rounds the guest sees the check-in days but not the health
  // analysis.
  for (const pass of [() => app.endLogin(), () => button(app, '转发当前页面').click()]) {
    await pass()
    await page.getByRole('button', { name: '发送', exact: true }).click()
    await page.getByRole('link', { name: '打开' }).first().click()
    await expect(page.getByText('已坚持打卡20天')).toBeVisible()
    await expect(page.getByRole('heading', { name: '健康营养分析' })).toHaveCount(0)
  }
})

test('a feeling waits for its author while nobody is logged in, and nobody else reads the plan', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/subPackages/fat-plan/index', { id: '2' })
  await button(app, '添加今日感受').click()
  const feeling = page.getByRole('textbox', { name: '今日感受' })
  await feeling.fill('坚持下来了')
  // Only its own buttons close it.
  await page.goBack()
  await page.keyboard.press('Escape')
  await expect(feeling).toHaveValue('坚持下来了')
  // The login ends while the feeling is still unsent. Publishing then leads to the login, and
  // going back must show neither the plan nor the text. After a new login the draft is there again
  // and can be published.
  await app.endLogin()
  await button(app, '发布').last().click()
  await expect(page.getByLabel('手机号码')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('登录后查看')).toBeVisible()
  await expect(page.getByText('成功减重')).toHaveCount(0)
  await expect(feeling).toHaveCount(0)
  await button(app, '去登录').click()
  await app.logInAgain()
  await expect(feeling).toHaveValue('坚持下来了')
  await button(app, '发布').last().click()
  await expect(page.getByText('“坚持下来了”')).toBeVisible()
})

test('a photo whose answer got lost is there in its plan', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  await app.open('/subPackages/fat-plan/past')
  await button(app, '查看进行中的方案').click()
  // The weigh-in reminder would otherwise lie over the page and catch the taps.
  await page.getByRole('dialog').getByRole('button', { name: '取消' }).click()
  await app.loseAnswer('**/reduction/plan/upload/image')
  await app.addFile('选择减重后的照片')
  // An address under uploads shows that the picture comes from the server, not from a local
  // preview.
  await expect(page.getByRole('button', { name: '减重后的照片' }).locator('img')).toHaveAttribute('src', /uploads/)
})

test('a plan can be stopped, and then only looked at', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  await app.open('/subPackages/fat-plan/past')
  await button(app, '终止方案').click()
  await button(app, '确定').click()
  await button(app, '查看已终止的方案').click()
  await expect(page.getByText('减脂历程')).toBeVisible()
  await expect(button(app, '添加今日感受')).toHaveCount(0)
  await button(app, '发布到减脂故事').click()
  await expect(page.getByText('发布动态')).toBeVisible()
})

test('the health tab knows of a plan that was made while something else was in front', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/health-manage/health-manage')
  // 121.00斤 are 60.5 kilograms, the state before anything changes behind the page.
  await expect(page.getByText('121.00斤')).toBeVisible()
  const headers = { Authorization: 'phone' }
  const data = { order_sn: '20261201000000000001' }
  // Plan and weight go straight to the server, so the open page hears nothing of them. Coming back
  // to the front has to make it read again, as there is no reload here.
  await page.request.post(`${app.server.address}/api/scale/fat/reduction/plan/create`, { headers, data })
  await weigh(app, '61')
  await app.leaveAndReturn()
  await expect(page.getByText('122.00斤')).toBeVisible()
  await button(app, /^减脂方案/).click()
  await expect(page.getByRole('timer')).toBeVisible()
})

test('a guest can leave the login that a plan asks for', async ({ app }) => {
  const { page } = app
  await app.open('/subPackages/fat-plan/detail', { id: '1' })
  await expect(page).toHaveURL(/login\/login$/)
  await page.goBack()
  await expect(page.getByText('登录后查看')).toBeVisible()
  // Long enough for an answer that would open it again.
  await page.waitForTimeout(500)
  await expect(page).toHaveURL(/fat-plan\/detail/)
})

test('a plan is shown as far as the server tells of it', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  // Most fields are left out and the list is an empty object. The page must fall back to zero days
  // and its empty text, and still draw the headings.
  const data = { today: 3, scale_fat_reduction_plan_start_at: Date.now() }
  await page.route('**/plan/detail/1', route => route.fulfill({ json: { error_msg: 'ok', data, list: {} } }))
  await app.open('/subPackages/fat-plan/detail', { id: '1' })
  await expect(page.getByText('累计打卡 0 天')).toBeVisible()
  await expect(page.getByText('数据为空')).toBeVisible()
  await expect(page.getByRole('heading', { name: '今日运动' })).toBeVisible()
})

test('a running plan lists its days in turn, one that was stopped tells them by their dates', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  // It was made in the morning of a Monday; its days begin at midnight.
  const scale_fat_reduction_plan_start_at = Date.parse('2026-12-21T10:00+08:00')
  // 粥 belongs to the 21st, 面 to the 22nd and 饭 to the 23rd. The running plan counts entries, so
  // today 2 is the second, 面. The stopped plan goes by dates, and its day 1 is the 22nd, after the
  // day it was made: 第1天 shows 面 and day 2 shows 饭.
  const meal_sport_all_list = ['粥', '面', '饭'].map((name, place) => ({
    record_time: Date.parse('2026-12-21T00:00+08:00') + place * 86_400_000,
    meal_sport_list: [{ type: 1, list: [{ name }] }],
  }))
  const answer = {
    error_msg: 'ok',
    data: { today: 2, scale_fat_reduction_plan_start_at },
    list: { meal_sport_all_list },
  }
  await page.route('**/plan/detail/1', route => route.fulfill({ json: answer }))
  const menu = page.getByRole('heading', { name: '今日食谱' }).locator('..')
  await app.open('/subPackages/fat-plan/detail', { id: '1' })
  await expect(menu).toContainText('面')
  await app.open('/subPackages/fat-plan/detailStop', { id: '1' })
  await expect(menu).toContainText('饭')
  await button(app, '第1天').click()
  await expect(menu).toContainText('面')
})
