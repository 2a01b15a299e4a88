/*
 * Changes a signed-in person's name, picture and district, and starts the closing of an account.
 * Fields missing from the form stay as they are.
 */
import { bind, body, DAY, logOutElsewhere, ok, Refusal, subject, text, user } from './frame'
import { placePath } from './regions'
import { uploadedAddress } from './uploads'

const TIME_TO_COME_BACK = 15 * DAY

export const profile = subject()

profile.put('/api/users', async c => {
  const person = user(c)
  const form = await body<{ username: string; headimg: number; area_id: number }>(c)
  if (form.username !== undefined) {
    const username = text(form.username, 30).trim()
    if (!username) throw new Refusal('请填写昵称！')
    person.username = username
  }
  if (form.headimg) {
    const headimg = uploadedAddress(c, form.headimg, 'headimg')
    if (!headimg) throw new Refusal('头像没有上传成功，请再选一次')
    person.headimg = headimg
  }
  if (form.area_id) {
    // `placePath` finds nothing for an unknown code or for one that stops too early, and the empty
    // list then leads to the refusal. For 4604 there is no district, so `area` becomes an empty
    // string.
    const [province, city, ...below] = (await placePath(Number(form.area_id))) ?? []
    if (!province || !city) throw new Refusal('请选择到区县')
    const area = below.map(({ n }) => n).join(' ')
    Object.assign(person, { province_id: province.v, province: province.n, city: city.n, area })
  }
  return c.json(ok())
})

profile.post('/api/log-off', c => {
  const person = user(c)
  if (!person.is_app_log_off) throw new Refusal('您的账号暂不支持注销，请联系客服')
  person.closes_at = Date.now() + TIME_TO_COME_BACK
  logOutElsewhere(c, person, '您的账号正在注销，重新登录可以撤回')
  // The other devices are logged out above; this session just loses its user.
  bind(c, 0)
  return c.json(ok())
})
