import { expect, test } from './app'

test.use({ viewport: { width: 1300, height: 950 } })

test('a friend scans the shared code and pays the order', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  await app.open('/order/list', { status: '0' })
  await page.getByRole('button', { name: '立即支付' }).click()
  await page.getByRole('radio', { name: '二维码支付' }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  const opened = page.waitForEvent('popup')
  await page.getByRole('link', { name: '朋友扫码' }).click()
  const friend = await opened
  const pay = friend.getByRole('button', { name: '确认支付' })
  await pay.click()
  await friend.getByRole('button', { name: '取消', exact: true }).click()
  await pay.click()
  await friend.getByRole('button', { name: '付款成功' }).click()
  await expect(friend.getByText('支付成功', { exact: true })).toBeVisible()
  await expect(pay).toBeHidden()

  await page.getByRole('button', { name: '我已付款' }).click()
  await expect(page.getByText('暂无订单')).toBeVisible()
})

test('an order is paid in the list also where the server hears of it late', async ({ app }) => {
  const { page } = app
  await page.route('**/simulator/payment', async route => {
    await route.fulfill({ json: { error_msg: 'ok', data: { state: 'paid' } } })
    await new Promise(resolve => setTimeout(resolve, 2500))
    await route.fetch()
  })
  await app.as('小满')
  await app.open('/order/list', { status: '0' })
  await page.getByRole('button', { name: '立即支付' }).click()
  await page.getByRole('radio', { name: '微信' }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  await page.getByRole('button', { name: '付款成功' }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(page.getByText('暂无订单')).toBeVisible()
})

const order = { timeStamp: '1', nonceStr: 'n', package: 'p', signType: 'RSA', paySign: 's', orderNo: 'A&1' }
const param = encodeURIComponent(JSON.stringify(order))

test('a web page of ours has the app pay and shows what came of it; other pages have nothing paid', async ({ app }) => {
  const { page } = app
  const openAfter = async (address: string) => {
    await page.evaluate(last => localStorage.setItem('molvi.webviewUrl', JSON.stringify(last)), address)
    await app.open('/webvieWxPay/webvieWxPay', { param })
  }
  const nothing = page.getByText('没有可以支付的订单')
  // A plain link, on a phone that has opened no web page yet.
  await app.open('/webvieWxPay/webvieWxPay', { param })
  await expect(nothing).toBeVisible()
  await openAfter('https://elsewhere.example')
  await expect(nothing).toBeVisible()
  await openAfter('http://localhost')
  await page.getByRole('button', { name: '取消', exact: true }).click()
  await expect(page.frameLocator('iframe').getByText('订单 A&1')).toBeVisible()
  await expect(page.frameLocator('iframe').getByRole('heading', { name: '支付没有完成' })).toBeVisible()
})
