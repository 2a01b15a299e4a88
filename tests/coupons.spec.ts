/*
 * Follows a coupon from claim to use: claimed in the list, found again among the user's own
 * coupons and followed to its goods. Two further tests open a coupon's detail page directly, once
 * outside its claiming days and once as a guest who has to log in on the way.
 */
import { expect, test } from './app'

test('a coupon is claimed once, and leads to the goods that it is good for', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/coupon/coupon')
  // The locator is evaluated anew at each use, so the same card is checked after the claim has
  // changed it.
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

test('a guest who logs in to claim a coupon sees that he has had it', async ({ app }) => {
  const { page } = app
  await app.open('/coupon/detail', { id: '2' })
  // Nobody is signed in here, so the tap leads to the login form. The account that logs in has
  // already reached its limit, which is why the button ends up disabled.
  await page.getByRole('button', { name: '立即领取' }).click()
  await page.getByLabel('手机号码').fill('13800138000')
  await page.getByLabel('密码', { exact: true }).fill('molvi123')
  await page.getByRole('checkbox', { name: '我已阅读并同意协议' }).click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.getByRole('button', { name: '已达领取上限' })).toBeDisabled()
})
