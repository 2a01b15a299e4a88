/*
 * Drives the small shop through the phone app: first the application for a shop, then a keeper's
 * way into his own shop and out again. Failures are put in on purpose, by an aborted request and
 * by loseAnswer, ahead of the step that has to survive them. The second test follows the stored
 * shop_code, which is set once the shop's orders are open and empty after leaving for the mall.
 */
import { expect, test } from './app'

test('an application for a small shop arrives once, also when its answer got lost', async ({ app, page }) => {
  await app.as('小满')
  await app.open('/personal/customer/manage')
  await expect(page.getByRole('heading', { name: '您还没有开通小店' })).toBeVisible()
  await page.getByRole('button', { name: '去开通小店' }).click()
  await page.getByLabel('小店名称').fill('小满的店')
  await page.getByLabel('申请人（实名）').fill('满小满')
  await page.getByLabel('申请人身份证号码').fill('330106199203154210')
  await page.getByLabel('小店介绍').fill('我自己都吃过')
  const send = page.getByRole('button', { name: '确认申请' })
  // With times: 1 the route aborts the first matching request and then steps aside, so the later
  // press of the same button gets through.
  await page.route('**/api/is/bind/phone', route => route.abort(), { times: 1 })
  await send.click()
  await expect(page.getByText('网络开小差了')).toBeVisible()
  for (const side of ['身份证正面', '身份证背面']) {
    const sheet = page.getByRole('button', { name: '从相册选择' })
    // The exact name matters once a photo is in, since the delete button's name contains the
    // side's name too.
    await page.getByRole('button', { name: side, exact: true }).click()
    await app.addFile(await sheet.innerText())
    await expect(page.getByRole('button', { name: `删除${side}` })).toBeVisible()
  }
  await app.loseAnswer('**/apply/store')
  await send.click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(page.getByText('您的小店申请正在审核中')).toBeVisible()
})

test('a keeper goes from his opened shop to its orders of one state, and leaves the shop again', async ({
  app,
  page,
}) => {
  await app.as('陈店长')
  await app.open('/personal/small_shop/smallshop')
  await page.getByRole('button', { name: '立即前往' }).click()
  const front = page.locator('[style*=shop-front], [src*=shop-front]')
  await expect(front).toBeVisible()
  await page.getByRole('button', { name: '店铺订单' }).click()
  expect(await app.stored('shop_code')).toBe('M10030')

  await page.getByRole('button', { name: '选择订单状态' }).click()
  await page.getByRole('radio', { name: '待收货' }).click()
  await expect(page.getByRole('tab', { name: '待收货' })).toHaveAttribute('aria-selected', 'true')
  // This absence means something because the same text turns up below, as soon as the tab for all
  // orders is chosen.
  await expect(page.getByText('交易成功')).toHaveCount(0)
  await page.getByRole('tab', { name: '全部' }).click()
  await expect(page.getByText('交易成功').first()).toBeVisible()
  await expect(page.getByRole('tab', { name: '待结算' })).toBeVisible()

  await page.goBack()
  await page.getByRole('button', { name: '商城中心' }).click()
  await expect(page).toHaveURL(/index\/index$/)
  expect(await app.stored('shop_code')).toBe('')
  await app.readNotice()
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await expect(page.getByText('陈店长')).toBeVisible()
  await expect(front).toHaveCount(0)
})
