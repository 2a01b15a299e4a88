/*
 * Pins the remaining tickets: a limit of 5 with 3 ordered leaves min(5 - 3, 10) = 2, while a limit
 * of 0 leaves `pre_num` alone to decide.
 */
import { expect, test } from 'vitest'
import { ticketLimit } from './tickets'

test.each([
  [{ limit_num: 5, order_num: 3, pre_num: 10 }, 2, '超出购买限制'],
  [{ limit_num: 0, order_num: 3, pre_num: 4 }, 4, '超出购买限制'],
  [{ limit_num: 5, order_num: 5, pre_num: 10 }, 0, '超出购买限制'],
  [{ limit_num: 5, pre_num: 10 }, 5, '超出购买限制'],
  [{ limit_num: 0, order_num: 0, pre_num: 0 }, 0, '门票数量不足'],
])('of %o one can have %i more', (ticket, max, tips) => {
  expect(ticketLimit(ticket)).toEqual({ max, tips })
})
