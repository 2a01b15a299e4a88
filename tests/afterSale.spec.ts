/*
 * Follows what comes after a purchase: requests for return, exchange and resending, reviews with
 * pictures, and the sums a refund page announces. The helpers near the top split the work between
 * the customer, who fills forms on the phone, and the desk, whose buttons are on the same page, so
 * one test can play both sides in turn. A request has to be submitted before the desk can decide
 * on it, and a return must be agreed to before its waybill can be entered. The last test places
 * and pays its orders by direct calls to the server and uses the pages just to read the result.
 */
import { expect, test, type App } from './app'

// The after-sale desk stands beside the phone.
test.use({ viewport: { width: 1300, height: 950 } })

/**
 * Held in the code so that uploads need no file on disk. It has to be an image the browser can
 * draw, since the review test checks that the uploaded picture has a width.
 */
const PHOTO = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

/**
 * Without exact, a name also matches as part of a longer one: 提交 would find 确认提交 as well.
 */
const button = ({ page }: App, name: string) => page.getByRole('button', { name, exact: true })

/** The first one: the phone asks whether the app may see the album. */
async function addPhoto(app: App) {
  // Listening begins before the permission is given, because the file chooser may open at once
  // after that tap.
  const chooser = app.page.waitForEvent('filechooser')
  await button(app, '仅在使用中允许').click()
  await (await chooser).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer: PHOTO })
  await expect(button(app, '查看第1张图片')).toBeVisible()
}

/** Two taps that close together are one to the app; no finger is that quick on a page that has just come. */
const lookAtIt = ({ page }: App) => page.waitForTimeout(250)

/** Opens the form of a kind for one of the things in the order that is on its way. */
async function askFor(app: App, kind: string, goods: string) {
  const { page } = app
  await card(app).getByRole('button', { name: '申请售后' }).click()
  await page.getByRole('button', { name: new RegExp(`^${kind}`) }).click()
  await expect(page.getByRole('button', { name: /^申请原因/ })).toBeVisible()
  const batch = page.getByRole('button', { name: /^批量/ })
  // isVisible answers immediately and doesn't wait, so the reason row above must have appeared
  // first. Where the form offers no batch choice, this step is skipped.
  if (await batch.isVisible()) {
    await lookAtIt(app)
    await batch.click()
    await page.getByRole('checkbox', { name: goods }).click()
    await button(app, '确定').click()
  }
  await expect(page.getByText('申请数量')).toBeVisible()
}

/** The order that is on its way with three things. */
const card = ({ page }: App) => page.locator('.order-card').filter({ hasText: '分格饭盒' }).first()

/** Somebody at the after-sale desk decides. */
const decide = ({ page }: App, kind: string, action: string) =>
  page
    .getByRole('listitem')
    .filter({ hasText: `${kind}，` })
    .getByRole('button', { name: action, exact: true })
    .first()
    .click()

