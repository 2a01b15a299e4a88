import { expect, test as base, type Page } from '@playwright/test'
import type { start as startServer } from '../server/main'
// As it was built: the walks try what people get.
// @ts-expect-error It brings no types.
import { start } from '../dist/server/main.js'

export { expect } from '@playwright/test'
export { start }

type Server = Awaited<ReturnType<typeof startServer>>

const PHOTO = {
  name: 'photo.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}

/** The built app in a browser, with a server of its own whose data are fresh. */
export class App {
  /** An announcement that lies on top. Everybody closes it, unless a test meets it itself. */
  readonly announcement

  constructor(
    readonly page: Page,
    readonly server: Server,
  ) {
    this.announcement = page.locator(
      '[role=dialog]:is([aria-label=公告], [aria-label=商品推荐], [aria-label=活动]):not([inert], [inert] *)',
    )
  }

  meetAnnouncements() {
    return this.page.removeLocatorHandler(this.announcement)
  }

  /** Opens a page of the app as a link does. */
  async open(route: string, query: Record<string, string> = {}) {
    const search = new URLSearchParams(query).toString()
    await this.page.goto(`${this.server.address}${route}${search && `?${search}`}`)
  }

  /** Opens a page over the one in front, from the panel beside the phone. */
  async openFromPanel(title: string) {
    const search = this.page.getByRole('combobox', { name: '打开任意页面' })
    // An announcement that comes at this moment takes the focus, and the letters with it.
    await expect(async () => {
      await search.fill(title)
      expect(await search.inputValue()).toBe(title)
    }).toPass()
    await search.dispatchEvent('keydown', { key: 'Enter' })
  }

  /** By the panel; the phone starts anew for that. */
  async passDays(button: '到明天' | '过一周') {
    const started = this.page.waitForEvent('load')
    await this.page.getByRole('button', { name: button }).click()
    await started
  }

  /** The next such call reaches the server, but its answer doesn't come back. */
  loseAnswer(path: string | RegExp) {
    return this.page.route(path, route => route.fetch().then(() => route.abort()), { times: 1 })
  }

  /** What both the phone's clock and the server's say from now on. */
  async setTime(time: number) {
    await this.page.clock.setFixedTime(time)
    const date = new Date(time).toUTCString()
    await this.page.route('**/api/**', async route => {
      // A page that is left meanwhile wants no answer.
      const answer = async () => {
        const response = await route.fetch()
        await route.fulfill({ response, headers: { ...response.headers(), date } })
      }
      await answer().catch(() => undefined)
    })
  }

  /** The user looks at something else for a moment. */
  leaveAndReturn() {
    return this.page.evaluate(() => {
      for (const hidden of [true, false]) {
        Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
        document.dispatchEvent(new Event('visibilitychange'))
      }
    })
  }

  /** One of the seeded people holds the phone from the app's first start on. */
  async as(name: string, token = 'phone') {
    const { address } = this.server
    const { list } = await (await this.page.request.get(`${address}/simulator/people`)).json()
    const user_id = list.find((person: { username: string }) => person.username === name).id
    await this.page.request.post(`${address}/simulator/person`, { data: { token, user_id } })
    await this.page.addInitScript(token => {
      const key = 'molvi.Authorization1'
      // Not in pages from elsewhere, and not again once the app has a newer token.
      if (window === top && !localStorage.getItem(key)) localStorage.setItem(key, JSON.stringify(token))
    }, token)
  }

  /** The server forgets who holds the phone; the app doesn't know yet, not even by a call that is still on its way. */
  async endLogin() {
    await this.page.waitForLoadState('networkidle')
    await this.page.request.post(`${this.server.address}/simulator/person`, { data: { token: 'phone', user_id: 0 } })
  }

  /** On the login page that came by itself. */
  async logInAgain(phone = '13800138000') {
    await this.page.getByLabel('手机号码').fill(phone)
    await this.page.getByLabel('密码', { exact: true }).fill('molvi123')
    await this.page.getByRole('checkbox', { name: '我已阅读并同意协议' }).click()
    await this.page.getByRole('button', { name: '登录', exact: true }).click()
  }

  /** Confirms the month's notice and comes back from the page that it opens. */
  async readNotice() {
    await this.page.getByRole('button', { name: '我已知晓' }).click()
    await expect(this.page).toHaveURL(/micropage$/)
    await this.page.goBack()
  }

  /** Taps a button that asks for a file of the album, and gives it one. */
  async addFile(button: string, file: typeof PHOTO | string = PHOTO) {
    const chooser = this.page.waitForEvent('filechooser')
    await this.page.getByRole('button', { name: button, exact: true }).click()
    const allow = this.page.getByRole('button', { name: '仅在使用中允许', exact: true })
    await Promise.race([chooser, allow.click().catch(() => undefined)])
    await (await chooser).setFiles(file)
  }

  /** The code in the newest text message. */
  async lastCode() {
    const { list } = await (await this.page.request.get(`${this.server.address}/simulator/messages`)).json()
    return list[0].code as string
  }

  /** What the app keeps on the phone under a key. */
  stored(key: string) {
    return this.page.evaluate(key => JSON.parse(localStorage.getItem(`molvi.${key}`) ?? '""'), key)
  }

  async visits() {
    const answer = await this.page.request.get(`${this.server.address}/simulator/visits`)
    return (await answer.json()).list
  }
}

export const test = base.extend<{ app: App }>({
  app: async ({ page }, use) => {
    const server = await start({ port: 0 })
    const errors: string[] = []
    page.on('pageerror', error => errors.push(error.stack ?? error.message))
    const app = new App(page, server)
    // Announcements come when they like.
    const close = () => app.announcement.getByRole('button', { name: '关闭' }).click({ timeout: 500 })
    await page.addLocatorHandler(app.announcement, () => close().catch(() => undefined), { noWaitAfter: true })
    // So do the day's reminders; a test that meets them takes this away.
    await page.route('**/simulator/reminders?*', route => route.fulfill({ json: { error_msg: 'ok', list: [] } }))
    await use(app)
    server.close()
    expect(errors).toEqual([])
  },
})
