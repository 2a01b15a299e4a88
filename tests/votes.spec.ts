/*
 * Publishes an entry in the photo vote and moves one person's vote between entries. He has a
 * single vote, so voting elsewhere leads to a question that names the present holder. The later
 * tests reach that question when the app has missed something: an answer that got lost, or a vote
 * given past the page. The last one comes to the vote from a large payment.
 */
import { expect, test } from './app'

test('an entry is published, edited and voted for, and the ranking shows it at once', async ({ app, page }) => {
  await app.as('小满')
  await app.open('/')
  // The stored user_id shows that the login is through; the activity is opened after that.
  await expect.poll(() => app.stored('user_id')).toBe(10086)
  await app.open('/subPackages/zuveroz-activity/index')
  await page.getByRole('button', { name: '我要参加' }).click()
  await page.getByLabel('标题').fill('一年，十六斤')
  await page.getByRole('button', { name: '发布' }).click()
  await expect(page.getByText('请上传使用前图片')).toBeVisible()
  for (const side of ['使用前', '使用后']) {
    await page.getByRole('button', { name: side, exact: true }).click()
    await app.addFile('从相册选择')
    await expect(page.getByRole('button', { name: side, exact: true }).locator('img')).toBeVisible()
  }
  await page.getByRole('button', { name: '发布' }).click()

  // The name is matched as a part of the card's text, so another card with 小满 in it has to be kept
  // out by 妈妈.
  const own = page.locator('.entry-card', { hasText: '小满' }).filter({ hasNotText: '妈妈' })
  await expect(own).toContainText('热度值 0')
  await expect(page.getByRole('button', { name: '我要参加' })).toBeHidden()
  await own.getByRole('button', { name: '小满' }).click()
  await page.getByRole('button', { name: '编辑' }).click()
  await expect(page.getByLabel('标题')).toHaveValue('一年，十六斤')
  await page.getByLabel('标题').fill('一年，十八斤')
  await page.getByRole('button', { name: '发布' }).click()
  await expect(page.getByRole('heading', { name: '一年，十八斤' })).toBeVisible()
  await page.getByRole('button', { name: '投Ta 1票' }).click()
  await expect(page.getByText('投票成功')).toBeVisible()
  await page.goBack()
  await expect(own).toContainText('热度值 1')

  const other = page.locator('.entry-card').first()
  await other.getByRole('button', { name: '投Ta 1票' }).click()
  await expect(page.getByText('是否取消用户小满的投票，为当前用户投票？')).toBeVisible()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(other.getByRole('button', { name: '投Ta 1票' })).toHaveAttribute('aria-pressed', 'true')
  // The vote has moved and was not doubled: the own entry went from 0 to 1 and is back at 0 now
  // that the other button is pressed.
  await expect(own).toContainText('热度值 0')

  // The list behind an entry's page learns that the vote has moved there, and takes it back without a question.
  await app.open('/service/dynamicCircle/list')
  await page.getByRole('button', { name: '一年，十八斤' }).click()
  await page.getByRole('button', { name: '投Ta 1票' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('投票成功')).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: '点赞' }).first().click()
  await expect(page.getByText('已取消投票')).toBeVisible()
})

test('a vote whose answer got lost is known to the next one', async ({ app, page }) => {
  await app.as('小满')
  await app.open('/subPackages/zuveroz-activity/index')
  const votes = page.getByRole('button', { name: '投Ta 1票' })
  await app.loseAnswer('**/add/like')
  await votes.nth(0).click()
  await expect(page.getByText('网络开小差了')).toBeVisible()
  // The app was told of a network failure, yet the server may have counted the vote. The question
  // instead of a plain success shows that the app has found out.
  await votes.nth(1).click()
  await expect(page.getByText(/是否取消用户.+的投票，为当前用户投票？/)).toBeVisible()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(votes.nth(1)).toHaveAttribute('aria-pressed', 'true')
})

test('a vote given on another phone can be moved from here', async ({ app, page }) => {
  await app.as('小满')
  await app.open('/subPackages/zuveroz-activity/index')
  const votes = page.getByRole('button', { name: '投Ta 1票' })
  // The list has to be loaded before the vote is given elsewhere, otherwise the page would know of
  // it from the start.
  await expect(votes.first()).toBeVisible()
  await page.request.post(`${app.server.address}/api/rir/activity/add/like`, {
    headers: { Authorization: 'phone' },
    data: { activity_new_rir_ranking_id: 5 },
  })
  // The first tap is refused, because the page still takes the vote for unused. After that it
  // knows the holder, and the second tap brings the question with the name.
  await votes.first().click()
  await expect(page.getByText('您已经投过票了')).toBeVisible()
  await votes.first().click()
  await expect(page.getByText('是否取消用户林小鹿的投票，为当前用户投票？')).toBeVisible()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(votes.first()).toHaveAttribute('aria-pressed', 'true')
})

test('who has paid for much is shown the photo vote', async ({ app, page }) => {
  await page.setViewportSize({ width: 1300, height: 950 })
  await app.as('小满')
  // The order is made directly at the server, and its order_id opens the pay page without a walk
  // through the shop.
  const { data } = await (
    await page.request.post(`${app.server.address}/api/shop/orders`, {
      headers: { Authorization: 'phone' },
      data: { goods_id: 98, num: 1, user_address_id: 1 },
    })
  ).json()
  await app.open('/order/pay/pay', { order_id: data.order_id })
  await page.getByRole('radio', { name: '微信支付' }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  await page.getByRole('button', { name: '付款成功' }).first().click()
  await page.getByRole('button', { name: '查看活动' }).click()
  await expect(page.getByRole('button', { name: '我要参加' })).toBeVisible()
})
