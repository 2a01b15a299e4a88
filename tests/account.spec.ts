import { expect, test, type App } from './app'

const tick = (app: App) => app.page.getByRole('checkbox', { name: '我已阅读并同意协议' }).click()

async function logIn(app: App, phone: string, password: string) {
  await app.page.getByLabel('手机号码').fill(phone)
  await app.page.getByLabel('密码', { exact: true }).fill(password)
  await tick(app)
  await app.page.getByRole('button', { name: '登录', exact: true }).click()
}

/** On the registration page, up to the tap that sends it. */
async function fillRegistration(app: App) {
  const form = app.page.getByRole('region', { name: '账号注册' })
  await form.getByLabel('名称').fill('小雨')
  await form.getByLabel('手机号码').fill('13100001111')
  await form.getByRole('button', { name: '获取验证码' }).click()
  await expect(form.getByRole('button', { name: /^\d+s$/ })).toBeVisible()
  await form.getByLabel('验证码', { exact: true }).fill(await app.lastCode())
  await form.getByLabel('登录密码').fill('abc123')
  await form.getByRole('button', { name: '立即注册' }).click()
  await form.getByRole('button', { name: '同意', exact: true }).click()
  return form.getByRole('button', { name: '立即注册' })
}

test('somebody registers, lands in the shop, logs out and comes back with his password', async ({ app }) => {
  const { page } = app
  // Earlier he has looked at something that a coach had shared.
  await app.open('/shop/goods', { id: '5', iv_code: '10010', share_from_link: '商品详情' })
  await expect.poll(() => app.stored('iv_code')).toBe('10010')
  await app.open('/pages/login/register')
  await fillRegistration(app)
  // The answer gets lost. He taps again.
  await app.loseAnswer('**/api/register/phones')
  const sent = page.waitForRequest('**/api/register/phones')
  await page.getByRole('button', { name: '立即注册' }).click()
  expect((await sent).postDataJSON()).toMatchObject({ share_from: '10010', share_from_link: '商品详情' })
  await expect(page.getByText('网络开小差了')).toBeVisible()
  await page.getByRole('button', { name: '立即注册' }).click()
  await expect(page.getByRole('button', { name: '商城' })).toHaveAttribute('aria-current', 'page')

  await app.readNotice()
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await page.getByRole('button', { name: /^小雨/ }).click()
  await page.getByRole('button', { name: '退出登录' }).click()
  await logIn(app, '13100001111', 'abc123')
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
  expect(JSON.parse(await app.stored('userInfo')).username).toBe('小雨')
})

test('a code logs somebody in, and can be asked for once a minute, whatever he tries meanwhile', async ({ app }) => {
  const { page } = app
  await app.open('/pages/login/login')
  await page.getByRole('button', { name: '验证码登录' }).click()
  await page.getByRole('button', { name: '获取验证码' }).click()
  await page.getByText('请输入手机号码').click()
  await page.getByLabel('手机号码').fill('13800138000')
  await page.getByRole('button', { name: '获取验证码' }).click()
  const countdown = page.getByRole('button', { name: /^\d+s$/ })
  await expect(countdown).toBeVisible()
  await page.getByRole('button', { name: '密码登录' }).click()
  await page.getByRole('button', { name: '验证码登录' }).click()
  await expect(countdown).toBeVisible()
  await page.getByLabel('验证码', { exact: true }).fill(await app.lastCode())
  await tick(app)
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
})

for (const trouble of ['full', 'forbidden']) {
  test(`a phone whose store is ${trouble} lets somebody in for as long as the app runs`, async ({ app, page }) => {
    await page.addInitScript(trouble => {
      const refuse = () => {
        throw new DOMException(trouble)
      }
      if (trouble === 'full') Storage.prototype.setItem = refuse
      else Object.defineProperty(window, 'localStorage', { get: refuse })
    }, trouble)
    await app.open('/health/improve-info')
    await logIn(app, '13800138000', 'molvi123')
    await expect(page.getByRole('slider', { name: '你的身高' })).toHaveValue('165')
  })
}

