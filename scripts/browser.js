import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { run } from './prepare.js'

// The first has no windows and needs half the time.
const BROWSERS = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

const onPath = name =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map(folder => join(folder, name))
    .find(path => existsSync(path))

/** The browser of the setting CHROMIUM, of this machine, or one that is installed now; "" is Playwright's own. */
export function findBrowser() {
  const found = process.env.CHROMIUM ?? BROWSERS.map(onPath).find(Boolean)
  if (found !== undefined) return found
  console.log('Installing a browser for the walks …')
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    run('apt-get', ['update', '-q'])
    const install = browser => spawnSync('apt-get', ['install', '-qy', browser, 'fonts-noto-cjk'], { stdio: 'inherit' })
    if (BROWSERS.slice(0, 2).some(browser => install(browser).status === 0)) return findBrowser()
    process.exit(1)
  }
  const { status } = spawnSync(process.execPath, ['node_modules/playwright/cli.js', 'install', 'chromium'], {
    stdio: 'inherit',
  })
  if (status === 0) return ''
  console.error('No browser was found. Install Chromium, or name one by CHROMIUM=/path/to/it.')
  process.exit(1)
}
