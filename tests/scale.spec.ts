import { expect, test, type App } from './app'

test.use({ viewport: { width: 1300, height: 950 } })
test.setTimeout(40_000)

const panel = (app: App) => app.page.getByRole('complementary', { name: '手机外面的世界' })

async function stepOn(app: App) {
  await expect(panel(app).getByText('已连接')).toBeVisible()
  await panel(app).getByRole('button', { name: '站上去' }).click()
}

async function openScale(app: App, person: string) {
  await app.as(person)
  await app.open('/pages/health-manage/health-manage')
  await app.page.getByRole('button', { name: '立即上秤' }).click()
  await app.page.getByRole('button', { name: '仅在使用中允许' }).click()
}

test('a new person gives his profile, steps on the scale and sees what it means', async ({ app }) => {
  const { page } = app
  await openScale(app, '阿新')
  await page.getByRole('radio', { name: '男' }).click()
  await page.getByRole('button', { name: /^生日/ }).click()
  await page.getByRole('button', { name: '确认' }).click()
  const height = page.getByRole('slider', { name: '你的身高' })
  await height.press('ArrowRight')
  await expect(height).toHaveValue('171')
  await page.getByRole('button', { name: /请选择地址/ }).click()
  await page.getByRole('button', { name: '浙江省' }).click()
  await page.getByRole('button', { name: '杭州市' }).click()
  await page.getByRole('button', { name: '保存' }).click()

  await page.getByRole('button', { name: '立即上秤' }).click()
  await stepOn(app)
  await expect(page.getByText('数据同步中')).toBeVisible()
  await expect(page.getByText('“初次上秤”')).toBeVisible({ timeout: 15_000 })
  await page.getByRole('button', { name: '关闭' }).click()
  await expect(page.getByRole('heading', { name: '指标说明' })).toBeVisible()
  // A second look at the same page must not store the measurement again.
  await page.reload()
  await expect(page.getByText('这次测量已经处理过了')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('121.00')).toBeVisible()
})

test('what goes wrong on the scale is said, and the next try succeeds', async ({ app }) => {
  const { page } = app
  await openScale(app, '小满')
  await panel(app).getByLabel('光脚').uncheck()
  await stepOn(app)
  await expect(page.getByText('未获取阻抗值')).toBeVisible({ timeout: 10_000 })
  await page.getByRole('button', { name: '重新上秤' }).click()

  await stepOn(app)
  await expect(page.getByText('数据同步中')).toBeVisible()
  await panel(app).getByRole('button', { name: '提前下秤' }).click()
  await expect(page.getByText('未接收到数据')).toBeVisible()
  await page.getByRole('button', { name: '重新上秤' }).click()

  await panel(app).getByLabel('光脚').check()
  await panel(app).getByRole('region', { name: '体脂秤' }).getByRole('button', { name: '断开' }).click()
  await stepOn(app)
  await expect(page.getByText('分享数据报告')).toBeVisible({ timeout: 15_000 })
})

test('whoever comes to the scale past the health tab is asked for what finding it needs', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/fat-scale/body-data/auto-link')
  await page.getByRole('button', { name: '拒绝，不再询问' }).click()
  await page.getByRole('button', { name: '取消' }).click()
  await page.getByRole('button', { name: '去允许' }).click()
  await page.getByRole('button', { name: '去设置' }).click()
  const settings = page.getByRole('dialog', { name: '系统设置' })
  await settings.getByLabel('位置').selectOption('granted')
  await settings.getByRole('button', { name: /返回/ }).click()
  await expect(page.getByText('请上秤')).toBeVisible()
  await stepOn(app)
  await expect(page.getByText('分享数据报告')).toBeVisible({ timeout: 15_000 })
})

test('a result that could not be saved is not lost, nor one that came while the user looked away', async ({ app }) => {
  const { page } = app
  await openScale(app, '小满')
  await page.route('**/api/scale/historys', route => route.abort(), { times: 1 })
  await stepOn(app)
  await expect(page.getByText('数据同步完成')).toBeVisible({ timeout: 10_000 })
  await app.leaveAndReturn()
  await page.getByRole('button', { name: '再保存一次' }).click()
  await expect(page.getByText('分享数据报告')).toBeVisible()
  // One measurement, one result: the way back leads to where it began.
  await page.goBack()
  await expect(page.getByRole('button', { name: '立即上秤' })).toBeVisible()
})

test('a measurement outlives a result page that does not come, a failed save and a restart', async ({ app }) => {
  const { page } = app
  await openScale(app, '小满')
  await panel(app).getByLabel('体重').fill('59.3')
  await page.route(/parse-data/, route => route.abort())
  await page.route('**/api/scale/historys', route => route.abort())
  await stepOn(app)
  await page.getByRole('button', { name: '查看结果' }).waitFor({ timeout: 15_000 })
  await page.unroute(/parse-data/)
  await page.getByRole('button', { name: '查看结果' }).click()
  await expect(page.getByRole('button', { name: '再保存一次' })).toBeVisible()
  await page.unroute('**/api/scale/historys')
  await app.open('/pages/health-manage/health-manage')
  await expect(page.getByText('118.60')).toBeVisible()
})

test('after a login that ended, the result is about the measurement just taken, and each is saved once', async ({
  app,
}) => {
  const { page } = app
  await app.as('小满')
  await page.route('**/api/scale/historys', route => route.abort())
  const weigh = async (weight: string) => {
    await panel(app).getByLabel('体重').fill(weight)
    await stepOn(app)
  }
  await app.open('/health/fat-scale/body-data/auto-link')
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await weigh('59.3')
  await page.getByRole('button', { name: '再保存一次' }).waitFor({ timeout: 15_000 })
  await app.endLogin()
  await app.open('/health/fat-scale/body-data/auto-link')
  await weigh('61.2')
  // It waits for whoever logs in for it, also over a restart.
  await expect(page.getByLabel('手机号码')).toBeVisible()
  await page.reload()
  await app.logInAgain()
  await expect(page.getByText('122.40')).toBeVisible()
  await page.getByRole('button', { name: '再保存一次' }).waitFor()
  // It is hers now, and stays with her over a restart.
  await page.unroute('**/api/scale/historys')
  await page.reload()
  await expect(page.getByText('分享数据报告')).toBeVisible()
  const headers = { Authorization: await app.stored('Authorization1') }
  const answer = await page.request.get(`${app.server.address}/api/scale/history/data`, { headers })
  const weights = (await answer.json()).list.data.map(({ weight }: { weight: unknown }) => Number(weight))
  expect(weights.slice(0, 3)).toEqual([61.2, 59.3, 60.5])
})

test('who logs in after somebody else has stepped on the scale hears nothing of it', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/fat-scale/body-data/auto-link')
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await panel(app).getByLabel('体重').fill('61.2')
  await app.endLogin()
  await stepOn(app)
  await app.logInAgain('13700137000')
  await expect(page).toHaveURL(/pages\/index\/index$/)
  // His profile has come by then.
  await page.waitForTimeout(1500)
  await expect(page.getByText('秤端解析失败')).toBeHidden()
  expect(await app.stored('measurements')).toHaveLength(1)
})