// The three requests use up the three things of one order, each ending differently: the return
// runs its full course, the exchange is refused and the missing item is sent again.
test('one thing goes back with a photo and a waybill, one is exchanged, a missing one is sent again', async ({
  app,
}) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/list', { status: '2' })

  await askFor(app, '退货', '高蛋白鸡胸肉')
  await page.getByRole('button', { name: /^申请原因/ }).click()
  await page.getByRole('radio', { name: '质量问题' }).click()
  await button(app, '确定').click()
  await page.getByRole('textbox', { name: '具体原因' }).fill('有一袋漏气')
  await button(app, '添加图片').click()
  await addPhoto(app)
  // The answer gets lost on its way: the form finds its request.
  await app.loseAnswer('**/api/shop/order/refund')
  await button(app, '提交').click()
  await expect(page.getByText('退货申请提交成功')).toBeVisible()
  await expect(card(app)).toContainText('售后中')

  await askFor(app, '换货', '魔芋蛋糕')
  await expect(page.getByText('文三路 90 号')).toBeVisible()
  await button(app, '提交').click()
  await expect(page.getByText('换货申请提交成功')).toBeVisible()
  await askFor(app, '补发商品', '分格饭盒')
  await button(app, '提交').click()
  await expect(page.getByText('补发商品申请提交成功')).toBeVisible()
  // Each of the three things now has a request, so there is nothing left to ask for.
  await expect(card(app).getByRole('button', { name: '申请售后' })).toBeHidden()

  // The desk decides in another order than the requests were made; decide finds each by its kind
  // followed by a comma.
  await decide(app, '补发商品', '补发')
  await decide(app, '换货', '驳回')
  await decide(app, '退货', '同意')
  await card(app).getByRole('button', { name: '售后详情' }).click()
  const requests = page.getByRole('article')
  await expect(requests).toHaveCount(3)
  await expect(requests.filter({ hasText: '补发商品' })).toContainText('售后成功')
  await expect(requests.filter({ hasText: '换货' })).toContainText('售后被驳回')
  // The return was asked for first and stands last in the list, which is also why the final check
  // reads the last article.
  await page
    .getByRole('button', { name: /^查看售后/ })
    .last()
    .click()
  await expect(page.getByText('有一袋漏气')).toBeVisible()
  await button(app, '确认提交').click()
  await expect(page.getByText('请填写退货物流单号')).toBeVisible()
  const waybill = page.getByRole('textbox', { name: '退货物流单号' })
  // An empty number and one of two characters are stopped with different messages; the full one is
  // let through and moves the request on.
  await waybill.fill('12')
  await button(app, '确认提交').click()
  await expect(page.getByText('请核对')).toBeVisible()
  await waybill.fill('SF1234567890')
  await button(app, '确认提交').click()
  await expect(page.getByRole('heading', { name: '等待商品寄回' })).toBeVisible()
  await decide(app, '退货', '收到退货，退款')
  await page.goBack()
  await expect(requests.last()).toContainText('售后成功')
})

test('a review with a picture stands among those of the goods', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/list', { status: '3' })
  await page.locator('.order-card').filter({ hasText: '体脂秤' }).getByRole('button', { name: '晒单评价' }).click()
  await page.getByRole('radio', { name: '1 星' }).click()
  await expect(page.getByRole('heading', { name: '“非常不满意”' })).toBeVisible()
  await page.getByRole('radio', { name: '5 星' }).click()
  await button(app, '提交').click()
  await expect(page.getByText('请输入评价内容')).toBeVisible()
  await page.getByRole('textbox', { name: '评价内容' }).fill('每天早上都用，很准')
  await button(app, '添加图片').click()
  await button(app, '从相册选择').click()
  await addPhoto(app)
  // The app ends while the review is on its way.
  const reviews: unknown[] = []
  // The call is passed to the server but never answered to the page, so the review is stored while
  // the app knows nothing of it. The handler outlives the reload and would count a second sending.
  await page.route('**/api/shop/comments', async call => {
    reviews.push(await call.fetch())
  })
  await button(app, '提交').click()
  // The entry is added after the server has answered, so a length of 1 means the review has
  // arrived and the reload can't cut it short.
  await expect.poll(() => reviews.length).toBe(1)
  await page.reload()
  await button(app, '提交').click()
  await expect(page.getByText('提交成功!')).toBeVisible()
  // The submit after the reload has to discover the stored review: still one call, yet success is
  // shown.
  expect(reviews).toHaveLength(1)
  const order = page.locator('.order-card').filter({ hasText: '体脂秤' })
  await expect(order).toBeVisible()
  await expect(order.getByRole('button', { name: '晒单评价' })).toBeHidden()
  await app.open('/shop/evaluate', { id: '1' })
  const review = page.getByRole('article').first()
  await expect(review).toContainText('每天早上都用，很准')
  const face = await review.locator('.person-face').boundingBox()
  expect(face!.width).toBe(face!.height)
  // An image that is broken or not yet loaded has a naturalWidth of 0; the check repeats until the
  // picture is really there.
  await expect(review.getByRole('button', { name: '查看图片1' }).locator('img')).not.toHaveJSProperty('naturalWidth', 0)
})

