/*
 * Takes orders from cart, product page, group, flash sale or link to payment and delivery, and
 * checks that lost, late or misleading answers neither double an order nor call an unpaid one
 * paid. A test signs in, opens a page and orders. It then pays with six digits through
 * payWithDigits, in a wallet beside the phone or by bank card. Handlers set with page.route
 * change, hold or drop single answers, while the server behind them keeps the real state. The
 * results are read from the amounts, headings and order cards on the screen.
 */
import { expect, test, type App } from './app'

// The wallets and the seller stand beside the phone.
test.use({ viewport: { width: 1300, height: 950 } })

/**
 * Kept in the code so that the upload of both sides of a card needs no file on the disk.
 */
const PHOTO = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

/**
 * The whole page is searched, because the buttons of the wallets and the seller lie outside the
 * phone. A name that occurs more than once therefore needs first(), or a search inside its dialog.
 */
const button = ({ page }: App, name: string) => page.getByRole('button', { name, exact: true })

/**
 * Expects the payment page to be open and pays by the method selected there. Nothing is pressed
 * after the sixth digit, which sends the payment by itself.
 */
async function payWithDigits(app: App, digits: string) {
  await button(app, '确认支付').click()
  for (const digit of digits)
    await app.page.getByRole('dialog').getByRole('button', { name: digit, exact: true }).click()
}

test('from the cart to the doorstep', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/shop/card')
  await page.getByRole('checkbox', { name: /魔芋米饭/ }).click()
  await page.getByRole('checkbox', { name: /体脂秤/ }).click()
  await button(app, '结算').click()
  await expect(page.getByText('文三路 90 号')).toBeVisible()
  await page.getByRole('textbox', { name: '给卖家留言' }).fill('放门口就好')
  const sum = page.locator('.sum .price-text')
  const before = (await sum.textContent())!
  await page.getByRole('button', { name: '增加' }).last().click()
  // textContent reads at once, so the new sum has to be awaited before it is taken as the amount
  // due.
  await expect(sum).not.toHaveText(before)
  const due = (await sum.textContent())!
  await button(app, '立即支付').click()

  // The payment page must ask for exactly what the confirmation page showed last.
  await expect(page.locator('header .amount')).toHaveText(due)
  await page.getByRole('radio', { name: '微信支付' }).click()
  await button(app, '确认支付').click()
  // This button belongs to the wallet beside the phone and stands for a payment that went through
  // there.
  await button(app, '付款成功').first().click()
  // The locator is looked up anew at each use, so it means the first card of whichever tab is open
  // later on.
  const order = page.locator('.order-card').first()
  await expect(order).toContainText('待发货')

  // Now the seller acts: the row of the order just made is found by one of its goods.
  await page.getByRole('listitem').filter({ hasText: '体脂秤' }).getByRole('button', { name: '发货' }).click()
  await page.getByRole('tab', { name: '待收货' }).click()
  await expect(order).toContainText('体脂秤')
  await order.getByRole('button', { name: '查看物流' }).click()
  await expect(page.getByText('已揽收，正送往')).toBeVisible()
  await page.goBack()
  await order.getByRole('button', { name: '确认收货' }).click()
  await page.getByRole('tab', { name: '已完成' }).click()
  await expect(order).toContainText('魔芋米饭')
  await order.getByRole('button', { name: /^订单/ }).click()
  await expect(page.getByText('放门口就好')).toBeVisible()
})

test('an unpaid order is paid later with six digits, and wrong ones pay nothing', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/detail', { order_id: '901' })
  await button(app, '立即支付').click()
  await payWithDigits(app, '000000')
  await expect(page.getByText('支付密码错误')).toBeVisible()
  // Wrong digits close the attempt but not the page, so the helper starts over with 确认支付.
  await payWithDigits(app, '123456')
  await expect(page.getByRole('heading', { name: '待发货' })).toBeVisible()
})

