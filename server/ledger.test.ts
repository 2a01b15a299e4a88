/*
 * Drives the ledger through a context that holds nothing but a world, and checks what is left of
 * each gain after spending and returning, and what the balance says once a gain's day has passed.
 */
import { expect, test } from 'vitest'
import { DAY, type Call } from './frame'
import { historyOf, ledger, move, balanceOf, returnPoints } from './ledger'
import { XIAOMAN } from './people'
import { phoneOf } from './testing'

const POINTS = 'points'

test('points that run out first are spent first, and the rest leaves on its day', async () => {
  const { server } = await phoneOf().as(XIAOMAN)
  const c = { var: { world: server.world } } as Call
  const lines = server.world.get(ledger)
  lines.splice(0)
  move(c, 5, POINTS, 300, '购物赠送')
  move(c, 5, POINTS, 200, '购物赠送')
  lines[1]!.expires_at = Date.now() + DAY
  // The 150 come out of the 200 that leave tomorrow, so 50 of those stay and the 300 are
  // untouched. The spending line itself has no left.
  move(c, 5, POINTS, -150, '下单抵扣')
  expect(lines.map(({ left }) => left)).toEqual([300, 50, undefined])
  // What comes back keeps its day.
  move(c, 5, POINTS, -100, '下单抵扣')
  returnPoints(c, 5, 100, '订单取消退回')
  expect(lines.map(({ left }) => left)).toEqual([300, 50, undefined, undefined, undefined])
  expect(balanceOf(c, 5, POINTS)).toBe(350)
  // The next balanceOf writes the remaining 50 off by a line of -50, and 350 becomes 300.
  lines[1]!.expires_at = Date.now() - 1
  expect(balanceOf(c, 5, POINTS)).toBe(300)
  expect(historyOf(c, 5, POINTS).map(({ amount }) => amount)).toContain(-50)
  expect(() => move(c, 5, POINTS, -301, '下单抵扣')).toThrow('积分不足')
  expect(balanceOf(c, 5, POINTS)).toBe(300)
})
