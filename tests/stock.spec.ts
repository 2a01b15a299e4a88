/*
 * Restocks as three different people and checks the sums on the way from the shelf to the payment.
 * Quantities go in through take, buttons are found by name through button, and pay finishes on the
 * payment service. The sums are written out in full, so another price, coupon or minimum in the
 * server's data breaks the tests. Routes are set before the tap whose request they are to catch.
 */
import { expect, test, type App } from './app'

// The payment service stands beside the phone.
test.use({ viewport: { width: 1300, height: 950 } })

const STOCK = '/subPackages/myStock/stocking/stocking'
const button = ({ page }: App, name: string | RegExp) => page.getByRole('button', { name, exact: true })

async function pay(app: App) {
  await app.page.getByRole('radio', { name: '微信支付' }).click()
  await button(app, '确认支付').click()
  await button(app, '付款成功').first().click()
}

/**
 * The name has to fit one visible row, since filling fails when several fields match. The number
 * replaces the old quantity and is not added to it: 16 followed by 20 means 20.
 */
async function take(app: App, name: string, num: string) {
  const field = app.page.locator('.goods-row').filter({ hasText: name, visible: true }).getByRole('textbox')
  await field.fill(num)
  await field.press('Enter')
}

test('a reseller restocks at the price of his level', async ({ app }) => {
  const { page } = app
  await app.as('陈店长')
  await app.open(STOCK)
  await take(app, '奶昔代餐 6瓶 燕麦', '6')
  await take(app, '奶昔代餐 6瓶 红豆', '4')
  await take(app, '每日坚果', '2')
  await take(app, '5+15减脂套餐', '3')
  await expect(page.getByText(/已选购1471.00元，还差\d+.00元即可达成一个研学名额/)).toBeVisible()
  await button(app, '立即预定（￥1471.00）').click()
  await expect(page.getByText('下单赠送保温水杯')).toBeVisible()
  // One tap too many, and the price doesn't come.
  await page.route('**/order/confirms', route => route.abort(), { times: 1 })
  await button(app, /^删除每日坚果/).dblclick()
  const sum = page.locator('.sum .price-text')
  // 1471.00 less 79.00 for the two 每日坚果 gives 1392.00, so the second tap must not remove another
  // line. The coupon then takes off 8.80, which leaves 1383.20.
  await expect(sum).toHaveText('￥1392.00')
  await app.leaveAndReturn()
  await button(app, /^优惠券/).click()
  await page.getByRole('checkbox', { name: '选择会员日见面礼' }).click()
  await expect(sum).toHaveText('￥1383.20')
  await button(app, '确定').click()
  await button(app, '提交订单').click()
  await expect(page.locator('header .amount')).toHaveText('￥1383.20')
  await pay(app)
  await expect(page).toHaveURL(/index\/index$/)
  expect(await app.stored('order_detail')).toBe('')
  await app.readNotice()
  await button(app, '我的').click()
  await button(app, '进货订单').click()
  await expect(page.locator('.order-card').first()).toContainText('交易成功')
})

test('a package makes a reseller of a member, who then finds another shelf', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open(STOCK)
  await expect(page.getByText('还差￥80.00即可满足最低选购金额')).toBeVisible()
  await page.getByRole('tab', { name: '新直升装' }).click()
  await page.locator('article').filter({ hasText: '区域经销商直升装' }).getByRole('button').click()
  await take(app, '5+15减脂套餐', '9')
  // The second group is short, and comes up as far as the page goes.
  await button(app, '立即支付').click()
  // nth counts from zero, and hidden groups are filtered out first, so this is the second group on
  // show.
  const second = page.locator('.group').filter({ visible: true }).nth(1)
  await expect(second).toContainText('即可满足最低选购金额')
  // Scrolling takes time, so the position is polled until the group's top edge stands in the upper
  // third of the 950 pixel high window.
  await expect.poll(async () => (await second.boundingBox())!.y).toBeLessThan(300)
  await take(app, '每日坚果', '16')
  // Both are full then, but not the whole package.
  await button(app, '立即支付').click()
  await expect(page.getByRole('status').getByText('满5000.00元可下单，还差155.30元')).toBeVisible()
  // With 16 the package stands at 4844.70 of 5000.00, so four more have to cover the missing
  // 155.30.
  await take(app, '每日坚果', '20')
  await button(app, '立即支付').click()
  await pay(app)
  // A large payment opens the way into the photo vote.
  await page.getByRole('dialog', { name: '照片投票' }).getByRole('button', { name: '关闭' }).click()
  await expect(page.locator('.order-card')).toContainText('交易成功')
  await button(app, '返回').click()
  await page.getByRole('tab', { name: '补货' }).click()
  await expect(page.getByText('区域代理价').first()).toBeVisible()
})

test('a coupon that somebody took himself stays, where the server would take none', async ({ app }) => {
  const { page } = app
  await app.as('林教练')
  await page.request.post(`${app.server.address}/api/user/addresses`, {
    headers: { Authorization: 'phone' },
    data: { consignee: '林教练', phone: '13700137000', district_id: 330106, address: '文三路 1 号' },
  })
  // The spread comes after the default, so a coupon_id sent by the app wins, and 0 goes in just
  // where it sent none.
  await page.route('**/retail/mix/confirm', route =>
    route.continue({ postData: { coupon_id: 0, ...route.request().postDataJSON() } }),
  )
  await app.open(STOCK)
  await take(app, '每日坚果', '2')
  await button(app, /^优惠券/).click()
  await page.getByRole('checkbox', { name: '选择会员日见面礼' }).click()
  await button(app, '确定').click()
  const sum = page.locator('.sum .price-text').filter({ visible: true })
  await expect(sum).toHaveText('￥136.60')
  await take(app, '每日坚果', '3')
  // One more adds 72.70 to 136.60. Three without the coupon would come to 218.10, so the 8.80 are
  // still taken off.
  await expect(sum).toHaveText('￥209.30')

  // Back from the pay page the same choice is still that order, which holds the coupon itself.
  const amount = page.locator('header .amount').filter({ visible: true })
  for (const _ of [1, 2]) {
    await button(app, '立即支付').click()
    await expect(page).toHaveURL(/pay\/pay$/)
    await expect(amount).toHaveText('￥209.30')
    await page.goBack()
    await expect(sum).toHaveText('￥209.30')
  }
  await app.open('/order/list', { status: '0' })
  // Two trips to the pay page must leave one unpaid order behind, not two.
  await expect(page.locator('.order-card')).toHaveCount(1)
})