test('who goes back while his payment is on its way hears how it stands, and which one it was', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/detail', { order_id: '901' })
  await button(app, '立即支付').click()
  let arrive = () => {}
  // The resolver is handed out so that the test decides when the payment reaches the server.
  const left = new Promise<void>(resolve => (arrive = resolve))
  await page.route('**/api/shop/order/pay', async route => {
    // Until then the server knows nothing of the payment. After that it is carried out, but its
    // answer is thrown away, so the page has to find out by asking.
    await left
    await route.fetch()
    await route.abort()
  })
  await payWithDigits(app, '123456')
  await page.goBack()
  await expect(page.getByText('没有收到付款结果')).toBeVisible()
  // Still true at this point, since the payment hasn't reached the server yet.
  await expect(page.getByRole('heading', { name: '待付款' })).toBeVisible()
  // The result has to arrive while another page is open, where a bare success message could be
  // taken for that page's order.
  await app.openFromPanel('确认订单')
  arrive()
  await expect(page.getByText('上一笔订单支付成功')).toBeVisible()
  await page.goBack()
  // The order page lies below and must show the new state, not the one it had when it was left.
  await expect(page.getByRole('heading', { name: '待发货' })).toBeVisible()
  await expect(page).toHaveURL(/order\/detail$/)
})

test('nothing is called paid that is not', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/detail', { order_id: '901' })
  await button(app, '立即支付').click()
  const path = '**/api/shop/order/pay'
  // An answer that says ok but carries no payment data proves nothing, so the page must not report
  // success.
  await page.route(path, route => route.fulfill({ json: { error_msg: 'ok', data: {} } }), { times: 1 })
  await page.getByRole('radio', { name: '支付宝二维码支付', exact: true }).click()
  await button(app, '确认支付').click()
  await expect(page.getByText('付款没有完成')).toBeVisible()

  // Of a cancelled order nothing is due either.
  await page.route(
    path,
    async route => {
      // The order is cancelled while its payment is under way, and the payment request itself
      // fails. A check that takes "nothing left to pay" for "paid" would go wrong here.
      const order = `${app.server.address}/api/shop/order/cancels/901`
      await page.request.put(order, { headers: { Authorization: 'phone' }, data: {} })
      await route.abort()
    },
    { times: 1 },
  )
  await button(app, '确认支付').click()
  await expect(page.getByText('付款没有完成')).toBeVisible()
})

test('a cancelled payment leaves the order unpaid, and its time runs out', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  // Some servers send the signed fields as they are.
  await page.route('**/api/shop/order/pay', async route => {
    const response = await route.fetch()
    const { data, ...answer } = await response.json()
    // The answer keeps its other fields, but data becomes the content of data.sign, so the signed
    // fields are no longer wrapped.
    await route.fulfill({ response, json: { ...answer, data: data.sign } })
  })
  await app.open('/order/list', { status: '0' })
  await button(app, '立即支付').click()
  await page.getByRole('radio', { name: '微信支付' }).click()
  await button(app, '确认支付').click()
  await button(app, '取消').first().click()
  await expect(page).toHaveURL(/order\/list$/)
  await expect(page.locator('.order-card')).toContainText('待付款')
  // Pressed beside the phone, this lets the time for payment run out. The list still offers 立即支付,
  // and the tap on it brings the news.
  await button(app, '付款超时').click()
  await button(app, '立即支付').click()
  await expect(page.getByText('当前订单已过期')).toBeVisible()
  await button(app, '确定').click()
  await expect(page.getByRole('tab', { name: '待付款' })).toBeVisible()
})

test('each parcel of an order has a way of its own', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/logistics', { order_id: '903' })
  await expect(page.getByText('同城派送中')).toBeVisible()
  await page.getByRole('tab', { name: '包裹2' }).click()
  await expect(page.getByText('在途中')).toBeVisible()
  // Choosing the second parcel replaces the track of the first rather than adding to it.
  await expect(page.getByText('正在派送')).toBeHidden()
})

test('the list of orders leads to the photo vote', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/list', { is_rir_activity_popup: '1' })
  const invitation = button(app, '查看活动')
  // An image that failed to load has a natural width of 0, and one still loading has too. The
  // expectation repeats until the width is another, which a check for visibility would not cover.
  await expect(invitation.locator('img')).not.toHaveJSProperty('naturalWidth', 0)
  await invitation.click()
  await expect(page).toHaveURL(/zuveroz-activity\/index$/)
})

