/*
 * Walks through the tape pages with a simulated tape: the tests set its lengths and faults in one
 * region of the page and read the outcome in the list items under `#app`. The first test binds a
 * tape by searching, while the others bind one over the API and go straight to their page. From
 * then on a length travels from the tape's text field to the part being measured, and from there
 * into the saved record. The tests check above all which part a length ends up with, since the
 * tape may measure when no part should take it.
 */
import { expect, test, type App } from './app'

test.use({ viewport: { width: 1300, height: 950 } })
// Twice Playwright's default of 30 seconds, as these tests also sit through measurements and
// reconnections.
test.setTimeout(60_000)

const tapeCard = (app: App) => app.page.getByRole('region', { name: '体围尺' })
const phone = (app: App) => app.page.locator('#app')
/**
 * Looks under `#app` alone, so a list item elsewhere on the page that has the same words can't
 * match.
 */
const part = (app: App, name: string) => phone(app).getByRole('listitem').filter({ hasText: name })

/**
 * Enter confirms the length before the button sets the tape moving. A length of 77.7 is typed as
 * "77.7".
 */
async function pull(app: App, length: number) {
  const field = tapeCard(app).getByRole('textbox')
  await field.fill(String(length))
  await field.press('Enter')
  await tapeCard(app).getByRole('button', { name: '拉到这里' }).click()
}

/**
 * The order matters: the person is chosen first, then the tape is bound, and the page opens last
 * so that it finds the tape when it starts.
 */
async function openAsOwner(app: App, route: string) {
  await app.as('小满')
  const bluetooth_address = 'A4:C1:38:6E:21:0B'
  const answer = await app.page.request.post(`${app.server.address}/api/body/circumference/measurement/device`, {
    headers: { Authorization: 'phone' },
    data: { name: '小满的尺', bluetooth_address },
  })
  // Stops here if the binding is refused; otherwise the failure would only show later, as a tape
  // that never connects.
  expect(answer.ok()).toBe(true)
  await app.open(route)
}

test('somebody finds his tape among others, measures part after part and saves', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/subPackages/body-round/search')
  await page.getByRole('combobox', { name: '位置' }).selectOption('granted')
  await tapeCard(app).getByLabel('附近还有别的尺').check()
  await expect(page.getByText('搜索中，找到2个体围尺')).toBeVisible()
  await page.getByRole('button', { name: '停止搜索' }).click()
  await expect(page.getByText('搜索完成，共找到2个体围尺')).toBeVisible()
  // Two tapes were found, so the end of the address picks the right one.
  await page.getByRole('button', { name: /^绑定.*6E:21:0B$/ }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('（已连接）')).toBeVisible()

  await pull(app, 77.7)
  await expect(part(app, '腰围').getByLabel('已记下')).toBeVisible()
  // The tape repeats its steady value; that belongs to the waist alone.
  await page.waitForTimeout(600)
  await expect(part(app, '臀围').getByRole('button', { name: '提交' })).toBeVisible()
  await tapeCard(app).getByRole('button', { name: '收回' }).click()
  // Nobody pulled the tape to 95.2 in this test, yet the hips show it. Drawing the tape in must
  // not submit it, and the saved record below carries it along with the measured waist.
  await expect(part(app, '臀围')).toContainText('95.2')
  await expect(part(app, '臀围').getByRole('button', { name: '提交' })).toBeVisible()

  // The wait starts before the tap, as a request sent in between would be missed.
  const sent = page.waitForRequest(request => request.method() === 'POST' && request.url().endsWith('/record'))
  await page.getByRole('button', { name: '保存' }).click()
  expect((await sent).postDataJSON()).toMatchObject({ waist: '77.7', buttocks: '95.2', type: 2 })
  await expect(page).toHaveURL(/record-detail$/)
})

