import { expect, test } from './app'

test('a countdown says once that time is up', async ({ app }) => {
  const { page } = app
  await page.clock.install()
  await app.open('/gallery/Widgets')
  const payment = page.getByRole('listitem').filter({ hasText: '支付剩余时间' })
  await expect(payment).toContainText('00:15')
  await page.clock.runFor(14_000)
  await expect(payment).toContainText('00:01')
  await page.clock.runFor(3_000)
  await expect(payment).toContainText('已结束')
  await expect(payment).toContainText('响过 1 次')
})

test('tabs are chosen by tap and by arrow keys', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Widgets')
  await page.getByRole('tab', { name: '收藏' }).click()
  await expect(page.getByText('选中了第 3 个')).toBeVisible()
  await page.keyboard.press('ArrowLeft')
  await expect(page.getByText('选中了第 2 个')).toBeVisible()
  await expect(page.getByRole('tab', { name: '指标统计' })).toBeFocused()
})

test('only a long text folds', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Widgets')
  const text = page.getByText('早餐一杯无糖豆浆')
  const height = async () => (await text.boundingBox())!.height
  await expect(page.getByRole('button', { name: '展开' })).toHaveCount(1)
  const folded = await height()
  await page.getByRole('button', { name: '展开' }).click()
  expect(await height()).toBeGreaterThan(folded)
  await page.getByRole('button', { name: '收起' }).click()
  expect(await height()).toBe(folded)
})

test('a popup keeps the keyboard to itself and gives it back', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Widgets')
  const opener = page.getByRole('button', { name: '从下面升起' })
  await opener.click()
  const popup = page.getByRole('dialog', { name: '选择单位' })
  await expect(popup).toBeFocused()
  await opener.focus()
  await expect(opener).not.toBeFocused()
  await page.keyboard.press('Escape')
  await expect(popup).toBeHidden()
  await expect(opener).toBeFocused()
})

test('an empty list says when the phone is offline', async ({ app, context }) => {
  const { page } = app
  await app.open('/gallery/Widgets')
  await expect(page.getByText('暂无订单')).toBeVisible()
  await context.setOffline(true)
  await expect(page.getByText('暂无网络~')).toBeVisible()
  await context.setOffline(false)
  await expect(page.getByText('暂无订单')).toBeVisible()
})

test('a mobile number can be pasted and corrected in its middle', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Forms')
  const phone = page.getByLabel('手机号码')
  await phone.fill('+86 139-0000-1111')
  await expect(phone).toHaveValue('139 0000 1111')
  for (let steps = 0; steps < 4; steps++) await phone.press('ArrowLeft')
  // The first press takes away the blank, which comes back at once.
  await phone.press('Backspace')
  await phone.press('Backspace')
  await phone.pressSequentially('7')
  await expect(phone).toHaveValue('139 0007 1111')
})

test('a page that was opened alone leads back to the entry page', async ({ app }) => {
  const { page } = app
  await app.open('/pages/login/login')
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page).toHaveURL(/\/pages\/index\/index$/)
})