test('a link to a page for users leads through the login and back to it, with its query', async ({ app }) => {
  await app.open('/health/improve-info', { type: '2' })
  await logIn(app, '13800138000', 'molvi123')
  await expect(app.page.getByRole('slider', { name: '你的身高' })).toHaveValue('165')
  // Nobody fills in a form within the 200 ms in which a second jump counts as a double tap.
  await app.page.waitForTimeout(200)
  await app.page.getByRole('button', { name: '保存' }).click()
  await expect(app.page).toHaveURL(/\/bodyFat\/occupation\/index$/)
})

for (const route of ['/subPackages/contest/sign', '/order/after_sale/exchange']) {
  test(`who declines to log in isn't led to the login page again by ${route}`, async ({ app }) => {
    const { page } = app
    await app.open(route, { id: '1', order_id: '901' })
    await page.getByRole('button', { name: '暂不登录' }).click()
    await expect(page).toHaveURL(`${app.server.address}${route}`)
    // What it asks then has been refused by now.
    await page.waitForLoadState('networkidle')
    await expect(page).toHaveURL(`${app.server.address}${route}`)
  })
}

test('somebody who logs in from a tab of the home comes back to it', async ({ app }) => {
  const { page } = app
  await app.open('/')
  const tab = (name: string) => page.getByRole('button', { name, exact: true })
  await tab('健康').click()
  await page.getByRole('button', { name: '立即上秤' }).click()
  await logIn(app, '13800138000', 'molvi123')
  await expect(tab('健康')).toHaveAttribute('aria-current', 'page')
  await expect(page.getByText('121.00')).toBeVisible()
})

for (const callback of ['https://elsewhere.example/', '/app-update?obj={}']) {
  test(`a login does not lead to ${callback}`, async ({ app }) => {
    await app.open('/pages/login/login', { callback })
    await logIn(app, '13800138000', 'molvi123')
    await expect(app.page).toHaveURL(/localhost:\d+\/pages\/index\/index$/)
  })
}

test('a link brings no update of its own, whatever page it opens first', async ({ app }) => {
  const { page } = app
  const update = '/app-update?obj={}'
  await app.as('小满')
  await app.open('/bodyFat/occupation/index', { callback: update })
  await page.getByRole('button', { name: '下一步' }).click()
  await expect(page).toHaveURL(/localhost:\d+\/pages\/index\/index$/)
  await app.open('/order/pay/pay', { order_id: '901', callbackUrl: update })
  await page.getByRole('button', { name: '确认支付' }).click()
  for (const digit of '123456') await page.getByRole('button', { name: digit, exact: true }).click()
  await expect(page).toHaveURL(/order\/list$/)
})

test('who logs in again goes on where he was, and somebody else finds nothing of his', async ({ app }) => {
  const { page } = app
  const revoke = async () =>
    page.request.post(`${app.server.address}/simulator/revoke`, { data: { token: await app.stored('Authorization1') } })
  const height = page.getByRole('slider', { name: '你的身高' })
  const save = page.getByRole('button', { name: '保存' })
  await app.as('小满')
  await app.open('/')
  await app.readNotice()
  await page.getByRole('button', { name: '健康', exact: true }).click()
  await expect(page.getByText('121.00')).toBeVisible()
  await page.getByRole('button', { name: '上秤信息' }).click()
  await expect(height).toHaveValue('165')
  await height.press('ArrowRight')
  await revoke()
  await save.click()
  await logIn(app, '13800138000', 'molvi123')
  await expect(height).toHaveValue('166')
  await expect(page.getByLabel('手机号码')).toHaveCount(0)

  await revoke()
  await save.click()
  await logIn(app, '13900139000', 'molvi123')
  await app.readNotice()
  await page.getByRole('button', { name: '健康', exact: true }).click()
  await expect(page.getByText('121.00')).toBeHidden()
  await expect(height).toHaveCount(0)

  // Her pages are known as hers also after the browser has loaded them anew.
  await page.getByRole('button', { name: '上秤信息' }).click()
  await expect(height).toBeVisible()
  await revoke()
  await page.reload()
  await logIn(app, '13800138000', 'molvi123')
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
  await expect(height).toHaveCount(0)
})

