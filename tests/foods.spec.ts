/*
 * Works through the food and sport lists: searching, entering amounts on the number keyboard, and
 * correcting or removing what was chosen. Totals are compared after each change, which shows
 * whether an entry was replaced or added. Other tests let a search fail and watch how the floating
 * service button makes way while one scrolls.
 */
import { expect, test } from './app'

test('a breakfast is put together from the food database, changed and handed over', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/larder/larder', { eatType: '1', type: '1', time: '1767000000000', isRecord: '1' })
  await page.getByRole('button', { name: '完成' }).click()
  await expect(page.getByText('请选择食物')).toBeVisible()

  const search = page.getByRole('searchbox')
  const keyboard = page.getByRole('dialog', { name: '输入数量' })
  // Searches for a food, opens it and taps its amount digit by digit. The name goes into a pattern
  // unescaped; the full-width brackets of 奶茶（无糖） are plain characters there, while ASCII ones
  // would form a group. The digit after the name keeps longer names out.
  const take = async (food: string, amount: string) => {
    await search.fill(food)
    await search.press('Enter')
    await page.getByRole('button', { name: new RegExp(`^${food} \\d`) }).click()
    for (const key of amount) await keyboard.getByRole('button', { name: key, exact: true }).click()
    await keyboard.getByRole('button', { name: '确认' }).click()
  }
  await take('苹果', '150')
  // 150 grams give 78 kcal and 0.45 g of protein, that is 52 kcal and 0.3 g per 100 grams.
  await expect(page.getByRole('button', { name: '查看已选食物' })).toContainText('能量:78kcal蛋白质:0.45g')
  await take('奶茶（无糖）', '100')

  await page.getByRole('button', { name: '查看已选食物' }).click()
  const chosen = page.getByRole('dialog', { name: '已选食物' })
  await chosen.getByRole('button', { name: /^苹果/ }).click()
  await expect(keyboard.getByRole('status')).toHaveText(/150\s*克≈78\s*千卡/)
  // Deleting one digit turns 150 into 15, and with it 78 kcal into 7.8.
  await keyboard.getByRole('button', { name: '删除一位' }).click()
  await keyboard.getByRole('button', { name: '确认' }).click()
  await page.getByRole('button', { name: '查看已选食物' }).click()
  // Still two entries: changing the amount replaced the apple instead of adding another.
  await expect(chosen.getByRole('listitem')).toHaveCount(2)
  await chosen.getByRole('button', { name: '删除奶茶（无糖）' }).click()
  await chosen.getByRole('button', { name: '关闭' }).click()
  await expect(page.getByRole('button', { name: '查看已选食物' })).toContainText('能量:7.8kcal')

  await page.getByRole('button', { name: '完成' }).click()
  await expect(page).toHaveURL(/health\/clock\/gorecord$/)
})

test('a search that fails leaves the foods that were there; a food tells all it has', async ({ app }) => {
  const { page } = app
  await app.open('/health/larder/larder')
  await page.getByRole('button', { name: '水果' }).click()
  const apple = page.getByRole('button', { name: /^苹果 \d/ })
  await expect(apple).toBeVisible()
  // Only one request is aborted, so later searches would reach the server again.
  await page.route('**/api/scale/foods?*', route => route.abort(), { times: 1 })
  await page.getByRole('searchbox').fill('米')
  await page.getByRole('searchbox').press('Enter')
  await expect(apple).toBeVisible()

  await apple.click()
  await expect(page.getByText('每100克（可食用部分：85克）')).toBeVisible()
  await page.getByRole('button', { name: /查看更多/ }).click()
  await expect(page.getByRole('row', { name: /膳食纤维/ })).toContainText('1.7克')
})

test('what floats over the foods stands aside as soon as one scrolls, and comes back at their beginning', async ({
  app,
}) => {
  const { page } = app
  await app.open('/health/larder/larder')
  const service = page.getByRole('button', { name: '联系客服' })
  // Counts how many pixels of the button lie left of the right edge, taking the page to be 375
  // wide. A button starting at 315 gives 60; one pushed out to 360 gives 15.
  const seen = () => service.boundingBox().then(box => 375 - box!.x)
  await expect.poll(seen).toBeGreaterThan(55)
  // The place is noted before scrolling, since the click further down aims at where the button
  // used to be.
  const { x, y } = (await service.boundingBox())!
  // The wheel acts on whatever lies under the mouse, so the pointer is moved over the list first.
  await page.getByText('馒头', { exact: true }).hover()
  await page.mouse.wheel(0, 300)
  // No more than what the rows leave free at the edge.
  await expect.poll(seen).toBeLessThan(21)
  await page.mouse.wheel(0, -300)
  await expect.poll(seen).toBeGreaterThan(55)

  await page.mouse.wheel(0, 300)
  await expect.poll(seen).toBeLessThan(21)
  // Where it stood one reaches what has come there.
  await page.mouse.click(x + 30, y + 30)
  await expect(page).toHaveURL(/foodDetail/)
})

test('sports are searched, timed and counted once each', async ({ app }) => {
  const { page } = app
  await app.open('/health/clock/sportList', { goType: '1' })
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('请填写运动信息')).toBeVisible()
  const search = page.getByRole('searchbox')
  await search.fill('没有这种')
  await search.press('Enter')
  await expect(page.getByText('暂无相关数据')).toBeVisible()
  await search.fill('散步')
  await search.press('Enter')
  // The same walk is entered twice, at 2.8 kcal a minute: 30 minutes make 84 and 15 make 42. The
  // second entry replaces the first, so the save button counts one.
  for (const [minutes, energy] of [
    ['30', '84'],
    ['15', '42'],
  ] as const) {
    await page.getByRole('button', { name: /^散步/ }).click()
    await page.keyboard.type(minutes)
    await expect(page.getByRole('dialog').getByRole('status')).toContainText(energy)
    await page.getByRole('button', { name: '确认' }).click()
  }
  await expect(page.getByRole('button', { name: '保存（1)' })).toBeVisible()
})
