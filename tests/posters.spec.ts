/*
 * Checks posters as pictures, not just as pages: what was saved or sent is fetched again and its
 * pixels are read. One helper turns an address into pixels, one finds the newest picture that left
 * the phone, and one compares a part of the page with the same part of the picture. The tests use
 * them on invitations, weigh-in comparisons and posters drawn from a list, and also cover pictures
 * that fail to load. The comparison relies on the phone's density matching the poster's, and on
 * nothing sliding while it is measured.
 */
import jsQR from 'jsqr'
import type { Locator } from '@playwright/test'
import { expect, test, type App } from './app'

// A page that still slides in would be compared beside its place.
test.use({ contextOptions: { reducedMotion: 'reduce' } })

// A poster has three pixels for one of the page; so has this phone.
const DENSITY = 3
// What was saved and sent can be seen beside the phone.
test.use({ viewport: { width: 1300, height: 950 }, deviceScaleFactor: DENSITY })

/** The pixels of a picture that the browser can fetch. */
async function pixelsOf({ page }: App, address: string) {
  const { width, height, pixels } = await page.evaluate(async address => {
    const bitmap = await createImageBitmap(await (await fetch(address)).blob())
    const canvas = new OffscreenCanvas(bitmap.width, bitmap.height)
    const context = canvas.getContext('2d')!
    context.drawImage(bitmap, 0, 0)
    const { data } = context.getImageData(0, 0, bitmap.width, bitmap.height)
    let pixels = ''
    // Spreading passes every byte as an argument of its own, and engines limit how many a call may
    // have, so the bytes go in pieces. As base64 text they then cross from the page to the test.
    for (let at = 0; at < data.length; at += 30_000) pixels += String.fromCharCode(...data.subarray(at, at + 30_000))
    return { width: bitmap.width, height: bitmap.height, pixels: btoa(pixels) }
  }, address)
  const data = Uint8ClampedArray.from(Buffer.from(pixels, 'base64'))
  // A pixel has four bytes, of which the last, its opacity, is left out. In a picture 100 wide, x
  // 2 and y 1 give 4 * 102, so bytes 408 to 410.
  const at = (x: number, y: number) => [...data.subarray(4 * (y * width + x), 4 * (y * width + x) + 3)]
  return { width, height, data, at }
}

/** The newest picture that left the phone. */
async function lastPicture(app: App) {
  const link = app.page.getByRole('list', { name: '离开手机的' }).getByRole('link', { name: '查看' }).first()
  return pixelsOf(app, await link.evaluate(anchor => (anchor as HTMLAnchorElement).href))
}

/** Looks at a part of a poster. Gives how much of it, from 0 to 1, a picture of that poster lacks. */
async function look(app: App, poster: Locator, part: Locator) {
  const [whole, box] = [(await poster.boundingBox())!, (await part.boundingBox())!]
  // Page distances become picture pixels: a part that begins 20 below the poster's top begins at
  // row 60 of the picture.
  const [left, top] = [(box.x - whole.x) * DENSITY, (box.y - whole.y) * DENSITY].map(Math.round)
  const seen = await pixelsOf(app, `data:image/png;base64,${(await part.screenshot()).toString('base64')}`)
  // Words may stand a hair beside their place.
  const near = [0, -4, -2, 2, 4].flatMap((dy, _, all) => all.map(dx => [dx, dy] as const))
  // The part is photographed now and compared later, when sharing may have changed the page. For
  // the result to hold, the picture must have the poster's top left corner as its own.
  return (picture: typeof seen) => {
    let missing = 0
    for (let y = 0; y < seen.height; y++) {
      for (let x = 0; x < seen.width; x++) {
        const [red] = seen.at(x, y)
        // A pixel counts as present if one of 25 places, up to 4 pixels away each way, has a
        // similar red. Red alone is enough to tell dark words from a light ground, or the reverse.
        const isThere = near.some(([dx, dy]) => Math.abs(picture.at(left! + x + dx, top! + y + dy)[0]! - red!) < 100)
        if (!isThere) missing++
      }
    }
    return missing / (seen.width * seen.height)
  }
}

test('an invitation goes into the album as a whole picture whose code leads to the app', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  // It is whole without a face that never comes, but not without its picture or the code.
  await page.route('**/files/art/woman-light.svg*', () => undefined)
  // The code fails once, so the retry button appears and its second request gets through. The
  // poster's own picture fails until its route is taken away, and saving must refuse until then.
  await page.route('**/files/code.svg*', route => route.abort(), { times: 1 })
  await page.route('**/files/poster/together.svg', route => route.abort())
  await app.open('/subPackages/qrcode/qrcode', { current: '1' })
  await page.getByRole('button', { name: '重试' }).click()
  const save = page.getByRole('button', { name: '保存到相册' })
  await save.click()
  await expect(page.getByText('海报没有生成，请再试一次')).toBeVisible()
  await page.unroute('**/files/poster/together.svg')
  await save.click()
  await page.getByRole('button', { name: '仅在使用中允许' }).click()
  await expect(page.getByText('海报已保存到相册')).toBeVisible()
  const { width, height, data, at } = await lastPicture(app)
  expect(width).toBeGreaterThan(1100)
  expect(jsQR(data, width, height)?.data).toContain('iv_code=10086')
  // The poster's own ground, and not the empty page.
  expect(at(20, 20)[2]).toBeLessThan(150)
})

