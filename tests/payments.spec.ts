import { expect, test, type App } from './app'

test.use({ viewport: { width: 1300, height: 950 } })

test('a friend scans the shared code and pays the order', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  await app.open('/order/list', { status: '0' })
  await page.getByRole('button', { name: '立即支付' }).click()
  await page.getByRole('radio', { name: '二维码支付' }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  const opened = page.waitForEvent('popup')
  await page.getByRole('link', { name: '朋友扫码' }).click()
  const friend = await opened
  const pay = friend.getByRole('button', { name: '确认支付' })
  await expect(pay).toBeVisible()
  // Before the payment service has opened nothing is paid.
  await friend.route('**/order/replace/pay?*', route => route.abort(), { times: 1 })
  await pay.click()
  await expect(friend.getByText('付款没有完成，请重新支付')).toBeVisible()
  await pay.click()
  await friend.getByRole('button', { name: '取消', exact: true }).click()
  await pay.click()
  await friend.getByRole('button', { name: '付款成功' }).click()
  await expect(friend.getByText('支付成功', { exact: true })).toBeVisible()
  await expect(pay).toBeHidden()

  await page.getByRole('button', { name: '我已付款' }).click()
  await expect(page.getByText('暂无订单')).toBeVisible()
})

test('an order is paid in the list also where the server hears of it late', async ({ app }) => {
  const { page } = app
  await page.route('**/simulator/payment', async route => {
    await route.fulfill({ json: { error_msg: 'ok', data: { state: 'paid' } } })
    await new Promise(resolve => setTimeout(resolve, 2500))
    await route.fetch()
  })
  await app.as('小满')
  await app.open('/order/list', { status: '0' })
  await page.getByRole('button', { name: '立即支付' }).click()
  await page.getByRole('radio', { name: '微信' }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  await page.getByRole('button', { name: '付款成功' }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(page.getByText('暂无订单')).toBeVisible()
})

/** 小满 is about to pay an order, from its own page. */
async function openPayPage(app: App) {
  await app.as('小满')
  await app.open('/order/detail', { order_id: '901' })
  await app.page.getByRole('button', { name: '立即支付' }).click()
}

/** Begins to pay her order and gives the number by which the payment service knows it. */
async function begin({ page }: App) {
  await page.getByRole('radio', { name: '微信支付' }).click()
  const asked = page.waitForResponse(
    answer => answer.request().method() === 'POST' && answer.url().endsWith('order/pay'),
  )
  await page.getByRole('button', { name: '确认支付' }).click()
  const { data } = await (await asked).json()
  await expect(page.getByRole('button', { name: '付款成功' })).toBeVisible()
  return data.sign.out_trade_no as string
}

/** The payment service tells the server that it has the money, whatever it tells the phone. */
const arrive = ({ page, server }: App, out_trade_no: string) =>
  page.request.post(`${server.address}/simulator/payment`, { data: { out_trade_no } })

/** Her order is paid, but not by her. */
async function payElsewhere(app: App) {
  const answer = await app.page.request.post(`${app.server.address}/api/shop/order/pay`, {
    headers: { Authorization: 'phone' },
    data: { order_id: 901, type: 'wechatpay' },
  })
  await arrive(app, (await answer.json()).data.sign.out_trade_no)
}

for (const [said, hasMoney, words, state] of [
  ['取消', true, '支付成功', '待发货'],
  ['失败', true, '支付成功', '待发货'],
  ['取消', false, '取消支付', '待付款'],
  ['失败', false, '付款没有完成', '待付款'],
] as const) {
  test(`a payment service that says ${said} and ${hasMoney ? 'has' : 'hasn’t'} the money: ${words}`, async ({
    app,
  }) => {
    const { page } = app
    await openPayPage(app)
    const number = await begin(app)
    if (hasMoney) await arrive(app, number)
    await page.getByRole('button', { name: said, exact: true }).click()
    await expect(page.getByText(words)).toBeVisible()
    await expect(page.getByRole('heading', { name: state })).toBeVisible()
  })
}

test('money that arrives after a cancelled payment is heard of', async ({ app }) => {
  const { page } = app
  await openPayPage(app)
  const number = await begin(app)
  await page.getByRole('button', { name: '取消', exact: true }).click()
  await expect(page.getByText('取消支付')).toBeVisible()
  await expect(page.getByRole('heading', { name: '待付款' })).toBeVisible()
  await arrive(app, number)
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(page.getByRole('heading', { name: '待发货' })).toBeVisible()
})

test('nobody reads a refusal of what turns out to be paid', async ({ app }) => {
  const { page } = app
  await openPayPage(app)
  await page.getByRole('radio', { name: '微信支付' }).click()
  await payElsewhere(app)
  let answer = () => {}
  const isAsked = new Promise<void>(resolve => {
    void page.route('**/api/shop/orders/901', async route => {
      resolve()
      await new Promise<void>(go => (answer = go))
      await route.continue()
    })
  })
  await page.getByRole('button', { name: '确认支付' }).click()
  await isAsked
  await expect(page.getByText('订单不需要付款')).toHaveCount(0)
  answer()
  await expect(page.getByText('支付成功')).toBeVisible()
})

test('who goes back while the payment service is open finds his order paid', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/list', { status: '0' })
  await page.getByRole('button', { name: '立即支付' }).click()
  await begin(app)
  await page.goBack()
  await expect(page.getByText('没有收到付款结果')).toBeVisible()
  await page.getByRole('button', { name: '付款成功' }).click()
  await expect(page.getByText('上一笔订单支付成功')).toBeVisible()
  await expect(page.getByText('暂无订单')).toBeVisible()
})

test('a payment service that says nothing keeps nobody, and is heard later if it has the money', async ({ app }) => {
  const { page } = app
  await openPayPage(app)
  await begin(app)
  await app.leaveAndReturn()
  await expect(page.getByText('没有收到付款结果')).toBeVisible()
  await expect(page.getByRole('button', { name: '确认支付' })).toBeEnabled()
  await page.getByRole('button', { name: '付款成功' }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(page.getByRole('heading', { name: '待发货' })).toBeVisible()
})

test('an empty answer is no payment, and who doesn’t know asks for none', async ({ app }) => {
  const { page } = app
  await openPayPage(app)
  await page.route('**/api/shop/order/pay', route => route.fulfill({ json: { error_msg: 'ok' } }))
  await page.getByRole('radio', { name: '易宝支付宝二维码支付' }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  await expect(page.getByText('付款没有完成')).toBeVisible()
  await page.route('**/api/shop/orders/901', route => route.abort(), { times: 1 })
  await page.getByRole('button', { name: '确认支付' }).click()
  await expect(page.getByText('没有收到付款结果')).toBeVisible()
})

test('who has just ordered and paid reads so, though the answer got lost', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/confirm/goods', { goods_id: '1', num: '1' })
  await page.getByRole('button', { name: '立即支付' }).click()
  await page.getByRole('radio', { name: /余额/ }).click()
  await app.loseAnswer('**/api/shop/order/pay')
  await page.getByRole('button', { name: '确认支付' }).click()
  for (const digit of '123456') await page.getByRole('dialog').getByRole('button', { name: digit, exact: true }).click()
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(page.locator('.order-card').first()).toContainText('待发货')
})

for (const { what, route, query, call, taps, end } of [
  {
    what: 'an exchange of points',
    route: '/integral/confirm/goods',
    query: { product_id: '2003', num: '1' },
    call: 'integral/shop/integral/orders',
    taps: ['确认兑换', '兑换'],
    end: /change\/record/,
  },
  {
    what: 'an order',
    route: '/order/confirm/goods',
    query: { goods_id: '1', num: '1' },
    call: 'shop/orders',
    taps: ['立即支付'],
    end: /order\/pay\/pay/,
  },
  {
    what: 'a ticket',
    route: '/subPackages/myTickets/particpantInfo',
    query: { id: '1', num: '1' },
    call: 'tickets/v2/*',
    taps: ['确定'],
    end: /myTickets$/,
  },
]) {
  test(`${what} whose app was ended before its answer is made once`, async ({ app }) => {
    const { page } = app
    const isTicket = what === 'a ticket'
    let made = 0
    await page.route(`**/${call}`, async (route, request) => {
      if (request.method() !== 'POST') return route.fallback()
      // Not every server knows by its number what it has made before.
      const { request_no: _, ...data } = request.postDataJSON()
      await route.fetch({ postData: data })
      made++
    })
    await app.as('小满')
    await app.open(route, query)
    if (isTicket) {
      await page.getByRole('textbox', { name: '参会人' }).fill('小宇')
      await page.getByRole('radio', { name: 'M', exact: true }).click()
    }
    const order = async () => {
      for (const name of taps) await page.getByRole('button', { name, exact: true }).click()
    }
    await order()
    await expect.poll(() => made).toBe(1)
    await page.reload()
    // The others look as soon as they ask for a price.
    if (isTicket) await order()
    await expect(page).toHaveURL(end)
    expect(made).toBe(1)
  })
}

test('what a reseller buys and pays at once is bought once, though the app was ended before its answer', async ({
  app,
}) => {
  const { page } = app
  await app.as('周代理')
  await app.open('/order/list', { type: '4' })
  const answer = await page.request.get(`${app.server.address}/api/agency/replenish/goodses`, {
    headers: { Authorization: 'phone' },
  })
  const { sku, sale_price } = (await answer.json()).list.data.at(-1)
  const goods = JSON.stringify([{ sku_id: sku[0].id, num: 2 }])
  await app.open('/order/pay/pay_distribution', { goods, amount: String(sale_price * 2) })
  let made = 0
  await page.route('**/order/create/pays', async route => {
    await route.fetch()
    made++
  })
  await page.getByRole('radio', { name: /余额支付/ }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  for (const digit of '123456') await page.getByRole('dialog').getByRole('button', { name: digit, exact: true }).click()
  await expect.poll(() => made).toBe(1)
  await page.reload()
  await expect(page.getByText('支付成功')).toBeVisible()
  await expect(page).toHaveURL(/order\/list/)
  expect(made).toBe(1)
})

for (const [what, hasMoney, words, state] of [
  ['has', true, '支付成功', '待发货'],
  ['hasn’t', false, '没有收到付款结果', undefined],
] as const) {
  test(`an app that was ended while the payment service ${what} the money looks how it stands`, async ({ app }) => {
    const { page } = app
    await openPayPage(app)
    const number = await begin(app)
    if (hasMoney) await arrive(app, number)
    await page.reload()
    await expect(page.getByText(words)).toBeVisible()
    await expect(page.getByText('订单不需要付款')).toHaveCount(0)
    if (state) return expect(page.getByRole('heading', { name: state })).toBeVisible()
    // It may arrive later.
    await expect(page.getByRole('button', { name: '确认支付' })).toBeEnabled()
    await arrive(app, number)
    await app.leaveAndReturn()
    await expect(page.getByText('支付成功')).toBeVisible()
    await expect(page.getByRole('heading', { name: '待发货' })).toBeVisible()
  })
}

test('who pays an order that has been closed meanwhile reads that his money comes back', async ({ app }) => {
  const { page } = app
  await openPayPage(app)
  await begin(app)
  await page.request.post(`${app.server.address}/simulator/clock`, { data: { days: 1 } })
  // The phone stays in its day: it would start anew once more to follow.
  await page.route('**/simulator/clock', route => route.fulfill({ json: { data: { days: 0 } } }))
  await page.getByRole('button', { name: '付款成功' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('订单已经不能付款，扣款会原路退回')
  await expect(page.getByText('操作成功')).toHaveCount(0)
  // He hasn't read it yet when the app ends.
  await page.reload()
  await expect(page.getByRole('alertdialog')).toContainText('订单已经不能付款，扣款会原路退回')
  await page.getByRole('alertdialog').getByRole('button').click()
  await expect(page).toHaveURL(/order\/detail$/)
})

test('an order that a friend has paid meanwhile has neither expired nor anything left to pay', async ({ app }) => {
  const { page } = app
  await page.clock.install()
  await openPayPage(app)
  await expect(page.getByRole('radio', { name: '余额支付 （￥' })).toBeVisible()
  await payElsewhere(app)
  // An answer that comes late sets the clock back once more.
  await expect(async () => {
    await page.clock.fastForward('48:00:00')
    await expect(page.getByText('支付成功')).toBeVisible({ timeout: 2000 })
  }).toPass()
  await expect(page.getByText('当前订单已过期')).toHaveCount(0)
})

test('an order whose time runs out while it is being paid closes only its pay page', async ({ app }) => {
  const { page } = app
  await page.route('**/api/shop/order/pay?*', async route => {
    const { data } = await (await route.fetch()).json()
    data.order.valid_time = Math.floor(Date.now() / 1000) + 6
    await route.fulfill({ json: { error_msg: 'ok', data } })
  })
  await app.as('小满')
  await app.open('/order/list', { status: '0' })
  await page.locator('.order-card').click()
  await page.getByRole('region', { name: '订单详情' }).getByRole('button', { name: '立即支付' }).click()
  await page.getByRole('radio', { name: '微信支付' }).click()
  const isOver = page.getByText('00:00:00').waitFor()
  await page.route('**/api/shop/order/pay*', async route => {
    await isOver
    await route.fulfill({ status: 400, json: { error_code: 'OVER', error_msg: '订单已关闭' } })
  })
  await page.getByRole('button', { name: '确认支付' }).click()
  await expect(page.getByText('当前订单已过期')).toBeVisible()
  await page.waitForTimeout(1000)
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page).toHaveURL(/order\/detail$/)
})

test('an order says how it stands on each return, and after a cancellation without an answer', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  const { data } = await (
    await page.request.post(`${app.server.address}/api/shop/orders`, {
      headers: { Authorization: 'phone' },
      data: { goods_id: 1, num: 1, user_address_id: 1 },
    })
  ).json()
  await app.open('/order/detail', { order_id: data.order_id })
  await app.loseAnswer('**/api/shop/order/cancels/*')
  await page.getByRole('button', { name: '取消订单' }).click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(page.getByRole('heading', { name: '已取消' })).toBeVisible()

  await openPayPage(app)
  const number = await begin(app)
  await page.getByRole('button', { name: '取消', exact: true }).click()
  await expect(page.getByRole('heading', { name: '待付款' })).toBeVisible()
  await arrive(app, number)
  await app.leaveAndReturn()
  await expect(page.getByRole('heading', { name: '待发货' })).toBeVisible()
})

test('a card that is refused after one has gone back names what it was to pay', async ({ app }) => {
  const { page } = app
  const answer = (path: string, json: object) => page.route(path, route => route.fulfill({ json }))
  const card = { id: 1, bank_name: '工商银行', bank_no: '6222021202000123456', protocol_no: 'P1' }
  await answer('**/api/yse/user/bankcards', { error_msg: 'ok', data: [card] })
  await answer('**/api/user/recharges', { error_msg: 'ok', data: { bizResponseJson: { paygateBizSn: 'S1' } } })
  let refuse = () => {}
  const left = new Promise<void>(resolve => (refuse = resolve))
  await page.route('**/api/yse/pay/confirm', async route => {
    await left
    await route.fulfill({ status: 400, json: { error_code: 'CODE', error_msg: '验证码错误' } })
  })
  await app.as('小满')
  await app.open('/service/mywallet')
  await page.getByRole('button', { name: '余额充值' }).click()
  await page.getByLabel('充值金额').fill('10')
  await page.getByRole('radio', { name: '银行卡快捷支付' }).click()
  await page.getByRole('button', { name: '确认充值' }).click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await page.getByRole('radio', { name: /工商银行/ }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确认支付' }).click()
  for (const digit of '123456') await page.getByRole('dialog').getByRole('button', { name: digit, exact: true }).click()
  await page.goBack()
  refuse()
  await expect(page.getByRole('alertdialog', { name: '充值' })).toContainText('验证码错误')
})

const order = { timeStamp: '1', nonceStr: 'n', package: 'p', signType: 'RSA', paySign: 's', orderNo: 'A&1' }
const param = encodeURIComponent(JSON.stringify(order))

test('a web page of ours has the app pay and shows what came of it; other pages have nothing paid', async ({ app }) => {
  const { page } = app
  const openAfter = async (address: string) => {
    await page.evaluate(last => localStorage.setItem('molvi.webviewUrl', JSON.stringify(last)), address)
    await app.open('/webvieWxPay/webvieWxPay', { param })
  }
  const nothing = page.getByText('没有可以支付的订单')
  // A plain link, on a phone that has opened no web page yet.
  await app.open('/webvieWxPay/webvieWxPay', { param })
  await expect(nothing).toBeVisible()
  await openAfter('https://elsewhere.example')
  await expect(nothing).toBeVisible()
  await openAfter('http://localhost')
  await page.getByRole('button', { name: '取消', exact: true }).click()
  await expect(page.frameLocator('iframe').getByText('订单 A&1')).toBeVisible()
  await expect(page.frameLocator('iframe').getByRole('heading', { name: '支付没有完成' })).toBeVisible()
  // The phone may end the app while the service is open, which mustn't open twice.
  await openAfter('http://localhost')
  await expect(page.getByText('正在支付...')).toBeVisible()
  await page.reload()
  await expect(page.getByText('没有收到付款结果')).toBeVisible()
  await expect(page.getByText('正在支付...')).toHaveCount(0)
  // Nobody has to wait for a payment service that says nothing.
  await page.clock.install()
  await openAfter('http://localhost')
  await expect(page.getByText('正在支付...')).toBeVisible()
  await page.clock.runFor(10_000)
  await expect(page.getByRole('button', { name: '不等了，返回' })).toBeVisible()
})
