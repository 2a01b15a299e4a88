import { expect, test } from './app'

test('a code from a leaflet becomes a parcel', async ({ app, page }) => {
  await app.as('小满')
  await app.open('/exchangeCode/index/index')
  await page.getByRole('textbox', { name: '兑换码' }).fill('PICKONE')
  await page.getByRole('button', { name: '立即兑换' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  // It is in a flash sale, whose page takes no codes. A tap that follows the last one at once leads nowhere.
  await expect(async () => {
    await page.getByRole('button', { name: /黑麦酸面包/ }).click({ timeout: 1000 })
    await expect(page.getByRole('button', { name: '立即兑换' })).toBeVisible({ timeout: 3000 })
  }).toPass()
  await page.getByRole('button', { name: '立即兑换' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '立即兑换' }).click()
  await expect(page.getByText('客户经理')).toBeVisible()
})
