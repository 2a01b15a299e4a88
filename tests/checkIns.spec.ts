/*
 * Records water, mood, sleep and meals, and checks what becomes of them through refused calls,
 * lost answers, reloads, midnight, a wrong clock and a second phone. Chosen meals wait on the
 * phone until the day is saved, so several tests tell apart what was chosen and what the server
 * has. Days are counted by Beijing time, for which the later tests use DAY and dayText. Time is
 * moved by app.setTime, which changes the phone's clock and the date in the server's answers
 * together; app.leaveAndReturn then gives an open page the occasion to notice.
 */
import { expect, test } from './app'

test('water is two taps and a mood two more; the day’s card follows both', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/pages/health-manage/health-manage')
  const water = page.getByRole('button', { name: /^饮水记录/ })
  // 300 of 2000 ml are 15%; the two texts stand in neighbouring elements and are read without a
  // space.
  await expect(water).toContainText('15%300ml')
  await water.click()
  await expect(page.getByText('(进度：15.0%)')).toBeVisible()
  await page.getByRole('button', { name: '记录饮水' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  // The dialog's preset glass holds 200 ml: 500 of 2000 are 25.0%.
  await expect(page.getByText('(进度：25.0%)')).toBeVisible()

  // A glass that the server refuses isn't counted, and can't be sent twice.
  const refusal = { status: 400, json: { error_msg: '系统维护中' } }
  await page.route('**/water/record/store', route => route.fulfill(refusal), { times: 1 })
  await page.getByRole('button', { name: '记录饮水' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('系统维护中').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // Had the refused glass been counted, 700 of 2000 would show 35.0%.
  await expect(page.getByText('(进度：25.0%)')).toBeVisible()

  // The target starts where it is.
  await page.getByRole('button', { name: /^饮水目标/ }).click()
  const ruler = page.getByRole('slider')
  await expect(ruler).toHaveValue('2000')
  await ruler.press('Home')
  await expect(ruler).toHaveValue('1200')
  await page.getByRole('button', { name: '确定' }).click()
  // The amount stays and only the target changes: 500 of 1200 are 41.7%.
  await expect(page.getByText('(进度：41.7%)')).toBeVisible()
  await page.goBack()
  await expect(water).toContainText('41.7%500ml')

  await page.getByRole('button', { name: /^心情记录/ }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('请选择心情状态')).toBeVisible()
  await page.getByRole('radio', { name: '开心' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: /^心情记录/ })).toContainText('开心')
})

test('where a day has no water target, the least that can be chosen is shown and saved', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  // Only the first answer lacks a target. After the save the page may ask the server again and get
  // the real one.
  await page.route('**/water/record/show?*', route => route.fulfill({ json: { error_msg: 'ok', data: null } }), {
    times: 1,
  })
  await app.open('/health/clock/drinkingRecord')
  await page.getByRole('button', { name: '饮水目标 0' }).click()
  await expect(page.getByRole('dialog')).toContainText('1200ml')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: '饮水目标 1200' })).toBeVisible()
})

test('an earlier day can be seen, not changed, and lends nothing to another day', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/health/clock/sleep')
  const bedtime = page.getByRole('button', { name: /^入睡时间/ })
  // A time with a colon means that today has loaded, so the call that fails next is the one for
  // the day before.
  await expect(bedtime).toContainText(':')
  await page.route('**/api/scale/sleep/type/list*', route => route.abort(), { times: 1 })
  await page.getByRole('button', { name: '前一天' }).click()
  await expect(page.getByRole('button', { name: '重试' })).toBeVisible()
  // Without the day's own data there is nothing to save; otherwise today's times could be stored
  // under the other date.
  await expect(page.getByRole('button', { name: '保存' })).toHaveCount(0)
  await page.getByRole('button', { name: '重试' }).click()
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('不可修改过往睡眠打卡！')).toBeVisible()

  await page.getByRole('button', { name: '后一天' }).click()
  await expect(page.getByRole('button', { name: '后一天' })).toHaveCount(0)
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page).toHaveURL(/clock\/record$/)
})