test('a first order asks for phone and supervisor, and asks again after a wrong one', async ({ app }) => {
  const { page } = app
  await app.as('微信用户')
  await app.open('/order/confirm/goods', { goods_id: '14', goods_sku_id: '1401', num: '1' })
  await button(app, '添加收货地址').click()
  // Name, phone and address come in one text that the page has to take apart. The phone in it is
  // the one found stored at the end.
  await page.getByRole('textbox', { name: '智能填写' }).fill('陈新 13100002222 浙江省杭州市西湖区文三路 12 号')
  await button(app, '填 写').click()
  await expect(page.getByRole('button', { name: /西湖区/ })).toBeVisible()
  await button(app, '提交').click()
  await button(app, '立即支付').click()
  await button(app, '绑定').click()
  const phone = page.getByRole('textbox', { name: '督导手机号' })
  // Ten digits fail by their form. The eleven further down are well formed but belong to no
  // supervisor, so they get a different message.
  await phone.fill('1332222333')
  await button(app, '绑定督导,立即下单').click()
  await expect(page.getByText('请输入正确的手机号')).toBeVisible()
  await phone.fill('13322223333')
  await button(app, '绑定督导,立即下单').click()
  await expect(page.getByText('没有找到这位体脂督导')).toBeVisible()
  // The failed attempt has bound nobody, so ordering again must bring up the same question.
  await button(app, '立即支付').click()
  await page.getByRole('button', { name: /林教练/ }).click()
  // The order is made on the server, but the page gets no answer and has to look for it.
  await app.loseAnswer('**/api/shop/orders')
  await button(app, '绑定督导,立即下单').click()
  // The order is there all the same.
  await expect(page.getByRole('heading', { name: '支付方式' })).toBeVisible()
  expect(await app.stored('phone')).toBe('13100002222')
})

test('customs wants both sides of a card, and the bank card pays with its code', async ({ app }) => {
  const { page } = app
  // The clock is replaced before the app opens, so that its timers start on it and runFor can skip
  // the waiting later.
  await page.clock.install()
  await app.as('小满')
  await app.open('/shop/goods', { id: '62' })
  await button(app, '我知道了').click()
  // The product page offers the purchase once on the page and once in the dialog that opens, so
  // the two buttons are told apart by where they stand.
  const order = async () => {
    await button(app, '立即购买').first().click()
    await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).click()
    await button(app, '立即支付').click()
  }
  await order()
  await expect(page.getByText('请填写姓名和身份证')).toBeVisible()
  await button(app, '确定').click()
  await page.getByLabel('姓名').fill('林小满')
  await page.getByLabel('身份证号码').fill('33010619950412002x')
  for (const side of ['正面', '反面']) {
    await button(app, `身份证${side}`).click()
    // The chooser may open at once after the tap, so waiting for it has to begin before.
    const chooser = page.waitForEvent('filechooser')
    await button(app, '从相册选择').click()
    // Permission is asked for with the first photo alone. Waiting for the question a second time
    // would hang until the test timed out.
    if (side === '正面') await button(app, '仅在使用中允许').click()
    await (await chooser).setFiles({ name: `${side}.png`, mimeType: 'image/png', buffer: PHOTO })
    // The picture shows in its place before the next side is begun.
    await expect(button(app, `身份证${side}`).locator('img')).toBeVisible()
  }
  await button(app, '立即支付').click()
  await expect(page.getByRole('radio', { name: '银行卡快捷支付' })).toBeVisible()
  // Who comes back has told it all.
  await page.goBack()
  // No form is filled in this time. The order reaches payment only if name, number and both
  // pictures were kept.
  await order()
  const payByCard = async () => {
    await page.getByRole('radio', { name: '银行卡快捷支付' }).click()
    await button(app, '确认支付').click()
    await page.getByRole('radio', { name: /中国银行/ }).click()
    await page.getByRole('dialog').getByRole('button', { name: '确认支付' }).click()
    await expect(page.getByText('短信已发送')).toBeVisible()
    // The code is keyed in digit by digit, and as with the payment password no further button
    // follows.
    for (const digit of await app.lastCode()) {
      await page.getByRole('dialog').getByRole('button', { name: digit, exact: true }).click()
    }
  }
  await payByCard()
  await expect(page.locator('.order-card').first()).toContainText('待发货')

  // Who leaves before the bank has answered sees it on the page below.
  await app.open('/shop/goods', { id: '61' })
  await button(app, '我知道了').click()
  await order()
  await expect(page.getByRole('radio', { name: '银行卡快捷支付' })).toBeVisible()
  // The payment page is left and entered again from the order's details, so that these lie below
  // it when the user goes back.
  await app.open('/order/list')
  await page.locator('.order-card').first().getByRole('button', { name: /^订单/ }).click()
  await page.getByRole('region', { name: '订单详情' }).getByRole('button', { name: '立即支付' }).click()
  let answer = () => {}
  const hasLeft = new Promise<void>(resolve => (answer = resolve))
  // The server confirms the payment, but its answer is held until the end of the test. The page
  // can learn of the success only by asking for the order.
  await page.route('**/yse/pay/confirm', async route => {
    const response = await route.fetch()
    await hasLeft
    await route.fulfill({ response })
  })
  await payByCard()
  // Twelve seconds pass on the replaced clock at once, after which the way out without waiting is
  // offered.
  await page.clock.runFor(12_000)
  await button(app, '不等了，返回').click()
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(page.getByRole('heading', { name: '待发货' })).toBeVisible()
  // Lets the held handler finish, so that it doesn't stay pending when the test ends.
  answer()
})

