import { expect, test } from './app'

test.use({ viewport: { width: 1300, height: 950 } })

test('from the cart to the balance: two lines, one note, six digits', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/shop/card')
  await page.getByRole('checkbox', { name: /魔芋米饭/ }).click()
  await page.getByRole('checkbox', { name: /体脂秤/ }).click()
  await page.getByRole('button', { name: '结算' }).click()
  await expect(page.getByText('文三路 90 号')).toBeVisible()
  await page.getByRole('textbox', { name: '给卖家留言' }).fill('放门口就好')
  const sum = page.locator('.sum .price-text')
  const before = await sum.textContent()
  await page.getByRole('button', { name: '增加' }).last().click()
  await expect(sum).not.toHaveText(before!)
  const due = (await sum.textContent())!
  await page.getByRole('button', { name: '立即支付' }).click()

  await expect(page).toHaveURL(/order\/pay\/pay$/)
  await expect(page.locator('header .amount')).toHaveText(due)
})
