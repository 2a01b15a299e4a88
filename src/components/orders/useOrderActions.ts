import type { ShopOrder } from '@/api/orders'
import { alert } from '@/common/alert'
import { url } from '@/common/jumps'
import type { OrderAction } from '@/rules/orders'

interface Ways {
  cancel: (id: number) => Promise<unknown>
  receive: (id: number) => Promise<unknown>
  pay: (id: number) => unknown
  /** Something has happened to an order. */
  changed: () => unknown
}

/** What the buttons of an order do. Some screens have calls of their own for it. */
export function useOrderActions({ cancel, receive, pay, changed }: Ways) {
  /** Also where no answer came, or a refusal: by then the order may stand elsewhere than the page says. */
  const move = (sent: Promise<unknown>) => sent.finally(changed)
  const actions: Record<OrderAction, (order: ShopOrder) => unknown> = {
    async cancel({ id }) {
      await alert.confirm('是否确认取消订单？')
      await move(cancel(id).then(() => alert.success('取消订单成功！')))
    },
    receive: ({ id }) => move(receive(id)),
    pay: ({ id }) => pay(id),
    parcels: ({ id }) => url.toUrl('/order/logistics', { order_id: id }),
    refund: ({ id }) => url.toUrl('/order/after_sale/refund', { order_id: id }),
    afterSale: ({ id }) => url.toUrl('/order/after_sale/select_type', { order_id: id }),
    afterSaleDetail: ({ id, aftersales_id }) =>
      aftersales_id > 0
        ? url.toUrl('/order/after_sale/detail', { id: aftersales_id })
        : url.toUrl('/order/after_sale/list', { order_split_id: id }),
    review: ({ id, goods }) =>
      url.toUrl(goods.length > 1 ? '/order/appraisal_list' : '/order/appraisal', { order_id: id }),
  }
  /** Who was asked and said no, or was told why not, needs no more. */
  return (action: OrderAction, order: ShopOrder) => Promise.resolve(actions[action](order)).catch(() => undefined)
}