for (const next of ['logs in and goes back before the answer', 'registers without getting an answer']) {
  test(`a name typed before the login ended isn't given to whoever ${next}`, async ({ app }) => {
    const { page } = app
    await app.as('小满')
    await app.open('/service/info')
    await page.getByLabel('昵称').fill('小满同学')
    await app.endLogin()
    await app.leaveAndReturn()
    await expect(page).toHaveURL(/login\/login$/)
    const logsIn = next.startsWith('logs in')
    if (logsIn) {
      const isBack = page.waitForURL(/service\/info$/)
      await page.route('**/api/logins', async route => {
        const response = await route.fetch()
        await isBack
        await route.fulfill({ response })
      })
      const asked = page.waitForRequest('**/api/logins')
      await app.logInAgain('13900139000')
      await asked
      await page.goBack()
    } else {
      await page.getByRole('button', { name: '立即注册' }).click()
      const send = await fillRegistration(app)
      await app.loseAnswer('**/api/register/phones')
      await send.click()
    }
    await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
    await expect.poll(async () => JSON.parse(await app.stored('userInfo')).username).toBe(logsIn ? '阿新' : '小雨')
  })
}

test('what was typed stays when no answer comes, and a login shows that it runs', async ({ app }) => {
  const { page } = app
  await app.open('/pages/login/login')
  let fail = () => {}
  const failed = new Promise<void>(resolve => (fail = resolve))
  await page.route('**/api/logins', route => failed.then(() => route.abort()))
  await logIn(app, '13800138000', 'molvi123')
  const button = page.getByRole('button', { name: '登录', exact: true })
  await expect(button).toHaveAttribute('aria-busy', 'true')
  fail()
  await expect(button).toBeEnabled()
  await expect(page.getByLabel('密码', { exact: true })).toHaveValue('molvi123')

  await page.getByRole('button', { name: '立即注册' }).click()
  await page.getByLabel('名称').fill('小雨')
  await page.route('**/api/status', route => route.abort())
  await app.leaveAndReturn()
  await expect(page.getByText('网络开小差了')).toBeVisible()
  await expect(page.getByLabel('名称')).toHaveValue('小雨')
})

test('a login whose answer got lost leads on all the same, and the phone knows who it is', async ({ app }) => {
  const { page } = app
  await app.open('/pages/login/login', { callback: '/health/improve-info' })
  await app.loseAnswer('**/api/logins')
  await logIn(app, '13800138000', 'molvi123')
  await expect(page.getByRole('slider', { name: '你的身高' })).toHaveValue('165')
  await expect.poll(async () => JSON.parse((await app.stored('userInfo')) || '{}').username).toBe('小满')
})

test('who goes back from a registration whose answer got lost is led on by the login page', async ({ app }) => {
  const { page } = app
  await app.open('/pages/login/login')
  await page.getByRole('button', { name: '立即注册' }).click()
  const send = await fillRegistration(app)
  await app.loseAnswer('**/api/register/phones')
  await send.click()
  await expect.poll(() => app.stored('user_id')).toBeTruthy()
  await page.goBack()
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
})

test('an invitation still counts after the log-out that it asks for', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/')
  await expect.poll(() => app.stored('phone')).toBe('13800138000')
  await app.open('/pages/login/register', { scene: 'iv_code=10020' })
  await page.getByRole('button', { name: '退出登录' }).click()
  await expect(page.getByLabel('名称')).toBeVisible()
  expect([await app.stored('iv_code'), await app.stored('phone')]).toEqual(['10020', ''])
})

