import { expect, test } from './app'

test('the bottom bar swaps the tabs in place, and the home keeps its place', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/')
  await expect(page.getByRole('heading', { name: '商城' })).toBeVisible()
  await app.readNotice()
  await page.getByRole('button', { name: '发现' }).click()
  await page.getByRole('tab', { name: '减脂故事' }).click()
  await page.getByRole('button', { name: '健康', exact: true }).click()
  await expect(page.getByText('121.00')).toBeVisible()
  await page.getByRole('button', { name: '发现' }).click()
  await expect(page.getByRole('tab', { name: '减脂故事' })).toHaveAttribute('aria-selected', 'true')
})

test('the home’s title bar keeps its ground while another page scrolls over it', async ({ app }) => {
  const { page } = app
  await app.open('/')
  await page.getByRole('button', { name: '发现' }).click()
  const grounds = page.locator('.navigation .background')
  const scroll = (top: number) =>
    page
      .locator('.scroller')
      .last()
      .evaluate((scroller, top) => scroller.scrollTo({ top }), top)
  // A page can be scrolled once its pictures make it long enough.
  await expect(async () => {
    await scroll(300)
    await expect(grounds).toHaveCSS('opacity', '1', { timeout: 200 })
  }).toPass()
  await page.getByRole('button', { name: 'Molvi减脂' }).click()
  await expect(page.getByText('先从三件小事开始')).toBeVisible()
  await expect(async () => {
    await scroll(60)
    await expect(grounds.last()).toHaveCSS('opacity', '0.6', { timeout: 200 })
  }).toPass()
  await scroll(0)
  await expect(grounds.last()).toHaveCSS('opacity', '0')
  await page.goBack()
  await expect(grounds).toHaveCount(1)
  await expect(grounds).toHaveCSS('opacity', '1')
})

test('a phone that belongs to a shop asks for that shop’s home', async ({ app }) => {
  const { page } = app
  await page.addInitScript(() => localStorage.setItem('molvi.shop_code', '"M10030"'))
  const call = page.waitForRequest('**/api/shop/template/show/6')
  await app.open('/')
  expect((await call).headers()['x-isshop']).toBe('M10030')
})

test('another template changes the home without a change in the app', async ({ app }) => {
  const { page, server } = app
  const bare = [
    { key: 'a', moduleName: 'blanks', data: { content: { text: '今天休息' }, options: {}, style: { height: 80 } } },
  ]
  server.world.get<Record<string, string>>({ name: 'templates', seed: () => ({}) })[6] = JSON.stringify(bare)
  await app.open('/')
  await expect(page.getByText('今天休息')).toBeVisible()
  await expect(page.getByRole('navigation', { name: '主导航' })).toHaveCount(0)
})

test('a home that did not come is asked for again, and draws its own articles when fresh ones are missing', async ({
  app,
}) => {
  const { page } = app
  await page.route(
    '**/api/shop/template/show/6',
    route => route.fulfill({ status: 400, json: { error_msg: '维护中' } }),
    { times: 1 },
  )
  await page.route('**/api/query/template/index/info', route => route.abort())
  await app.open('/')
  await page.getByText('维护中').first().click()
  await page.getByRole('button', { name: '重试' }).click()
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
})
