import { readFileSync } from 'node:fs'
import { expect, test } from './app'

const pages = [...readFileSync('src/pages.ts', 'utf8').matchAll(/^ {2}'([^']+)': \{(.*)\},$/gm)].map(
  ([, route, options]) => ({
    route: route!,
    title: /title: '([^']*)'/.exec(options!)?.[1] ?? '',
    hasSystemBar: !/customBar|overlay/.test(options!),
  }),
)

test.setTimeout(90_000)

// A few browsers side by side, each with its share of the pages.
const SHARES = 4

for (let share = 0; share < SHARES; share++) {
  test(`every page opens with its own title (${share + 1} of ${SHARES})`, async ({ app }) => {
    expect(pages).toHaveLength(252)
    await app.as('小满')
    for (const { route, title, hasSystemBar } of pages.filter((_, place) => place % SHARES === share)) {
      await app.page.evaluate(() => history.replaceState(null, '', '/'))
      await app.open(`/${route}`)
      const page = app.page.locator('section.page').last()
      await expect(page, route).toBeVisible()
      // Pages name themselves anew once they know more.
      if (hasSystemBar && title && !RENAMED.includes(route)) {
        await expect(page.locator('h1').first(), route).toHaveText(title)
      }
    }
  })
}

const RENAMED = ['pages/login/register']
