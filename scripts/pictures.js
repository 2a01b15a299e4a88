// npm run pictures -- /pages/login/login "/login/forget_pwd?x=1" --as 小满 --tap 健康 --tap 上秤
// Takes pictures of pages at both phone sizes, as a guest or as one of the seeded people, after the taps if any are named.
import { mkdirSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { chromium } from '@playwright/test'
import { findBrowser } from './browser.js'
import { build, install } from './prepare.js'

const {
  positionals: addresses,
  values: { as, tap: taps },
} = parseArgs({
  allowPositionals: true,
  options: { as: { type: 'string' }, tap: { type: 'string', multiple: true, default: [] } },
})
if (!addresses.length) {
  console.error('Name one route or more: npm run pictures -- /pages/login/login --as 小满')
  process.exit(1)
}

install()
build()
const { start } = await import('../dist/server/main.js')

const SIZES = [
  { width: 375, height: 812 },
  { width: 430, height: 932 },
]
// Room for the phone's frame; the panel stands beside it.
const WINDOW = { width: 1300, frame: 72 }

const browser = await chromium.launch({ executablePath: findBrowser() })
mkdirSync('pictures', { recursive: true })

for (const { width, height } of SIZES) {
  // One for each phone: the second must not find what the taps on the first have done.
  const server = await start({ port: 0 })
  const page = await browser.newPage({
    viewport: { width: WINDOW.width, height: height + WINDOW.frame },
    deviceScaleFactor: 2,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
  })
  await page.addInitScript(width => localStorage.setItem('simulator', JSON.stringify({ width })), width)
  // Notices would lie over the pages.
  await page.route(/\/(popup|reminders)(\/|\?|$)/, route => route.fulfill({ json: { error_msg: 'ok', list: [] } }))
  await page.goto(`${server.address}/login/privacy`)
  await page.getByRole('article').waitFor()
  if (as) {
    const { list } = await (await page.request.get(`${server.address}/simulator/people`)).json()
    const person = list.find(one => one.username === as)
    if (!person) throw new Error(`Nobody is called ${as}: ${list.map(one => one.username).join(', ')}`)
    const token = await page.evaluate(() => JSON.parse(localStorage.getItem('molvi.Authorization1')))
    await page.request.post(`${server.address}/simulator/person`, { data: { token, user_id: person.id } })
  }
  const phone = page.locator('#app')
  const settled = async () => {
    await page.waitForLoadState('networkidle')
    await page.waitForTimeout(600)
  }
  for (const address of addresses) {
    // A new start, as by a link.
    await page.evaluate(() => history.replaceState(null, '', '/'))
    await page.goto(`${server.address}${address}`)
    await settled()
    for (const words of taps) {
      const button = phone.getByRole('button', { name: words })
      await button.or(phone.getByText(words)).filter({ visible: true }).first().click()
      await settled()
    }
    const name = [address.slice(1) || 'home', ...taps].join('-').replace(/[^\p{L}\d-]+/gu, '_')
    const path = `pictures/${name}-${width}.png`
    await phone.screenshot({ path })
    console.log(path)
  }
  await page.close()
  server.close()
}
await browser.close()
process.exit(0)
