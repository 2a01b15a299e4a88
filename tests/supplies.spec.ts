/*
 * Follows a supplier through the orders that wait for him: he supplies one, passes one upwards and
 * restocks for a third. Answers are lost at the decisive taps, and the lists are then searched to
 * see that the decision took effect once. The restocking test first builds its own customer, cart
 * and paid order by direct calls to the server, and then goes on in the app as the supplier.
 */
import { expect, test } from './app'

test('a supplier sees what has become of his decisions, also when an answer got lost', async ({ app, page }) => {
  await app.as('周代理')
  await app.open('/subPackages/distribution/order/list')
  await page.getByRole('tab', { name: '分销订单' }).click()
  const supply = page.getByRole('button', { name: '确认供货', exact: true })
  await app.loseAnswer('**/api/agency/supplier/**')
  await supply.click()
  await expect(page.locator('article').filter({ hasText: '交易成功' })).toHaveCount(1)
  await expect(supply).toHaveCount(0)

  const waiting = page.locator('article').filter({ hasText: '待补货' }).first()
  // The order's 20 digit number is read while its card is still on show, because it is the one
  // thing that identifies the order after the detail page. A card without such a number ends the
  // test here.
  const number = (await waiting.innerText()).match(/\d{20}/)![0]
  await waiting.getByRole('button', { name: '查看订单' }).click()
  await expect(page).toHaveURL(/order\/detail$/)
  const pass = page.getByRole('button', { name: '向上流转', exact: true }).filter({ visible: true })
  // The list has slid away.
  await expect(pass).toHaveCount(1)
  await app.loseAnswer('**/api/agency/supplier/**')
  await pass.click()
  await page.getByRole('alertdialog').getByRole('button', { name: '向上流转' }).click()
  await expect(page).toHaveURL(/order\/list$/)
  await expect(page.getByText(number)).toHaveCount(0)
})

test.describe('beside the payment service', () => {
  test.use({ viewport: { width: 1300, height: 950 } })

  test('restocking for an order brings its very flavours, once, and names what is sold out', async ({ app, page }) => {
    // Speaks to the server as the customer, apart from the login that the app uses. The status
    // isn't checked, so a refused call shows up later as missing data.
    const call = async (method: string, path: string, data?: object) => {
      const options = { method, data, headers: { Authorization: 'customer' } }
      return (await page.request.fetch(`${app.server.address}${path}`, options)).json()
    }
    // The token has to belong to a person before the calls below can use it.
    await call('POST', '/simulator/person', { token: 'customer', user_id: 10062 })
    const home = { consignee: '爬山', phone: '13700137000', district_id: 330106, address: '文三路 1 号' }
    const { address_id } = (await call('POST', '/api/user/addresses', home)).data
    // Of the last these are all but two that there are.
    for (const [goods_sku_id, num] of [
      [1402, 3],
      [6001, 2],
      [6002, 43],
    ]) {
      // The goods number is the sku without its last two digits: 1402 gives 14, while 6001 and
      // 6002 both give 60.
      await call('POST', '/api/shop/carts', { goods_id: Math.floor(goods_sku_id! / 100), goods_sku_id, num })
    }
    // From here on each call needs something from an earlier one: the cart and address_id make the
    // order, order_id starts the payment, and out_trade_no settles it.
    const cart = (await call('GET', '/api/shop/carts')).list[0].item
    const { order_id } = (await call('POST', '/api/shop/orders', { cart, address_id })).data
    const { sign } = (await call('POST', '/api/shop/order/pay', { order_id, type: 'wechatpay' })).data
    await call('POST', '/simulator/payment', { out_trade_no: sign.out_trade_no })

    await app.as('周代理')
    await app.open('/subPackages/distribution/order/list')
    await page.getByRole('tab', { name: '分销订单' }).click()
    const order = page.locator('article').filter({ hasText: '奶昔代餐 6瓶 燕麦' })
    await order.getByRole('button', { name: '本单补货', exact: true }).click()
    await expect(page.getByText('奶昔代餐 6瓶 红豆暂时缺货')).toBeVisible()
    const shelf = page.locator('article').filter({ visible: true, hasText: '代理价' })
    await expect(shelf.first()).toContainText('12枚 可可')
    await page.getByRole('button', { name: /^立即预定/ }).click()
    const lines = page.locator('article').filter({ visible: true, hasText: '商品总价' })
    // The s flag lets the dot run across line breaks within a card. The last flavour was ordered
    // 43 times, but two are left, so its line says ×2 and not ×43.
    await expect(lines).toContainText([/12枚 可可.*×3/s, /6瓶 燕麦.*×2/s, /6瓶 红豆.*×2/s])

    await app.loseAnswer('**/api/agency/replenish/orders')
    await page.getByRole('button', { name: '提交订单' }).click()
    await page.getByRole('radio', { name: '微信支付' }).click()
    await page.getByRole('button', { name: '确认支付', exact: true }).click()
    await page.getByRole('button', { name: '付款成功', exact: true }).first().click()
    await expect(page).toHaveURL(/index\/index$/)
    await app.open('/order/list', { type: '4' })
    // The answer to the order was lost, so a second card here would mean that it had been placed
    // twice.
    await expect(page.locator('.order-card').filter({ hasText: '奶昔代餐 6瓶 燕麦' })).toHaveCount(1)
  })
})
