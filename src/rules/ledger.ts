/** A kind of movement, as the server numbers it; below zero stands for all. */
export interface LedgerType {
  /**
   * What a list is filtered by; -99 is the entry for all.
   */
  value: number
  label: string
}

/**
 * Puts the entry for all in front, so the lists below name only real kinds.
 */
const types = (labels: [value: number, label: string][]): LedgerType[] =>
  [[-99, '全部'] as const, ...labels].map(([value, label]) => ({ value, label }))

/**
 * The numbers have gaps, such as 12 and 14, so a label must be found by its value, never by its
 * place.
 */
export const BALANCE_TYPES = types([
  [1, '余额充值'],
  [2, '余额支付订单'],
  [3, '售后退款'],
  [4, '余额提现'],
  [5, '余额提现退回'],
  [6, '代理商收益'],
  [7, '试销订单收益'],
  [8, '自提订单邮费支出'],
  [9, '自提订单邮费退回'],
  [10, '系统修改余额'],
  [11, '分红收入'],
  [13, '分红扣减'],
  [15, '台湾团队提现金额'],
  [16, '海外商品订单退回'],
  [17, '置换返差'],
  [18, '置换扣减'],
  [19, '百日围城人组'],
  [20, '百围组'],
  [21, '百围1组'],
  [22, '盲盒活动'],
  [23, '临时活动'],
  [24, '升赠送'],
  [25, '广宣费分销返佣'],
  [26, '广宣费代理商收益'],
  [27, '门票退款'],
])

/**
 * 27 has the same label here as among the balance types.
 */
export const EDUCATION_TYPES = types([
  [52, '门票订单'],
  [50, '营养师考试'],
  [27, '门票退款'],
])
