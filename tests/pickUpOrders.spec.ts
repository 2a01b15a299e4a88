/*
 * Follows an order through a pick-up point, and a coupon through an order that shrinks. In the
 * first test the keeper reports the arrival, then the same page is handed to the buyer, who finds
 * the order, opens it from a shop message and confirms it. The second lowers the number of goods
 * step by step and compares the sum after each step, up to the payment page. Both change server
 * answers on their way to the page, while the server itself keeps its real state.
 */
import { expect, test } from './app'

test.use({ viewport: { width: 1300, height: 950 } })

test('the keeper of a point reports what has arrived, and its buyer fetches it', async ({ app }) => {
  const { page } = app
  await app.as('王姐')
  // The buyer's name grows to 26 characters, to see that a long one doesn't push the button out of
  // view. It still begins with 小满, so the card's filter goes on matching.
  await page.route('**/pick/up/order/list*', async route => {
    const response = await route.fetch()
    const body = (await response.text()).replaceAll('"小满"', `"小满${'爱走路'.repeat(8)}"`)
    await route.fulfill({ response, body })
  })
  await app.open('/')
  await app.readNotice()
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await page.getByRole('button', { name: '自提点订单' }).click()
  const card = page.locator('.order-list-card').filter({ hasText: '买家 小满' })
  await page.getByRole('tab', { name: '配送中' }).click()
  // The answers get lost on their way.
  for (const call of ['arrived', 'finish/order']) await app.loseAnswer(`**/${call}/*`)
  const arrived = card.getByRole('button', { name: '已到货' })
  await expect(arrived).toBeInViewport({ ratio: 1 })
  await arrived.click()
  // The server has done its part although the answer was lost, so the card must leave this tab all
  // the same.
  await expect(card).toHaveCount(0)
  await page.getByRole('tab', { name: '待自提' }).click()
  await card
    .filter({ hasText: '鸡胸肉' })
    .getByRole('button', { name: /^查看订单/ })
    .click()
  await expect(page.getByRole('heading', { name: '待自提' })).toBeVisible()
  await expect(page.getByRole('button', { name: '确认收货' })).toBeVisible()

  await page.getByLabel('谁拿着手机').selectOption({ label: '小满 · 会员，有督导和体重记录' })
  await app.readNotice()
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await page.getByRole('button', { name: /待收货/ }).click()
  const order = page.locator('.order-card').filter({ hasText: '鸡胸肉' }).filter({ hasText: '待自提' })
  await expect(order).toBeVisible()
  await app.openFromPanel('商城消息')
  await page.getByRole('button', { name: /商品已到自提点/ }).click()
  await expect(page.getByText('自提点：文三路便利店')).toBeVisible()
  const detail = page.getByRole('region', { name: '订单详情' })
  await detail.getByRole('button', { name: '确认收货' }).click()
  await expect(page.getByRole('heading', { name: '交易成功' })).toBeVisible()
})

test('a coupon leaves an order that has become too small for it, and the order goes on', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/confirm/mention_goods', { goods_id: '2', goods_sku_id: '201', num: '3', express: '1' })
  await page.getByText('1张可用').click()
  await page.getByRole('checkbox', { name: /选择早餐全麦面包券/ }).click()
  await page.getByRole('button', { name: '确定' }).click()
  const sum = page.locator('.sum .price-text')
  // A piece costs ￥29.90 and the coupon takes off ￥5: three make 89.70 - 5 = 84.70, and two make
  // 59.80 - 5 = 54.80. A single one stays at its full 29.90, without the coupon.
  await expect(sum).toHaveText('￥84.70')
  const fewer = page.getByRole('button', { name: '减少' })
  await fewer.click()
  await expect(sum).toHaveText('￥54.80')
  // Where none suits the order, a server may leave the coupons out.
  await page.route('**/api/shop/confirm/orders', async route => {
    // The real answer passes through with its coupon list set to null. An answer without data gets
    // none added.
    const answer = await route.fetch()
    const { data, ...more } = await answer.json()
    await route.fulfill({ response: answer, json: { ...more, ...(data && { data: { ...data, coupon_list: null } }) } })
  })
  await fewer.click()
  await expect(page.getByText('优惠券不再适用，已取消使用')).toBeVisible()
  await expect(sum).toHaveText('￥29.90')
  await page.getByRole('button', { name: '立即支付' }).click()
  await expect(page.locator('header .amount')).toHaveText('￥29.90')
})
