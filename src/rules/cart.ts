import type { CartItem } from '@/api/cart'
import { RETAIL } from './goods'
import { WITHOUT_LIMIT } from './skus'

/** The most of a line that can be had, and what to say to whoever wants more. */
export function cartLimits({ type, sku, can_buy_num = -1 }: Pick<CartItem, 'type' | 'sku' | 'can_buy_num'>) {
  const stock = type === RETAIL ? WITHOUT_LIMIT : (sku[0]?.stock ?? WITHOUT_LIMIT)
  if (can_buy_num === -1) return { max: stock, tips: '' }
  return { max: Math.min(stock, can_buy_num), tips: `商品限购，当前还可购买${can_buy_num}件` }
}

/** In fen and hundredths of a point. */
export const cartTotal = (lines: Pick<CartItem, 'sale_price' | 'integral_deduction' | 'num'>[]) =>
  lines.reduce(
    (sum, { sale_price = 0, integral_deduction = 0, num = 0 }) => ({
      fen: sum.fen + sale_price * num,
      points: sum.points + integral_deduction * num,
    }),
    { fen: 0, points: 0 },
  )
