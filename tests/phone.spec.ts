/*
 * Builds the app in its phone mode and serves the result from a second server, the shell, while
 * the API stays at the fixture's own address. A small phoneDevice object put into the page plays
 * the device.
 */
import { execFileSync } from 'node:child_process'
import { expect, start, test } from './app'

test('built for phones, the app gets all from its server, and starts with the little that a shell brings', async ({
  app,
}) => {
  // A whole build runs inside this test, so it needs the longer timeout.
  test.slow()
  const { page, server } = app
  const folder = 'dist/tried'
  execFileSync(
    process.execPath,
    ['node_modules/vite/bin/vite.js', 'build', '--mode', 'phone', '--outDir', folder, '--logLevel', 'error'],
    { env: { ...process.env, VITE_API_URL: `${server.address}/` } },
  )
  const shell = await start({ port: 0, folder })
  const astray: string[] = []
  // Cutting off the shell's address leaves a bare path such as /api/x, which matches. Requests to
  // the API server keep their full address and don't.
  page.on('request', request => {
    if (/^\/(api|files)\//.test(request.url().replace(shell.address, ''))) astray.push(request.url())
  })
  await app.as('小满')
  await page.addInitScript(() => {
    window.phoneDevice = {
      systemInfo: () => ({
        platform: 'android',
        statusBarHeight: 40,
        safeAreaInsets: { top: 40, bottom: 20 },
        safeArea: { top: 40, bottom: innerHeight - 20 },
        windowWidth: innerWidth,
        windowHeight: innerHeight,
        screenHeight: innerHeight,
        brand: '',
      }),
      async share({ imageUrl }) {
        // The title carries the shared picture's address out of the page, where the test can read
        // it.
        document.title = imageUrl!
        return {}
      },
    }
  })
  await page.goto(`${shell.address}/service/losefatStory/detail?id=1`)
  await page.getByRole('button', { name: '转发' }).click()
  await expect(page).toHaveTitle(new RegExp(`^${server.address}/files/`))
  expect((await page.getByRole('heading').first().boundingBox())!.y).toBeGreaterThanOrEqual(40)

  await page.reload()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
  const pictures = page.getByRole('navigation', { name: '主导航' }).locator('img')
  await expect(pictures.first()).toHaveJSProperty('complete', true)
  expect(astray).toEqual([])
  shell.close()
})
