const STATES: Record<number, string | undefined> = {
  0: '待付款',
  1: '待发货',
  2: '待收货',
  3: '交易成功',
  4: '售后中',
  5: '已关闭',
  6: '售后完成',
  7: '已取消',
  8: '交易成功',
  9: '待审核',
  10: '交易成功',
  11: '待自提',
  12: '待确认',
  13: '配送中',
}

/** An order's state as the order cards call it. */
export const orderStatus = (status?: unknown) => (typeof status === 'number' ? STATES[status] : undefined)
