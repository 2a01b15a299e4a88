/*
 * Spends points in the shop and checks that an exchange is made and paid exactly once, whatever
 * happens to the answers. The first test walks the plain way, from goods through a transfer and
 * its screenshot to the parcel, with finance and seller played by buttons beside the phone. The
 * others abort requests, lose answers, reload or go offline at the worst moment, then try again.
 * Orders that cost money beside points are made directly on the server by a helper, so that those
 * tests can begin at the payment page.
 */
import { expect, test, type App } from './app'

// Finance and the seller stand beside the phone.
test.use({ viewport: { width: 1300, height: 950 } })

/**
 * Kept in memory, so the upload needs no file on the disk.
 */
const PHOTO = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

test('points and a transfer become a parcel', async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await app.as('小满')
  await app.open('/integral/integral/part')
  await expect(page.getByText('您有120积分将在')).toBeVisible()
  await page.getByRole('button', { name: /保温杯/ }).click()
  await button('立即兑换').click()
  const sheet = page.getByRole('dialog', { name: '选择规格' })
  await sheet.getByRole('radio', { name: '500ml' }).click()
  await expect(sheet).toContainText('1176积分')
  await sheet.getByRole('button', { name: '立即兑换' }).click()

  await button('支付兑换').click()
  await button('兑换').click()
  await page.getByRole('radio', { name: '转账截图' }).click()
  await button('确认支付').click()
  await expect(page.getByText('请上传转账截图！')).toBeVisible()
  await button('添加图片').click()
  // Waiting must begin before the tap that opens the chooser, or the event could pass unseen. The
  // tap itself grants the permission that the phone asks for first.
  const chooser = page.waitForEvent('filechooser')
  await button('仅在使用中允许').click()
  await (await chooser).setFiles({ name: 'transfer.png', mimeType: 'image/png', buffer: PHOTO })
  await expect(page.getByText('您还可以上传1张图片')).toBeVisible()
  await button('确认支付').click()

  await expect(page).toHaveURL(/change\/record/)
  // This is finance confirming the transfer; the 发货 button after it is the seller's. Without both
  // the parcel would have no logistics to show.
  await button('已到账').click()
  await page.getByRole('listitem').filter({ hasText: '保温杯' }).getByRole('button', { name: '发货' }).click()
  await page.getByRole('button', { name: /保温杯/ }).click()
  await expect(page.getByRole('heading', { name: '待收货' })).toBeVisible()
  await button('查看物流').click()
  await expect(page.getByText('已揽收，正送往')).toBeVisible()
})

test('lost answers take no points twice, and leave nothing that was paid to be paid again', async ({ app }) => {
  const { page } = app
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  const lose = (path: string) => app.loseAnswer(`**/api/integral/shop/${path}`)
  await app.as('小满')
  await app.open('/integral/integral/part')
  await page.getByRole('button', { name: /满199减30券/ }).click()
  await lose('product/coupon/purchase')
  // Runs the same purchase each time, so that the first call, whose answer is lost, and the second
  // differ in nothing but what the page says.
  const exchange = async (answer: string) => {
    await button('300积分兑换').click()
    await button('兑换').click()
    await expect(page.getByText(answer)).toBeVisible()
  }
  await exchange('网络开小差了，请再试一次')
  // The app may have ended since.
  await page.reload()
  await exchange('兑换成功')
  await page.goBack()
  // One exchange takes 300 points. Had the repeat taken them again, 2680 would stand here.
  await expect(page.getByText('2980', { exact: true })).toBeVisible()

  await page.getByRole('button', { name: /瑜伽垫/ }).click()
  await button('立即兑换').click()
  await page.getByRole('dialog', { name: '选择规格' }).getByRole('button', { name: '立即兑换' }).click()
  await button('支付兑换').click()
  await button('兑换').click()
  await page.getByRole('radio', { name: /余额支付/ }).click()
  await lose('order/pays')
  await button('确认支付').click()
  for (const digit of '123456') await page.getByRole('dialog').getByRole('button', { name: digit, exact: true }).click()
  // The payment reached the server though its answer didn't reach the page. The order must show as
  // paid, with no button left to pay it again.
  await expect(page.getByText('待发货')).toBeVisible()
  await expect(button('确认支付')).toHaveCount(0)
})

test('what one may have once is offered no more on the way back from its exchange', async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await app.as('小满')
  await app.open('/integral/integral/goods', { id: '2006' })
  await button('立即兑换').click()
  await page.getByRole('dialog', { name: '选择规格' }).getByRole('button', { name: '立即兑换' }).click()
  await button('确认兑换').click()
  await button('兑换').click()
  await expect(page).toHaveURL(/change\/record/)
  await page.goBack()
  // Going back returns to goods that were opened before the exchange, so their old state must not
  // be shown again.
  await expect(button('已达兑换上限').first()).toBeDisabled()
  await expect(button('立即兑换')).toHaveCount(0)
})