test('what is ordered with a group is picked up where one likes, for a deposit and later the rest', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/confirm/goods', { group_booking_id: '2', express: '1' })
  await page.getByRole('button', { name: /自提点：文三路便利店/ }).click()
  await page.getByRole('radio', { name: /翠苑一区/ }).click()
  await expect(page.getByText('预付款：')).toBeVisible()
  await button(app, '立即支付').click()
  await expect(button(app, '确认支付')).toBeVisible()
  // The order is left unpaid on purpose, to be found in the list and have its deposit paid from
  // there.
  await app.open('/order/list')
  await page.locator('.order-card').first().getByRole('button', { name: /^订单/ }).click()
  await expect(page.getByText('自动关闭')).toBeVisible()
  await button(app, '付款').click()
  await payWithDigits(app, '123456')
  await expect(page.getByText(/剩.*截团/)).toBeVisible()
  await expect(page.getByText('已付预付款￥36.70')).toBeVisible()

  // The second group covers the other half: after the deposit the rest can't be paid until the
  // group has ended.
  await app.open('/order/confirm/goods', { group_booking_id: '1' })
  await button(app, '立即支付').click()
  await payWithDigits(app, '123456')
  const order = page.locator('.order-card').first()
  await expect(order).toContainText('已付预付款')
  await order.getByRole('button', { name: /^订单/ }).click()
  await expect(page.getByText('截团后再付款')).toBeVisible()
  // Before the end there must be no button for the rest, not merely one that refuses.
  await expect(button(app, '立即支付')).toHaveCount(0)

  // Two days are let pass for the group to end, after which the same order can be paid in full.
  await app.passDays('到明天')
  await app.passDays('到明天')
  await button(app, '立即支付').click()
  await payWithDigits(app, '123456')
  await expect(page.getByRole('heading', { name: '待发货' })).toBeVisible()
})

test('a flash sale gives each person his share, and no more', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/shop/goods', { id: '5' })
  await button(app, '立即购买').first().click()
  await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).click()
  await expect(page.getByRole('heading', { name: '确认订单' })).toBeVisible()
  const more = page.getByRole('region', { name: '确认订单' }).getByRole('button', { name: '增加' })
  // From one piece the first tap gives two, and the second would give three, which the limit of
  // two stops.
  await more.click()
  await more.click()
  await expect(page.getByText('活动限购2件')).toBeVisible()
  await button(app, '立即支付').click()
  // Two pieces at ￥33.90 each, so the refused third one has not slipped into the price.
  await expect(page.locator('header .amount')).toHaveText('￥67.80')
  // The share is now bound up in the unpaid order. Asking for one more piece by a link must lead
  // to that order and not make another.
  await app.open('/order/confirm/seckill_goods', {
    seckill_id: '1',
    is_seckill: 'true',
    goods_id: '5',
    goods_sku_id: '501',
    num: '1',
  })
  await expect(page.getByText('请到订单列表付款或取消')).toBeVisible()
})

