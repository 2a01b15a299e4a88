/*
 * Covers the profile check before a weigh-in, the refusal of incomplete share cards and the lookup
 * of the remembered user.
 */
import { expect, test } from 'vitest'
import { cache } from '@/common/cache'
import { modals } from '@/kit/feedback'
import { useStore } from '@/store'
import { checkUserInfo, handleAppShare, knownUser, type ShareCard } from './methods'

test.each([
  [90, 6, undefined],
  ['220', '99', undefined],
  [undefined, '', undefined],
  [89, 30, '您的身高有误，请输入正确的身高(90-220厘米）'],
  [85, 3, '您的身高有误，请输入正确的身高(90-220厘米）'],
  [170, 100, '您的年龄有误，请输入正确的出生年月（6-99岁）'],
])('height %s and age %s before a weigh-in: %s', (height, age, complaint) => {
  // The list of modals outlives each row, so it is emptied for `modals[0]` to be this row's.
  modals.length = 0
  expect(checkUserInfo(height, age)).toBe(Boolean(complaint))
  expect(modals[0]?.options.content).toBe(complaint)
})

test('a share card without its page is not shared', () => {
  expect(() => handleAppShare({ imageUrl: 'a.png', title: '体脂报告' } as ShareCard)).toThrow('缺少页面路径：path')
})

test('who has logged in is known by his id where the answer said nothing else of him', () => {
  cache.set('userInfo', '{"user_id":7}')
  // The cached record has no `id`, so 7 comes from the status.
  useStore().GET_STATUS({ is_user: 1, user_id: 7 })
  expect(knownUser().id).toBe(7)
  useStore().GET_STATUS({ is_user: 0, user_id: 0 })
  // A no from the server returns before the cache is read.
  expect(knownUser()).toEqual({})
})
