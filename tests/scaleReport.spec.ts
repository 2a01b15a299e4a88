/*
 * Reads the body report in both of its tabs and checks what remains usable when the report fails
 * to load. Leaving and retrying are tested along with the values, since a long or empty report
 * must still offer a way on.
 */
import { expect, test } from './app'

test('the report tells where each value stands, then what the body consists of', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/health-manage/health-manage')
  await page.getByRole('button', { name: /体脂指数/ }).click()
  await expect(page.getByRole('heading', { name: '121.00 体重 (斤)' })).toBeVisible()
  await expect(page.getByText('比上次减轻')).toBeVisible()
  await expect(page.getByText('标准体重/健康型')).toBeVisible()

  await page.getByRole('tab', { name: '深度评估' }).click()
  // The first tab's content has to make way, not just be joined by the second's.
  await expect(page.getByText('比上次减轻')).toBeHidden()
  const bmi = page.getByRole('list', { name: 'BMI' })
  await expect(bmi.locator('[aria-current]')).toHaveText('正常')
  await expect(page.getByText('总能量消耗')).toBeVisible()

  await page.getByText('总能量消耗').scrollIntoViewIfNeeded()
  const back = page.getByRole('button', { name: '返回' })
  // Checked after scrolling far down: the way back has to stay within reach.
  await expect(back).toBeInViewport()
  await back.click()
  await page.getByRole('button', { name: '身体指标说明' }).click()
  await expect(page.getByRole('heading', { name: '怎样看懂身体指标' })).toBeVisible()
})

test('a report that does not come leaves its header and can be asked for again', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  // Aborts the first request only, so the retry below goes through without the route being lifted.
  await page.route('**/api/scale/measure/reports', route => route.abort(), { times: 1 })
  await app.open('/bodyFat/resultPoster/index')
  // Without a report the header stands with 0, which the retry then replaces by 86.
  await expect(page.getByRole('img', { name: '体脂指数 0' })).toBeVisible()
  await page.getByRole('button', { name: '重试' }).click()
  await expect(page.getByRole('img', { name: '体脂指数 86' })).toBeVisible()
})
