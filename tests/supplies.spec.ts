import { expect, test } from './app'

test('a supplier sees what has become of his decisions, also when an answer got lost', async ({ app, page }) => {
  await app.as('周代理')
  await app.open('/subPackages/distribution/order/list')
  await page.getByRole('tab', { name: '分销订单' }).click()
  const supply = page.getByRole('button', { name: '确认供货', exact: true })
  await app.loseAnswer('**/api/agency/supplier/**')
  await supply.click()
  await expect(page.locator('article').filter({ hasText: '交易成功' })).toHaveCount(1)
  await expect(supply).toHaveCount(0)

  const waiting = page.locator('article').filter({ hasText: '待补货' }).first()
  const number = (await waiting.innerText()).match(/\d{20}/)![0]
  await waiting.getByRole('button', { name: '查看订单' }).click()
  await expect(page).toHaveURL(/order\/detail$/)
  const pass = page.getByRole('button', { name: '向上流转', exact: true }).filter({ visible: true })
  // The list has slid away.
  await expect(pass).toHaveCount(1)
  await app.loseAnswer('**/api/agency/supplier/**')
  await pass.click()
  await page.getByRole('alertdialog').getByRole('button', { name: '向上流转' }).click()
  await expect(page).toHaveURL(/order\/list$/)
  await expect(page.getByText(number)).toHaveCount(0)
})
