/*
 * Opens a series of pages and runs axe on each, limited to a few rules about contrast, lists and
 * scrolling. A page is judged only after its expected text is visible and the network is quiet,
 * since an empty or half-loaded page would pass too easily.
 */
import axe from 'axe-core'
import { expect, test } from './app'

// Contrast should be measured on settled colours, not in the middle of a fade.
test.use({ contextOptions: { reducedMotion: 'reduce' } })

const RULES = [
  'color-contrast',
  'aria-required-children',
  'aria-progressbar-name',
  'list',
  'definition-list',
  'scrollable-region-focusable',
]

test('words stand out from their ground, and lists, tabs and texts are read aloud as such', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  for (const [address, shown] of [
    ['/coupon/coupon', '已达领取上限'],
    ['/order/mention/list', '暂无订单'],
    ['/pages/shop/index', '其他精选'],
    ['/personal/customer/orderlist', '待结算'],
    ['/service/modify/modify2', '获取验证码'],
    ['/subPackages/body-round/equipment-record', '腰围'],
    ['/subPackages/examination/index', '没有更多了'],
    ['/subPackages/fat-plan/past', '初始体重'],
    ['/subPackages/live/live-list', '未开始'],
    ['/subPackages/tendencies/index', '近7条'],
    ['/indicatorInfo/indicatorInfo', '内脏脂肪指数'],
  ] as const) {
    await app.open(address)
    await expect(page.getByText(shown).first()).toBeVisible()
    await page.waitForLoadState('networkidle')
    // Put in again for every address, because a freshly loaded document knows nothing of axe.
    await page.evaluate(axe.source)
    const found = await page.evaluate(async rules => {
      const { violations } = await (window as unknown as { axe: typeof axe }).axe.run('#app', { runOnly: rules })
      // One string for each failing element, with the rule's id before its markup, so the diff
      // itself shows what to look for.
      return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`))
    }, RULES)
    // The address serves as the message, since the loop would otherwise not tell which page
    // failed.
    expect(found, address).toEqual([])
  }
})
