/*
 * Checks the words that lead from one member level to the next, in fen for the price and with the
 * parts in the order they are shown.
 */
import { expect, test } from 'vitest'
import { upgradeWords } from './members'

const member = [
  { level: 0, name: '会员', upgrade_type: 1, amount: 0 },
  { level: 1, name: 'VIP', upgrade_type: 1, amount: 9990 },
  { level: 2, name: '代理', upgrade_type: 2, amount: 0 },
]

// Level 2 is the last in the list, so nothing follows it. Level 7 isn't in the list and neither is
// 8, so the words stay empty.
test.each([
  [0, 'VIP', ['购买单笔订单满', '99.9元', '即可升级', 'VIP', '享受更多权益']],
  [1, '代理', ['购买指定产品即可升级', '代理', '享受更多权益']],
  [2, '敬请期待', ['恭喜您当前已经是最高等级了，无需升级']],
  [7, '', []],
])('from level %i one goes on to “%s”', (now_member_level, next, message) => {
  expect(upgradeWords({ member, now_member_level })).toEqual({ next, message })
})
