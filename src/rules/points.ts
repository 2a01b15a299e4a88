import type { PointsCategory } from '@/api/points'

/** Two categories come without a number: one holds everything, the other the coupons. */
export function productFilter(category?: PointsCategory): { goods_category_id?: number | string; is_only_coupon?: 1 } {
  const id = category?.id || category?.name
  if (!id || id === '全部') return {}
  return id === '优惠券' ? { is_only_coupon: 1 } : { goods_category_id: id }
}