test('after three wrong passwords a captcha is asked for', async ({ app }) => {
  const { page } = app
  await app.open('/pages/login/login')
  await tick(app)
  await page.getByLabel('手机号码').fill('13800138000')
  for (let tries = 0; tries < 3; tries++) {
    await page.getByLabel('密码', { exact: true }).fill('wrong')
    await page.getByRole('button', { name: '登录', exact: true }).click()
    const refusal = page.getByText('手机号或密码错误')
    await refusal.click()
    await expect(refusal).toBeHidden()
  }
  await page.getByLabel('密码', { exact: true }).fill('molvi123')
  await page.getByRole('button', { name: '登录', exact: true }).click()
  const picture = page.getByRole('img', { name: '验证码图片' })
  await expect(picture).toBeVisible()
  await expect(page.getByLabel('密码', { exact: true })).toHaveValue('molvi123')
})

test('a forgotten password is reset, and the old one no longer serves', async ({ app }) => {
  const { page } = app
  await app.open('/pages/login/login')
  await page.getByRole('button', { name: '忘记密码？' }).click()
  await expect(page.getByRole('heading', { name: '忘记密码' })).toBeVisible()
  await page.getByLabel('手机号码').last().fill('13800138000')
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect(page.getByRole('button', { name: /^\d+s$/ })).toBeVisible()
  await page.getByRole('textbox', { name: '验证码', exact: true }).fill(await app.lastCode())
  let sent = 0
  page.on('request', call => void (call.url().endsWith('/forget/passwords') && sent++))
  await page.getByRole('button', { name: '下一步' }).dblclick()
  await expect(page.getByText('138****8000')).toBeVisible()
  expect(sent).toBe(1)
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByText('请输入新密码').click()
  await page.getByLabel('新密码').fill('fresh123')
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByText('密码修改成功').click()
  await logIn(app, '13800138000', 'molvi123')
  await page.getByText('手机号或密码错误').click()
  await page.getByLabel('密码', { exact: true }).fill('fresh123')
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
})

test('a web page opens apart from the app, and a script address not at all', async ({ app }) => {
  const { page, server } = app
  await app.open('/pages/webview/webview', { url: `${server.address}/icon.svg` })
  await expect(page.locator('iframe')).toHaveAttribute('src', /icon\.svg\?auth_status=-?\d$/)
  await expect(page.locator('iframe')).not.toHaveAttribute('sandbox', /same-origin/)
  expect(await app.stored('webviewUrl')).toBe('http://localhost')
  await page.evaluate(() => history.replaceState(null, '', '/'))
  await app.open('/pages/webview/webview', { url: 'javascript:alert(1)' })
  await expect(page.getByText('这个网址打不开')).toBeVisible()
})

test("a text's pictures fit, its links open inside the app, and nothing in it runs or covers the page", async ({
  app,
}) => {
  const { page } = app
  const value = `
    <script>document.title = 'ran'</script><img src="x" onerror="document.title = 'ran'">
    <p style="position: fixed; inset: 0; z-index: 9; color: #ff0000; font-size: 900px; line-height: 0">红色</p>
    <img src="${app.server.address}/icon.svg" alt="宽图" width="2000">
    <a href="javascript:document.title = 'ran'">坏链接</a><a href="https://health.example.com/a?b=1&c=2">好链接</a>`
  await page.route('**/api/privacys', route => route.fulfill({ json: { error_msg: 'ok', data: { value } } }))
  await app.open('/login/privacy')

  const red = page.getByText('红色')
  await expect(red).toHaveCSS('color', 'rgb(255, 0, 0)')
  await expect(red).toHaveCSS('position', 'static')
  const text = await page.locator('.rich-text').boundingBox()
  const picture = await page.getByRole('img', { name: '宽图' }).boundingBox()
  expect(picture!.width).toBeLessThanOrEqual(text!.width)
  await page.getByText('坏链接').click()
  await expect(page).toHaveURL(/privacy$/)
  await page.getByRole('link', { name: '好链接' }).click()
  await expect(page.locator('iframe')).toHaveAttribute(
    'src',
    /^https:\/\/health\.example\.com\/a\?b=1&c=2&auth_status=/,
  )
  await expect(page.getByText('由 health.example.com 提供')).toBeVisible()
  await expect(page).not.toHaveTitle('ran')
})
