/*
 * Drives the contest pages through a browser. The first test is one long chain: a sign-up is
 * refused for want of a video, sent again after its answer is lost, rejected and then approved
 * from the side panel, and at last found in the ranking. Its steps build on the state the earlier
 * ones leave on the server, so their order matters. The second test opens a shared link and counts
 * how often the contest's details are requested.
 */
import { expect, test } from './app'

test('a sign-up for the contest is refused with its reason, mended, and then counts', async ({ app, page }) => {
  await page.setViewportSize({ width: 1300, height: 900 })
  await app.as('小满')
  await app.open('/')
  // The home page stores the phone number some time after it opens, so this waits for it before
  // moving on.
  await expect.poll(() => app.stored('phone')).toBe('13800138000')
  await app.open('/subPackages/contest/index')
  await page.getByRole('button', { name: '立即报名' }).click()

  // The blank inside the name is deliberate: the reopened form further down shows the name without
  // it.
  await page.getByLabel('姓名').fill('小 满')
  await page.getByRole('button', { name: /当天体重/ }).click()
  await page.getByRole('button', { name: /121.40/ }).click()
  await expect(page.getByRole('button', { name: /当天体重/ })).toContainText('121.40斤')
  await app.addFile('添加正面照')
  await app.addFile('添加侧面照')
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('请上传视频')).toBeVisible()
  await app.addFile('添加视频', 'server/content/weighInFilm.webm')
  await expect(page.getByRole('button', { name: '删除视频' })).toBeVisible()
  // The answer gets lost. He sends it again.
  await app.loseAnswer('**/activity/enroll')
  // This attempt ends in the network message, yet the form must stay ready to be sent again with
  // what it holds.
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('网络开小差了')).toBeVisible()
  await page.getByRole('button', { name: '提交' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: '待审核' })).toBeDisabled()

  const panel = page.getByRole('complementary')
  await panel.getByRole('button', { name: '视频不合格' }).click()
  // The verdict is given in the panel beside the app; the page is expected to show it once the
  // user has been away and come back.
  await app.leaveAndReturn()
  await expect(page.getByText('视频最后没有拍清体脂秤上的数字')).toBeVisible()
  await page
    .getByRole('dialog', { name: /已驳回/ })
    .getByRole('button', { name: '确定' })
    .click()
  await page.getByRole('button', { name: '重新报名' }).click()
  // A rejected sign-up opens with its former entries, so only a confirmation is needed to hand it
  // in again.
  await expect(page.getByLabel('姓名')).toHaveValue('小满')
  await expect(page.getByRole('button', { name: '查看侧面照' })).toBeVisible()
  await page.getByRole('button', { name: '提交' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
  // The form slides away first: a tap right after a way back counts as a second one.
  await expect(page.getByRole('region', { name: '报名信息' })).toHaveCount(0)
  await panel.getByRole('button', { name: '通过' }).click()
  await app.leaveAndReturn()
  await expect(page.getByRole('button', { name: '上秤打卡' })).toBeVisible()
  await page.getByRole('button', { name: '查看排名' }).click()
  await expect(page.getByLabel('我的排名')).toContainText('小满')

  // The app was started by a link to the contest; its button leads to the health tab all the same.
  await page.goBack()
  await expect(page.getByLabel('我的排名')).toHaveCount(0)
  await page.getByRole('button', { name: '上秤打卡' }).click()
  await expect(page.getByRole('heading', { name: '体脂管理' })).toBeVisible()
})

test('a contest that somebody has shared is read once', async ({ app, page }) => {
  const reads: string[] = []
  page.on('request', request => /activity\/detail/.test(request.url()) && reads.push(request.url()))
  // The wait is set up before the page opens, because a response that came earlier would be
  // missed.
  const counted = page.waitForResponse('**/api/add/visitor')
  await app.open('/subPackages/contest/index', { id: '1', iv_code: '10020', share_source: '1' })
  await expect(page.getByRole('button', { name: '立即报名' })).toBeVisible()
  await counted
  // The length is checked once, without retrying, so a late second read gets half a second to show
  // up first.
  await page.waitForTimeout(500)
  expect(reads).toHaveLength(1)
})
