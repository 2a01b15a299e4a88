/*
 * Follows one promoted order from the personal centre through the list to its detail page and on
 * to the delivery, checking at each stop a text that only shows once the data is there.
 */
import { expect, test } from './app'

test('who has brought somebody here sees the orders', async ({ app }) => {
  const { page } = app
  await app.as('林教练')
  await app.open('/')
  await app.readNotice()
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await page.getByRole('button', { name: '推广订单' }).click()
  await page.getByRole('tab', { name: '待收货' }).click()
  // Both filters must hold on the same card; the click below needs exactly one match.
  const card = page.locator('.order-list-card').filter({ hasText: '共4件' }).filter({ hasText: '待收货' })
  await expect(card).toContainText('预计到账')
  await card.getByRole('button').click()
  await expect(page.getByRole('heading', { name: '待收货' })).toBeVisible()
  await page.getByRole('button', { name: /快递员正在派送/ }).click()
  await expect(page.getByText('承运公司')).toBeVisible()
})
