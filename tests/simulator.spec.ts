/*
 * Tests the simulated world around the phone: payments, shared cards, push messages, the network
 * switch and the page search. Something that leaves the app appears in the panel, is answered
 * there, and the tests check what comes back to the app or what a receiver would open. Most run in
 * a wide window with the panel beside the phone; the last two cover narrower widths, where it
 * turns into a drawer or the app keeps a fixed column.
 */
import { expect, test } from './app'

test.describe('beside the phone', () => {
  test.use({ viewport: { width: 1366, height: 768 } })

  test('what leaves the phone is seen, answered, and opens as its receiver gets it', async ({ app }) => {
    const { page } = app
    const panel = page.getByRole('complementary', { name: '手机外面的世界' })
    await app.open('/gallery/Outside')

    await page.getByRole('button', { name: '微信支付' }).click()
    const payment = panel.getByRole('region', { name: '付款' })
    await expect(payment).toContainText('订单 20261222001')
    await expect(payment).toContainText('¥39.90')
    // Cancelling in the panel must reach the app as the failure that the payment call reports, not
    // as silence.
    await payment.getByRole('button', { name: '取消' }).click()
    await expect(page.getByText('微信支付：requestPayment:fail cancel')).toBeVisible()

    await page.getByRole('button', { name: '分享卡片' }).click()
    await page.getByRole('dialog', { name: '发送给朋友' }).getByRole('button', { name: '发送' }).click()
    await expect(page.getByText('卡片：已分享')).toBeVisible()
    // Opens the card as its receiver would, so the page is built from the shared path and query
    // alone.
    await panel.getByRole('link', { name: '打开' }).click()
    await expect(page.getByRole('heading', { name: '第 1 页' })).toBeVisible()
    // The sender and the scene must survive the trip through the link. One visit is expected,
    // while further fields in it are allowed.
    expect(await app.visits()).toMatchObject([{ share_from: '10086', scene_id: '3' }])
  })

  test('a page shared from the messaging platform’s menu names who shared it', async ({ app }) => {
    const { page } = app
    await app.as('林教练')
    const share = page.getByRole('button', { name: '转发当前页面' })
    await app.open('/pages/micropage/micropage', { id: '7' })
    await expect(page.getByText('暂无已上架模板')).toBeVisible()
    // Asked only after the page has shown its text; on a page still loading, the button would be
    // absent in any case.
    await expect(share).toHaveCount(0)
    await app.open('/pages/micropage/micropage', { id: '13' })
    await share.click()
    await page.getByRole('dialog', { name: '发送给朋友' }).getByRole('button', { name: '发送' }).click()
    await page.getByRole('link', { name: '打开' }).click()
    // The receiver's app stores the sharer's code after opening the link, hence the poll.
    await expect.poll(() => app.stored('iv_code')).toBe('10010')
  })

  test('a push reaches an app that is not in front, and a tap opens its page', async ({ app }) => {
    const { page } = app
    await app.open('/gallery/Phone')
    // The app has to leave the front first; the push then shows as unread on the home screen and
    // waits for a tap.
    await page.getByRole('button', { name: '回到桌面' }).click()
    await page.getByLabel('推送打开的页面').fill('/login/privacy')
    await page.getByRole('button', { name: '发送推送' }).click()
    await expect(page.getByLabel('1 条未读')).toBeVisible()
    await page.getByRole('button', { name: /该上秤了/ }).click()
    await expect(page.getByRole('article')).toContainText('隐私')
  })

  test('an app that starts without network goes on by itself when it is back', async ({ app }) => {
    const { page } = app
    await app.open('/')
    await page.getByText('断网').click()
    // The restart happens without network, so the app can't rely on anything it had already
    // fetched.
    await page.reload()
    await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
    await expect(page.getByRole('button', { name: '重试' })).toBeVisible()
    // Nobody presses the retry button: the return of the network alone must bring up the main
    // navigation.
    await page.getByText('正常', { exact: true }).click()
    await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
  })

  test('a page is found by its path and opened with a query, by keyboard alone', async ({ app }) => {
    const { page } = app
    await app.open('/gallery/Outside')
    const search = page.getByRole('combobox', { name: '打开任意页面' })
    await search.fill('gallery/l')
    await search.press('ArrowDown')
    await search.press('Enter')
    await expect(page.getByRole('heading', { name: '一千行' })).toBeVisible()
    // The path is written in lower case here, though elsewhere it is /gallery/Phone, and the query
    // has to reach the page as its step.
    await search.fill('/gallery/phone?step=5')
    await search.press('Enter')
    await expect(page.getByRole('heading', { name: '第 5 页' })).toBeVisible()
  })
})

test('on a phone the panel is a drawer, and a code is typed with one tap', async ({ app }) => {
  const { page } = app
  await app.open('/pages/login/login')
  await page.getByRole('button', { name: '手机外面的世界' }).click()
  const drawer = page.getByRole('dialog', { name: '手机外面的世界' })
  await drawer.getByText('iOS').click()
  // The app learns of the other phone with a new start.
  await page.getByRole('button', { name: '手机外面的世界' }).click()
  // Changing the phone restarts the app and closes the drawer, so it is opened again to see that
  // the choice was kept.
  await expect(drawer.getByRole('radio', { name: 'iOS' })).toBeChecked()
  await page.keyboard.press('Escape')
  await expect(drawer).toBeHidden()

  await page.getByRole('button', { name: '验证码登录' }).click()
  await page.getByLabel('手机号码').fill('13800138000')
  await page.getByRole('button', { name: '获取验证码' }).click()
  // Tapping the message fills in the code, which is then compared with the last one sent out.
  await page.getByRole('button', { name: /点这里填入/ }).click()
  await expect(page.getByLabel('验证码', { exact: true })).toHaveValue(await app.lastCode())
})

test('between phone and desk the app keeps a phone’s width', async ({ app }) => {
  const { page } = app
  await page.setViewportSize({ width: 768, height: 900 })
  await app.open('/login/privacy')
  await expect(page.getByRole('article')).toContainText('隐私')
  // The column is 480 wide and centred: (768 - 480) / 2 = 144 on the left. It takes the full
  // height of 900.
  expect(await page.getByRole('main').boundingBox()).toEqual({ x: 144, y: 0, width: 480, height: 900 })
})