test('as many pieces are exchanged as one has typed, also after a look into the address book', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/after_sale/exchange', { order_id: '903' })
  await page.getByRole('button', { name: /^批量/ }).click()
  const choice = page.getByRole('region', { name: '批量商品选择' })
  const line = choice.getByRole('listitem').filter({ hasText: '鸡胸肉' })
  // A tap on the name, not on the box, must tick it too.
  await line.getByText(/鸡胸肉/).click()
  await expect(line.getByRole('checkbox')).toBeChecked()
  // Three clicks select what the field holds, so that the typed 1 replaces it. Otherwise a 3 could
  // turn into 31.
  await line.getByRole('textbox').click({ clickCount: 3 })
  await page.keyboard.type('1')
  await button(app, '确定').click()
  const form = page.getByRole('region', { name: '换货' })
  const number = form.getByRole('textbox', { name: '数量' })
  await expect(number).toHaveValue('1')
  await form.getByRole('button', { name: '增加' }).click()
  await lookAtIt(app)
  await form.getByText('文三路 90 号').click()
  await page.getByText('小满妈妈').click()
  await expect(form.getByText('翠苑三区')).toBeVisible()
  // 1 was typed, one more was added, and the visit to the address book must not set the number
  // back.
  await expect(number).toHaveValue('2')
})

test('of several things each has a review of its own', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/order/list', { status: '2' })
  await card(app).getByRole('button', { name: '确认收货' }).click()
  await expect(card(app)).toBeHidden()
  await page.getByRole('tab', { name: '已完成' }).click()
  await card(app).getByRole('button', { name: '晒单评价' }).click()
  await page.getByRole('listitem').filter({ hasText: '鸡胸肉' }).getByRole('button', { name: '评价' }).click()
  await page.getByRole('textbox', { name: '评价内容' }).fill('不柴')
  await button(app, '提交').click()
  await expect(page.getByText('提交成功!')).toBeVisible()
  await card(app).getByRole('button', { name: '晒单评价' }).click()
  // Three things less the one just reviewed leaves two buttons.
  await expect(page.getByRole('button', { name: '评价', exact: true })).toHaveCount(2)
})

test('who gives back a level, or what a code has paid for, reads before what he gets', async ({ app }) => {
  const { page, server } = app
  await app.as('小满')
  // Calls the server directly under the phone's token and hands back just the data part of the
  // answer.
  const post = async (path: string, data: object) => {
    const answer = await page.request.post(server.address + path, { data, headers: { Authorization: 'phone' } })
    return (await answer.json()).data
  }
  const order = async (path: string, form: object) => {
    // need_pay counts as true when the server leaves it out. An order that needs no payment makes
    // paid false, and the simulated payment is skipped; otherwise out_trade_no ties the payment to
    // the order.
    const { order_id, need_pay = true } = await post(path, { user_address_id: 1, ...form })
    const paid = need_pay && (await post('/api/shop/order/pay', { order_id, type: 'wechatpay' }))
    if (paid) await post('/simulator/payment', { out_trade_no: paid.sign.out_trade_no })
    return String(order_id)
  }
  const withCode = await order('/api/shop/orders', { goods_id: 45, exchange_code: 'PICKONE' })
  const level = await order('/api/shop/orders', { goods_id: 101, num: 1 })
  // Has to follow the paid level, as it is here that the level saves money: ￥1495.00 over 5 pieces
  // is ￥299.00 each. Its order number isn't needed.
  await order('/api/agency/replenish/orders', { goods: [{ sku_id: 9801, num: 5 }] })

  await app.open('/order/after_sale/refund', { order_id: level })
  await expect(page.getByText('用它省下的￥1495.00会从退款里扣除')).toBeVisible()
  // The desk sends the order first, so that it is one whose goods can be given back.
  await post(`/simulator/desks/orders/${withCode}`, { action: 'send' })
  await app.open('/order/after_sale/return', { order_id: withCode })
  await expect(page.getByText('全部退回时，退款￥0.00')).toBeVisible()
})
