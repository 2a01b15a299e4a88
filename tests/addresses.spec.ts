/*
 * Plays through the address book in a browser: adding by pasted text, correcting, deleting,
 * choosing a region, and sending an order to an address. The app fixture signs a person in and
 * opens the starting page; from there the tests tap and read by role and visible text, so the
 * labels are part of what is checked. The number in the add button tells how many addresses are
 * held, counted down from 20, and the stored userAddress tells which one is chosen. Disturbances
 * such as a lost answer are set up before the tap that sends the request, because they can't catch
 * one already under way.
 */
import { expect, test } from './app'

test('a pasted address falls into its fields, is saved, and is the one that orders go to', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/subPackages/address/list')
  await page.getByRole('button', { name: '还可以添加20个地址' }).click()
  await page.getByRole('textbox', { name: '智能填写' }).fill('张三 13900139000 北京市朝阳区建国路8号院2栋301')
  await page.getByRole('button', { name: '填 写' }).click()
  await expect(page.getByLabel('收件人')).toHaveValue('张三')
  await expect(page.getByText('北京市 市辖区 朝阳区')).toBeVisible()
  // Two quick taps must save once: the button goes from 20 to 19, where a second save would bring
  // it to 18.
  await page.getByRole('button', { name: '提交' }).dblclick()
  await expect(page.getByRole('button', { name: '还可以添加19个地址' })).toBeVisible()
  expect(JSON.parse(await app.stored('userAddress'))).toMatchObject({ consignee: '张三', district_id: 110105 })

  await page.getByRole('button', { name: '删除' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('暂无相关数据')).toBeVisible()
  // Deleting the address has to clear the remembered choice too, or a later order would start from
  // an address that no longer exists.
  expect(await app.stored('userAddress')).toBe('')
})

test('an address that is corrected after its answer got lost is stored once', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/subPackages/address/list')
  await page.getByRole('button', { name: '还可以添加20个地址' }).click()
  await page.getByRole('textbox', { name: '智能填写' }).fill('张三 13900139000 北京市朝阳区建国路8号院2栋301')
  await page.getByRole('button', { name: '填 写' }).click()
  await app.loseAnswer('**/api/user/addresses')
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('网络开小差了，请再试一次')).toBeVisible()
  // The second try differs from the first, so the two can't be matched by equal content. The
  // button must still show 19, with the corrected street in the list.
  await page.getByRole('textbox', { name: '详细地址' }).fill('建国路9号')
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByRole('button', { name: '还可以添加19个地址' })).toBeVisible()
  await expect(page.getByText('建国路9号')).toBeVisible()
  await expect(page.getByText('默认', { exact: true })).toBeVisible()
})

test('an address whose first try never arrived leaves a like one alone, and one that is gone is no longer chosen', async ({
  app,
}) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/subPackages/address/list')
  const add = async (place: string) => {
    // A pattern, because the number in the label is 20 at the first call and 19 at the second.
    await page.getByRole('button', { name: /还可以添加/ }).click()
    await page.getByRole('textbox', { name: '智能填写' }).fill(`张三 13900139000 北京市${place}人民路8号`)
    await page.getByRole('button', { name: '填 写' }).click()
    // Waits until the pasted text has been spread over the fields, so that the tap on submit
    // doesn't send a form that is still empty.
    await expect(page.getByLabel('收件人')).toHaveValue('张三')
    await page.getByRole('button', { name: '提交' }).click()
  }
  await add('朝阳区')
  await expect(page.getByRole('button', { name: '还可以添加19个地址' })).toBeVisible()
  const isNew = (url: URL) => url.pathname === '/api/user/addresses'
  // Just the POST is cut off before it reaches the server; other methods on the same path, such as
  // reading the list, go on. The predicate has a name because unroute needs the same function to
  // take the handler away.
  await page.route(isNew, route => (route.request().method() === 'POST' ? route.abort() : route.continue()))
  await add('海淀区')
  await expect(page.getByText('网络开小差了，请再试一次')).toBeVisible()
  await page.unroute(isNew)
  await page.getByRole('button', { name: '提交' }).click()
  // 20 less two is 18: the repeated try adds an address and doesn't overwrite the one in 朝阳区,
  // which differs from it in the district alone.
  await expect(page.getByRole('button', { name: '还可以添加18个地址' })).toBeVisible()
  await expect(page.getByText(/朝阳区.*人民路/)).toBeVisible()

  expect(JSON.parse(await app.stored('userAddress'))).toMatchObject({ district: '海淀区' })
  // The delete is carried out but its answer is lost. The app still has to report success, drop
  // the row and forget the choice.
  await app.loseAnswer(/addresses\/\d+$/)
  await page.getByRole('listitem').filter({ hasText: '海淀区' }).getByRole('button', { name: '删除' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('删除成功！')).toBeVisible()
  await expect(page.getByText(/海淀区/)).toBeHidden()
  expect(await app.stored('userAddress')).toBe('')
})

