/*
 * Prices the order that somebody is about to place and answers in the flat form that this screen
 * expects. The request goes through quote, which is handed the pricing as a function; the groups
 * that come back, one for each seller, become rows of goods, while their sums, the coupons and the
 * points offer stand beside the list.
 */
import type { FlatCoupon, PickUpGroup, PickUpOrder, PointsOffer } from '../src/api/pickUpOrders'
import type { OrderRequest, UsableCoupon } from '../src/api/orders'
import { body, ok, okList, subject } from './frame'
import { quote } from './orderConfirm'
import { price, sumOf } from './pricing'

// What an order costs that can be fetched at a point and partly paid with points.

const SELLERS: Record<number, string | undefined> = { 1: '合作商家', 2: 'Molvi自营仓', 3: '海外仓' }
/**
 * A template without an entry gives an empty name instead of failing.
 */
export const sellerName = (template: number) => SELLERS[template] ?? ''

/**
 * Passes the points on as priced and repeats allow_integral under a second name, so both always
 * agree.
 */
export const pointsOffer = ({ points }: ReturnType<typeof price>): PointsOffer => ({
  ...points,
  integral_deduct_price: points.allow_integral,
})

/**
 * The rule is spread first, so id, name and the other fields named here win over fields of the
 * same name in it.
 */
const flat = ({ id, end_time, coupon }: UsableCoupon): FlatCoupon => ({
  ...coupon.coupon_rule,
  id,
  end_time,
  name: coupon.name,
  type: coupon.type,
  is_all_goods: coupon.is_all_goods,
})

export const pickUpConfirm = subject()

pickUpConfirm.post('/api/shop/confirm/orders', async c => {
  const form = await body<OrderRequest>(c)
  // Points are asked for here, inside the function given to quote, so that whatever price quote
  // settles on has them worked in.
  const priced = quote(c, form, () => price(c, form, { takesPoints: true }))
  const { groups, coupons } = priced
  // Inside the inner function price means the price of that row and hides the imported function. A
  // row that didn't come from the cart leaves cart_id out altogether.
  const list = groups.map(({ provider_template_id, lines }): PickUpGroup => ({
    provider_name: sellerName(provider_template_id),
    provider_template_id,
    goods_list: lines.map(({ goods, sku, num, price, cart_id, goods_model_name }) => ({
      goods_id: goods.id,
      ...(cart_id && { cart_id }),
      goods_name: goods.name,
      goods_model_name,
      goods_cover: sku.image,
      num,
      stock: sku.stock,
      minimum_purchase: goods.minimum_purchase,
      goods_cost_price: price,
    })),
  }))
  // Both answers are merged into one object: okList brings the rows, ok the sums. Where they share
  // a field, that of ok wins, as it comes last.
  return c.json({
    ...okList(list),
    ...ok<PickUpOrder>({
      total_price: sumOf(groups, 'goods_price'),
      user_express_price: sumOf(groups, 'express_price'),
      coupon_reduce_price: sumOf(groups, 'coupon_price'),
      coupon_list: coupons.map(flat),
      ...pointsOffer(priced),
    }),
  })
})
