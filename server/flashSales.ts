import type { FlashOrder } from '../src/api/flashSales'
import type { CreatedOrder, OrderRequest } from '../src/api/orders'
import { body, ok, subject, type Call, type Sent } from './frame'
import { flashSaleOf } from './goods'
import { create, identityOf, quote } from './orderConfirm'
import { isFirst, price, sumOf } from './pricing'

// What is bought at once in a flash sale, without waiting in a line.

/** Codes pay elsewhere. */
const formOf = async (c: Call): Promise<Sent<OrderRequest>> => ({
  ...(await body<OrderRequest>(c)),
  seckill_id: c.req.param('id'),
  exchange_code: undefined,
})

export const flashSales = subject()

flashSales.post('/api/seckill/order/confirms/:id', async c => {
  const form = await formOf(c)
  const real_name = identityOf(c)
  const ask = (): FlashOrder => {
    const { person, lines, groups } = price(c, form)
    return {
      goods_price: sumOf(groups, 'goods_price'),
      express_price: sumOf(groups, 'express_price'),
      actual_price: sumOf(groups, 'actual_price'),
      is_bind_phone: person.phone ? 1 : 0,
      is_first_order: Number(isFirst(c)),
      seckill: { limit_num: flashSaleOf(c, lines[0]!.goods.id)!.seckill.limit_num },
      skus: lines.map(({ goods, sku, price, num, goods_model_name }) => ({
        goods: { id: goods.id, name: goods.name, type: goods.type!, cover: sku.image },
        goods_model_name,
        sale_price: price,
        buy_num: num,
      })),
      ...(real_name && { real_name }),
    }
  }
  return c.json(ok(quote(c, form, ask)))
})

flashSales.post('/api/seckill/orders/:id', async c => {
  // One seller has it all: it is paid as an order, not as a main order.
  const { order_id, need_pay } = create(c, await formOf(c))
  return c.json(ok<CreatedOrder>({ order_id, need_pay }))
})