test('an exchange without an answer is looked for, and made only where it isn’t there', async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await app.as('小满')
  await app.open('/integral/confirm/goods', { product_id: '2003', num: '1' })
  const exchange = async () => {
    await button('确认兑换').click()
    await button('兑换').click()
  }
  const path = '**/api/integral/shop/integral/orders'
  // This request never reaches the server, so there is no order to find and the app says so. The
  // next one does reach it and loses its answer alone, so the app has to find the order that was
  // made.
  await page.route(path, route => route.abort(), { times: 1 })
  await exchange()
  await expect(page.getByText('没有收到下单结果，请稍后到兑换记录查看')).toBeVisible()
  await app.loseAnswer(path)
  await exchange()
  await expect(page).toHaveURL(/change\/record/)
  // A single entry shows that the aborted try left nothing and that the lost answer caused no
  // second order.
  await expect(page.getByRole('button', { name: /每日坚果/ })).toHaveCount(1)
})

/** 小满 owes ￥1299 beside her points. */
async function orderDear({ page, server }: App) {
  const answer = await page.request.post(`${server.address}/api/integral/shop/integral/orders`, {
    headers: { Authorization: 'phone' },
    data: { product_id: 2008, num: 1, adderss_id: 1 },
  })
  return (await answer.json()).data.order_id as string
}

test('of an order that is paid in parts none is asked for twice, and none left out', async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await app.as('小满')
  await app.open('/integral/pay/pay', { order_id: await orderDear(app) })
  await page.getByRole('radio', { name: '微信支付' }).click()
  await button('确认使用').click()
  // Pays 649.50, half of 1299. The number from the answer lets the test settle the payment on the
  // server, behind the app's back. Leaving and returning makes the app read the order again, and
  // after that the payment window gives its own result, named by said.
  const payHalf = async (said: string) => {
    await page.getByRole('textbox', { name: '本次支付' }).fill('649.5')
    // Both waits in this helper are set up before the action that causes the answer, which might
    // otherwise arrive first.
    const asked = page.waitForResponse('**/order/pays')
    await button('确认支付').click()
    const { out_trade_no } = (await (await asked).json()).data.sign
    await page.request.post(`${app.server.address}/simulator/payment`, { data: { out_trade_no } })
    const read = page.waitForResponse('**/order/detail/*')
    await app.leaveAndReturn()
    await read
    await button(said).first().click()
  }
  await payHalf('付款成功')
  await expect(page.getByText('操作成功')).toBeVisible()
  // An empty field keeps the first amount from being sent again by a second tap.
  await expect(page.getByRole('textbox', { name: '本次支付' })).toHaveValue('')
  await expect(page.getByText('还需支付：￥649.50')).toBeVisible()
  // The window reports a failure although the server has the money. The server's word must win, so
  // the order counts as fully paid.
  await payHalf('失败')
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(page).toHaveURL(/change\/record/)
})

test('what was paid of an order comes back when its time runs out, and the page says where to', async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await app.as('小满')
  const order_id = await orderDear(app)
  const weChat = page.getByRole('radio', { name: '微信支付' })
  // In a small shop, too, there is a way to pay.
  await app.open('/integral/pay/pay', { order_id })
  // The inner quotes make the stored value a JSON string. The reload lets the app start with this
  // shop, and the code is removed again below before the paying begins.
  await page.evaluate(() => localStorage.setItem('molvi.shop_code', '"M10030"'))
  await page.reload()
  await expect(weChat).toBeVisible()
  await expect(page.getByRole('radio', { name: /余额支付/ })).toHaveCount(0)

  await page.evaluate(() => localStorage.removeItem('molvi.shop_code'))
  await page.reload()
  await weChat.click()
  await button('确认使用').click()
  await page.getByRole('textbox', { name: '本次支付' }).fill('500')
  // Without a network he reads once that nobody knows how it stands.
  await page.context().setOffline(true)
  await button('确认支付').click()
  await expect(page.getByText('没有收到付款结果')).toBeVisible()
  await expect(page.getByRole('alertdialog')).toHaveCount(0)
  await page.context().setOffline(false)
  await button('确认支付').click()
  await button('付款成功').first().click()
  // 1299 - 500 = 799. The try without a network must not have changed this.
  await expect(page.getByText('还需支付：￥799.00')).toBeVisible()
  await button('付款超时').first().click()
  // The time ran out on the server, so the page has to come back to the front to learn of it.
  await app.leaveAndReturn()
  await expect(page.getByText('已付的￥500.00已退回余额')).toBeVisible()
  await expect(page.getByText('已退款￥500.00')).toBeVisible()
  await expect(page.getByRole('textbox', { name: '本次支付' })).toHaveCount(0)
})
