import type { CanDo, Decision, SupplyLine } from '@/api/supplies'

export type SupplyAction = Decision | 'replenish' | 'up'

const ACTIONS: [flag: keyof CanDo, action: SupplyAction, name: string][] = [
  ['can_profit', 'profit', '确认供货'],
  ['can_waive', 'waive', '向上流转'],
  ['need_replenish', 'replenish', '本单补货'],
  ['can_unup', 'unup', '残忍放弃'],
  ['need_up', 'up', '升级出货'],
]

/** What the server leaves open to the supplier. */
export const supplyActions = (can: CanDo = {}) =>
  ACTIONS.filter(([flag]) => can[flag]).map(([, action, name]) => ({ action, name }))

export const supplyState = (status: number) => ['待补货', '交易成功', '已过期'][status] ?? ''

/** An order of the shop, as those read it who have brought the buyer. */
export const retailState = (status: number) =>
  ['待付款', '待发货', '待收货', '已完成', '售后中', '已关闭'][status] ?? ''

/** What an order lacks in one's stock, by the ids of its goods. */
export function missingStock(lines: Pick<SupplyLine, 'goods_id' | 'num' | 'now_stock_num'>[]) {
  const draft: Record<string, { id: number; num: number }> = {}
  for (const { goods_id: id, num = 0, now_stock_num = 0 } of lines) {
    draft[id] ??= { id, num: 0 }
    draft[id].num += Math.max(0, num - now_stock_num)
  }
  return draft
}