test('a flash sale’s order that has parts asks the record of one of them whether it is paid', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await page.route('**/api/seckill/orders/*', async route => {
    const { data } = await (await route.fetch()).json()
    // The real order becomes the main one, and 901 is named as one of its parts, so the two
    // numbers can be told apart in the request below.
    await route.fulfill({ json: { error_msg: 'ok', data: { main_order_id: data.order_id, order_id: 901 } } })
  })
  const flash = { seckill_id: '1', is_seckill: 'true', goods_id: '5', goods_sku_id: '501', num: '1' }
  await app.open('/order/confirm/seckill_goods', flash)
  await button(app, '立即支付').click()
  await page.getByRole('radio', { name: '微信支付' }).click()
  // An ok without data leaves open whether anything was paid, which forces the page to ask the
  // server.
  await page.route('**/api/shop/order/pay', route => route.fulfill({ json: { error_msg: 'ok' } }))
  const asked = page.waitForRequest('**/api/shop/orders/*')
  await button(app, '确认支付').click()
  // The request must name the part, 901, and not the main order.
  expect((await asked).url()).toMatch(/901$/)
})

const CONFIRM = '/order/confirm/goods'
const SHARE = { seckill_id: '1', goods_id: '5', goods_sku_id: '501', num: '2' }

// A row holds the words for the title, the API path whose answer is lost, the page to open, its
// query and the price due. The kinds of order go through different paths and pages, but the same
// promise is checked for them.
for (const [what, path, route, query, due] of [
  ['a cart', 'shop/orders', CONFIRM, { cart: '[{"id":1},{"id":2}]' }, '￥298.80'],
  ['a place in a flash sale', 'shop/orders', CONFIRM, SHARE, '￥67.80'],
  ['a basket of a group', 'group/booking/goods/orders', CONFIRM, { group_booking_id: '1' }, '￥39.00'],
  ['a bag', 'goods_joint/order', '/order/confirm/gift_bag', { comb_id: '1' }, '￥123.90'],
] as const)
  test(`who orders ${what} gets it once, though the answer is lost, and for the same price again`, async ({ app }) => {
    const { page } = app
    await app.as('小满')
    await app.loseAnswer(`**/api/${path}`)
    // The second round repeats the same order, though the first has already taken the goods or the
    // share. It must lead to the order that exists and show the same price.
    for (const _ of [1, 2]) {
      await app.open(route, query)
      await expect(page.locator('.sum .price-text')).toHaveText(due)
      await button(app, '立即支付').click()
      await expect(page.locator('header .amount')).toHaveText(due)
      // count() looks once and doesn't wait. It comes after the amount is shown, when a message
      // about the lost answer would have been no use to anyone.
      expect(await page.getByText('网络开小差了').count()).toBe(0)
    }
    // Two cards are one older order and one from both rounds together. An order made anew in the
    // second round would give three.
    await app.open('/order/list', { status: '0' })
    // The other one was there before.
    await expect(page.locator('.order-card')).toHaveCount(2)
  })

test('who doesn’t wait for an order that may still come is sent to the list', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  await app.open('/shop/goods', { id: '1' })
  await button(app, '立即购买').first().click()
  // The confirmation page asks for the list of orders when it opens. That answer must be in before
  // the server falls silent, as the pattern below catches the list and the new order alike.
  const listed = page.waitForResponse('**/api/shop/orders?*')
  await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).click()
  await listed
  // From now on the server says nothing.
  await page.route(/\/api\/shop\/orders(\?|$)/, () => undefined)
  const sent = page.waitForRequest('**/api/shop/orders')
  await button(app, '立即支付').click()
  // Going back sooner could mean that no order was sent, and then there would be no open result to
  // report.
  await sent
  await page.goBack()
  await expect(page.getByText('没有收到下单结果，请稍后到订单列表查看')).toBeVisible()
})

