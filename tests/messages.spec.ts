/*
 * Follows messages between two users, through a login that ends in the middle of a chat, from a
 * notice to its order and back through a long history. The chat itself runs in an iframe, so its
 * fields are reached through frameLocator while lists and badges are read from the page around it.
 * The test with two users creates a second App on the same server, and what one sends is checked
 * on the other's screen. Where the other side or the server has to act alone, a request to the
 * simulator does it.
 */
import { App, expect, test } from './app'

test('two people talk: what one writes comes to the other by itself', async ({ app, browser }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/')
  await app.readNotice()
  await page.getByRole('button', { name: '消息' }).click()
  const coach = page.getByRole('button', { name: '林教练' })
  await expect(coach.getByText('3', { exact: true })).toBeVisible()

  // browser.newPage brings a context of its own, so the two logins don't share any storage.
  const other = new App(await browser.newPage(), app.server)
  await other.as('林教练', 'other phone')
  await other.open('/pages/chat/chat')
  await other.page.getByRole('button', { name: /^小满/ }).click()
  // A frame locator is resolved when it is used, so mine can be made before this page has opened
  // its chat.
  const [mine, hers] = [page, other.page].map(one => one.frameLocator('iframe'))
  await hers!.getByRole('textbox', { name: '消息' }).fill('晚上一起跑步吗？')
  await hers!.getByRole('button', { name: '发送' }).click()

  // The badge rises by itself, and is gone once she has read.
  await expect(coach.getByText('4', { exact: true })).toBeVisible()
  await expect(coach).toContainText('晚上一起跑步吗？')
  await coach.click()
  await expect(mine!.getByText('晚上一起跑步吗？')).toBeVisible()
  // The tags must reach the other side as plain text. Were they taken as markup, only 好呀 would be
  // readable and the search below would fail.
  await mine!.getByRole('textbox', { name: '消息' }).fill('<b>好呀</b>')
  await page.keyboard.press('Enter')
  await expect(hers!.getByText('<b>好呀</b>')).toBeVisible()

  // The message arrives, its answer doesn't: it stands there once, and nothing is left to send.
  await page.route('**/chat/chat/chatting*', async route => {
    // The fetch delivers the message to the server, and the abort then takes the answer from the
    // page.
    await route.fetch()
    await route.abort()
  })
  await mine!.getByRole('textbox', { name: '消息' }).fill('七点见')
  await page.keyboard.press('Enter')
  await expect(mine!.getByRole('textbox', { name: '消息' })).toHaveValue('')
  // A message sent again because its answer was missing would stand here twice.
  await expect(hers!.getByText('七点见')).toHaveCount(1)
  await page.goBack()
  await expect(coach).toContainText('七点见')
  await expect(coach.getByText('4', { exact: true })).toBeHidden()

  // This unread message belongs to a chat that is not opened, so only the clearing below can
  // remove its badge.
  const friend = page.getByRole('button', { name: '林小鹿' }).getByText('1', { exact: true })
  await expect(friend).toBeVisible()
  await page.getByRole('button', { name: '清空未读消息' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(friend).toBeHidden()
  await other.page.close()
})

test('a chat goes on after a login: with what was typed, and where the token is a new one, with that', async ({
  app,
}) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/chat/chat')
  await page.getByRole('button', { name: '林教练' }).click()
  const chat = page.frameLocator('iframe')
  const field = chat.getByRole('textbox', { name: '消息' })
  const send = async (text: string) => {
    await field.fill(text)
    await chat.getByRole('button', { name: '发送' }).click()
  }
  const logIn = async () => {
    await chat.getByRole('button', { name: '去登录' }).click()
    await app.logInAgain()
  }
  await expect(field).toBeVisible()
  // The login ends while the chat is open, so sending fails and the typed text has to outlast the
  // new login.
  await app.endLogin()
  await send('在吗')
  await logIn()
  await expect(field).toHaveValue('在吗')

  // Here the server gives up the token itself, so the chat must go on with the new one. This time
  // the field is empty after the login.
  await page.request.post(`${app.server.address}/simulator/revoke`, { data: { token: 'phone' } })
  await send('还在吗')
  await logIn()
  await expect(field).toHaveValue('')
  await send('我回来了')
  await expect(chat.getByRole('article').getByText('我回来了')).toBeVisible()
  // One step back reaches the list of chats, so neither login has left a page of its own in
  // between.
  await page.goBack()
  await expect(page).toHaveURL(/pages\/chat\/chat$/)
})

test('a sent order leads from its message to its page', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  // The seller's part is done by a request to the server, before the messages are opened.
  await page.request.post(`${app.server.address}/simulator/desks/orders/902`, { data: { action: 'send' } })
  await app.open('/shop/msglist')
  await page.getByRole('button', { name: '商品已发货' }).first().click()
  await expect(page.getByText('快递员已揽收')).toBeVisible()
})

test('a history loads upwards, and what is read stays in its place', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/shop/systemMsg', { type: '1' })
  const rows = page.getByRole('listitem')
  await expect(rows).toHaveCount(15)
  await expect(rows.last()).toBeInViewport()
  // The text is kept now, because rows.first() will mean another row once older ones are put above
  // it.
  const top = await rows.first().innerText()
  // Only requests for older messages carry last_id, and the wait has to start before the scrolling
  // that causes one.
  const older = page.waitForResponse('**/query-companion-assistant-history-message?last_id=*')
  await rows.first().scrollIntoViewIfNeeded()
  await older
  await expect(rows).toHaveCount(30)
  // The last line of the remembered row must still be in view: of "a\nb" that is "b". A list that
  // jumped to its new top would have moved it out.
  await expect(page.getByText(top.split('\n').at(-1)!)).toBeInViewport()
})
