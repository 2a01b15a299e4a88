import { expect, test, type App } from './app'

const button = (app: App, name: string | RegExp) => app.page.getByRole('button', { name })

test('a coach shows whom he has helped, and his students’ stories by their likes', async ({ app }) => {
  const { page } = app
  await app.as('周代理')
  await app.open('/bodyFat/supervision/detail', { id: '10010' })
  await expect(page.getByRole('heading', { name: '林教练主页' })).toBeVisible()
  await expect(page.getByText('01', { exact: true })).toBeVisible()
  await page.getByRole('radio', { name: '今天' }).click()
  await expect(page.getByText('最近一次上秤时间')).toHaveCount(0)
  await button(app, /^全部学员/).click()
  const first = page.getByRole('article').first()
  await expect(first).toContainText('小满')
  await button(app, /^减重斤数/).click()
  await expect(first).not.toContainText('小满')
  await page.goBack()
  await button(app, /^减脂故事/).click()
  await page.getByRole('tab', { name: '学员减脂故事' }).click()
  await button(app, /^点赞量/).click()
  await expect(page.getByRole('article').first()).toContainText('斤')
})

test('a coach finds his student and her plans among his own things', async ({ app }) => {
  const { page } = app
  await app.as('林教练')
  await app.open('/')
  await app.readNotice()
  await button(app, '我的').click()
  await button(app, '小满').click()
  await page.getByRole('tab', { name: '减脂方案' }).click()
  await expect(page.getByRole('article').last()).toContainText('已签到20天')
})

test('a coach sees a student’s weigh-ins by month, and shares her story', async ({ app }) => {
  const { page } = app
  await app.as('林教练')
  await app.open('/subPackages/chat-student-detail/chat-student-detail', { user_id: '10061' })
  await button(app, '日期筛选').click()
  await button(app, '确认').click()
  await page.getByRole('tab', { name: '减脂故事' }).click()
  await expect(button(app, '分享')).toHaveText('42')
  await button(app, '分享').click()
  await button(app, '发送').click()
  await expect(button(app, '分享')).toHaveText('43')
  await page.getByRole('tab', { name: '上秤记录' }).click()
  await expect(button(app, /^\d{4}年\d\d月$/)).toBeVisible()
})

test('a badge that was earned becomes a picture, one to come does not', async ({ app }) => {
  const { page } = app
  await app.as('小满')
  await app.open('/bodyFat/honor/list')
  await expect(button(app, /^减重10斤/)).toBeDisabled()
  await button(app, /^初次上秤/).click()
  await button(app, '保存图片到相册').click()
  await button(app, '仅在使用中允许').click()
  await expect(page.getByText('海报已保存到相册')).toBeVisible()
})
