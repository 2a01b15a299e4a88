// Measures the built app as a slow phone on a slow line sees it.
import { chromium } from '@playwright/test'
import { findBrowser } from './browser.js'
import { build, install } from './prepare.js'

install()
build()
const { start } = await import('../dist/server/main.js')

const SLOWER = 4
const LINE = {
  offline: false,
  latency: 150,
  downloadThroughput: (1.6 * 1024 * 1024) / 8,
  uploadThroughput: (0.8 * 1024 * 1024) / 8,
}

const server = await start({ port: 0 })
const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--js-flags=--expose-gc'] })
const rows = []
const report = (what, value, limit, unit) =>
  rows.push({ what, measured: `${value} ${unit}`, limit: `${limit} ${unit}`, fits: value <= limit ? '✓' : '✗' })

async function phone() {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 }, serviceWorkers: 'block' })
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  return { page, devtools }
}

async function slowPhone() {
  const { page, devtools } = await phone()
  await devtools.send('Network.enable')
  await devtools.send('Network.emulateNetworkConditions', LINE)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER })
  return { page, devtools }
}

/** The first start: what is loaded before the home is drawn, and when that is. */
async function firstStart() {
  const { page, devtools } = await slowPhone()
  const sizes = { Script: 0, Stylesheet: 0 }
  const types = new Map()
  devtools.on('Network.responseReceived', ({ requestId, type }) => types.set(requestId, type))
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    const type = types.get(requestId)
    if (type in sizes) sizes[type] += encodedDataLength
  })
  // The page takes the time itself: asking it from outside would cost a slow phone much of what is measured.
  await page.addInitScript(() => {
    const look = () => {
      if (document.querySelector('nav[aria-label="主导航"]'))
        requestAnimationFrame(() => (window.drawnAt = performance.now()))
      else requestAnimationFrame(look)
    }
    look()
  })
  await page.goto(server.address, { waitUntil: 'commit' })
  await page.waitForFunction(() => window.drawnAt, undefined, { polling: 200 })
  const before = { ...sizes }
  const drawn = Math.round(await page.evaluate(() => window.drawnAt))
  await page.context().close()
  return { drawn, script: before.Script / 1024, styles: before.Stylesheet / 1024 }
}

const median = values => values.sort((one, other) => one - other)[Math.floor(values.length / 2)]
const starts = [await firstStart(), await firstStart(), await firstStart()]
report('script before the home is drawn', Math.round(median(starts.map(one => one.script))), 90, 'KB')
report('styles before the home is drawn', Math.round(median(starts.map(one => one.styles))), 20, 'KB')
report('the home is drawn after', median(starts.map(one => one.drawn)), 1600, 'ms')

// No part of a page is drawn later than this.
const ALL_DRAWN = 5000

/** A start with an empty cache: when the largest part of the page is drawn, and how much moves meanwhile. */
async function largestPaint(address) {
  const { page } = await slowPhone()
  await page.addInitScript(() => {
    window.moved = 0
    const follow = (type, take) =>
      new PerformanceObserver(list => list.getEntries().forEach(take)).observe({ type, buffered: true })
    follow('largest-contentful-paint', ({ startTime }) => (window.largestAt = startTime))
    follow('layout-shift', ({ value }) => (window.moved += value))
  })
  await page.goto(server.address + address, { waitUntil: 'commit' })
  await page.waitForTimeout(ALL_DRAWN)
  const result = await page.evaluate(() => ({ largest: Math.round(window.largestAt), moved: window.moved }))
  await page.context().close()
  return result
}

for (const [what, address, limit] of [
  ['the home', '/', 1750],
  ['a shared goods link', '/shop/goods?id=2', 2300],
]) {
  const paints = [await largestPaint(address), await largestPaint(address), await largestPaint(address)]
  report(`the largest part of ${what} is drawn after`, median(paints.map(({ largest }) => largest)), limit, 'ms')
  report(`what moves on ${what} meanwhile`, Number(Math.max(...paints.map(({ moved }) => moved)).toFixed(3)), 0.01, '')
}

/** Taps a button and measures until the page behind it can be used. */
const open = (page, button, title) =>
  page.evaluate(
    async ([button, title]) => {
      const frame = () => new Promise(requestAnimationFrame)
      const started = performance.now()
      ;[...document.querySelectorAll('button')].find(one => one.textContent.includes(button)).click()
      while (!document.querySelector(`section[aria-label="${title}"] input`)) await frame()
      await frame()
      return Math.round(performance.now() - started)
    },
    [button, title],
  )

const RESET = ['忘记密码', '忘记密码']

async function back(page) {
  await page.goBack()
  await page.locator('section.page').nth(1).waitFor({ state: 'detached' })
  // Two jumps in a row are taken for one.
  await page.waitForTimeout(220)
}

/** So long after a start it does nothing more that would be measured with what follows. */
const SETTLED = 2500

const PAGES = 100

/** Opening pages, and what is left of them in memory. */
async function manyPages() {
  const { page, devtools } = await phone()
  await page.goto(`${server.address}/pages/login/login`)
  await page.getByRole('button', { name: '登录', exact: true }).waitFor()
  await page.waitForTimeout(SETTLED)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER })
  report('a new page opens in', await open(page, ...RESET), 300, 'ms')
  await back(page)
  const seen = []
  for (let count = 0; count < 5; count++) {
    seen.push(await open(page, ...RESET))
    await back(page)
  }
  report('a page seen before opens in', median(seen), 100, 'ms')

  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  const memory = async () => {
    await devtools.send('HeapProfiler.collectGarbage')
    return (await devtools.send('Runtime.getHeapUsage')).usedSize / 1024 / 1024
  }
  const before = await memory()
  for (let count = 0; count < PAGES; count++) {
    await open(page, ...RESET)
    await back(page)
  }
  report(`memory kept after ${PAGES} pages`, Number(((await memory()) - before).toFixed(1)), 3, 'MB')
  await page.context().close()
}
await manyPages()

/** The longest pause while a finger runs through a thousand rows. */
async function longList() {
  const { page, devtools } = await phone()
  await page.goto(`${server.address}/gallery/LongList`)
  await page.getByText('第 1000 行').waitFor({ state: 'attached' })
  await page.waitForTimeout(SETTLED)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER })
  const longest = await page.evaluate(async () => {
    const scroller = document.querySelector('.scroller')
    let last = await new Promise(requestAnimationFrame)
    let longest = 0
    for (let frames = 0; frames < 180; frames++) {
      scroller.scrollTop += 120
      const now = await new Promise(requestAnimationFrame)
      longest = Math.max(longest, now - last)
      last = now
    }
    return Math.round(longest)
  })
  report('the longest frame in a list of 1,000 rows', longest, 50, 'ms')
  await page.context().close()
}
await longList()

console.table(rows)
await browser.close()
server.close()
process.exit(rows.some(({ fits }) => fits === '✗') ? 1 : 0)
