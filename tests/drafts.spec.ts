/*
 * Checks that unfinished work outlives a reload, which plays the part of a restart. The tests fill
 * a form, quiz or examination halfway, reload, and look for the same entries, question, paper or
 * countdown. Some also look at what must not happen: a claim sent twice, a second paper drawn, or
 * a password left in local storage. Requests are watched or altered through routes and listeners,
 * which stay in force across the reload.
 */
import { expect, test, type App } from './app'

/**
 * Exact names matter here, since a short label such as 确定 would otherwise also match longer button
 * names that contain it.
 */
const button = ({ page }: App, name: string) => page.getByRole('button', { name, exact: true })

test('an after-sale claim keeps its goods and photos, and isn’t handed in twice', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/list', { status: '2' })
  await page
    .locator('.order-card')
    .filter({ hasText: '分格饭盒' })
    .first()
    .getByRole('button', { name: '申请售后' })
    .click()
  await page.getByRole('button', { name: /^退货/ }).click()
  await page.getByLabel('具体原因').fill('盖子裂了')
  await app.addFile('添加图片')
  await expect(button(app, '查看第1张图片')).toBeVisible()
  await page.getByRole('button', { name: /^批量/ }).click()
  await page.getByRole('checkbox', { name: '分格饭盒' }).click()
  await button(app, '确定').click()
  await expect(page.getByText('申请数量')).toBeVisible()
  await page.reload()
  await expect(page.getByText('申请数量')).toBeVisible()
  await expect(button(app, '查看第1张图片')).toBeVisible()
  await page.goBack()
  // Going back leaves the form without discarding it; the page before it then offers to continue.
  await button(app, '继续填写').click()

  const claims: unknown[] = []
  // The claim is fetched from the server but the route is never fulfilled, so the server has it
  // while the page goes on waiting for an answer.
  await page.route('**/api/shop/order/refund', async call => {
    claims.push(await call.fetch())
  })
  await button(app, '提交').click()
  await expect.poll(() => claims.length).toBe(1)
  await page.reload()
  await button(app, '提交').click()
  await expect(page.getByText('退货申请提交成功')).toBeVisible()
  // The route still counts after the reload. One entry together with the success message means
  // that the second tap found the earlier claim instead of posting another.
  expect(claims).toHaveLength(1)
})

test('a quiz whose questions have changed meanwhile goes on with the first that lacks an answer', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/bodyFat/evaluation/evaluation', { questionnaire_id: '1' })
  // The first three questions are rulers, which can be passed without touching them; the fourth is
  // a choice and gets an answer.
  for (let ruler = 0; ruler < 3; ruler++) await button(app, '下一题').click()
  await page.getByRole('radio').first().click()
  await button(app, '下一题').click()
  await page.route('**/api/questions/?*', async call => {
    const response = await call.fetch()
    const answer = await response.json()
    // The new question copies the first one under another id and takes its place. The list becomes
    // the new question followed by the old second, third and fourth, so it still has four entries.
    const added = { ...answer.list[0], id: 999, content: '现在多高' }
    await call.fulfill({ response, json: { ...answer, list: [added, ...answer.list.slice(1, 4)] } })
  })
  await page.reload()
  // A ruler stands somewhere before he has seen it.
  await expect(page.getByRole('heading', { name: '现在多高' })).toBeVisible()
  // Three taps lead from the new question past the two old rulers to the choice, whose answer must
  // still be there. As it is the last of the four, the submit button shows.
  for (let question = 0; question < 3; question++) await button(app, '下一题').click()
  await expect(page.getByRole('radio').first()).toBeChecked()
  await expect(button(app, '提交')).toBeVisible()
})

test('an examination goes on with the same paper and clock', async ({ app }) => {
  const { page } = app
  const papers: string[] = []
  page.on('request', call => call.url().includes('/questions/random/') && papers.push(call.url()))
  // The fake clock has to be in place before the page opens, so that the page's timers run on it.
  await page.clock.install()
  await app.as('小满')
  await app.open('/subPackages/examination/list', { id: '1', form: 'sup' })
  const answer = page.getByRole('radio').first()
  await answer.click()
  const question = await page.locator('h2').first().innerText()
  await page.clock.fastForward('05:00')
  const left = parseInt(await page.getByRole('timer').innerText())
  await page.reload()
  await expect(answer).toBeChecked()
  await expect(page.locator('h2').first()).toHaveText(question)
  // After five minutes have passed, the remaining time may only stay equal or shrink. A clock that
  // started over would show more than before the reload.
  expect(parseInt(await page.getByRole('timer').innerText())).toBeLessThanOrEqual(left)
  expect(papers).toHaveLength(1)
  await page.goBack()
  await expect(button(app, '继续填写')).toBeVisible()
})

// Each row is a form: kept lists fields that must come back after the reload, forgotten those that
// must come back empty, and asks marks pages that want a confirmation before one leaves.
for (const { route, kept, forgotten, asks } of [
  { route: '/service/feedback', kept: { 反馈事项: '看不到曲线' } },
  { route: '/subPackages/growingGrass/add-material', kept: { '*素材文案': '早餐吃什么' } },
  { route: '/subPackages/contest/sign', kept: { 姓名: '小满' }, asks: true },
  {
    route: '/personal/small_shop/smallshop',
    kept: { 小店名称: '小满的店' },
    forgotten: { 申请人身份证号码: '110101199003070011' },
    asks: true,
  },
  { route: '/bodyFat/evaluation/new_evaluation', kept: { '体重(kg)': '58.3' }, asks: true },
  {
    route: '/pages/login/register',
    kept: { 名称: '小满', 手机号码: '136 0013 6000' },
    forgotten: { 登录密码: 'molvi123', 验证码: '123456' },
  },
] as { route: string; kept: Record<string, string>; forgotten?: Record<string, string>; asks?: boolean }[]) {
  test(`what was typed at ${route} stands there after a restart`, async ({ app }) => {
    const { page } = app
    // Registering is for guests, so that route is opened without an account.
    if (!route.includes('login')) await app.as('阿新')
    // Home comes first to give the history a page for goBack to return to.
    await app.open('/')
    await app.open(route)
    const field = (label: string) => page.getByLabel(label, { exact: true })
    for (const [label, text] of Object.entries({ ...kept, ...forgotten })) await field(label).fill(text)
    await page.reload()
    for (const [label, text] of Object.entries(kept)) await expect(field(label)).toHaveValue(text)
    for (const label of Object.keys(forgotten ?? {})) await expect(field(label)).toHaveValue('')
    // An empty field alone doesn't prove that a secret was left out, so the whole of local storage
    // is searched for its text as well.
    for (const text of Object.values(forgotten ?? {})) {
      expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(text)
    }
    await page.goBack()
    if (asks) await button(app, '离开').click()
    await expect(page).toHaveURL(/pages\/index\/index$/)
    // With the page it is gone from the phone, too.
    expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(Object.values(kept)[0]!)
  })
}

test('who reads his code in a text message finds the form and its countdown as he left them', async ({ app }) => {
  const { page } = app
  await app.open('/login/forget_pwd')
  await page.getByLabel('手机号码').fill('13800138000')
  await button(app, '获取验证码').click()
  const countdown = page.getByRole('button', { name: /^\d+s$/ })
  await expect(countdown).toBeVisible()
  await page.reload()
  await expect(countdown).toBeVisible()
  // The code is read only after the reload, so the one requested before it must still be accepted
  // by the restored form.
  await page.getByLabel('验证码', { exact: true }).fill(await app.lastCode())
  await button(app, '下一步').click()
  await expect(page).toHaveURL(/update_pwd$/)
})