test('friends are there without an invitation, and without its pictures there is nothing to save', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  await page.route('**/api/user/qrcode', route => route.abort())
  await app.open('/subPackages/qrcode/qrcode')
  await expect(page.getByRole('article').first()).toBeVisible()
  await page.getByRole('tab', { name: '海报' }).click()
  await page.unroute('**/api/user/qrcode')
  // The invitation now arrives, but with no usable picture in its list. The poster tab must then
  // offer nothing to save, while the tab with the code still can.
  await page.route('**/api/user/qrcode', async route => {
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, data: { ...answer.data, base_setting_share_logo: [''] } } })
  })
  await page.getByRole('button', { name: '重试' }).click()
  await expect(page.getByText('暂无海报')).toBeVisible()
  const save = page.getByRole('button', { name: '保存到相册' })
  await expect(save).toHaveCount(0)
  await page.getByRole('tab', { name: '小程序码' }).click()
  await expect(save).toBeVisible()
  await page.getByRole('tab', { name: '我的好友' }).click()
  await expect(save).toHaveCount(0)
})

test('two weigh-ins become a poster that a friend gets', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/sharePoster/template/poster-index')
  await page.getByRole('button', { name: '核心数据对比' }).click()
  const share = page.getByRole('button', { name: '分享海报' })
  await share.click()
  await expect(page.getByText('减脂数据未选择，请选择')).toBeVisible()
  await page.getByRole('button', { name: '选择减脂后的数据' }).click()
  // The newest weigh-ins come first. Place 4 is taken as the end, so place 0, tried next as the
  // start, lies later and is refused. Place 8 is earlier, and 8 - 4 gives the 4 days shown below.
  await page
    .getByRole('button', { name: /体脂率/ })
    .nth(4)
    .click()
  // What came later can't be what was before.
  await page.getByRole('button', { name: '选择减脂前的数据' }).click()
  await page
    .getByRole('button', { name: /体脂率/ })
    .first()
    .click()
  await expect(page.getByText('选择的开始时间晚于结束时间，请重新选择')).toBeVisible()
  await page.getByRole('button', { name: '选择减脂前的数据' }).click()
  await page
    .getByRole('button', { name: /体脂率/ })
    .nth(8)
    .click()
  await expect(page.getByText('4 天')).toBeVisible()
  // Measured before sharing, while the poster still stands untouched on the page.
  const lacking = await look(app, page.locator('#diff-container'), page.getByText(/^减脂.*斤减重/))
  await share.click()
  await page.getByRole('button', { name: '分享给朋友' }).click()
  await page.getByRole('button', { name: '发送', exact: true }).first().click()
  const picture = await lastPicture(app)
  expect(picture.height / picture.width).toBeGreaterThan(1.5)
  expect(picture.width).toBeGreaterThan(1000)
  // Under one pixel in a hundred may be missing: for a part of 300 by 100 that is fewer than 300.
  expect(lacking(picture)).toBeLessThan(0.01)

  // A link shows him the same, and nothing to send.
  await page.getByRole('button', { name: '转发当前页面' }).click()
  await page.getByRole('button', { name: '发送', exact: true }).first().click()
  await page.getByRole('link', { name: '打开' }).first().click()
  await expect(page.getByText('4 天')).toBeVisible()
  await expect(share).toBeHidden()
})

test('a poster is drawn from a list of things, at its own size', async ({ app }) => {
  const { page } = app
  await app.open('/gallery/Posters')
  for (const [name, width, height, colour] of [
    ['邀请卡片', 340, 420, 'rgb(255, 255, 255)'],
    ['付款海报', 311, 479, 'rgb(13, 138, 108)'],
  ] as const) {
    await page.getByRole('button', { name }).click()
    const drawn = page.getByRole('img', { name: '画好的海报' })
    // The size must be the one in the list, not three times as much, although the phone has three
    // pixels for one.
    await expect(drawn).toHaveJSProperty('naturalWidth', width)
    await expect(drawn).toHaveJSProperty('naturalHeight', height)
    const middle = await drawn.evaluate(async (picture: HTMLImageElement) => {
      const context = new OffscreenCanvas(1, 1).getContext('2d')!
      // The picture is shifted so that its middle column, ten pixels from the top, falls on the
      // canvas's single pixel.
      context.drawImage(picture, -picture.naturalWidth / 2, -10)
      return [...context.getImageData(0, 0, 1, 1).data].slice(0, 3)
    })
    // Pictures lose a little when they are packed.
    const wanted = colour.match(/\d+/g)!.map(Number)
    middle.forEach((value, place) => expect(Math.abs(value - wanted[place]!)).toBeLessThan(6))
  }
})

test('the way back stays above a poster that is longer than the phone', async ({ app }) => {
  const { page } = app
  // A low screen makes the poster longer than what can be seen at once.
  await page.setViewportSize({ width: 360, height: 520 })
  await app.as('小满')
  await app.open('/health/sharePoster/template/new-data')
  // The wheel acts on whatever lies under the mouse, so the mouse must be over the poster first.
  await page.getByText('肥胖等级').hover()
  await page.mouse.wheel(0, 600)
  // This proves that the page has really scrolled; without it the check of the back button would
  // say nothing.
  await expect(page.getByText('肥胖等级')).not.toBeInViewport()
  await expect(page.getByRole('button', { name: '返回' })).toBeInViewport()
})