test('another region takes the place of all of the earlier one', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/subPackages/address/list')
  await page.getByRole('button', { name: '编辑' }).first().click()
  await page.getByRole('button', { name: '选择省市区' }).click()
  // A locator is looked up anew at each use, so this one also serves the dialog that is opened a
  // second time further down.
  const regions = page.getByRole('dialog')
  for (const name of ['浙江省', '宁波市', '海曙区', '南门街道']) await regions.getByRole('button', { name }).click()
  // The wait starts before the tap and is awaited after it; started later, it could miss the
  // request.
  const saved = page.waitForRequest(request => request.method() === 'PUT')
  await page.getByRole('button', { name: '提交' }).click()
  const form = (await saved).postDataJSON()
  expect(form).toMatchObject({ city: '宁波市', area: '海曙区', town: '南门街道' })
  // Searches the whole form as text, so that a remainder of the old region is found in whichever
  // field it stayed.
  expect(JSON.stringify(form)).not.toContain('西湖')

  // A city without districts is a whole choice, also when the address is opened again.
  await page.getByRole('button', { name: '编辑' }).first().click()
  await page.getByRole('button', { name: '选择省市区' }).click()
  for (const name of ['海南省', '儋州市']) await regions.getByRole('button', { name }).click()
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('海南省 儋州市 文三路')).toBeVisible()
  // Saved again without touching the region: the form must accept the two-part choice it loads,
  // not ask for a district.
  await page.getByRole('button', { name: '编辑' }).first().click()
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('保存成功')).toBeVisible()
})

test('an order goes to the address as it stands in the book, whatever the phone remembers', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/shop/card')
  await page.getByRole('checkbox', { name: /魔芋米饭/ }).click()
  await page.getByRole('button', { name: '结算', exact: true }).click()
  await page.getByRole('button', { name: '更换收货地址' }).click()
  await page.getByText('小满妈妈').click()
  await page.getByRole('button', { name: '更换收货地址' }).click()
  const mother = page.getByRole('listitem').filter({ hasText: '小满妈妈' })
  await mother.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('textbox', { name: '详细地址' }).fill('建国路9号')
  await app.loseAnswer(/addresses\/2$/)
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('网络开小差了，请再试一次')).toBeVisible()
  // Leaves without a second try. The list and then the order must show the new street although the
  // form reported a failure.
  await page.goBack()
  await expect(mother).toContainText('建国路9号')
  await page.goBack()
  await expect(page.getByRole('button', { name: '更换收货地址' })).toContainText('建国路9号')

  // The new default takes the place of an earlier choice.
  await page.getByRole('button', { name: '更换收货地址' }).click()
  // The default moves to the other address first, so that giving it to 文三路 afterwards is a real
  // change.
  await mother.getByRole('button', { name: '设为默认' }).click()
  const own = page.getByRole('listitem').filter({ hasText: '文三路' })
  await own.getByRole('button', { name: '设为默认' }).click()
  await expect(own.getByRole('button', { name: '默认', exact: true })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('button', { name: '更换收货地址' })).toContainText('文三路 90 号')
  // Chosen once more, so that the deletion below hits the very address the order is using.
  await page.getByRole('button', { name: '更换收货地址' }).click()
  await page.getByText('小满妈妈').click()
  await expect(page.getByRole('button', { name: '更换收货地址' })).toContainText('建国路9号')

  // Deleted on another phone.
  const { address } = app.server
  // Sent straight to the server, past the page, which therefore still remembers address 2 until
  // the reload makes it ask again.
  await page.request.delete(`${address}/api/user/addresses/2`, { headers: { Authorization: 'phone' } })
  await page.reload()
  // With the chosen address gone, the order falls back to the default one and can still be paid.
  await expect(page.getByRole('button', { name: '更换收货地址' })).toContainText('文三路 90 号')
  await page.getByRole('button', { name: '立即支付', exact: true }).click()
  await expect(page).toHaveURL(/order\/pay\/pay$/)
})
