/*
 * Drives the forms by which a user binds or changes a phone, sets a payment password, completes a
 * profile, names an inviter and gives a legal name. Each test signs in with app.as, opens a route
 * with app.open, fills the form by its labels and checks the text, the address or a stored value
 * that follows. Verification codes go through typeCode, which requests one and fills in what
 * app.lastCode returns, so the page must already have the phone number by then.
 */
import { expect, test, type App } from './app'

/**
 * The search stays inside #app, and the exact name keeps 获取 apart from 获取验证码, which the first test
 * needs.
 */
const button = ({ page }: App, name: string) => page.locator('#app').getByRole('button', { name, exact: true })

async function typeCode(app: App) {
  await button(app, '获取验证码').click()
  // The button turns into a countdown such as "59s" once a code is requested. Without this wait,
  // app.lastCode could be read too early and return an earlier code or none.
  await expect(app.page.getByRole('button', { name: /^\d+s$/ })).toBeVisible()
  await app.page.getByLabel('验证码', { exact: true }).fill(await app.lastCode())
}

test('a new phone takes the place of the old one once both are proven', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  // The query hands over the old phone, which the page shows with its four middle digits hidden.
  await app.open('/service/modify/modify1', { phone: '13800138000' })
  await expect(page.getByText('138****8000')).toBeVisible()
  await typeCode(app)
  await button(app, '下一步').click()
  await page.getByLabel('手机号码').fill('13900139000')
  // The first step's countdown has ended with it.
  await button(app, '获取验证码').click()
  // The click serves as an expectation too: it waits for the refusal and fails the test if that
  // doesn't come.
  await page.getByText('该手机号已被其他账号使用').click()
  await page.getByLabel('手机号码').fill('13100001111')
  // After the refusal the button reads 获取, so typeCode, which looks for 获取验证码, doesn't fit here
  // and its steps are written out.
  await button(app, '获取').click()
  await expect(page.getByRole('button', { name: /^\d+s$/ })).toBeVisible()
  await page.getByLabel('验证码', { exact: true }).fill(await app.lastCode())
  // The change takes effect on the server although the page hears nothing, as the number shown
  // after the reload proves.
  await app.loseAnswer('**/api/user/phones')
  await button(app, '修改手机').click()
  await expect(page.getByText('网络开小差了，请再试一次')).toBeVisible()
  // After a reload the page still comes with the old phone.
  await page.reload()
  // This is the number sent just before, so it can't come from the query, which still holds
  // 13800138000.
  await expect(page.getByText('131****1111')).toBeVisible()
  await typeCode(app)
  await button(app, '下一步').click()
  await page.getByLabel('手机号码').fill('13100002222')
  await typeCode(app)
  await button(app, '修改手机').click()
  await expect(page).toHaveURL(/pages\/index\/index$/)
  expect(await app.stored('phone')).toBe('13100002222')
})

test('whoever binds a phone hears of his coupon, here and on the page that sent him', async ({ app }) => {
  const { page } = app
  const coupon_name = '9折&包邮券'
  // The request reaches the server, so the phone is really bound. Just the body of the answer is
  // replaced, to bring in a coupon.
  await page.route('**/api/user/phones', async route => {
    const answer = await route.fetch()
    await route.fulfill({ response: answer, json: { error_msg: 'ok', data: { coupon_name } } })
  })
  await app.as('微信用户')
  // The return address has a query of its own, so the coupon must be joined to it with & and not
  // with a second question mark.
  await app.open('/service/modify/modify', { callbackUrl: '/login/forget_pwd?from=1' })
  await page.getByLabel('手机号码').fill('13100001111')
  await button(app, '绑定手机').click()
  // The first tap on 绑定手机 had no code. The same words may stand on the page more than once, and a
  // click on several matches would throw, hence last().
  await page.getByText('请输入验证码').last().click()
  await typeCode(app)
  await button(app, '绑定手机').click()
  await expect(page.getByText(`恭喜你获得${coupon_name}`)).toBeVisible()
  await button(app, '已知晓').click()
  await expect(page).toHaveURL(/forget_pwd$/)
  // The address bar ends in forget_pwd without a query, so what was passed on is read from the
  // stack kept in the history state.
  const stack = await page.evaluate(() => history.state.stack)
  // The & inside the coupon's name has to arrive as %26. Left as it is, it would cut the name off
  // after 9折.
  expect(stack.at(-1).address).toBe(`/login/forget_pwd?from=1&coupon_name=${encodeURIComponent(coupon_name)}`)
})

