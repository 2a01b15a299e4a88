/*
 * Answers three app requests about looks and versions: the colours and background pictures,
 * whether an update is due, and a report of the installed version. What is served or collected
 * sits in world parts, which the handlers reach through the call with state(c, …), so nothing is
 * kept in variables of the module itself.
 */
import type { InstalledVersion } from '../src/api/app'
import type { Theme } from '../src/store'
import { body, ok, state, subject, text, visitor } from './frame'
import { drawing } from './pictureAddress'
import { part } from './world'

const theme = part('theme', (): Theme => ({
  button_color: '#087F63',
  tag_color: '#D9730D',
  price_color: '#D92D20',
  c_base_setting_login_logo: '/files/logo.svg',
  scale: '',
  userinfo_background: '/files/rings.svg',
  service_background: '/files/rings.svg',
  customer_background: '/files/rings.svg',
  order_background: '/files/order.svg',
  capital_background: '/files/wallet.svg',
  recharge_background: '/files/rings.svg',
  bankcard_background: '/files/rings.svg',
  is_open_coach_consult: 1,
}))

const versions = part('versions', () => ({
  code: 100,
  update_info: {
    version: '1.1.0',
    update_content: '1. 上秤更快，读数更稳\n2. 修复了一些小问题',
    download_url: 'https://example.com/molvi.apk',
    is_coerce: 0,
    package_type: 1,
  },
}))

const updateRecords = part(
  'updateRecords',
  (): { user_id: number; version: string; device_information: string }[] => [],
)

export const settings = subject()

settings.get('/api/get/renovation', c => {
  const common = state(c, theme)
  // A small shop has a front of its own.
  return c.json(ok(c.req.header('X-ISSHOP') ? { ...common, userinfo_background: drawing('shop-front') } : common))
})

settings.get('/api/app/versions', c => {
  const { code, update_info } = state(c, versions)
  // With code at 100, version=99 gives 1 and version=100 gives 0. A missing or non-numeric version
  // becomes NaN, which is less than nothing, so it gives 0 too. In that case update_info is
  // undefined and JSON drops the field.
  const is_update = Number(c.req.query('version')) < code ? 1 : 0
  return c.json(ok({ is_update, update_info: is_update ? update_info : undefined }))
})

settings.post('/api/add/app/versions/record', async c => {
  const record = await body<InstalledVersion>(c)
  // Reports are appended without looking for an earlier one, so the same phone may stand here
  // several times; without a visitor the user_id is 0.
  state(c, updateRecords).push({
    user_id: visitor(c)?.id ?? 0,
    version: text(record.edition_name),
    device_information: text(record.device_information, 2000),
  })
  return c.json(ok())
})
