import type { PayConfig, ShopBalance, TransferRequest } from '../src/api/transfers'
import { desk } from './desks'
import { ok, Refusal, subject, text, user, visitor, type Call, type Sent } from './frame'
import { balanceOf } from './ledger'
import { CLOSED, currentOrders, EXAMINED, moveOrder, PAID, type StoredOrder } from './orders'
import { pay, payableFor, type Payable } from './payments'
import { codePicture } from './pictureAddress'
import { uploadedAddress } from './uploads'

// Money that people send by themselves. Screenshots say so, and somebody looks whether it is there.

const MOST = 2

/** Takes the screenshots of a transfer, by the ids of their uploads; until they have been looked at, the order waits. */
function examine(c: Call, order: StoredOrder, ids: unknown) {
  const pictures = text(ids)
    .split(',')
    .filter(Boolean)
    .map(id => uploadedAddress(c, id, 'bank_transfer'))
  if (!pictures.length || pictures.length > MOST || pictures.includes(undefined)) throw new Refusal('请上传转账截图！')
  moveOrder(c, order, EXAMINED, { bank_transfer: pictures as string[] })
}

/** As pages with a transfer call the other methods. */
const METHODS: Record<string, string | undefined> = { wechatpay: 'wechatpay', balance: 'balancepay' }

/** Pays what is due of an order in one of the ways that such a page offers. */
export async function payOrExamine(
  c: Call,
  order: StoredOrder,
  form: Sent<TransferRequest>,
  thing: Payable = payableFor(c, 'order', order.id),
) {
  if (form.type === 'bank') return void examine(c, order, form.bank_transfer)
  const type = METHODS[text(form.type)]
  if (!type) throw new Refusal('请选择支付方式')
  return pay(c, 'order', thing, { type, pay_password: text(form.password) })
}

desk('transfers', {
  title: '财务',
  jobs(c) {
    const id = visitor(c)?.id
    return currentOrders(c)
      .filter(({ user_id, status }) => user_id === id && status === EXAMINED)
      .map(order => ({
        id: order.id,
        name: order.goods[0]!.goods_name,
        state: `${order.bank_transfer?.length ?? 0}张转账截图待核对`,
        actions: [
          ['已到账', 'accept'],
          ['没有到账', 'refuse'],
        ],
      }))
  },
  act(c, id, action) {
    const order = currentOrders(c).find(one => one.id === id)
    if (order?.status !== EXAMINED) throw new Refusal('没有找到这笔转账')
    if (action === 'accept') moveOrder(c, order, PAID, { pay_time: Date.now() })
    if (action !== 'refuse') return
    const fail_reason = '没有查到这笔转账，订单已关闭'
    moveOrder(c, order, CLOSED, { fail_reason, bank_transfer_reject_msg: fail_reason })
  },
})

export const transfers = subject()

/** Small shops leave out what is offered first; there the app shows what only stands in for it. */
const [FIRST, STANDS_IN] = [1, 2]

transfers.get('/api/get/pay/configs', c => {
  const inSmallShop = Boolean(c.req.header('X-ISSHOP'))
  return c.json(
    ok<PayConfig>({
      is_open_wx_pay: inSmallShop ? STANDS_IN : FIRST,
      is_open_transfer_pay: inSmallShop ? 0 : FIRST,
      is_open_balance_pay: 1,
      transfer_pay_qrcode: codePicture('官方商城 对公账户 1202 0000 0000 0000 000'),
    }),
  )
})

transfers.get('/api/shop/user/balance', c => {
  const { id, pay_password } = user(c)
  return c.json(
    ok<ShopBalance>({
      balance: balanceOf(c, id, 'balance'),
      is_exist_password: Number(Boolean(pay_password)),
      shop_is_bank_pay: 1,
    }),
  )
})