test('a night is told by two times and two choices', async ({ app }) => {
  const { page } = app
  await app.as('阿新')
  await app.open('/health/clock/sleep')
  const save = page.getByRole('button', { name: '保存' })
  const wheels = page.getByRole('dialog')
  // The page names the first missing answer, in this order. Each turn tries to save, reads and
  // taps away the message, and then gives just that answer, so that the next turn gets one step
  // further.
  for (const [missing, answer] of [
    ['请选择入睡时间', page.getByRole('button', { name: /^入睡时间/ })],
    ['请选择起床时间', page.getByRole('button', { name: /^起床时间/ })],
    ['请选择睡眠状态', page.getByRole('radio', { name: '精力充沛' })],
    ['请选择入睡用时', page.getByRole('radio', { name: '15分钟内' })],
  ] as const) {
    await save.click()
    await expect(page.getByText(missing)).toBeVisible()
    await page.getByText(missing).click()
    await answer.click()
    // The two times open a dialog with wheels, the two choices don't.
    if (await wheels.isVisible()) await wheels.getByRole('button', { name: '确认' }).click()
  }
  // The wheels were confirmed without being turned, so this is the time they offer at first.
  await expect(page.getByRole('button', { name: /^入睡时间/ })).toContainText('22:00')
  await save.click()
  await expect(page).toHaveURL(/clock\/record$/)
})

test('a day is saved once, whole, however late or never the answer comes', async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const lunch = page.getByRole('region', { name: '午餐' })
  const rice = lunch.getByRole('button', { name: /米饭/ })
  // The server carries the call out, and only then is the connection broken for the page. It holds
  // for one call, so a second attempt gets through.
  const loseAnswer = (path: string) =>
    page.route(
      `**/api/scale/${path}`,
      async route => {
        await route.fetch()
        await route.abort()
      },
      { times: 1 },
    )
  // The food in the list to choose from, named with its 100克, whereas rice finds the entries in
  // the day's lunch.
  const food = page.getByRole('button', { name: /^米饭.*100克/ })
  async function chooseRice() {
    await food.click()
    await button('9').click()
    await button('确认').click()
    await button('完成').click()
  }
  await app.as('小满')
  await app.open('/health/clock/record')
  await button('午餐').click()
  await chooseRice()

  // It has arrived all the same, and isn't added once more when the page is loaded again.
  await loseAnswer('diet/motion/record')
  await button('更新打卡').click()
  await expect(page.getByText('网络开小差了')).toBeVisible()
  await page.reload()
  // The phone still holds its choice and the server has stored the same one. Together they must
  // show as one entry, not two.
  await expect(rice).toHaveCount(1)

  // What is chosen while the answer is on its way waits for its own save.
  let answer = () => {}
  // The executor runs at once, so answer is the real resolver before the route can wait for it.
  const asked = new Promise<void>(resolve => (answer = resolve))
  await page.route('**/api/scale/diet/motion/record', route => asked.then(() => route.continue()), { times: 1 })
  await button('更新打卡').click()
  await lunch.getByRole('button', { name: '记录' }).click()
  // The list of foods has to be open before the save goes on, so that its answer arrives while the
  // choice is still being made.
  await expect(food).toBeVisible()
  answer()
  await chooseRice()
  // One is saved by now, the other still waits. Dropping what waits when the answer comes would
  // leave one.
  await expect(rice).toHaveCount(2)
  await button('更新打卡').click()
  await expect(page).toHaveURL(/analysis$/)
  await page.goBack()
  await expect(rice).toHaveCount(2)

  await loseAnswer('diet/motion/del')
  await rice.first().click()
  await button('删除').click()
  // The deletion was carried out though its answer got lost, so the entry must not come back.
  await expect(rice).toHaveCount(1)

  await app.open('/health/clock/drinkingRecord')
  await loseAnswer('water/record/store')
  await button('记录饮水').click()
  await button('确定').click()
  // 300 ml and the glass of 200 make 25.0% of 2000: it counts once, although the app got no answer
  // to it.
  await expect(page.getByText('(进度：25.0%)')).toBeVisible()

  // The page that waits for the foods doesn't hear of them after the app was loaded again.
  await app.open('/health/clock/gorecord')
  await lunch.getByRole('button', { name: '记录' }).click()
  await expect(food).toBeVisible()
  await page.reload()
  // After the reload the list of foods stands alone, and the choice has to reach the lunch of a
  // day that is built anew below it.
  await chooseRice()
  await expect(rice).toHaveCount(2)
})

