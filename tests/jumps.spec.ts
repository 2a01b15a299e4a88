import { expect, test } from './app'

test('on a slow line two taps open a page once, and one that did not come opens the next time', async ({ app }) => {
  const { page } = app
  const file = '**/assets/forget_pwd*.js'
  const forgotten = page.getByRole('button', { name: '忘记密码？' })
  const isOpen = (title: string) => expect(page.getByRole('region', { name: title })).toBeVisible()
  await app.open('/pages/login/login')
  await page.route(file, route => route.abort())
  await forgotten.click()
  await expect(page.getByText('页面没有打开')).toBeVisible()

  await page.unroute(file)
  await page.route(file, async route => {
    await new Promise(resolve => setTimeout(resolve, 900))
    await route.continue()
  })
  await forgotten.click()
  // Later than a slip of the finger, sooner than the page.
  await page.waitForTimeout(300)
  await forgotten.click()
  await isOpen('忘记密码')
  await page.goBack()
  await isOpen('登录')
})
