import type { RestockRequest } from '../src/api/stock'
import type { DistributionPurchase, TransferRequest } from '../src/api/transfers'
import { body, ok, Refusal, subject, text, type Sent } from './frame'
import { create } from './orderConfirm'
import { CANCELLED, currentOrders, moveOrder, UNPAID } from './orders'
import { restockTerms } from './restocking'
import { payOrExamine } from './transfers'

// What a reseller buys and pays in one step.

export const distributionPay = subject()

/** The goods come as the page was given them: as a list, or as its text. */
function readGoods(sent: unknown): unknown {
  if (typeof sent !== 'string') return sent
  try {
    return JSON.parse(sent)
  } catch {
    throw new Refusal('没有找到要购买的商品')
  }
}

distributionPay.post('/api/shop/order/create/pays', async c => {
  const form = await body<DistributionPurchase & TransferRequest>(c)
  // Paid at once, it is the same only to the page that asks for it, however long that waits.
  const wanted: Sent<RestockRequest & DistributionPurchase> = {
    goods: readGoods(form.goods),
    request_no: text(form.request_no),
  }
  const { order_id } = create(c, wanted, () => restockTerms(c, wanted), wanted.request_no ? Infinity : undefined)
  const order = currentOrders(c).find(({ id }) => id === order_id)!
  if (order.status !== UNPAID) {
    // There an answer without signed fields would say that nothing is paid yet.
    if (form.type === 'wechatpay') throw new Refusal('这笔订单已经付款，请到订单列表查看')
    return c.json(ok())
  }
  try {
    const seen = text(form.amount)
    if (seen && Number(seen) !== order.actual_price) throw new Refusal('价格已变化，请重新选择商品')
    return c.json(ok(await payOrExamine(c, order, form)))
  } catch (refusal) {
    // While the password was looked at, the same request may have paid it.
    if (order.pay_time) return c.json(ok())
    // Without its payment there is no purchase.
    if (order.status === UNPAID) moveOrder(c, order, CANCELLED)
    throw refusal
  }
})