test('an order doesn’t wait for a list that never comes', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  // A handler that does nothing leaves the request hanging, which is harder on the page than an
  // error, because no failure ends the waiting.
  await page.route('**/api/shop/orders?*', () => undefined)
  await app.open('/order/confirm/goods', { goods_id: '1', num: '1' })
  await button(app, '立即支付').click()
  await expect(button(app, '确认支付')).toBeVisible()
})

test('who comes too late to a flash sale by a link is led home', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  // The order number -1 tells that the goods are gone. It must not be taken for a number to pay.
  await page.route('**/seckill/pollings?*', route =>
    route.fulfill({ json: { error_msg: 'ok', data: { order_id: -1 } } }),
  )
  await app.open(CONFIRM, SHARE)
  await button(app, '立即支付').click()
  await expect(page.getByText('商品已被抢购一空')).toBeVisible()
  await expect(page).toHaveURL(/pages\/index\/index$/)
})

test('who orders with a group that is paid after its end has nothing to pay yet', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await page.route('**/api/shop/orders', async route => {
    const { data } = await (await route.fetch()).json()
    // The answer is cut down to the order's number, so nothing in it tells that payment comes
    // later. The page has to know that from the group.
    await route.fulfill({ json: { error_msg: 'ok', data: { order_id: data.order_id } } })
  })
  await app.open(CONFIRM, { group_booking_id: '3' })
  // It is there also where a look for it gets no answer.
  await page.route('**/api/shop/master/orders?*', route => route.abort())
  // The look for the order is aborted as well, so the number in the answer must be enough to call
  // it made. The button says 立即下单, as nothing is paid yet.
  await button(app, '立即下单').click()
  await expect(page.getByText('下单成功，请等待截团后付款')).toBeVisible()
  await expect(page).toHaveURL(/order\/list$/)
})

test('that an order is paid only after its group’s end is known also where the app was ended before its answer', async ({
  app,
}) => {
  const { page } = app
  await app.as('小满')
  let isMade = false
  // The order is made, but the handler neither answers nor aborts, so the page is still waiting
  // when it is reloaded.
  await page.route('**/api/shop/orders', async route => {
    await route.fetch()
    isMade = true
  })
  await app.open(CONFIRM, { group_booking_id: '3' })
  await button(app, '立即下单').click()
  // The reload must wait for this, or it could cut the request off before the order exists.
  await expect.poll(() => isMade).toBe(true)
  // The pending request dies with the page, so the message afterwards has to come from what was
  // kept beyond the reload.
  await page.reload()
  await expect(page.getByText('下单成功，请等待截团后付款')).toBeVisible()
})

test('who changes his order while nobody knows whether it was made finds it first, and then orders another', async ({
  app,
}) => {
  const { page } = app
  await app.as('周代理')
  await app.open('/shop/goods', { id: '1' })
  const choose = async () => {
    await button(app, '立即购买').first().click()
    await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).click()
  }
  const sum = page.locator('.sum .price-text')
  const amount = page.locator('header .amount')
  const lists = '**/api/shop/orders?*'
  await choose()
  await expect(sum).toHaveText('￥190.20')
  // Both ways of learning about the order are closed: the list fails and the answer to the order
  // is lost. The page can then only say that it doesn't know.
  await page.route(lists, route => route.abort())
  await app.loseAnswer('**/api/shop/orders')
  await button(app, '立即支付').click()
  await expect(page.getByText('没有收到下单结果，请稍后到订单列表查看')).toBeVisible()
  // With the list back, the change of quantity below is the moment when the page can find the
  // earlier order.
  await page.unroute(lists)
  await page.getByRole('region', { name: '确认订单' }).getByRole('button', { name: '增加' }).click()
  // Not what he has chosen by now.
  await expect(page.getByText('上一笔订单下单成功')).toBeVisible()
  // The amount is that of the one piece ordered first, not of the two chosen since.
  await expect(amount).toHaveText('￥190.20')

  await page.goBack()
  await choose()
  // With the coupon that his order holds, and a word to the seller.
  await expect(sum).toHaveText('￥190.20')
  // The same goods with a message are no longer the same order, so this must not simply lead back
  // to the first one.
  await page.getByRole('textbox', { name: '给卖家留言' }).fill('快点')
  await button(app, '立即支付').click()
  await expect(amount).toHaveText('￥190.20')
  await page.goBack()
  await choose()
  await page.getByRole('region', { name: '确认订单' }).getByRole('button', { name: '增加' }).click()
  // The new price has to be there before ordering, or the order might go out with the old
  // quantity.
  await expect(sum).not.toHaveText('￥190.20')
  await button(app, '立即支付').click()
  await expect(button(app, '确认支付')).toBeVisible()
  // Three unpaid cards are the order of two pieces, the one with the message and an older one. The
  // first attempt has no card beside the one with the message.
  await app.open('/order/list', { status: '0' })
  // The last one was there before.
  await expect(page.locator('.order-card')).toHaveCount(3)
  // Newer orders stand further up, so the second card is the one that was given the message.
  await page.locator('.order-card').nth(1).getByRole('button', { name: /^订单/ }).click()
  await expect(page.getByText('快点')).toBeVisible()
})

