/*
 * Checks how a launch query is turned into parameters and which of them a login passes on. The
 * table rows compare returned values only; the scan test also reads what successive calls leave in
 * `cache`, so its order matters, and the last test fills `globalData.launchParams` itself.
 */
import { expect, test } from 'vitest'
import { globalData } from '@/store/globalData'
import { cache } from './cache'
import { paramsForLogin, readLaunchParams } from './shareLink'

const SCANNED = 1047
const BY_ICON = 1001

test.each([
  [
    'a scanned code is unpacked under the own keys',
    'scene=a%3D1%26b%3D2&b=3',
    { a: '1', b: '3', scene: 'a%3D1%26b%3D2' },
  ],
  ['values that say nothing are left out', 'a=&b=null&c=NaN&d=undefined&e=0', { e: '0' }],
  ['share_from is the sharer before iv_code', 'share_from=7&iv_code=8', { share_from: '7', iv_code: '7' }],
  [
    'titles are sent as people read them',
    'share_from_link=%E9%A6%96%E9%A1%B5&x=100%',
    { share_from_link: '首页', x: '100%' },
  ],
  ['a live room learns who shared it', 'share_openid=o1', { share_openid: 'o1', share_live_open_id: 'o1' }],
])('%s', (_, search, expected) => {
  // Values stay percent-encoded here, which leaves the decoding to `readLaunchParams`. A raw `=`
  // inside a value would cut it short, so the packed scene has `%3D`.
  const query = Object.fromEntries(search.split('&').map(pair => pair.split('=') as [string, string]))
  expect(readLaunchParams(query, BY_ICON)).toEqual(expected)
})

test('only a scanned code with a sharer counts as one, and is known as one in a later run', () => {
  expect(readLaunchParams({ iv_code: '8' }, SCANNED).share_from_link).toBe('扫码注册绑定')
  // Without a sharer nothing is written to `cache`, so the next line still finds the first call's
  // text.
  expect(readLaunchParams({ id: '8' }, SCANNED).share_from_link).toBeUndefined()
  expect(cache.get('share_from_link')).toBe('扫码注册绑定')
  // A sharer without a scan overwrites the stored text with an empty string.
  expect(readLaunchParams({ iv_code: '8' }, BY_ICON).share_from_link).toBeUndefined()
  expect(cache.get('share_from_link')).toBe('')
})

test('a link says who shared it, never who logs in', () => {
  const codes = { verification_code: '1', locked_verification_code: '2' }
  globalData.launchParams = {
    ...codes,
    user_id: '1',
    openid: 'o',
    session_key: 's',
    password: 'p',
    share_from: '7',
    activity: '3',
  }
  expect(paramsForLogin()).toEqual({ share_from: '7', activity: '3' })
})
