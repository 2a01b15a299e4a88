/** What the keeper of a small shop looks for among its orders: one state, or what was settled with him. */
export const STATES: [active: number, name: string][] = [
  [0, '待付款'],
  [1, '待发货'],
  [2, '待收货'],
  [3, '已完成'],
  [4, '售后中'],
  [7, '已取消'],
  [9, '待审核'],
  [10, '已评论'],
  [11, '待结算'],
]
export const ALL = -1
export const UNSETTLED = 11
export const SETTLED = 12
export const CLOSED = 5

/** What the server is asked for. */
export function shopOrderQuery(active: number) {
  if (active === ALL) return {}
  if (active === UNSETTLED || active === SETTLED) return { allot_type: active - UNSETTLED }
  return { status: active }
}
