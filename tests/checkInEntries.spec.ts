/*
 * Fills a day with meals and sports, changes and removes entries, and checks the sums that follow.
 * An entry is made by finding a food or sport, typing its amount on the app's own keyboard and
 * finishing the list. The day is then saved as a whole by one button, while deleting a stored
 * entry needs no such save. The expected sums rest on what the server has seeded for the person
 * named in app.as, so another person or food means other numbers.
 */
import { expect, test, type App } from './app'

/**
 * Exact, since 加餐 would also match 午加餐.
 */
const row = ({ page }: App, name: string) => page.getByRole('region', { name, exact: true })
const keyboard = ({ page }: App) => page.getByRole('dialog', { name: '输入数量' })

/**
 * Waiting for the keyboard to vanish keeps the next step from hitting one that is still closing.
 * Digits go behind the amount that already stands there, so for a stored entry a 0 means ten times
 * as much.
 */
async function type(app: App, amount: string) {
  await expect(keyboard(app)).toBeVisible()
  for (const key of amount) await keyboard(app).getByRole('button', { name: key, exact: true }).click()
  await keyboard(app).getByRole('button', { name: '确认' }).click()
  await expect(keyboard(app)).toBeHidden()
}

async function find(app: App, name: string) {
  const search = app.page.getByRole('searchbox')
  await search.fill(name)
  await search.press('Enter')
  // The space after the name keeps out foods whose names merely begin with it.
  await app.page.getByRole('button', { name: new RegExp(`^${name} `) }).click()
}

/**
 * Goes back one month at most, so the day must not lie further away than the month before. On the
 * 3rd, 8 days ago falls into the previous month, and one tap on 上个月 is needed.
 */
async function openDaysAgo({ page }: App, days: number) {
  await page.getByRole('button', { name: /^\d{4}\// }).click()
  // The app lives by the time of Beijing, wherever the tests run.
  const today = new Date(Date.now() + 8 * 3_600_000)
  const day = new Date(today.getTime() - days * 86_400_000)
  const name = `${day.getUTCMonth() + 1}月${day.getUTCDate()}日`
  if (day.getUTCMonth() !== today.getUTCMonth()) await page.getByRole('button', { name: '上个月' }).click()
  await page.getByRole('button', { name: new RegExp(`^${name}`) }).click()
}

test('a meal and a sport join the day, which is saved as a whole and analysed', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/clock/record')
  await page.getByRole('button', { name: '早餐，已记录' }).click()
  await find(app, '无糖豆浆')
  await type(app, '300')
  await page.getByRole('button', { name: '完成' }).click()

  const breakfast = row(app, '早餐')
  await expect(breakfast).toContainText('514千卡')
  await expect(breakfast.getByRole('listitem').first()).toContainText('无糖豆浆')
  await breakfast.getByRole('button', { name: /^全麦面包/ }).click()
  await keyboard(app).getByRole('button', { name: '删除', exact: true }).click()
  await breakfast.getByRole('button', { name: /^水煮蛋/ }).click()
  await type(app, '0')
  await expect(breakfast).toContainText('1120千卡')

  await page.getByRole('button', { name: '运动', exact: true }).click()
  await find(app, '快走')
  await type(app, '30')
  await page.getByRole('button', { name: '保存' }).click()
  await expect(row(app, '运动')).toContainText('130千卡')

  await page.getByRole('button', { name: '更新打卡' }).click()
  await expect(page).toHaveURL(/clock\/analysis$/)
  await expect(page.getByText('1120', { exact: true })).toBeVisible()
  await page.goBack()
  await expect(row(app, '早餐')).toContainText('1120千卡')
  await expect(page.getByRole('button', { name: '运动，已记录' })).toBeVisible()
})

test('an earlier day is only looked at, and filled in where it is empty', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/clock/record')
  await expect(row(app, '早餐').getByRole('button', { name: '记录' })).toBeVisible()
  await openDaysAgo(app, 1)
  // Dinner shows that the day has loaded; without it the zero counts below would also hold on an
  // empty page.
  await expect(row(app, '晚餐')).toBeVisible()
  await expect(row(app, '早餐').getByRole('button')).toHaveCount(0)
  await expect(page.getByRole('button', { name: /^早餐/ })).toHaveCount(0)
  await page.getByRole('button', { name: /^今日心情/ }).click()
  await expect(page.getByText('不可修改过往心情打卡！')).toBeVisible()

  // Water alone was recorded on that day.
  await openDaysAgo(app, 8)
  await page.getByRole('button', { name: '运动', exact: true }).click()
  await find(app, '散步')
  await type(app, '60')
  await page.getByRole('button', { name: '保存' }).click()
  await page.getByRole('button', { name: '确认打卡' }).click()
  await expect(page.getByText('没记全')).toBeVisible()
  await page.goBack()
  await expect(row(app, '运动')).toContainText('散步')
})

test('a recipe comes back by a refresh, and what was chosen outlasts a day that did not load', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  await app.open('/health/clock/record')
  // Only one load of the day fails, so that 重试 gets the next one through.
  await page.route('**/api/scale/get/daily*is_type=3*', route => route.abort(), { times: 1 })
  await page.getByRole('button', { name: '加餐' }).click()
  await page.getByRole('button', { name: '午加餐' }).click()
  await find(app, '苹果')
  await type(app, '100')
  await page.getByRole('button', { name: '完成' }).click()
  // A save would put the apple in the place of the whole day.
  await expect(page.getByRole('button', { name: '确认打卡' })).toHaveCount(0)
  await page.getByRole('button', { name: '重试' }).click()
  await expect(row(app, '午加餐')).toContainText('苹果')
  await expect(row(app, '早餐')).toBeVisible()
  await page.getByRole('button', { name: '刷新食谱' }).click()
  await expect(page.getByText('刷新成功')).toBeVisible()
  await expect(row(app, '午加餐')).toHaveCount(0)
})

test('a stored entry is deleted at once, a changed amount is saved with the whole day', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/clock/record')
  await row(app, '早餐')
    .getByRole('button', { name: /^全麦面包/ })
    .click()
  await keyboard(app).getByRole('button', { name: '删除', exact: true }).click()
  // The sum falls before any save of the day, because the entry is deleted on its own.
  await expect(row(app, '早餐')).toContainText('249千卡')
  await row(app, '早餐')
    .getByRole('button', { name: /^纯牛奶/ })
    .click()
  // The milk becomes ten times as much: breakfast grows by nine times its roughly 162.4千卡, from
  // 249 to 1711.
  await type(app, '0')
  await expect(row(app, '早餐')).toContainText('1711千卡')
  await page.getByRole('button', { name: '更新打卡' }).click()
  await expect(page.getByText('超标').first()).toBeVisible()
})

test('a day is saved without its food once all of it was removed, and keeps its water', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/clock/gorecord')
  // These three are the entire breakfast, so nothing to eat is left to send.
  for (const food of ['水煮蛋', '全麦面包', '纯牛奶']) {
    await row(app, '早餐')
      .getByRole('button', { name: new RegExp(`^${food}`) })
      .click()
    await keyboard(app).getByRole('button', { name: '删除', exact: true }).click()
    await expect(keyboard(app)).toBeHidden()
  }
  await page.getByRole('button', { name: '更新打卡' }).click()
  await expect(page.getByText('早餐、午餐、晚餐还没有记录')).toBeVisible()
  await expect(page.getByText('目前300ml')).toBeVisible()
})