test('six digits pay from now on, and five are none', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/service/modify/modify3', { phone: '13900139000' })
  await expect(page.getByRole('heading', { name: '设置支付密码' })).toBeVisible()
  await typeCode(app)
  const digits = page.getByLabel('支付密码', { exact: true })
  // The field is tapped first to bring up the keys, then the string is pressed one character at a
  // time.
  const press = async (keys: string) => {
    await digits.click()
    for (const key of keys) await button(app, key).click()
  }
  await press('13579')
  // The five digits must be gone after this. If they stayed, the six pressed later would not leave
  // exactly 135790 in the field.
  await button(app, '取消').click()
  await button(app, '确认').click()
  await page.getByText('请输入支付密码！').click()
  await press('135790')
  await expect(digits).toHaveValue('135790')
  // The wait begins before the tap, because a request that has already left would not be noticed.
  const saved = page.waitForRequest('**/api/user/pay/passwords')
  await button(app, '确认').click()
  // The password must not travel as it was typed.
  expect((await saved).postData()).not.toContain('135790')
  await expect(page).toHaveURL(/pages\/index\/index$/)
})

test('a profile is completed with what the messaging platform tells, if the user lets it', async ({ app }) => {
  const { page } = app
  await app.as('微信用户')
  await app.open('/login/complete_info', { scene: 'M10010' })
  await expect(page.getByLabel('邀请码')).toHaveValue('M10010')
  await page.getByLabel('手机号码').fill('13100001111')
  await typeCode(app)
  await page.getByRole('checkbox', { name: '我已阅读并同意协议' }).click()
  // The same word can stand in several layers at once, so the search covers the whole page and
  // takes the last match.
  const answer = (name: string) => page.getByRole('button', { name, exact: true }).last().click()
  await button(app, '提交').click()
  // A refusal keeps the form as it was: the next submit needs no new code and no second tick.
  await answer('取消')
  await button(app, '提交').click()
  await answer('允许')
  // Both questions are answered with 允许. Waiting for the second one keeps the next tap from
  // landing on the first again.
  await expect(page.getByText('申请使用你的微信登录')).toBeVisible()
  await answer('允许')
  await expect(page).toHaveURL(/pages\/index\/index$/)
  await app.readNotice()
  await button(app, '我的').click()
  // This name is typed nowhere in the test, so it has come from the messaging platform.
  await expect(page.locator('#app').getByText('舟舟')).toBeVisible()
  expect(await app.stored('phone')).toBe('13100001111')
})

test('an inviter is shown before he counts', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/attestation/index')
  const code = page.getByLabel('邀请码')
  await code.fill('M1')
  await code.press('Enter')
  await expect(page.getByText('当前邀请码不存在，请重新输入')).toBeVisible()
  await code.fill('M10010')
  // The first submit of a code looks up its owner and shows him without finishing the attestation.
  await button(app, '提交认证').click()
  await expect(page.getByText('林教练')).toBeVisible()
  // Enter doesn't confirm the owner either, since the page stays open and takes another code
  // below.
  await code.press('Enter')
  await expect(page.getByText('137****7000')).toBeVisible()
  // Another code has another owner, who is shown first as well.
  await code.fill('M10020')
  await button(app, '提交认证').click()
  await expect(page.getByText('周代理')).toBeVisible()
  // The second submit of the same code is the one that counts.
  await button(app, '提交认证').click()
  await expect(page.getByText('认证成功')).toBeVisible()
  await expect(page).toHaveURL(/pages\/index\/index$/)
})

test('a legal name is given once, with the district where somebody lives', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  const fill = async (name: string) => {
    await app.open('/service/realname')
    await page.getByLabel('姓名').fill(name)
    // The birth date in this number has month 13. The number filled in afterwards differs in that
    // one digit, 03 for 13, and is accepted.
    await page.getByLabel('身份证').fill('33010619921315002x')
    await page.getByRole('button', { name: /常驻省市/ }).click()
    for (const region of ['浙江省', '杭州市', '西湖区']) await button(app, region).click()
    await button(app, '提交').click()
    await page.getByText('身份证无效').click()
    await page.getByLabel('身份证').fill('33010619920315002x')
    // The district chosen before the refusal is still there, so correcting the number is enough.
    await expect(page.getByText('浙江省 杭州市 西湖区')).toBeVisible()
    await button(app, '提交').click()
  }
  await fill('林小满')
  await expect(page).toHaveURL(/pages\/index\/index$/)
  // The form can be filled in again with another name, and the refusal comes with the submit.
  await fill('林大满')
  await expect(page.getByRole('alertdialog', { name: '温馨提示' })).toContainText('认证后无法修改')
})

test('the name that orders are declared under comes back to be changed', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/attestation/realname')
  await page.getByLabel('姓名').fill('林小满')
  // Five characters pass here, unlike in the form above, which refuses a number with an impossible
  // date.
  await page.getByLabel('身份证号').fill('A1234')
  await button(app, '立即认证').click()
  await expect(page).toHaveURL(/pages\/index\/index$/)
  await app.open('/attestation/realname')
  await expect(page.getByLabel('身份证号')).toHaveValue('A1234')
})
