/*
 * Takes tickets through buying, correcting, refund and entry, and then through orders whose answer
 * is late, lost or a refusal. The first test uses decide for the staff's side and returns to the
 * page to see the outcome. For the late answer a promise holds the response back until the buyer
 * has left. The remaining tests open their pages directly by route and id, and check what the user
 * is told and where he ends up.
 */
import { expect, test, type App } from './app'

/** Somebody behind the app decides; what he has decided leaves his desk. */
async function decide({ page }: App, action: string) {
  const button = page.getByRole('complementary').getByRole('button', { name: action })
  await button.click()
  await expect(button).toHaveCount(0)
}

test('a ticket is bought with a friend’s name on it, corrected, and let in at the door once', async ({ app, page }) => {
  await page.setViewportSize({ width: 1300, height: 900 })
  await app.as('小满')
  await app.open('/subPackages/myTickets/tickets-list')
  await page.getByRole('button', { name: /营养师线下课/ }).click()
  await page.getByRole('button', { name: '立即购买' }).click()
  // The page's own button has the same name, so the search is kept to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).click()
  await page.getByRole('textbox', { name: '参会人' }).fill('小宇')
  await page.getByRole('button', { name: '确定' }).click()
  // A confirmation without a size must be answered with the attendee it is missing for, and the
  // sheet has to stay usable for the second try.
  await expect(page.getByText('请选择参会信息1的尺寸')).toBeVisible()
  await page.getByRole('radio', { name: 'M', exact: true }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByRole('radio', { name: /余额/ }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  // The password is tapped on the dialog's keypad, one button per digit and in order.
  for (const digit of '123456') await page.getByRole('dialog').getByRole('button', { name: digit, exact: true }).click()

  await page.getByRole('button', { name: /查看参展会信息/ }).click()
  await page.getByRole('button', { name: '修改参会信息' }).click()
  await page.getByRole('textbox', { name: '参会人' }).fill('小雨')
  await page.getByRole('button', { name: '确定修改' }).click()
  await expect(page.getByText('参会人：小雨')).toBeVisible()
  await page.getByRole('button', { name: '申请退款' }).click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await page.getByRole('alertdialog', { name: '提交成功' }).getByRole('button').click()
  await expect(page.getByText('审核中').last()).toBeVisible()
  await decide(app, '驳回')
  // The decision was made outside this page, so its effect is looked for after leaving and coming
  // back.
  await app.leaveAndReturn()
  await expect(page.getByText(/驳回原因：/)).toBeVisible()
  await page.getByRole('button', { name: '二维码' }).click()
  await expect(page.getByAltText(/入场二维码/)).toBeVisible()
  await page.getByRole('button', { name: '关闭' }).click()
  await decide(app, '核销')
  await app.leaveAndReturn()
  await expect(page.getByText('已核销').last()).toBeVisible()
  await expect(page.getByRole('button', { name: '二维码' })).toHaveCount(0)
})

test('who goes back before his order is answered hears at once that it is there, and is led nowhere', async ({
  app,
  page,
}) => {
  await app.as('小满')
  await app.open('/subPackages/myTickets/tickets-list')
  await page.getByRole('button', { name: /西湖十公里/ }).click()
  await page.getByRole('button', { name: '立即购买' }).click()
  const sheet = page.getByRole('dialog', { name: '选择门票数量' })
  await sheet.getByRole('button', { name: '立即购买' }).click()
  await page.getByRole('textbox', { name: '参会人' }).fill('小宇')
  let answer = () => {}
  // The executor runs at once, so answer is already the real resolve function when the route below
  // is set. Until it is called, the response stays held.
  const isLeft = new Promise<void>(resolve => (answer = resolve))
  await page.route('**/tickets/v2/*', async route => {
    // The request reaches the server first and just its response waits, so the order exists while
    // the app still knows nothing of it.
    const response = await route.fetch()
    await isLeft
    await route.fulfill({ response })
  })
  await page.getByRole('button', { name: '确定' }).click()
  await page.goBack()
  await expect(page.getByText('上一笔订单下单成功')).toBeVisible()
  // The message has to be gone before the answer is let through, or the last check couldn't tell a
  // second message from the first.
  await expect(page.getByText('上一笔订单下单成功')).toHaveCount(0)
  answer()
  // Something that must not happen can't be waited for, so the late answer gets a fixed 600 ms to
  // do its harm.
  await page.waitForTimeout(600)
  await expect(page).toHaveURL(/ticket-details$/)
  await expect(page.getByText('上一笔订单下单成功')).toHaveCount(0)
})

test('a ticket that the fund has paid is there once, though its answer got lost', async ({ app, page }) => {
  await app.as('周代理')
  await app.open('/subPackages/myTickets/particpantInfo', { id: '1', num: '1' })
  await page.getByRole('radio', { name: 'M', exact: true }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await app.loseAnswer('**/tickets/v2/*')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await page.getByRole('button', { name: /查看参展会信息/ }).click()
  // One attendee line stands for one ticket; an order repeated after the lost answer would add
  // another.
  await expect(page.getByText('参会人：')).toHaveCount(1)
  await expect(page.getByRole('button', { name: '二维码' })).toBeVisible()
})

test('who gets no answer to his order reads that its tickets are still to be paid', async ({ app, page }) => {
  await app.as('小满')
  await app.open('/subPackages/myTickets/particpantInfo', { id: '1', num: '1' })
  await page.getByRole('textbox', { name: '参会人' }).fill('小宇')
  await page.getByRole('radio', { name: 'M', exact: true }).click()
  // What he has written outlasts the app's end.
  await page.reload()
  await expect(page.getByRole('textbox', { name: '参会人' })).toHaveValue('小宇')
  await app.loseAnswer('**/tickets/v2/*')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('下单成功，请到我的门票付款')).toBeVisible()
  await expect(page).toHaveURL(/myTickets$/)
})

test('a refusal that leaves nothing to do is said once, and leads away', async ({ app, page }) => {
  await app.as('小满')
  const refusal = { error_code: 'SOLD_OUT', error_msg: '门票已经售完' }
  // Both pages get the same refusal from different calls. The const assertion keeps each entry a
  // pair of call and route instead of a loose list of strings.
  for (const [call, route] of [
    ['**/orders/confirm/1', '/subPackages/myTickets/particpantInfo'],
    ['**/api/questionnaires/1*', '/bodyFat/evaluation/index'],
  ] as const) {
    await page.route(call, answer => answer.fulfill({ status: 400, json: refusal }))
    await app.open(route, { id: '1' })
    const dialog = page.getByRole('alertdialog')
    await expect(dialog).toContainText(refusal.error_msg)
    // The dialog above already holds the text, so a count of one rules out a second message beside
    // it.
    await expect(page.getByText(refusal.error_msg)).toHaveCount(1)
    await dialog.getByRole('button').click()
    await expect(page).toHaveURL(/\/pages\/index\/index$/)
  }
  // A link without its quiz: the server gives no reason.
  await app.open('/bodyFat/evaluation/index')
  await expect(page.getByRole('alertdialog')).toContainText('没有找到要看的内容')
})
