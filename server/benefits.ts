export const SHARE = 0.1

/** What each level pays of the shop's price where it buys at a price of its own, in per cent. */
export const RATES = [100, 92, 70, 60, 50]

interface Earning {
  actual_price: number
  express_price: number
  tax_price: number
  refunded?: number
}

/**
 * What somebody earns with an order of a person whom he has brought here: freight and duty are nobody's gain, nor is
 * what has gone back.
 */
export function incomeOf({ actual_price, express_price, tax_price, refunded = 0 }: Earning) {
  const paid = actual_price - express_price
  return paid > 0 ? Math.round(((paid - tax_price) * SHARE * (paid - refunded)) / paid) : 0
}
