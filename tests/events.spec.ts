/*
 * Covers things that change with time or with somebody else's action: flash sales, a live room,
 * seasonal notices and salon uploads. The tests open a page, let the clock run or press a button
 * in the side panel, and wait for the page to follow. The sale that turns by server time runs on
 * made-up answers and a shifted phone clock; the salon test repeats its round of upload and
 * approval until the card is earned.
 */
import { expect, test } from './app'

test('a flash sale counts down, and its goods are bought from there', async ({ app, page }) => {
  await app.as('小满')
  await app.open('/subPackages/activity/spike', { id: '1' })
  await expect(page.getByText('距结束')).toBeVisible()
  await expect(page.getByRole('timer')).toHaveText(/^\d\d:\d\d:\d\d$/)
  await page
    .getByRole('button', { name: /马上抢/ })
    .first()
    .click()
  await expect(page).toHaveURL(/shop\/goods/)
})

test('a flash sale turns by the time of the server, whatever the clock of the phone says', async ({ app, page }) => {
  const HOUR = 3_600_000
  const sale = {
    id: 2,
    name: '居家运动专场',
    image: '',
    seckill_notice: [],
    seckill_goods: [],
    end_time: Date.now() + 1e8,
  }
  let start_time = 0
  await page.route('**/api/seckills/2', route => {
    // The start is fixed at the first request and kept for later ones; otherwise each read would
    // push it another six seconds away.
    start_time ||= Date.now() + 6000
    // The server itself is a moment late.
    const status = Date.now() > start_time + 3000 ? 1 : 2
    return route.fulfill({ json: { error_msg: 'ok', data: { ...sale, status, start_time } } })
  })
  // This shifts the clock inside the page alone, by one hour; the route above runs in the test
  // process and keeps the real time. A page that trusted its own clock would take the start for
  // long past.
  await page.addInitScript(ahead => {
    const { now } = Date
    Date.now = () => now() + ahead
  }, HOUR)
  await app.open('/subPackages/activity/spike', { id: '2' })
  await expect(page.getByText('距开始')).toBeVisible()
  // The lookahead refuses 00 seconds, so a countdown that already stands at zero doesn't pass.
  await expect(page.getByRole('timer')).toHaveText(/^00:00:(?!00)/)
  await expect(page.getByText('距结束')).toBeVisible({ timeout: 20_000 })
})

test('a live room begins while one looks at the list', async ({ app, page }) => {
  await page.setViewportSize({ width: 1300, height: 900 })
  await app.open('/subPackages/live/live-list')
  const room = page.getByRole('button', { name: /二十分钟拉伸/ })
  await expect(room).toContainText('等待开启直播')
  await page
    .getByRole('complementary')
    .getByRole('listitem')
    .filter({ hasText: '二十分钟拉伸' })
    .getByRole('button', { name: '开播' })
    .click()
  await expect(room).toContainText('点击进入直播间', { timeout: 15_000 })
})

test('who sells hears of the season on the home', async ({ app, page }) => {
  await app.meetAnnouncements()
  await app.as('陈店长')
  await app.open('/')
  await app.readNotice()
  // The dialogs come one after the other: the notice has to be closed before the one for the
  // season can be answered.
  await page.getByRole('dialog', { name: '公告' }).getByRole('button', { name: '关闭' }).click()
  await page.getByRole('dialog', { name: '活动' }).getByRole('button', { name: '查看详情' }).click()
  await expect(page.getByRole('button', { name: '参加活动' })).toBeVisible()
})

test('only the highest level takes part in the season', async ({ app, page }) => {
  await app.as('小满')
  await app.open('/subPackages/eleven-event/eleven-event')
  await page.getByRole('button', { name: '参加活动' }).click()
  await expect(page.getByText('当前活动只有特约用户才能参与')).toBeVisible()
})

test('a salon counts once it was looked at, and its card turns over after the second', async ({ app, page }) => {
  await app.as('陈店长')
  await page.setViewportSize({ width: 1300, height: 900 })
  await app.open('/subPackages/activity/temporary')
  await page.getByRole('tab', { name: '玩' }).click()
  // PIXEL is declared below the tests, which works because this body runs only after the whole
  // module has been evaluated.
  const photo = { name: 'salon.png', mimeType: 'image/png', buffer: Buffer.from(PIXEL, 'base64') }
  for (const done of [1, 2]) {
    await page.getByRole('button', { name: '去上传' }).click()
    // Seven is one below the minimum of eight, so the first attempt is refused and the form stays
    // open for the correction.
    await page.getByLabel('会议人数：').fill('7')
    await page.getByLabel('会议地点：').fill('文三路 90 号')
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page.getByText('会议人数不能小于 8 人')).toBeVisible()
    await page.getByLabel('会议人数：').fill('12')
    for (const name of ['现场自拍照', '会议现场1', '会议现场2']) {
      await page.getByRole('button', { name }).click()
      // The wait for the file chooser starts before the tap that opens it, or the event could slip
      // by.
      const chooser = page.waitForEvent('filechooser')
      await page.getByRole('button', { name: '从相册选择' }).click()
      // The permission is asked for at the first photo of the first round only; later photos go
      // straight to the chooser.
      if (done === 1 && name === '现场自拍照') await page.getByRole('button', { name: '仅在使用中允许' }).click()
      await (await chooser).setFiles(photo)
      await expect(page.getByRole('button', { name }).locator('img')).toBeVisible()
    }
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page.getByText('审核中')).toBeVisible()
    await page.getByRole('complementary').getByRole('button', { name: '通过' }).click()
    await page.getByRole('tab', { name: '玩' }).click()
    await app.leaveAndReturn()
    // The round number doubles as the expected progress: 1/2 after the first approval and 2/2
    // after the second.
    await expect(page.getByRole('heading', { name: `完成进度(${done}/2)` })).toBeVisible()
  }
  await expect(page.getByRole('button', { name: '玩卡，已获得' })).toBeVisible()
})

const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
