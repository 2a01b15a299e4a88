/*
 * Looks at weights collected over weeks: comparison, history list with deletion and paging, and
 * trend curves. The tests change the data or the chosen span and then check that the other views
 * and the counts follow. Numbers such as 121.0 or 32 rest on the seeded readings of one person.
 */
import { expect, test } from './app'

test('after weeks one sees what was lost, deletes a reading, and the comparison follows', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/health-data')
  const weight = page.getByRole('row', { name: /^体重/ })
  await expect(weight).toContainText('128.6')
  await expect(weight).toContainText('121.0')

  await page.getByRole('tab', { name: '历史记录' }).click()
  const readings = page.getByRole('button', { name: /^07:30/ })
  await expect(readings.first()).toBeVisible()
  // Each round waits for the message to appear and vanish again. Without the second wait, the next
  // round could take the old message for its own.
  for (let count = 0; count < 2; count++) {
    await page.getByRole('button', { name: /^删除/ }).first().click()
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page.getByText('删除成功')).toBeVisible()
    await expect(page.getByText('删除成功')).toBeHidden()
  }
  // None is left out where a page ended.
  await page.getByText(/加载更多|没有更多了/).scrollIntoViewIfNeeded()
  // More readings load as the end of the list comes into view, so scrolling is repeated until all
  // 32 are there. The short limit of 500 ms gives way to the next scroll quickly.
  await expect(async () => {
    await page.getByText(/加载更多|没有更多了|正在加载/).scrollIntoViewIfNeeded()
    await expect(readings).toHaveCount(32, { timeout: 500 })
  }).toPass()
  // From a month without any there is a way back to all.
  await page.getByRole('button', { name: '日期筛选' }).click()
  await page.getByText('2025年', { exact: true }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByRole('button', { name: '全部日期' }).click()
  await expect(readings.first()).toBeVisible()
  await page.getByRole('tab', { name: '对比数据' }).click()
  // With the two latest readings deleted, the comparison ends at 121.2 where it had 121.0 before.
  await expect(weight).toContainText('121.2')
})

test('a reading whose deletion got no answer leaves the list all the same', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.loseAnswer('**/api/scale/history/delete/*')
  await app.open('/health/health-data')
  await page.getByRole('tab', { name: '历史记录' }).click()
  // The label is remembered because after the deletion the first button belongs to another
  // reading.
  const latest = (await page.getByRole('button', { name: /^删除/ }).first().getAttribute('aria-label'))!
  await page.getByRole('button', { name: latest }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: latest })).toHaveCount(0)
})

test('the curves tell the span that one chooses, and keep the last one until then', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/subPackages/tendencies/index')
  const card = page.locator('section section').filter({ hasText: '体重趋势' })
  await expect(card).toContainText('记录次数：7')
  await expect(card.getByRole('img', { name: /到121斤$/ })).toBeVisible()

  await card.getByRole('button', { name: '近30条' }).click()
  await expect(card).toContainText('记录次数：30')
  await card.getByRole('button', { name: '自定义' }).click()
  const calendar = page.getByRole('dialog', { name: '选择日期' })
  await expect(calendar).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(calendar).toBeHidden()
  // Closing the calendar without a choice must not empty the curve; the 30 of the previous span
  // stay.
  await expect(card).toContainText('记录次数：30')
  await card.getByRole('button', { name: '请选择日期' }).click()
  // The latest day that can be chosen is today, when nobody has weighed himself yet.
  const today = calendar.locator('.van-calendar__day:not(.van-calendar__day--disabled)').last()
  // The first click sets the start of the range and the second its end, so the span is a single
  // day.
  await today.click()
  await today.click()
  await calendar.getByRole('button', { name: '确认' }).click()
  await expect(card).toContainText('这段时间没有上秤记录')
  await expect(card).toContainText('记录次数：0')
})