test('who leaves before his payment is answered hears at once that it has arrived', async ({ app }) => {
  const { page } = app
  await page.clock.install()
  await app.as('小满')
  await app.open('/order/detail', { order_id: '901' })
  await button(app, '立即支付').click()
  await expect(page.getByRole('radio', { name: /余额/ })).toBeVisible()
  await page.getByRole('radio', { name: /余额/ }).click()
  // The promise resolves when the server has carried out the payment. Its answer is not passed on,
  // so the page is left waiting.
  const paid = new Promise<void>(resolve => {
    void page.route('**/api/shop/order/pay', async route => {
      // Requests to the same path with other methods go on as usual, so that the promise stands
      // for a payment and nothing else.
      if (route.request().method() !== 'POST') return route.fallback()
      await route.fetch()
      resolve()
    })
  })
  await payWithDigits(app, '123456')
  await paid
  // The clock moves on only after the payment has arrived, so the way out is taken while the order
  // is paid and the page doesn't know it.
  await page.clock.runFor(12_000)
  await button(app, '不等了，返回').click()
  // As no answer came, the success shown here must come from a fresh look at the order.
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(page.getByRole('heading', { name: '待发货' })).toBeVisible()
})

test('a link names the lines of the cart that are fetched by either name', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  const sum = page.locator('.sum .price-text')
  // The link may name a line as id with a number or as cart_id with a string, and both have to
  // mean the same line.
  for (const line of ['{"id":1}', '{"cart_id":"1"}']) {
    await app.open('/order/confirm/mention_goods', { cart: `[${line}]`, express: '1' })
    const before = (await sum.textContent())!
    await page.getByRole('button', { name: '增加' }).click()
    // A changed sum shows that the line was found and that its quantity can still be altered.
    await expect(sum).not.toHaveText(before)
  }
})

test('what is fetched downstairs costs no freight, and points pay a part', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/micropage/micropage', { id: '15' })
  await button(app, '楼下自提').click()
  await page.getByRole('button', { name: /自提点：文三路便利店/ }).click()
  await page.getByRole('radio', { name: /翠苑一区/ }).click()
  await page.getByRole('switch', { name: /积分/ }).click()
  const sum = page.locator('.sum .price-text')
  // A tenth of the price is paid with points: ￥69.90 less ￥6.99 makes ￥62.91, with no freight on
  // top.
  await expect(sum).toHaveText('￥62.91')
  // Of five pieces a tenth is more than she has points for.
  const num = page.getByRole('textbox', { name: '数量' })
  // Five pieces cost ￥349.50, of which a tenth would be ￥34.95. The sum of ￥316.70 leaves ￥32.80
  // to the points, so what she has sets the limit.
  await num.fill('5')
  // Tab leaves the field, by which the typed number is taken over.
  await num.press('Tab')
  await expect(sum).toHaveText('￥316.70')
  await button(app, '立即支付').click()
  await expect(page.locator('header .amount')).toHaveText('￥316.70')
})
