/*
 * Walks the ways into a camp, a quiz and an improvement plan, with drafts, lost answers and a
 * login that ends midway. A camp is reached in a fixed order: box number, questionnaire, fee, and
 * then the group's code; the second test sends the questionnaire by a request of its own and
 * starts at the fee. Where an answer is to get lost, the route is set before the tap that sends
 * the call.
 */
import { expect, test, type App } from './app'

const button = (app: App, name: string | RegExp) => app.page.getByRole('button', { name })

/**
 * The question's heading picks the field, as several fields have a button of the same name. The
 * answer is looked for on the whole page and must match exactly, so that 没有 doesn't also hit a
 * longer text such as 没有照片.
 */
async function choose(app: App, question: string | RegExp, answer: string) {
  await app.page
    .locator('.question-field', { has: app.page.getByRole('heading', { name: question }) })
    .getByRole('button', { name: '请选择' })
    .click()
  await app.page.getByText(answer, { exact: true }).click()
}

test('the way into a camp: box, questionnaire with its draft, fee, group and place', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/bodyFat/camp/list')
  await button(app, /新年21天体脂营/).click()
  await button(app, '立即报名').click()
  await button(app, '立即付款').click()
  const box = page.getByRole('textbox', { name: '第几盒' })
  await box.fill('0')
  await button(app, '确定').click()
  await expect(page.getByText('不能小于 0')).toBeVisible()
  await box.fill('1')
  await button(app, '确定').click()
  await button(app, '去填写').click()

  await button(app, '提交问卷').click()
  await expect(page.getByText('请选择出生日期')).toBeVisible()
  // Only a part is filled in: a draft may be incomplete, whereas handing in has just been refused
  // for the missing date of birth.
  await page.getByLabel('身高(cm)').fill('165')
  await choose(app, /减过肥吗/, '减过，后来反弹了')
  await page.getByLabel('当时用的什么办法，反弹了多少？').fill('节食，反弹十斤')
  await button(app, '保存并退出').click()
  // Back where the number was typed: it still stands there.
  await expect(box).toHaveValue('1')
  await button(app, '确定').click()
  await button(app, '去填写').click()

  await expect(page.getByLabel('身高(cm)')).toHaveValue('165')
  await expect(page.getByLabel('当时用的什么办法，反弹了多少？')).toHaveValue('节食，反弹十斤')
  await page.getByLabel('体重(kg)').fill('60.5')
  // One kilogram is two 斤, so 60.5 gives 121.
  await expect(page.getByText('= 121 斤')).toBeVisible()
  await button(app, '请选择').first().click()
  await button(app, '确认').click()
  await page.getByRole('checkbox', { name: '容易累' }).click()
  await page.getByRole('radio', { name: '微胖' }).click()
  await choose(app, /正在治疗/, '没有')
  await button(app, '添加图片').click()
  await app.addFile('从相册选择')
  await button(app, '提交问卷').click()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()

  await expect(page.getByText('余额支付')).toBeVisible()
  // The payment reaches the server and its answer is dropped, so the app has to find out by itself
  // that the fee is paid before it can show the group's code.
  await app.loseAnswer('**/scale/activity/pays')
  await button(app, '确认支付').click()
  for (const digit of '123456') await page.getByRole('button', { name: digit, exact: true }).click()
  await expect(page.getByAltText('体脂营微信群二维码')).toBeVisible()
  await button(app, '我已知晓').click()
  await expect(page.getByRole('heading', { name: /新年21天体脂营/ })).toBeVisible()

  // What is saved after the sheet was sent is there again, too.
  await app.open('/bodyFat/evaluation/new_evaluation')
  await button(app, '删除第1张图片').click()
  await expect(page.getByText('没有照片')).toBeVisible()
  await page.getByLabel('体重(kg)').fill('58')
  await button(app, '保存并退出').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await app.open('/bodyFat/evaluation/new_evaluation')
  await expect(page.getByLabel('体重(kg)')).toHaveValue('58')
})

