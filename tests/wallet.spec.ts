/*
 * Moves money into and out of the wallet and compares the balance with the one read at the start.
 * Several tests break off between payment and answer, by a reload, a lost answer or an ended
 * login, and then settle the payment directly with the simulator. What counts each time is that
 * the sum moves once and that the user learns how things stand. The helpers balance, button and
 * type serve the recurring steps.
 */
import { expect, test, type App } from './app'

/** What the wallet shows, in yuan. */
const balance = async ({ page }: App) =>
  Number((await page.locator('header b').first().innerText()).replace(/[^\d.]/g, ''))

const button = ({ page }: App, name: string) => page.getByRole('button', { name, exact: true })

/**
 * The codes and the password are tapped on the keypad of the open dialog. It has to be on show
 * already or about to appear.
 */
async function type(app: App, digits: string) {
  for (const digit of digits)
    await app.page.getByRole('dialog').getByRole('button', { name: digit, exact: true }).click()
}

test('a card is bound in the middle of a top-up, and its bank’s code brings the money', async ({ app, page }) => {
  await app.as('陈店长')
  await app.open('/service/mywallet')
  const before = await balance(app)
  await page.getByRole('button', { name: '余额充值' }).click()
  // The third decimal is cut off: 100.255 has to raise the balance by 100.25, as the last line of
  // this test checks.
  await page.getByLabel('充值金额').fill('100.255')
  await expect(page.getByRole('region', { name: '充值' }).locator('header b')).toBeInViewport({ ratio: 1 })
  await page.getByRole('radio', { name: '银行卡快捷支付' }).click()
  await button(app, '确认充值').click()
  await button(app, '确定').click()
  await button(app, '去绑定').click()

  // Who opens the wheel asks again for a list that didn't come.
  await page.route('**/api/yse/bank/list?*', route => route.abort(), { times: 1 })
  await page.getByRole('radio', { name: '储蓄卡' }).click()
  await page.getByLabel('姓名').fill('陈晓芸')
  await page.getByLabel('身份证').fill('330106198507221126')
  const number = page.getByLabel('银行卡号')
  await number.fill('6222021299000123456')
  // Positions count the blanks that the field puts in. In 6222 0212 9900 the characters 10 and 11
  // are the 99, so typing replaces them by 02 and the groups must stay whole.
  await number.evaluate((field: HTMLInputElement) => field.setSelectionRange(10, 12))
  await page.keyboard.type('02')
  await expect(number).toHaveValue('6222 0212 0200 0123 456')
  await page.getByRole('button', { name: '银行 请选择' }).click()
  await button(app, '确认').click()
  await page.getByLabel('银行预留手机号').fill('13500135000')
  await button(app, '立即绑定').click()
  await expect(page.getByText('短信已发送至')).toBeVisible()
  // The code is read after the message says that it was sent; read sooner, it might not be there
  // yet.
  await type(app, await app.lastCode())

  await page.getByRole('radio', { name: /工商银行（3456）/ }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确认支付' }).click()
  await expect(page.getByText('短信已发送至银行预留手机号')).toBeVisible()
  // Paying needs a code of its own. Waiting for its message keeps the one used for binding the
  // card from being taken again.
  await type(app, await app.lastCode())
  await expect(page.getByText(`¥${(before + 100.25).toFixed(2)}`)).toBeVisible()
})

test('money goes to the bank for a fee, comes back when the bank sends it back, and the ledger knows both', async ({
  app,
  page,
}) => {
  await page.setViewportSize({ width: 1300, height: 900 })
  await app.as('陈店长')
  await app.open('/service/mywallet')
  const before = await balance(app)
  await page.getByRole('button', { name: '余额提现' }).click()
  await page.getByLabel('提现金额').fill('500')
  await page.getByRole('radio', { name: /千分之6/ }).click()
  // Six per mille of 500 are 3.00. The wallet gives the whole 500, and the bank pays out 497.00.
  await expect(page.getByText('手续费: 3.00')).toBeVisible()
  await button(app, '确认提现').click()
  await type(app, '123456')
  await expect(page.getByText(`¥${(before - 500).toFixed(2)}`)).toBeVisible()
  const bank = page.getByRole('complementary')
  await expect(bank.getByText('打款 497.00 元到尾号 3456')).toBeVisible()
  await bank.getByRole('button', { name: '退回' }).click()
  await page.getByRole('button', { name: /交易记录/ }).click()
  // The returned withdrawal brings back the full 500.00, fee included.
  await expect(page.getByText('+500.00')).toBeVisible()
  await page.getByRole('button', { name: '筛选类型' }).click()
  await page.getByRole('button', { name: '余额提现', exact: true }).click()
  await button(app, '确认').click()
  await expect(page.getByText('-500.00')).toBeVisible()
  // The returned money is booked under another type, so the filter for withdrawals leaves the
  // -500.00 and drops the +500.00.
  await expect(page.getByText('+500.00')).toHaveCount(0)
})

test('a top-up whose app was ended is found in the balance, and not paid once more', async ({ app, page }) => {
  await page.setViewportSize({ width: 1300, height: 900 })
  await app.as('小满')
  await app.open('/service/mywallet')
  const before = await balance(app)
  await page.getByRole('button', { name: '余额充值' }).click()
  await page.getByLabel('充值金额').fill('100')
  await page.getByRole('button', { name: '其他支付方式' }).click()
  await page.getByRole('radio', { name: '微信支付' }).click()
  // The listener has to stand before the taps that send the request. Its out_trade_no is kept to
  // pay this very top-up later, when the app has long lost sight of it.
  const asked = page.waitForResponse('**/api/user/recharges')
  await button(app, '确认充值').click()
  await button(app, '确定').click()
  const { out_trade_no } = (await (await asked).json()).data.sign
  await expect(button(app, '付款成功')).toBeVisible()
  await page.reload()
  await expect(page.getByText('没有收到付款结果')).toBeVisible()
  // A refusal of the next try says nothing of the first.
  const refusal = { error_code: 'BUSY', error_msg: '暂时不能充值' }
  // This refusal meets one request, so the third try below reaches the server again.
  await page.route('**/api/user/recharges', route => route.fulfill({ status: 400, json: refusal }), { times: 1 })
  await button(app, '确认充值').click()
  await button(app, '确定').click()
  await expect(page.getByText(refusal.error_msg)).toBeVisible()
  // The first top-up is paid now, behind the app's back and after the refused second try.
  await page.request.post(`${app.server.address}/simulator/payment`, { data: { out_trade_no } })
  // Who would pay again hears of the first one, whichever way he takes.
  await page.getByRole('radio', { name: '二维码支付', exact: true }).click()
  await button(app, '确认充值').click()
  await button(app, '确定').click()
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(page).toHaveURL(/mywallet$/)
  // Three confirmations, but one payment: the balance may have grown by 100 and no more.
  expect(await balance(app)).toBe(before + 100)
})

test('a top-up is another one after a paid one, and with another sum', async ({ app, page }) => {
  await page.setViewportSize({ width: 1300, height: 900 })
  await app.as('小满')
  await app.open('/service/mywallet')
  const before = await balance(app)
  await page.getByRole('button', { name: '余额充值' }).click()
  const amount = page.getByLabel('充值金额')
  await expect(amount).toBeVisible()
  // The page below doesn't come: this one stays after the payment.
  await page.route('**/assets/mywallet*', route => route.abort())
  // The route catches new requests, so the page is loaded afresh to make the wallet's code be
  // asked for again, in vain.
  await page.reload()
  await page.getByRole('button', { name: '其他支付方式' }).click()
  await page.getByRole('radio', { name: '微信支付' }).click()
  // Stops as soon as the payment service offers its button. Whether and how the top-up gets paid
  // is left to the caller.
  const begin = async (yuan: string) => {
    await amount.fill(yuan)
    await button(app, '确认充值').click()
    await button(app, '确定').click()
    await expect(button(app, '付款成功')).toBeVisible()
  }
  await begin('100')
  await button(app, '付款成功').click()
  await expect(page.getByText('页面没有打开')).toBeVisible()
  await expect(amount).toHaveValue('')
  const asked = page.waitForResponse('**/api/user/recharges')
  // The same sum as the paid one before, and still it must become a top-up of its own.
  await begin('100')
  const { out_trade_no } = (await (await asked).json()).data.sign
  await page.reload()
  await expect(page.getByText('没有收到付款结果')).toBeVisible()
  await page.request.post(`${app.server.address}/simulator/payment`, { data: { out_trade_no } })
  // The second 100 has been paid without the app noticing. A different sum must not be taken for
  // that one, so this starts a third top-up.
  await begin('50')
  await button(app, '付款成功').click()
  // All three have arrived: 100 and 100 and 50 make 250.
  await expect(page.getByText(`¥${(before + 250).toFixed(2)}`)).toBeVisible()
})

test('a withdrawal without an answer may be on its way, and the balance tells', async ({ app, page }) => {
  await app.as('陈店长')
  await app.open('/service/withdraw_card')
  const left = page.getByText('可提现金额：')
  const before = Number((await left.innerText()).replace(/[^\d.]/g, ''))
  await page.getByLabel('提现金额').fill('500')
  await app.loseAnswer('**/api/user/withdraws')
  await button(app, '确认提现').click()
  await type(app, '123456')
  await expect(page.getByText('没有收到提现结果')).toBeVisible()
  // The withdrawal did reach the server, so the amount left falls by 500 although the app got no
  // answer.
  await expect(left).toContainText((before - 500).toFixed(2))
  // The emptied field keeps a further tap from sending the same sum again.
  await expect(page.getByLabel('提现金额')).toHaveValue('')
})

test('a login that ends in the middle of a top-up or a chat leaves the way to go on', async ({ app, page }) => {
  await app.as('小满')
  await app.open('/service/my_purse')
  await page.getByLabel('充值金额').fill('10')
  await app.endLogin()
  // Used twice, once to turn the login down and once to accept it. The message must come both
  // times, so declining may not leave the page stuck.
  const confirm = async () => {
    await button(app, '确认充值').click()
    await button(app, '确定').click()
    await expect(page.getByText('登录已失效，还没有付款')).toBeVisible()
  }
  await confirm()
  await button(app, '暂不登录').click()
  await expect(page.getByLabel('手机号码')).toHaveCount(0)
  await confirm()
  await app.logInAgain()
  // Nobody presses the confirmation again after this login; the top-up goes on by itself.
  await expect(page.getByText('扫一扫支付')).toBeVisible()

  await app.open('/pages/chat/chat')
  await page.getByRole('button', { name: /番茄不加糖/ }).click()
  // The chat lives in an iframe, where locators of the page itself don't reach.
  const chat = page.frameLocator('iframe')
  await chat.getByRole('textbox').fill('早上好')
  await app.endLogin()
  await chat.getByRole('button', { name: '发送' }).click()
  await chat.getByRole('button', { name: '去登录' }).click()
  await app.logInAgain()
  // Unlike the top-up, the message is sent by a new tap. The text isn't typed again, so it has to
  // outlast the login.
  await chat.getByRole('button', { name: '发送' }).click()
  await expect(chat.getByRole('article').filter({ hasText: '早上好' })).toBeVisible()
})

test('a card that is saved only after one has gone back stands on its page', async ({ app, page }) => {
  await app.as('陈店长')
  await app.open('/service/bank_card/mine')
  await button(app, '更换银行卡').click()
  await page.getByLabel('卡号').fill('6222021202000129876')
  let answer = () => {}
  const line = new Promise<void>(resolve => (answer = resolve))
  await page.route(/\/api\/.*card/, async route => {
    // Reads pass, so the page behind can load. The change itself is held before it is sent, and
    // the server still has the old card until answer is called.
    if (route.request().method() !== 'GET') await line
    await route.continue()
  })
  await button(app, '确认修改').click()
  await page.goBack()
  // The old ending has to be seen first, which proves that the page was loaded before the change
  // got through.
  await expect(page.getByText(/\* 456$/)).toBeVisible()
  answer()
  // The page must take up the new ending on its own, as nothing is reloaded here.
  await expect(page.getByText(/\* 876$/)).toBeVisible()
})
