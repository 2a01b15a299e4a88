/*
 * Joins a team that a friend has opened, pays for the goods and lets one more friend complete the
 * team. Control passes between the phone and the list beside it, and the phone learns of the last
 * friend when the app is left and entered again.
 */
import { expect, test } from './app'

// The friends and the wallets stand beside the phone.
test.use({ viewport: { width: 1300, height: 950 } })

test('friends complete a team that somebody else has begun', async ({ app }) => {
  const { page } = app
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  await app.as('小满')
  await app.open('/pages/micropage/micropage', { id: '13' })
  await button('好友拼团').click()
  await button('立即参与林小鹿的拼单').click()
  await button('立即购买').click()
  await expect(page.locator('.sum')).toContainText('149.30')
  await button('立即支付').click()
  await page.getByRole('radio', { name: '微信支付' }).click()
  await button('确认支付').click()
  await button('付款成功').first().click()
  await expect(page.locator('.order-card').first()).toContainText('体脂秤')

  await page.getByRole('button', { name: /^订单/ }).first().click()
  await expect(page.getByText('正在等好友参团')).toBeVisible()
  await page.goBack()
  await page.goBack()
  // A team of three with its founder and this buyer in it lacks one.
  await expect(page.getByText('还差1人成团')).toBeVisible()
  await button('邀请好友拼单').click()
  await expect(page.getByRole('dialog', { name: '发送给朋友' })).toContainText('平衡生活真健康')
  await button('发送').click()
  // Several teams may stand in the list, so the words about size and gap pick this one.
  await page
    .getByRole('listitem')
    .filter({ hasText: '3人团，还差1人' })
    .first()
    .getByRole('button', { name: '好友参团' })
    .click()
  await app.leaveAndReturn()
  await expect(page.getByText('拼团已成功')).toBeVisible()
  await button('去逛逛').click()
  await expect(page).toHaveURL(/pages\/index\/index$/)
})