const DAY = 86_400_000
/** The app lives by the time of Beijing, wherever the tests run. */
const dayText = (time: number) => new Date(time + 8 * 3_600_000).toISOString().slice(0, 10).replaceAll('-', '/')

// Zone and error point the same way, to push the phone's date as far from Beijing's as possible.
// At 08:00 in Beijing on the 5th it is the afternoon of the 4th in Honolulu, and with the clock a
// day slow the phone says the 3rd.
for (const [timezoneId, wrong] of [
  ['Pacific/Honolulu', -DAY],
  ['Pacific/Auckland', DAY],
] as const)
  test.describe(`on a phone in ${timezoneId} whose clock is a day off`, () => {
    test.use({ timezoneId })
    test('a day is recorded under the date that the page names', async ({ app }) => {
      const { page } = app
      await app.as('阿新')
      // Only the browser's clock is wrong. The server and the expectations below go by the real
      // time, so the page can't get its date from the phone alone.
      await page.clock.setFixedTime(Date.now() + wrong)
      await app.open('/health/clock/mood')
      const date = page.getByRole('button', { name: /^\d{4}\// })
      await expect(date).toHaveText(dayText(Date.now()))
      await page.getByRole('button', { name: '前一天' }).click()
      await expect(date).toHaveText(dayText(Date.now() - DAY))
      await date.click()
      await page.getByRole('button', { name: '回今天' }).click()
      await expect(date).toHaveText(dayText(Date.now()))
      await page.getByRole('radio', { name: '开心' }).click()
      await page.getByRole('button', { name: '确定' }).click()
      await expect(page).not.toHaveURL(/mood$/)
      await app.open('/health/clock/sleep')
      await page.getByRole('button', { name: /^起床时间/ }).click()
      await page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
      // A placeholder without a colon stands here until a time is chosen.
      await expect(page.getByRole('button', { name: /^起床时间/ })).toContainText(':')
      await app.open('/pages/health-manage/health-manage')
      // The card is about today, so the mood shows here only if it was stored under the right
      // date.
      await expect(page.getByRole('button', { name: /^心情记录/ })).toContainText('开心')
    })
  })

test('after a night a page is about the new day, unless it holds what was not saved', async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const rice = page.getByRole('region', { name: '早餐' }).getByRole('button', { name: /米饭/ })
  // Ten minutes to midnight in Beijing; the slashes become dashes because the text is parsed as an
  // ISO date with its offset.
  let evening = Date.parse(`${dayText(Date.now()).replaceAll('/', '-')}T23:50+08:00`)
  // Moves evening itself on by a day, so dayText(evening) means the new day afterwards. setTime
  // adds another route each time, and Playwright asks the newest first, so the latest date is the
  // one that counts.
  const sleepOver = async () => {
    await app.setTime((evening += DAY))
    await app.leaveAndReturn()
  }
  async function chooseRice() {
    await page.getByRole('button', { name: /^米饭.*100克/ }).click()
    await button('9').click()
    await button('确认').click()
    await button('完成').click()
  }
  await app.as('小满')
  await app.setTime(evening)
  await app.open('/health/clock/mood')
  await expect(button(dayText(evening))).toBeVisible()
  await sleepOver()
  await expect(button(dayText(evening))).toBeVisible()

  // Breakfast belongs to the morning on which it is chosen, though the day below was opened before.
  await app.open('/health/clock/gorecord')
  await button('早餐').click()
  await expect(button('完成')).toBeVisible()
  await sleepOver()
  await chooseRice()
  await expect(rice).toHaveCount(1)
  await expect(page.getByText('今日累计')).toBeVisible()
  // The eggs were recorded on the day before; seeing them here would mean that the page still
  // shows the old day.
  await expect(page.getByText('水煮蛋')).toHaveCount(0)

  // Taken before the next night, these name the day that is about to pass. As numbers they lose
  // the leading zero, as in the page's heading: 05 becomes 5.
  const [, month, day] = dayText(evening).split('/').map(Number)
  await sleepOver()
  // The rice isn't saved yet, so the page stays with its day, which is no longer called today.
  await expect(page.getByText(`${month}月${day}日累计`)).toBeVisible()
  await expect(rice).toHaveCount(1)
  // Waiting begins before the tap, or the request could be gone before anybody listens.
  const saved = page.waitForRequest('**/diet/motion/record')
  await button('确认打卡').click()
  // Evening has moved on by one night since the rice was chosen, so the day to save under is one
  // DAY earlier.
  expect(dayText(Number((await saved).postDataJSON().day_time))).toBe(dayText(evening - DAY))

  // The phone has ended the app overnight, and a list that was begun comes back.
  await app.open('/health/larder/larder', { eatType: '1', type: '1', isRecord: '1' })
  await page.getByRole('button', { name: /^米饭.*100克/ }).click()
  await button('9').click()
  await button('确认').click()
  // Has to be read before the next line moves evening on. The shift by eight hours makes the UTC
  // fields those of Beijing.
  const begun = new Date(evening + 8 * 3_600_000)
  await app.setTime((evening += DAY))
  await page.reload()
  await button('完成').click()
  await expect(page.getByText(`${begun.getUTCMonth() + 1}月${begun.getUTCDate()}日累计`)).toBeVisible()
})

test('what is about to be saved at midnight keeps its day, and all else can be changed on the new one', async ({
  app,
}) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const midnight = Date.parse(`${dayText(Date.now() + DAY).replaceAll('/', '-')}T00:00+08:00`)
  // 23:59 and 00:01 in Beijing, on either side of the same midnight.
  const [before, after] = [midnight - 60_000, midnight + 60_000]
  await app.as('阿新')

  await app.setTime(before)
  await app.open('/health/clock/drinkingRecord')
  // The dialog stays open over midnight; the glass belongs to the day on which it was begun.
  await button('记录饮水').click()
  await app.setTime(after)
  await app.leaveAndReturn()
  const saved = page.waitForRequest('**/water/record/store')
  await button('确定').click()
  expect(dayText(Number((await saved).postDataJSON().day_time))).toBe(dayText(before))

  await app.setTime(before)
  await app.open('/health/clock/sleep')
  await page.getByRole('radio', { name: '精力充沛' }).click()
  await app.setTime(after)
  await app.leaveAndReturn()
  // A chosen state is unsaved work, so the page keeps the old day and the choice with it.
  await expect(button(dayText(before))).toBeVisible()
  await expect(page.getByRole('radio', { name: '精力充沛' })).toBeChecked()

  // Who has chosen only his bedtime, as the reminder asks, tells the rest in the morning.
  await app.setTime(before)
  await app.open('/health/clock/sleep')
  await button('入睡时间 点击填写入睡时间').click()
  await page.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  // The button's name contains the placeholder, so its absence shows that the bedtime was taken
  // over.
  await expect(button('入睡时间 点击填写入睡时间')).toHaveCount(0)
  await app.setTime(after)
  await app.leaveAndReturn()
  // A bedtime alone doesn't hold the page back, unlike the state of sleep above.
  await expect(button(dayText(after))).toBeVisible()

  await app.setTime(before)
  await app.open('/health/clock/mood')
  await expect(page.getByRole('radio', { name: '开心' })).toBeVisible()
  await app.setTime(after)
  // The clock has passed midnight, but the page hasn't been told. Going back and forth leads to
  // the old day again, and only the return to the app brings the new one.
  await button('前一天').click()
  await button('后一天').click()
  await app.leaveAndReturn()
  await expect(button(dayText(after))).toBeVisible()
  await expect(button('后一天')).toHaveCount(0)
})

