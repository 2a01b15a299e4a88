/*
 * Checks that wayOn gives a route only where somebody can act, not where the system, the app
 * version or an opened shop is meant.
 */
import { expect, test } from 'vitest'
import { wayOn } from './refusals'

test.each([
  ['您的等级无法参加考试，请升级为特约！', '/service/member/vip'],
  ['请先升级会员', '/service/member/vip'],
  ['系统升级中，请稍后再试', undefined],
  ['会员等级升级中，请稍后再试', undefined],
  ['请升级为最新版本', undefined],
  ['您还没有开通小店', '/personal/small_shop/smallshop'],
  ['您已开通小店，无需重复申请', undefined],
])('“%s” leads to %s', (reason, route) => {
  expect(wayOn(reason)?.route).toBe(route)
})
