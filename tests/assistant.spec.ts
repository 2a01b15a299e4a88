/*
 * Talks to the assistant by typing, by voice and with a photographed report, and looks at what
 * remains in the history. The tests share talkOf, which turns an App into a few locators and a way
 * to ask. They have one order in common, app.as before app.open, since the login is put in place
 * while a page loads. Microphone, album and network are worked from outside the conversation, by
 * permission buttons and the panel.
 */
import { expect, test, type App } from './app'

// Beside the phone stands the panel with microphone, photos and network.
test.use({ viewport: { width: 1300, height: 900 } })

const PAGE = '/subPackages/health-aide/health-aide'

/**
 * Locators search anew whenever they are used, so this can run before the page is opened.
 */
function talkOf({ page }: App) {
  const button = (name: string | RegExp) => page.getByRole('button', { name })
  const field = page.getByRole('textbox', { name: '问题' })
  async function ask(question: string) {
    await field.fill(question)
    await field.press('Enter')
  }
  return { page, button, field, ask }
}

test('a question is answered, stopped and followed by the next without being mixed with it', async ({ app }) => {
  const { page, button, ask } = talkOf(app)
  await app.as('小满')
  await app.open(PAGE)
  await button('晚上饿了怎么办？').click()
  await expect(page.getByText('别空着肚子硬睡')).toBeVisible()
  await button('停止').click()
  await ask('红薯和米饭哪个热量低？')
  // The button to read aloud comes with a finished answer. It has to be waited for, because
  // allInnerTexts takes the texts as they are at that moment.
  await expect(button('朗读')).toBeVisible()
  const [first, second] = await page.locator('.ai-markdown').allInnerTexts()
  expect(first).toContain('硬睡')
  expect(first).not.toContain('红薯')
  expect(second).toMatch(/^蒸红薯的热量最低[\s\S]*116\s千卡/)

  // What somebody writes runs nowhere, whoever repeats it.
  await ask('<img src=x onerror="document.title=1"> **在吗**')
  await expect(page.getByText('这个我还不知道')).toBeVisible()
  await expect(button('朗读')).toHaveCount(2)
  expect(await page.locator('.ai-markdown [onerror]').count()).toBe(0)

  // The network goes in the middle of an answer, and there is none for the next question.
  await ask('我早上常吃油条，三餐怎么换？')
  await expect(page.getByText('先换掉油炸的')).toBeVisible()
  await page.getByText('断网').click()
  await expect(page.getByText('后面的没有收到')).toBeVisible()
  await ask('我的BMI正常吗？')
  await expect(page.getByText('没有连上服务器')).toBeVisible()
  // Exact, because the question about the BMI that was just asked contains the same word.
  await page.getByText('正常', { exact: true }).click()
  await button('去查看').click()
  const history = page.getByRole('region', { name: '对话历史' })
  await history.getByText('晚上饿了怎么办？').click()
  await expect(history.getByText('少 142 千卡')).toBeVisible()
})

test('a question is spoken and its answer read aloud', async ({ app }) => {
  const { page, button } = talkOf(app)
  // As on iPhones, a player plays only if it was started within a tap.
  await page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    const started = new WeakSet<HTMLMediaElement>()
    HTMLMediaElement.prototype.play = function () {
      // A tap that calls play enters the player into the set, and from then on it may play at any
      // time; a player that isn't in the set is refused with the error that a browser gives.
      if (window.event?.type === 'click') started.add(this)
      return started.has(this) ? play.call(this) : Promise.reject(new DOMException('No tap', 'NotAllowedError'))
    }
  })
  await app.as('小满')
  await app.open(PAGE)
  await page.getByRole('textbox', { name: '对手机说' }).fill('苹果多少热量？')
  await button('用说的').click()
  const press = async (milliseconds: number) => {
    await button('按住说话').hover()
    await page.mouse.down()
    await page.waitForTimeout(milliseconds)
    await page.mouse.up()
  }
  // The permission comes after the finger has left: nothing is recorded.
  await press(300)
  await button('仅在使用中允许').click()
  await press(500)
  await expect(page.getByText('说话时间太短')).toBeVisible()
  // Half a second was too short above; 2.2 seconds are enough for the words typed in the panel to
  // count as spoken.
  await press(2200)
  await expect(page.getByText('苹果每 100 克 52 千卡')).toBeVisible()
  await button('朗读').click()
  await expect(button('停止朗读')).toBeVisible()
  await button('停止朗读').click()
  await expect(button('朗读')).toBeVisible()
})

test('a photographed report is explained and joins the curves; its conversation can be deleted', async ({ app }) => {
  const { page, button } = talkOf(app)
  await app.as('小满')
  await app.open(PAGE)
  await page.getByRole('combobox', { name: '报告照片上是' }).selectOption('血糖偏高的体检报告')
  await button('报告解读').click()
  // Listening begins before the taps, as the chooser could otherwise open unnoticed.
  const picker = page.waitForEvent('filechooser')
  await button('上传报告图片').click()
  await button('从相册选择').click()
  await button('仅在使用中允许').click()
  // The picture is a mere screenshot; which report it stands for was chosen in the panel.
  await (await picker).setFiles({ name: 'report.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await expect(page.getByText('空腹血糖 6.7，偏高')).toBeVisible()
  await expect(button('生成改善方案')).toBeVisible({ timeout: 15_000 })

  await button('报告指标').click()
  await button('血糖').click()
  await expect(page.getByRole('img', { name: '血糖，最近一次6.7mmol/L' })).toBeVisible()
  await page.goBack()

  await button('对话历史').click()
  await page.getByRole('tab', { name: '报告解读' }).click()
  const history = page.getByRole('region', { name: '对话历史' })
  await expect(history.getByText('血糖偏高的体检报告')).toBeVisible()
  await expect(history.getByText('早餐吃什么不容易饿？')).toBeHidden()
  await button('删除').click()
  await button('确定').click()
  await expect(page.getByText('问过的问题和读过的报告会在这里')).toBeVisible()
  await page.getByRole('tab', { name: '全部' }).click()
  // Once this question is in the list, the missing report below means deleted, not still loading.
  await expect(history.getByText('早餐吃什么不容易饿？')).toBeVisible()
  await expect(history.getByText('血糖偏高的体检报告')).toBeHidden()
})

test('a question that was asked after the login had ended can be asked again', async ({ app }) => {
  const { page, field, ask } = talkOf(app)
  await app.as('小满')
  await app.open(PAGE)
  // The page must be there before the login ends, so that the app learns of it by the question.
  await field.waitFor()
  await app.endLogin()
  await ask('红薯和米饭哪个热量低？')
  await app.logInAgain()
  await expect(field).toHaveValue('红薯和米饭哪个热量低？')
  await field.press('Enter')
  await expect(page.getByText('蒸红薯的热量最低')).toBeVisible()
})