test('what is chosen on the morning after a restart reaches the day below it', async ({ app }) => {
  const { page } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await app.as('阿新')
  const evening = Date.now()
  await app.setTime(evening)
  await app.open('/health/clock/gorecord')
  await button('早餐').first().click()
  // The list of foods must be open before the reload, as it is the page that the app comes back
  // to.
  await expect(button('完成')).toBeVisible()
  await app.setTime(evening + DAY)
  await page.reload()
  await page.getByRole('button', { name: /^米饭.*100克/ }).click()
  await button('9').click()
  await button('确认').click()
  await button('完成').click()
  // The rice was chosen after the restart and on the new morning, so it has to appear under today,
  // not under the evening on which the list was opened.
  await expect(page.getByRole('region', { name: '早餐' }).getByRole('button', { name: /米饭/ })).toHaveCount(1)
  await expect(page.getByText('今日累计')).toBeVisible()
})

test('what was chosen for a day outlives a restart, and replaces nothing that was recorded meanwhile', async ({
  app,
}) => {
  const { page } = app
  // The panel beside the phone is needed for openFromPanel.
  await page.setViewportSize({ width: 1300, height: 900 })
  // Pages lie over one another here, and a covered one can have buttons of the same name; only the
  // visible one may be tapped.
  const button = (name: string) => page.getByRole('button', { name, exact: true }).and(page.locator(':visible'))
  const rice = (meal: string) => page.getByRole('region', { name: meal }).getByRole('button', { name: /米饭/ })
  async function chooseRice(meal: string) {
    await button(meal).first().click()
    await page.getByRole('button', { name: /^米饭.*100克/ }).click()
    await button('9').click()
    await button('确认').click()
    await button('完成').click()
  }
  await app.as('阿新')
  await app.open('/health/clock/gorecord')
  await chooseRice('早餐')
  await expect(rice('早餐')).toHaveCount(1)
  await page.reload()
  await expect(rice('早餐')).toHaveCount(1)

  // The page of the day finds also what was chosen over it before a restart.
  await button('午餐').first().click()
  await page.getByRole('button', { name: /^米饭.*100克/ }).click()
  await button('9').click()
  await button('确认').click()
  // The amount is confirmed but the list isn't finished, so this reload falls between choosing and
  // handing over to the day.
  await page.reload()
  await button('完成').click()
  await expect(rice('午餐')).toHaveCount(1)
  await expect(rice('早餐')).toHaveCount(1)

  // Now two pages show the same day, one over the other, and the dinner is saved from the upper
  // one.
  await app.openFromPanel('/health/clock/record')
  await expect(page.getByText('今日体重')).toBeVisible()
  // The day should have loaded before something is added and saved.
  await page.waitForLoadState('networkidle')
  await chooseRice('晚餐')
  await button('确认打卡').click()
  await expect(page).toHaveURL(/analysis$/)
  await page.goBack()
  await expect(page.getByText('今日体重')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/gorecord$/)
  // Back on the lower page, the dinner saved above and the breakfast chosen here earlier must both
  // be there, neither in the place of the other.
  await expect(rice('晚餐')).toHaveCount(1)
  await expect(rice('早餐')).toHaveCount(1)
})

