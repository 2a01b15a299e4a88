export const SHARE = 0.1

/** What somebody earns with an order of a person whom he has brought here: freight and duty are nobody's gain. */
export const incomeOf = (order: { actual_price: number; express_price: number; tax_price: number }) =>
  Math.round((order.actual_price - order.express_price - order.tax_price) * SHARE)

/** How the ledger calls it. */
export const INCOME = '代理商收益'
