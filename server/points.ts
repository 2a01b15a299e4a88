/*
 * Answers what the app asks about somebody's points: the balance, what runs out next, the history
 * and the rules. The ledger does the counting in hundredths of a point, and the routes here only
 * choose the unit and shape.
 */
import type { PointsEntry } from '../src/api/points'
import { ok, okList, paged, subject, user } from './frame'
import { balanceOf, historyOf, runningOut } from './ledger'

// What somebody has of points, where they came from, and what became of them.

export const points = subject()

/** The shop of points shows whole ones; what is broken can't be spent there. */
points.get('/api/integral/shop/user/integral', c =>
  c.json(ok({ integral: Math.floor(balanceOf(c, user(c).id, 'points') / 100) })),
)

points.get('/api/shop/integral/expired', c => {
  const next = runningOut(c, user(c).id)
  // At most one entry, and an empty list if nothing runs out. Fractions stay: 1250 is shown as
  // 12.5.
  return c.json(okList(next ? [{ integral: next.amount / 100, period_of_validity: next.expires_at }] : []))
})

points.get('/api/get/user/integral/deduction', c =>
  c.json(ok({ integral_deduction: balanceOf(c, user(c).id, 'points') })),
)

points.get('/api/get/user/integral/deduction/list', c => {
  // Anything but '0', even nothing at all, asks for what came in.
  const is_plus = Number(c.req.query('is_plus') !== '0')
  // Filtered before paging, so that pages are full.
  const list = historyOf(c, user(c).id, 'points')
    .filter(({ amount }) => Number(amount > 0) === is_plus)
    .map(({ kind, remark, created_at, amount }): PointsEntry => ({
      is_type_desc: kind,
      remarks: remark,
      created_at,
      is_plus,
      integral: Math.abs(amount),
    }))
  return c.json(okList(paged(c, list, 15)))
})

const RULES = `
<h3>怎么得到积分</h3><p>首次上秤送 50 积分，直接发到账户。每一笔都能在“我的”里的“积分”看到。</p>
<h3>怎么用</h3><p>在积分专区换商品和优惠券，有些商品还需要补一点现金。部分商品下单时，也可以用积分抵掉一小部分货款。</p>
<h3>什么时候过期</h3><p>每笔积分从到账那天起，一年内有效。先到期的先用，到期没用完的会自动清零。</p>
<h3>取消订单</h3><p>付款前取消，或者超时没有付款，用掉的积分会全部退回。</p>`

points.get('/api/get/user/integral/deduction/desc', c => c.json(ok({ set_integral_desc: RULES })))
