/*
 * Walks through the tongue check with the camera, from permission to the report, and tries the
 * share button when its code can't be had. Both tests start on the same page as the same person.
 */
import { expect, test } from './app'

test('three photos of the tongue become a report', async ({ app }) => {
  const { page } = app
  const button = (name: string | RegExp) => page.getByRole('button', { name })
  await app.as('小满')
  await app.open('/subPackages/tongue/start')
  await button('开始检测').click()
  await button(/^确[定认]$/).click()
  await button('拍照').click()
  await button('仅在使用中允许').click()
  // A video has width 0 until its stream has arrived, and a photo taken earlier would have no
  // picture.
  await expect
    .poll(() => page.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth))
    .toBeGreaterThan(0)
  for (const title of ['拍摄舌头图像', '拍摄舌底图像', '拍摄面部图像']) {
    await expect(page.getByRole('heading', { name: title })).toBeVisible()
    await button('拍照').click()
    await button('下一步').click()
  }
  const tab = (name: string) => page.getByRole('tab', { name })
  await expect(tab('体质分析')).toHaveAttribute('aria-selected', 'true', { timeout: 30_000 })
  await page.getByText('HI! 您好').hover()
  // The wheel turns whatever lies under the mouse, hence the hover before it.
  await page.mouse.wheel(0, 20_000)
  await expect(tab('体质分析')).toHaveAttribute('aria-selected', 'false')
})

test('without its code there is no poster, and nothing waits for one', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await page.route('**/share/qrcode', call => call.fulfill({ status: 500, json: { error_msg: '系统繁忙' } }))
  await app.open('/subPackages/tongue/start')
  const share = page.getByRole('button', { name: '分享好友' })
  await share.waitFor()
  // Listening starts together with the click, so a quick answer can't be missed, and the checks
  // below run after the failure.
  await Promise.all([page.waitForResponse('**/share/qrcode'), share.click()])
  await expect(page.getByText('海报生成中...')).toHaveCount(0)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})
