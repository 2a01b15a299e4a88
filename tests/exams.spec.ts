/*
 * Takes examinations from the notice to the result, with payment and failing networks in between.
 * The first test pays, lets the time run out on a fake clock and makes the hand-in fail in three
 * different ways before it succeeds. The other two look at the fee: one paid from the education
 * fund whose answer is lost, and one whose amount never arrives.
 */
import { expect, test } from './app'

test('a paid examination hands itself in when its time is up, and loses nothing when that fails', async ({
  app,
  page,
}) => {
  await page.clock.install()
  await app.as('陈店长')
  await app.open('/subPackages/examination/train_list', { id: '2' })
  await expect(page.getByText('正确答案').first()).toBeVisible()
  await page.getByRole('button', { name: '训练完毕 开始考试' }).click()
  await page.getByRole('button', { name: '我已了解 开始考试' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  // The education fund pays the rest.
  await expect(page.getByText('￥980.00', { exact: true })).toBeVisible()
  await page.getByRole('radio', { name: '微信支付' }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  await page.getByRole('button', { name: '付款成功' }).click()

  // The pattern admits 1400 to 1599 seconds, which leaves room for the moments that pass after the
  // start at 25 minutes.
  await expect(page.getByRole('timer')).toHaveText(/^1[45]\d\dS$/)
  await page.getByRole('radio').first().click()
  const sent: unknown[] = []
  await page.route('**/api/agency/topics/2', async route => {
    if (route.request().method() !== 'POST') return route.continue()
    // Each post is recorded before its fate is decided: the first gets an error, the second no
    // answer at all, and from the third on they reach the server.
    sent.push(route.request().postDataJSON())
    // Then the line falls silent.
    if (sent.length === 2) return
    if (sent.length > 2) return route.continue()
    return route.fulfill({ status: 500, json: { error_code: 'BUSY', error_msg: '系统繁忙' } })
  })
  await page.getByRole('button', { name: '交卷' }).click()
  await expect(page.getByText('确定交卷吗？')).toBeVisible()
  // The confirmation is still open when the time runs out. The paper is handed in without it, and
  // the question must disappear.
  await page.clock.fastForward('25:00')
  await expect(page.getByText('没有交上去，你的答案都还在')).toBeVisible()
  await expect(page.getByText('确定交卷吗？')).toBeHidden()
  await page.getByRole('button', { name: '交卷' }).click()
  await expect.poll(() => sent.length).toBe(2)
  // The second post stays unanswered; once 21 more seconds have passed the page must give up and
  // say so.
  await page.clock.fastForward('00:21')
  await expect(page.getByText('没有交上去，你的答案都还在')).toBeVisible()
  // Now the answers arrive, but the script of the result page can't be loaded. The user is told
  // that the paper is in, and the next tap leads on.
  await page.route('**/assets/result-*.js', call => call.abort())
  await page.getByRole('button', { name: '交卷' }).click()
  await expect(page.getByText('已经交卷，再点一次看成绩')).toBeVisible()
  await page.unroute('**/assets/result-*.js')
  await page.getByRole('button', { name: '交卷' }).click()

  await expect(page.getByText('很遗憾，您没有通过本次考试，继续加油吧！')).toBeVisible()
  await expect(page.getByText('回答错误').first()).toBeVisible()
  expect(sent).toHaveLength(4)
  // The retry must carry the same answers and the same time, 1500 seconds, although more time has
  // passed since.
  expect(sent[1]).toEqual(sent[0])
  expect(sent[0]).toMatchObject({ answer_time: 1500, is_nutritionist: 1 })
  await page.getByRole('button', { name: '再次补考' }).click()
  await expect(page.getByRole('button', { name: '我已了解 开始考试' })).toBeVisible()
})

test('a fee that the education fund has paid isn’t asked for again when the answer got lost', async ({ app, page }) => {
  await page.setViewportSize({ width: 1300, height: 900 })
  await app.as('陈店长')
  await app.open('/subPackages/examination/notice', { id: '2' })
  const begin = page.getByRole('button', { name: '我已了解 开始考试' })
  await expect(begin).toBeVisible()
  await page.getByRole('complementary').getByRole('button', { name: '发放 1000 元' }).click()
  await expect(page.getByText('现有 4000.00 元')).toBeVisible()
  await begin.click()
  await expect(page.getByText('（当前教育基金：¥4000.00）')).toBeVisible()
  await app.loseAnswer('**/nutritionist/pay/method?*')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('网络开小差了')).toBeVisible()
  // The fund was charged the first time, so beginning again leads straight to the timer, with no
  // second confirmation.
  await begin.click()
  await expect(page.getByRole('timer')).toBeVisible()
})

test('an ordinary examination begins while nothing is heard of the fee', async ({ app, page }) => {
  await app.as('小满')
  // The handler neither answers nor aborts, so the request stays open for the rest of the test.
  await page.route('**/api/coach/nutritionist/money', () => undefined)
  await app.open('/subPackages/examination/notice', { id: '1' })
  await page.getByRole('button', { name: '我已了解 开始考试' }).click()
  await expect(page.getByRole('timer')).toBeVisible()
})
