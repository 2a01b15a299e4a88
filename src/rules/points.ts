import type { PointsCategory, PointsGoods, PointsSku, SkuPriceStep } from '@/api/points'
import type { PointsOrder } from '@/api/pointsOrders'
import { parseAnswer } from './answers'
import { rowsOf } from './orderViews'
import type { Choosable } from './skus'
import { date } from './time'

/** Two categories come without a number: one holds everything, the other the coupons. */
export function productFilter(category?: PointsCategory): { goods_category_id?: number | string; is_only_coupon?: 1 } {
  const id = category?.id || category?.name
  if (!id || id === '全部') return {}
  return id === '优惠券' ? { is_only_coupon: 1 } : { goods_category_id: id }
}

/** As one chooses of them: what lies on the shelf counts only as far as it is open to exchange. */
export const choosable = ({ is_sku, property, skus }: PointsGoods): Choosable & { sku: PointsSku[] } => ({
  is_sku,
  property,
  sku: skus.map(sku => ({ ...sku, stock: leftOf(sku) })),
})

/** One of the two numbers may be missing. */
const leftOf = ({ allow_stock, stock }: PointsSku) => Math.min(allow_stock ?? stock ?? 0, stock ?? allow_stock ?? 0)

const RUNS = 1

/** The flash sale that the goods are in, or soon will be. */
export function saleOf({ seckill_info }: Pick<PointsGoods, 'seckill_info'>) {
  const [entry] = seckill_info ?? []
  const [sale] = entry?.seckills ?? []
  return entry && sale && { ...sale, runs: sale.status === RUNS, fen: entry.cost_price, isFrom: entry.is_sku === 1 }
}

/** How many of one order, of what is left at most. A least number alone is only told. */
export function exchangeAmounts(goods: PointsGoods, chosen?: PointsSku) {
  const { purchase_limit_min: least, purchase_limit_max: most } = goods
  const left = chosen ? leftOf(chosen) : most || 1
  const min = (most > 0 && least) || 1
  const amounts = { min, max: Math.max(min, Math.min(left, most || Infinity)) }
  const sale = saleOf(goods)
  const isHeld = sale?.runs && sale.is_limit_num === 1 && sale.limit_num < amounts.max
  return { ...amounts, ...(isHeld && { max: sale.limit_num }), tips: isHeld ? '商品购买数量已达上限' : '' }
}

const yuan = (fen = 0) => (fen / 100).toFixed(2)

/** How the price in money falls, the more have been exchanged. */
export function priceSteps({ ladder_price, ladder_price_str }: PointsGoods) {
  const bySku: SkuPriceStep[] = ladder_price_str ? parseAnswer(ladder_price_str) : []
  const end = (place: number, steps: unknown[]) => (place < steps.length - 1 ? '，' : '。')
  return [
    ...ladder_price.map(
      ({ num, price }, place) => `当已抢数量≥${num},商品价格为${yuan(price)}元${end(place, ladder_price)}`,
    ),
    ...bySku.map(({ num, skus }, place) => {
      const prices = skus.map(({ sku_str, price }) => `规格${sku_str},价格为${yuan(price)}`).join(' ')
      return `当已抢数量≥${num},${prices}${end(place, bySku)}`
    }),
  ]
}

/** How long codes can be used. */
export function validityText(goods: PointsGoods) {
  const { validity_type, period_of_validity_start: from, period_of_validity_end: until } = goods
  if (validity_type === 1) return `${date('Y/m/d', from)}至${date('Y/m/d', until)}`
  return validity_type === 2 ? `付款后有效期${goods.period_of_validity_day ?? 0}天` : '长期有效永久'
}

/** Closed or cancelled: its points have come back. */
export const isReturned = ({ status }: Pick<PointsOrder, 'status'>) => [5, 7].includes(status)

const time = (moment?: number) => date('Y-m-d H:i:s', moment)

/** The two lists of an order; `name` is what the store calls its points. */
export function pointsRows(order: PointsOrder, name: string) {
  const { use_integral, pay_time, deliver_time, close_time, desc, remark } = order
  const { express_name, express_num } = latestStep(order) ?? {}
  return {
    payment: rowsOf([
      [true, { name: '订单总价(含运费)', fen: order.actual_price }],
      [true, { name: '运费', fen: order.express_price }],
      [true, { name: `兑换${name}`, value: use_integral }],
    ]),
    order: rowsOf([
      [true, { name: '兑换编号', value: order.order_sn || '-' }],
      [true, { name: '兑换时间', value: time(order.created_at) }],
      [desc, { name: '买家留言', value: desc }],
      [pay_time, { name: '付款时间', value: time(pay_time) }],
      [deliver_time, { name: '发货时间', value: time(deliver_time) }],
      [express_name, { name: '发货物流公司', value: express_name }],
      [express_num, { name: '物流单号', value: express_num }],
      [close_time, { name: '关闭时间', value: time(close_time) }],
      [remark, { name: '关闭原因', value: remark }],
    ]).concat(returnedRows(order, name)),
  }
}

/** What has come back of an order. */
export const returnedRows = (order: PointsOrder, name: string) =>
  rowsOf([
    [isReturned(order), { name: `已退${name}`, value: order.use_integral }],
    [order.refund_price, { name: '已退款', fen: order.refund_price }],
  ])

/** Of the way of a parcel; servers write its absence in many ways. */
export const latestStep = ({ express }: Pick<PointsOrder, 'express'>) =>
  express && 'context' in express && express.context ? express : undefined
