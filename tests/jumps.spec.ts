/*
 * Checks what a user meets when a page's script, an API answer or a document comes late, comes
 * wrong or doesn't come. The tests put a handler on a request with page.route, which holds it back
 * or aborts it, act meanwhile, and then look at which page is open. Handlers are set before the
 * tap that causes the request.
 */
import { expect, test } from './app'

test('on a slow line two taps open a page once, and one that did not come opens the next time', async ({ app }) => {
  const { page } = app
  const file = '**/assets/forget_pwd*.js'
  const forgotten = page.getByRole('button', { name: '忘记密码？' })
  const isOpen = (title: string) => expect(page.getByRole('region', { name: title })).toBeVisible()
  await app.open('/pages/login/login')
  await page.route(file, route => route.abort())
  await forgotten.click()
  await expect(page.getByText('页面没有打开')).toBeVisible()

  await page.unroute(file)
  // Holding the file for 900 ms leaves room for a second tap at about 300 ms, while the page is
  // still on its way.
  await page.route(file, async route => {
    await new Promise(resolve => setTimeout(resolve, 900))
    await route.continue()
  })
  await forgotten.click()
  // Later than a slip of the finger, sooner than the page.
  await page.waitForTimeout(300)
  await forgotten.click()
  await isOpen('忘记密码')
  // One step back must reach the login page. Had both taps counted, a second 忘记密码 would lie
  // underneath and show up here.
  await page.goBack()
  await isOpen('登录')

  // Who goes back while a page is on its way is where he wanted to be, also for what he opens from there.
  await page.route('**/assets/register*.js', async route => {
    await new Promise(resolve => setTimeout(resolve, 900))
    await route.continue()
  })
  // The wait is set up before the tap and awaited after going back, so that the checks run once
  // the late file is really there.
  const arrived = page.waitForResponse('**/assets/register*.js')
  await page.getByRole('button', { name: '立即注册' }).click()
  await page.goBack()
  await arrived
  await expect(page.getByRole('button', { name: '健康', exact: true })).toBeVisible()
  // The reload rebuilds the page from what the history holds, which must not be the registration
  // that was abandoned.
  await page.reload()
  await expect(page.getByRole('button', { name: '健康', exact: true })).toBeVisible()
})

test('a tab whose file did not come says so and comes with the next try', async ({ app }) => {
  const { page } = app
  const file = '**/assets/HealthManage*.js'
  let lose = () => {}
  // The executor runs at once, so lose already holds the resolver when the handler is set. The
  // request hangs until lose is called, which leaves time to see the loading state.
  const lost = new Promise<void>(resolve => (lose = resolve))
  await page.route(file, route => lost.then(() => route.abort()))
  await app.open('/')
  await page.getByRole('button', { name: '健康', exact: true }).click()
  await expect(page.getByRole('status', { name: '加载中' })).toBeVisible()
  lose()
  const again = page.getByRole('button', { name: '重试' })
  await expect(again).toBeVisible()
  // The handler would go on aborting, since its promise stays resolved, so it has to go before the
  // retry.
  await page.unroute(file)
  await again.click()
  await expect(page.getByRole('heading', { name: '体脂管理' })).toBeVisible()
})

test('a document that came long after the tap opens with another', async ({ app }) => {
  const { page } = app
  await page.route('**/report.txt', route =>
    route.fulfill({ contentType: 'text/plain; charset=utf-8', body: '体检报告' }),
  )
  await app.open('/preview-doc/preview-doc', { url: `${app.server.address}/report.txt` })
  // The new page may open right after the tap, so the wait for it has to start first.
  const viewer = page.context().waitForEvent('page')
  await page.getByRole('button', { name: '打开文档' }).click()
  await expect((await viewer).locator('body')).toContainText('体检报告')

  // The address ends in .pdf but the answer is declared as an Android package, so the ending alone
  // must not decide.
  await page.route('**/report.pdf', route =>
    route.fulfill({ contentType: 'application/vnd.android.package-archive', body: 'PK' }),
  )
  await app.open('/preview-doc/preview-doc', { url: `${app.server.address}/report.pdf` })
  await expect(page.getByText('这个文件不是文档，不能打开')).toBeVisible()
})

test('on the health page a tap waits until the login is known, and values that failed come with the next look', async ({
  app,
}) => {
  const { page } = app
  await app.as('小满')
  // The login status is held for 900 ms, so the tap below comes before it is known and still has
  // to lead to the data page.
  await page.route('**/api/status', async route => {
    await new Promise(resolve => setTimeout(resolve, 900))
    await route.continue()
  })
  // Just the first request fails. The values seen after coming back stem from a second one.
  await page.route('**/scale/top/information', route => route.abort(), { times: 1 })
  await app.open('/pages/health-manage/health-manage')
  await page.getByRole('button', { name: /^减脂数据/ }).click()
  await expect(page).toHaveURL(/health-data$/)
  await page.goBack()
  await expect(page.getByText('121.00')).toBeVisible()
})
