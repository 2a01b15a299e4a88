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

/** By the ids of the goods. */
export type MissingStock = Record<
  string,
  { id: number; num: number; /** In words, what of it is missing. */ names: string[] }
>

/** What an order lacks in one's stock. */
export function missingStock(lines: Omit<SupplyLine, 'id' | 'goods_cover' | 'sale_price'>[]) {
  const missing: MissingStock = {}
  for (const { goods_id: id, goods_name, goods_model_name, num = 0, now_stock_num = 0 } of lines) {
    const goods = (missing[id] ??= { id, num: 0, names: [] })
    if (num <= now_stock_num) continue
    goods.num += num - now_stock_num
    goods.names.push([goods_name, goods_model_name].filter(Boolean).join(' '))
  }
  return missing
}
