import type { BookingGoods, LadderStep } from '@/api/groupBookings'
import type { Goods } from '@/api/goods'

/** How the price falls for all the more they order: a piece of the sentence for each step. */
export const ladderTexts = (all: LadderStep[]) => {
  const steps = all.filter(({ num, price }) => num >= 0 && price >= 0)
  return steps.map(({ num, price }, place) => {
    const end = place < steps.length - 1 ? '，' : '。截团时计算优惠！'
    return `当已抢数量≥${num},商品价格为${price / 100}元${end}`
  })
}

/** How many one person has to order, and may; empty where any number will do. */
export const limitText = (least: number, most: number) =>
  [least > 0 && `起购数量：${least}`, most > 0 && `限购数量：${most}`].filter(Boolean).join(' / ')

/** The goods of a booking as one chooses of them: at its prices and within its limits. */
export const bookingChoice = ({ goods, skus, purchase_limit_min, purchase_limit_max }: BookingGoods): Goods => ({
  ...goods,
  // Points and flash sales belong to the shop.
  integral_deduction: 0,
  seckill: undefined,
  sku: skus,
  default_sku: skus[0]!,
  minimum_purchase: purchase_limit_min || 1,
  can_buy_num: purchase_limit_max || -1,
})
