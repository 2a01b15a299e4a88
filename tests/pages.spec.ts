import type { Locator } from '@playwright/test'
import { expect, test } from './app'

test.use({ viewport: { width: 1300, height: 950 } })
test.setTimeout(60_000)

/** Pages that take a title of their own, some only once they know more. */
const RENAMED: Record<string, string | undefined> = {
  '/service/dynamicCircle/myList': '我的动态圈',
  '/pages/login/register': '账号注册',
  '/service/bank_card/add': '新增银行卡',
}
// Puts itself away when no screen has asked for a permission.
const PUTS_ITSELF_AWAY = '/subPackages/app-setting/app-auth-popup'

const titleOf = async (page: Locator) => (await page.getAttribute('aria-label')) ?? ''

// Several browsers side by side, each with its share of the pages.
const SHARES = 8

for (let share = 0; share < SHARES; share++) {
  test(`every page is found by its path and opens with its title (${share + 1} of ${SHARES})`, async ({ app }) => {
    const { page } = app
    // Notices would take the keyboard away from the search.
    await page.route(/\/(popup|reminders)(\/|\?|$)/, route => route.fulfill({ json: { error_msg: 'ok', list: [] } }))
    // Without what they were opened for, some pages would say so in a dialog and leave; a sale would give its own title.
    await page.route(/\/api\/(.*confirm|seckills)/, route => route.abort())
    await app.as('小满')
    await app.open('/login/privacy')
    await page.getByRole('combobox', { name: '打开任意页面' }).click()
    const lines = await page.getByRole('listbox', { name: '页面' }).getByRole('option').allInnerTexts()
    const pages = lines.map(line => line.split(/\n+/) as [string, string]).filter(([, path]) => !/^.gallery/.test(path))
    expect(pages).toHaveLength(252)

    for (const [name, path] of pages.filter((_, place) => place % SHARES === share)) {
      if (path === PUTS_ITSELF_AWAY) continue
      const title = name === '（没有标题）' ? '' : name
      // A dialog of the page before may take the keys that were meant for the panel.
      await expect(async () => {
        await app.openFromPanel(path)
        await expect(page).toHaveURL(app.server.address + path, { timeout: 3000 })
      }).toPass()
      // What asks for a permission may lie over it by then.
      const opened = page.locator(title ? 'section.page:not(.overlay)' : 'section.page').last()
      await expect.poll(async () => [title, RENAMED[path]].includes(await titleOf(opened)), path).toBe(true)
    }
  })
}
