import { expect, test } from './app'

test('a coupon is claimed once, and leads to the goods that it is good for', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/coupon/coupon')
  const card = page.locator('.coupon', { hasText: '早餐全麦面包券' })
  await card.getByRole('button', { name: '立即领取' }).click()
  await expect(card).toContainText('已达领取上限')

  await app.open('/service/my_coupon')
  await page.getByRole('button', { name: /^早餐全麦面包券/ }).click()
  await page.getByRole('dialog', { name: '使用说明' }).getByRole('button', { name: '指定商品' }).click()
  await page.getByRole('button', { name: '全麦欧包' }).click()
  await expect(page).toHaveURL(/shop\/goods$/)
})

test('outside its days a coupon says when it can be claimed', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/coupon/detail', { id: '6' })
  await page.getByRole('button', { name: '立即领取' }).click()
  await expect(page.getByRole('alertdialog', { name: '不在活动领取时间内' })).toContainText('领取时间：')
})
