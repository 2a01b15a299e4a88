/*
 * Measures girths by hand and follows the values through the record, the curve and the history.
 * The first test changes one value and checks that it outlives a detour and a double tap. The
 * second rearranges the measured parts while another phone changes the same list. The last one
 * shows that a user without height and sex is sent to the profile first, whichever way of
 * measuring he picks.
 */
import { expect, test } from './app'

test('girths are set by hand, and then stand in the record, on the curve and in the history', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/subPackages/body-round/index')
  const waist = page.getByRole('img', { name: '腰围的变化' })
  await expect(waist).toBeVisible()
  await expect(page.getByText('78.4cm')).toBeVisible()
  await page.getByRole('radio', { name: '头围' }).click()
  await expect(page.getByText('暂无数据')).toBeVisible()
  await page.getByRole('radio', { name: '腰围' }).click()
  await expect(waist).toBeVisible()

  await page.getByRole('button', { name: '开始测量' }).click()
  await page.getByRole('button', { name: '手动记录' }).click()
  const ruler = page.getByRole('slider', { name: '腰围' })
  // The ruler starts at the latest stored value, the one the overview page showed.
  await expect(ruler).toHaveValue('78.4')
  await ruler.fill('76.9')
  await app.leaveAndReturn()
  await expect(ruler).toHaveValue('76.9')
  await page.getByRole('button', { name: '自定义卡片' }).click()
  await expect(page).toHaveURL(/customize$/)
  // Choosing cards is a detour: the value set but not yet saved must still be there on return.
  await page.goBack()
  await expect(ruler).toHaveValue('76.9')
  const save = page.getByRole('button', { name: '确认添加' })
  // The next page takes a while, and he taps again; at the end one record stands under this day.
  await page.route(
    /record-detail.*\.js$/,
    async route => {
      // Holding back the next page's script keeps the old page up for half a second, long enough
      // for the second tap. Force skips the checks that would make the click wait for the button
      // to be ready. The route applies once, so it can't hold up later loads.
      await page.waitForTimeout(500)
      await save.click({ force: true })
      await route.continue()
    },
    { times: 1 },
  )
  await save.click()
  await expect(page).toHaveURL(/record-detail$/)
  await page.getByRole('button', { name: /^腰 76\.9 标准/ }).click()
  await expect(page.getByText('62.7')).toBeVisible()
  // What nobody touched is stored as it was.
  await expect(page.getByRole('button', { name: /^臀 95\.2 偏高/ })).toBeVisible()

  await page.goBack()
  // Back from the record leads to the form, and only a second step back reaches the overview with
  // the new value.
  await expect(page).toHaveURL(/manual-record$/)
  await page.goBack()
  await expect(page.getByText('76.9cm')).toBeVisible()
  await page.getByRole('button', { name: '历史记录' }).click()
  await expect(page.getByRole('listitem').first()).toContainText('76.9')
  // The index counts from zero, so this asks for at least twelve records before the filter narrows
  // them down.
  await expect(page.getByRole('listitem').nth(11)).toBeAttached()
  await page.getByRole('button', { name: '选择日期' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  // Confirming the preselected date leaves a single record, so the second tap on save made no
  // duplicate.
  await expect(page.getByRole('listitem')).toHaveCount(1)
})

test('somebody chooses what he measures, also parts that have no name yet', async ({ app }) => {
  const { page } = app
  await app.as('林教练')
  await app.open('/subPackages/body-round/manual-record')
  await page.getByRole('button', { name: '自定义卡片' }).click()
  await page.getByRole('button', { name: '移除腰围' }).click()
  await expect(page.getByRole('button', { name: '添加腰围' })).toBeVisible()
  // His other phone has named a part meanwhile, which stays.
  await page.request.post(`${app.server.address}/api/body/circumference/measurement/part/edit`, {
    headers: { Authorization: 'phone' },
    data: { parameter: ['手腕', '手掌'] },
  })
  await page.getByRole('button', { name: '新增自定义部分' }).click()
  const popup = page.getByRole('dialog', { name: '添加部位' })
  await popup.getByRole('textbox').fill('脚踝')
  await popup.getByRole('button', { name: '确认' }).click()
  await expect(popup).toBeHidden()
  // 手掌 came from the other phone, so adding 脚踝 must have merged the lists instead of overwriting
  // them.
  await expect(page.getByRole('button', { name: '删除手掌' })).toBeVisible()
  await page.getByRole('button', { name: '删除手腕' }).click()
  await expect(page.getByRole('button', { name: '删除手腕' })).toHaveCount(0)

  await page.goBack()
  const ankle = page.getByRole('slider', { name: '脚踝' })
  // A part that was never measured starts at 0, unlike the waist above, which starts at its last
  // value.
  await expect(ankle).toHaveValue('0')
  await expect(page.getByRole('slider', { name: /腰围|手腕/ })).toHaveCount(0)
  await ankle.fill('21.5')
  await page.getByRole('button', { name: '确认添加' }).click()
  await expect(page.getByText('21.5')).toBeVisible()
})

test('without height and sex the way to a measurement leads over the profile', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/subPackages/body-round/index')
  await expect(page.getByText('暂无数据')).toBeVisible()
  // Both ways are tried from the same page, so each round has to come back before the next can
  // begin.
  for (const way of ['设备测量', '手动记录']) {
    await page.getByRole('button', { name: '开始测量' }).click()
    await page.getByRole('button', { name: way }).click()
    await expect(page).toHaveURL(/improve-info$/)
    await page.goBack()
  }
})