test('measured values outlast a restart and a look at another page, and a tape that was lost comes back', async ({
  app,
}) => {
  const { page } = app
  await openAsOwner(app, `/subPackages/body-round/equipment-record?name=${encodeURIComponent('胸围')}`)
  await expect(page.getByText('（已连接）')).toBeVisible()
  await pull(app, 91.3)
  await expect(part(app, '胸围').getByLabel('已记下')).toBeVisible()
  // A reload empties the page's memory, so the mark can only come back from something kept beyond
  // it.
  await page.reload()
  await expect(part(app, '胸围').getByLabel('已记下')).toBeVisible()
  await page.getByRole('button', { name: '更多' }).click()
  await page.getByRole('button', { name: '历史记录' }).click()
  await expect(page).toHaveURL(/record$/)
  // The connection is cut while the history is open, and 96.4 is measured there. Back on the
  // measuring page the tape must be connected again, and the chest must still have 91.3, not 96.4.
  await tapeCard(app).getByRole('button', { name: '断开' }).click()
  await pull(app, 96.4)
  await page.goBack()
  await expect(part(app, '胸围')).toContainText('91.3')
  await expect(page.getByText('（已连接）')).toBeVisible()
  await page.getByRole('button', { name: '更多' }).click()
  await page.getByRole('button', { name: '设备信息' }).click()
  await expect(page).toHaveURL(/equipment-info$/)
  await page.getByRole('button', { name: '开始测量' }).click()
  await expect(part(app, '胸围')).toContainText('91.3')
  await page.getByRole('combobox', { name: '位置' }).selectOption('granted')
  await page.getByRole('button', { name: '更多' }).click()
  await phone(app).getByRole('button', { name: '图表' }).click()
  await page.getByRole('button', { name: '开始测量' }).click()
  await page.getByRole('button', { name: '设备测量' }).click()
  await expect(part(app, '胸围')).toContainText('91.3')
  await page.getByRole('button', { name: '自定义卡片' }).click()
  await page.getByRole('button', { name: '移除腰围' }).click()
  await expect(page.getByRole('button', { name: '添加腰围' })).toBeVisible()
  await page.goBack()
  // Taking the waist's card away must leave the chest's value and its mark alone.
  await expect(part(app, '腰围')).toHaveCount(0)
  await expect(part(app, '胸围')).toContainText('91.3')
  await expect(part(app, '胸围').getByLabel('已记下')).toBeVisible()
  // What the tape measured alone waits for the part that one chooses.
  await part(app, '臀围').getByRole('button').first().click()
  await expect(part(app, '臀围')).toContainText('96.4')
  await page.getByRole('combobox', { name: '蓝牙' }).selectOption('off')
  await expect(page.getByText('（未连接）')).toBeVisible()
})

test('a tape gets another name, and can be unbound though it is silent', async ({ app }) => {
  const { page } = app
  await openAsOwner(app, '/subPackages/body-round/equipment-info')
  await page.getByRole('button', { name: '修改设备名称' }).click()
  await page.getByRole('textbox', { name: '设备名称' }).fill(' 浴室的尺 ')
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByRole('button', { name: '修改设备名称' })).toContainText('浴室的尺')
  await page.getByRole('button', { name: '开始测量' }).click()
  await expect(page.getByText('（已连接）')).toBeVisible()
  await page.goBack()
  // Falls silent before the unbinding, which therefore has to succeed without a word from the
  // tape.
  await tapeCard(app).getByLabel('没有回应').check()
  await page.getByRole('button', { name: '解绑' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('解绑成功！')).toBeVisible()
  await expect(page).toHaveURL(/search$/)

  // It goes on talking to the phone, but no longer counts.
  await tapeCard(app).getByLabel('没有回应').uncheck()
  await app.openFromPanel('body-round/equipment-record')
  await expect(page.getByText('还没有绑定体围尺')).toBeVisible()
  await pull(app, 66.6)
  // Seeing the words come and go proves that the measurement has run its course. Only then does
  // 78.4 at the waist show that 66.6 was not taken.
  await expect(tapeCard(app).getByText('正在量')).toBeVisible()
  await expect(tapeCard(app).getByText('正在量')).toBeHidden()
  await expect(part(app, '腰围')).toContainText('78.4')
})
