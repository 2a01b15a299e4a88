/*
 * Opens the page without a login and follows its sample curve from day to week to month, then one
 * day on, where a fixed date in 2022 is expected.
 */
import { expect, test } from './app'

test('blood pressure shows examples, says so, and draws the chosen period', async ({ app }) => {
  const { page } = app
  await app.open('/subPackages/watch/watch-component')
  await expect(page.getByText('不是你的测量结果')).toBeVisible()
  const curve = page.getByRole('img', { name: '收缩压和舒张压' })
  await expect(curve).toContainText('14:09')
  await page.getByRole('tab', { name: '周' }).click()
  await page.getByRole('tab', { name: '月' }).click()
  await expect(curve).toContainText('7月')
  await page.getByRole('button', { name: '后一天' }).click()
  await expect(page.getByText('2022年07月06日')).toBeVisible()
})
