import { defineConfig } from '@playwright/test'
import { findBrowser } from './scripts/browser.js'

export default defineConfig({
  testDir: 'tests',
  globalSetup: './tests/build.ts',
  // Long enough for a machine that has other things to do; a walk that passes waits for neither.
  timeout: 60_000,
  expect: { timeout: 10_000 },
  fullyParallel: true,
  workers: '100%',
  forbidOnly: Boolean(process.env.CI),
  // Where nobody stands by, a walk that the machine has kept waiting may try again; it is named then.
  retries: process.env.CI ? 2 : 0,
  reporter: [['list']],
  use: {
    viewport: { width: 375, height: 812 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    launchOptions: { executablePath: findBrowser() },
  },
})
