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
