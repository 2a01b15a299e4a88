/*
 * Takes a neighbourhood booking from the first choice to the final price, and looks at how it is
 * shared and how it recovers from a failed start. The first test orders and pays in advance, then
 * uses a desk beside the phone to let neighbours order and to close the booking, after which the
 * rest to be paid must have dropped. Running counts tie its steps together, so a change in one
 * amount shifts the later ones.
 */
import { expect, test } from './app'

// The neighbours and the wallets stand beside the phone.
test.use({ viewport: { width: 1300, height: 950 } })

test('what neighbours order together gets cheaper for all at the end', async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const row = (name: string) => page.getByRole('article').filter({ hasText: name })
  const more = page.getByRole('button', { name: '增加' })
  await app.as('小满')
  await app.open('/pages/micropage/micropage', { id: '13' })
  await button('邻里团购').click()

  // The fewest that one may order, though the answer gets lost on its way, and one more.
  await expect(button('已选5件')).toBeVisible()
  await app.loseAnswer('**/goods/carts')
  await button('预定每日坚果 30包').click()
  // Starts at 3 at one tap, and the lost answer must neither undo nor double that.
  await expect(row('每日坚果').getByRole('textbox')).toHaveValue('3')
  await row('每日坚果').getByRole('button', { name: '增加' }).click()
  await row('全麦欧包').getByRole('button', { name: '立即预定' }).click()
  await page.getByRole('radio', { name: '核桃' }).click()
  await page.getByRole('radio', { name: '3袋' }).click()
  await button('确定').click()
  await expect(page.getByRole('dialog', { name: '选择规格' })).toBeHidden()

  // Five from before, three nuts, one more of them and one bread make ten.
  await button('已选10件').click()
  const line = (name: string) => page.getByRole('dialog').getByRole('listitem').filter({ hasText: name })
  await expect(line('核桃 3袋').getByRole('textbox')).toHaveValue('1')
  // Two lines at once, and neither change is lost.
  await line('核桃 3袋').locator(more).click()
  await line('每日坚果').locator(more).click()
  await line('鸡胸肉').getByRole('button', { name: '减少' }).dblclick()
  await expect(page.getByText('是否将该商品从购物车中移除')).toBeVisible()
  await button('取消').click()
  await page.getByRole('dialog').getByRole('button', { name: '下一步' }).click()
  // The nuts: 3 to begin with, 1 added in the list and 1 in the dialog.
  await expect(page.getByText('×5')).toBeVisible()
  await button('立即支付').click()
  await page.getByRole('radio', { name: '微信支付' }).click()
  await button('确认支付').click()
  await button('付款成功').first().click()

  const order = page.locator('.order-card').first()
  await expect(order).toContainText('已付预付款')
  // Takes the amount out of the card's text: "需付款：￥12.50" would give 12.5. It reads once and
  // doesn't retry, so the card has to be up to date before each call.
  const due = async () => Number((await order.textContent())!.match(/需付款：￥([\d.]+)/)![1])
  const before = await due()
  const desk = page.getByRole('listitem').filter({ hasText: '年货一起囤' }).last()
  await desk.getByRole('button', { name: '邻居各订20件' }).click()
  await desk.getByRole('button', { name: '截团' }).click()
  await app.leaveAndReturn()
  // This button appears once the closed booking has been read again, and only then is the new
  // amount worth reading.
  await expect(order.getByRole('button', { name: '立即支付' })).toBeVisible()
  expect(await due()).toBeLessThan(before)
})

test('whoever opens a shared booking remembers who has shared it, and shares it in his own name', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  // `scene` packs the booking and the sharer into one string, which the page has to take apart.
  await app.open('/service/group_work/details', { scene: 'id=1&share_id=10020' })
  await expect(page.getByRole('heading', { name: '年货一起囤' })).toBeVisible()
  expect(await app.stored('group_share_id')).toBe('10020')
  await page.getByRole('button', { name: '转发当前页面' }).click()
  await page.getByRole('button', { name: '发送', exact: true }).click()
  const link = page.getByRole('link', { name: '打开' })
  // The link names the person who passes it on, 10086, and no longer 10020, from whom it came.
  await expect(link).toHaveAttribute('href', '/service/group_work/details?id=1&share_id=10086')
})

test('one more try brings all that a start without a line has left out', async ({ app, page }) => {
  await app.as('小满')
  const calls = /\/api\/.*group/
  await page.route(calls, route => route.abort())
  await app.open('/service/group_work/details', { id: '1' })
  const retry = page.getByRole('button', { name: '重试', exact: true })
  await expect(retry).toBeVisible()
  await page.unroute(calls)
  await retry.click()
  // A single tap on retry must bring back the heading and the categories alike, not just the part
  // that shows the button.
  await expect(page.getByRole('heading', { level: 1 }).last()).toBeVisible()
  await expect(page.getByRole('navigation', { name: '分类' })).toBeVisible()
  await expect(retry).toBeHidden()
})