test('a fee whose app was ended before its answer isn’t asked for again: it leads to the group', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  // Typed answers go as content, chosen ones as a list of option numbers.
  const health = [
    { id: 201, content: '893952000000' },
    { id: 202, content: '165' },
    { id: 203, content: '60.5' },
    { id: 205, option: [2052] },
    { id: 207, option: [2070] },
    { id: 208, option: [2081] },
    { id: 209, option: [2090] },
  ]
  // The token is the one that app.as gives the phone by default, so the sheet belongs to the same
  // person.
  await page.request.post(`${app.server.address}/api/sheets`, {
    headers: { Authorization: 'phone' },
    data: { questionnaire_id: 2, question: health, answer_text: '[]' },
  })
  await app.open('/bodyFat/camp/pay', { camp_id: '1', total_price: '19900', interfere_num: '1' })
  await page.getByRole('radio', { name: /余额/ }).click()
  // The call is neither fulfilled nor aborted: the page keeps waiting while the server already has
  // the payment. Reloading only after isPaid makes sure that the call has been answered by the
  // server when the app starts again.
  const isPaid = new Promise<void>(resolve => {
    void page.route('**/scale/activity/pays', route => route.fetch().then(() => resolve()))
  })
  await button(app, '确认支付').click()
  for (const digit of '123456') await page.getByRole('button', { name: digit, exact: true }).click()
  await isPaid
  await page.reload()
  await expect(page.getByAltText('体脂营微信群二维码')).toBeVisible()
})

test('a quiz keeps its answers on the way back, and its result leads to goods', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/bodyFat/evaluation/index', { questionnaire_id: '1' })
  await button(app, '立即测试').click()
  await expect(page.getByRole('slider')).toHaveValue('160')
  // The rulers stand on a value from the start and can be passed untouched; the choice after them
  // can't.
  for (let ruler = 0; ruler < 3; ruler++) await button(app, '下一题').click()
  await button(app, '下一题').click()
  await expect(page.getByText('请选择')).toBeVisible()
  await page.getByRole('radio').nth(2).click()
  await button(app, '下一题').click()
  await button(app, '上一题').click()
  await expect(page.getByRole('radio').nth(2)).toBeChecked()
  await button(app, '下一题').click()
  await page.getByRole('radio').nth(2).click()
  // The first tap leaves the question just answered, the second passes one that lets itself be
  // skipped.
  for (let question = 0; question < 2; question++) await button(app, '下一题').click()
  await page.getByRole('radio', { name: '菜、肉和半碗饭' }).click()
  await button(app, '下一题').click()
  await page.getByRole('radio').nth(1).click()
  // Also guests may answer, but whose login has run out isn't one.
  await app.endLogin()
  const submit = async () => {
    await button(app, '提交').click()
    await button(app, /^确[定认]$/).click()
  }
  // The first attempt ends at the login page. The second sends the answers without choosing them
  // again.
  await submit()
  await app.logInAgain()
  await submit()
  await expect(page.getByRole('heading', { name: '摇摆型选手' })).toBeVisible()
  await button(app, '查看推荐方案').click()
  await button(app, /智能体脂秤/).click()
  await expect(page.getByRole('heading', { name: '智能体脂秤 八电极款' })).toBeVisible()
})

test('an improvement plan is thought about, and its task ticked off', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/subPackages/improve-plan/improve-plan')
  await button(app, '开始定制').click()
  await expect(page.getByText('请选择计划目的')).toBeVisible()
  await button(app, /^计划目的/).click()
  await page.getByText('睡得更好').click()
  await button(app, '开始定制').click()
  await button(app, '查看改善计划').click()
  await expect(page.getByRole('heading', { name: '14天早睡计划' })).toBeVisible()
  await button(app, '查看今天任务').click()
  // The answer gets lost. He taps again.
  await app.loseAnswer('**/api/ai/task/clock')
  await button(app, '点击打卡').click()
  await expect(page.getByText('网络开小差了')).toBeVisible()
  await button(app, '点击打卡').click()
  // Exact, because 很棒~明天继续坚持 contains these words too.
  await page.getByRole('button', { name: '继续坚持', exact: true }).click()
  await expect(button(app, '很棒~明天继续坚持')).toBeDisabled()

  // Given up, it lies under no other page any more.
  await button(app, '查看计划内容').click()
  await button(app, '取消计划').click()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('heading', { name: 'AI个性化定制改善计划' })).toBeVisible()
  // A count of zero also rules out a hidden copy, which a check for visibility would let pass.
  await expect(page.getByText('14天早睡计划')).toHaveCount(0)
})
