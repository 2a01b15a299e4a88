/*
 * Opens the 我的 tab as a logged-in user and checks that the honours button leads to the honour
 * list, and that picture requests which fail leave no visible empty image.
 */
import { expect, test } from './app'

test("a tap on somebody's badges leads to his honours, not to the profile around them", async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/')
  await app.readNotice()
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await page.getByRole('button', { name: '我的荣誉' }).click()
  await expect(page).toHaveURL(/honor\/list$/)
})

test('pictures that don’t come leave no broken ones behind', async ({ app }) => {
  const { page } = app
  await page.route(/\/files\/(art|icon|banner|rings)/, route => route.abort())
  await app.as('小满')
  await app.open('/')
  await app.readNotice()
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await expect(page.getByRole('button', { name: '收货地址' })).toBeVisible()
  // An image that failed has a naturalWidth of 0, but so has one that is still loading, so the
  // list is polled until it is empty. Images hidden by opacity count as not visible.
  const broken = () =>
    page.evaluate(() =>
      [...document.querySelectorAll<HTMLImageElement>('.personal img')]
        .filter(picture => picture.checkVisibility({ opacityProperty: true }) && !picture.naturalWidth)
        .map(({ src }) => src),
    )
  await expect.poll(broken).toEqual([])
})
