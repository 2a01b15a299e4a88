/*
 * Checks that the app copes with answers in which fields are missing, null or of another type.
 * Each test lets the call reach the server, changes the parsed answer through one shared helper
 * and then uses the page as a customer would. The change has to be registered before the page
 * opens, or the page would already have the normal answer.
 */
import { expect, test, type App } from './app'

// What other servers leave out, or write in another way.

/** Such calls are answered as another server would do it. */
const answer = ({ page }: App, path: string | RegExp, change: (body: any) => void) =>
  page.route(path, async route => {
    const response = await route.fetch()
    const json = await response.json()
    // The callback alters the parsed body in place and its return value is ignored, so a handler
    // must change the object it gets. Status and headers stay those of the server's answer.
    change(json)
    await route.fulfill({ response, json })
  })

const button = ({ page }: App, name: string) => page.getByRole('button', { name, exact: true })

test('goods can be bought where an empty text says that no flash sale is on, and nothing is said of limits', async ({
  app,
  page,
}) => {
  await app.as('小满')
  await answer(app, '**/api/shop/goodses/2', ({ data }) => {
    data.seckill = ''
    delete data.can_buy_num
  })
  await app.open('/shop/goods', { id: '2' })
  await button(app, '立即购买').click()
  const choice = page.getByRole('dialog', { name: '选择规格' })
  for (const name of ['核桃', '3袋']) await choice.getByRole('radio', { name }).click()
  // Raises the number from 1 to 2, which works only if a missing can_buy_num is taken as no limit,
  // not as zero.
  await choice.getByRole('button', { name: '增加' }).click()
  await choice.getByRole('button', { name: '立即购买' }).click()
  await expect(page.getByRole('region', { name: '确认订单' }).getByRole('textbox', { name: '数量' })).toHaveValue('2')
})

test('an exchange without its goods costs no other its place, and no exchanges at all are an empty list', async ({
  app,
  page,
}) => {
  await app.as('小满')
  const list = '**/api/integral/shop/product/order/list?*'
  const exchange = (id: number, item: unknown) => ({ id, type: 1, status: 3, order_sn: `E${id}`, item })
  // E1 has null for its item and E2 a proper one. Both must be listed; a failure on the first
  // would take the second with it.
  await answer(app, list, body => (body.list.data = [exchange(1, null), exchange(2, { product_name: '玻璃水杯' })]))
  await app.open('/integral/change/record')
  await expect(page.getByRole('article').filter({ hasText: 'E1' })).toBeVisible()
  await expect(page.getByText('玻璃水杯')).toBeVisible()
  await page.unroute(list)
  await answer(app, list, body => (body.list = null))
  await page.reload()
  await expect(page.getByText('还没有兑换过东西')).toBeVisible()
})

test('what isn’t there is said to be missing, without a try that can’t help', async ({ app, page }) => {
  await app.as('小满')
  // Three pages of different kinds, each paired with the call that brings its content.
  for (const [call, route, query] of [
    ['agency/activity/tickets/1', 'subPackages/myTickets/ticket-details', { id: '1' }],
    ['scale/fat/reduction/plan/detail/3', 'subPackages/fat-plan/detailStop', { id: '3' }],
    ['get/user/member/infos', 'service/member/vip', {}],
  ] as const) {
    await answer(app, `**/api/${call}`, body => (body.data = null))
    await app.open(`/${route}`, query)
    await expect(page.getByText('没有找到要看的内容')).toBeVisible()
    // Checked after the message is there, since on a page that isn't drawn yet the button would be
    // hidden anyway.
    await expect(button(app, '重试')).toBeHidden()
  }
})

test('a card is bound where the codes of banks and regions are numbers', async ({ app, page }) => {
  await app.as('陈店长')
  await answer(app, '**/api/bank/areas', ({ list }) => {
    // The plus sign turns text into a number, so '12' becomes 12; the pickers must compare and
    // show codes of either type.
    for (const area of list) Object.assign(area, { province_code: +area.province_code, city_code: +area.city_code })
  })
  await answer(app, '**/api/banks', ({ list }) => {
    // Banks are numbered from 1 in the order of the list.
    for (const [place, bank] of list.entries()) bank.bank_code = place + 1
  })
  await app.open('/service/bank_card/add')
  await page.getByRole('button', { name: '银行 请选择' }).click()
  await button(app, '确认').click()
  await page.getByRole('button', { name: '开户省市 请选择' }).click()
  await button(app, '确认').click()
  // Found by the start of its name, because the rest changes from 请选择 to the chosen region.
  await expect(page.getByRole('button', { name: /^开户省市/ })).not.toContainText('请选择')
})

test('a draft of pictures only asks for what it lacks', async ({ app, page }) => {
  await app.as('小满')
  await answer(app, '**/api/circle/article/draft', body => {
    // The draft has no title or text field at all, not merely empty ones. Publishing must ask for
    // the title instead of failing on the absent value.
    body.data = { is_draft: 1, id: 9, image: [{ upload_id: 1, path: '/drawings/none.svg' }] }
  })
  await app.open('/service/dynamicCircle/releaseDynamic')
  await button(app, '发布').click()
  await expect(page.getByText('请输入标题')).toBeVisible()
})
