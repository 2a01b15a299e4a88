import { expect, test, type App } from './app'

// The wallets stand beside the phone.
test.use({ viewport: { width: 1300, height: 950 } })

const button = ({ page }: App, name: string) => page.getByRole('button', { name, exact: true })

async function payAtOnce(app: App) {
  await app.page.getByRole('radio', { name: '微信支付' }).click()
  await button(app, '确认支付').click()
  await button(app, '付款成功').first().click()
  return app.page.locator('.order-card').first()
}

test('a package is put together group by group, and only a whole one can be paid', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/micropage/micropage', { id: '15' })
  await button(app, '轻食礼包').click()
  await button(app, '去购买').click()
  const goods = (name: string) => page.locator('.group > div').filter({ hasText: name })
  await expect(page.getByText('还差￥18.60即可满足最低选购金额')).toBeVisible()
  // More than there are: the number falls back.
  await goods('虾仁').getByRole('textbox').fill('1000')
  await goods('虾仁').getByRole('textbox').press('Enter')
  await expect(page.getByText('虾仁 大号 500g库存不足')).toBeVisible()
  await button(app, '确定').click()
  await expect(goods('虾仁').getByRole('textbox')).toHaveValue('0')
  await goods('燕麦片').getByRole('button', { name: '增加' }).click()
  for (let eggs = 0; eggs < 3; eggs++) await goods('鲜鸡蛋').getByRole('button', { name: '增加' }).click()
  await expect(page.getByText('满足最低选购金额').filter({ hasText: '已选购' })).toHaveCount(2)
  const sum = page.locator('.sum .price-text')
  // 3 bottles, oats and 3 boxes of eggs; nothing for the way.
  await expect(sum).toHaveText('￥173.00')
  await button(app, '立即支付').click()
  await expect(page.locator('header .amount')).toHaveText('￥173.00')
  await expect(await payAtOnce(app)).toContainText('待发货')
})

test('a first order is a pack of three in any mix', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/shop/discount_goods', { is_first: '1' })
  await button(app, '去购买').click()
  const model = (name: string) => page.locator('.model').filter({ hasText: name })
  await model('草莓味').getByRole('button', { name: '减少' }).click()
  // It is still there after the way to the address book.
  await button(app, '添加收货地址').click()
  await page.getByRole('textbox', { name: '智能填写' }).fill('陈新 13900139000 浙江省杭州市西湖区文三路 12 号')
  await button(app, '填 写').click()
  await expect(page.getByRole('button', { name: /西湖区/ })).toBeVisible()
  await button(app, '提交').click()
  await model('抹茶味').getByRole('button', { name: '增加' }).click()
  await button(app, '立即支付').click()
  await button(app, '暂不绑定,立即下单').click()
  await expect(page.locator('header .amount')).toHaveText('￥37.70')
})

test('a phone whose clock is wrong sells by the shop’s', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await page.clock.setFixedTime(Date.now() + 60 * 86_400_000)
  await app.open('/shop/discount_goods', { is_comb: '1' })
  await expect(button(app, '去购买')).toBeVisible()
  await app.open('/service/group_work/details', { id: '1' })
  await expect(page.getByRole('timer')).toHaveText(/^0?[12]天/)
  await app.open('/coupon/detail', { id: '4' })
  await button(app, '立即领取').click()
  await expect(page.getByText('优惠券已领取成功')).toBeVisible()
})