test('a save replaces nothing that another phone has recorded, also after one without an answer', async ({ app }) => {
  const { page, server } = app
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const headers = { Authorization: 'phone' }
  // Reads the day from the server and turns its meals into the flat list that a save takes: a
  // food_id under a meal of type 1 becomes an entry with type 1 and that number as cen_id.
  async function foods() {
    const answer = await page.request.get(`${server.address}/api/scale/get/daily?is_type=3`, { headers })
    const { list }: { list: { type: number; list: { food_id: number; quantity: number }[] }[] } = await answer.json()
    return list.flatMap(({ type, list }) => list.map(({ food_id, quantity }) => ({ type, cen_id: food_id, quantity })))
  }
  const egg = { type: 2, cen_id: 3001, quantity: 50 }
  // Plays the other phone. A save replaces the whole day, so what is already there is sent along
  // with the egg; the egg alone would wipe out the rest.
  const recordEgg = async () =>
    page.request.post(`${server.address}/api/scale/diet/motion/record`, {
      headers,
      data: { cen: [...(await foods()), egg], day_time: String(Date.now()) },
    })
  await app.as('阿新')
  await app.open('/health/clock/gorecord')
  await button('早餐').click()
  await page.getByRole('button', { name: /^米饭.*100克/ }).click()
  await button('9').click()
  await button('确认').click()
  await button('完成').click()
  await page.waitForLoadState('networkidle')
  // The page has finished loading and doesn't know of this egg, so its save must not rest on what
  // it loaded.
  await recordEgg()
  await app.loseAnswer('**/diet/motion/record')
  await button('确认打卡').click()
  // Egg and rice: the page's save has arrived, although the page got no answer.
  await expect.poll(foods).toHaveLength(2)
  // A second egg comes between the lost answer and the next attempt, so repeating the first save
  // unchanged would remove it.
  await recordEgg()
  await expect(button('确认打卡')).toBeEnabled()
  await button('确认打卡').click()
  await expect(page).toHaveURL(/analysis$/)
  // One rice and two eggs: the rice isn't doubled by the second save, and neither egg is lost.
  // Number evens out types that come as text.
  expect((await foods()).map(({ type }) => Number(type)).sort()).toEqual([1, 2, 2])
})
