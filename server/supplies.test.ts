/*
 * Runs the server in memory through its own routes and follows an order from the reseller it waits
 * for to its supply, its passing on and its return. Each test starts a fresh server with
 * phoneOf(), and later phones join it through phone.server, so all of them see one world. Where a
 * route can't set a scene, the test changes the stored orders and stock through world.get and
 * relies on the routes reading those same objects. Balances and piece counts taken before and
 * after a step show whether it moved exactly what it should.
 */
import { expect, test, vi } from 'vitest'
import type { PricedRestock, StockGoods } from '../src/api/stock'
import { DAY } from './frame'
import { storedGoods } from './goods'
import { orders } from './orders'
import { md5, OWNER, ZHOU } from './people'
import { stocks } from './stock'
import { phoneOf } from './testing'

/**
 * The fields of a listed supply that these tests read. The goods_id of a line is really the id of
 * its flavour, since shownLines puts goods_sku_id there.
 */
interface Row {
  id: number
  can_do: Record<string, boolean>
  order: { order_sn: string; goods: { goods_id: number; num: number; now_stock_num: number }[] }
}

test('an order is supplied once, out of one’s own stock, or passed on to whoever stands above', async () => {
  const phone = await phoneOf().as(ZHOU)
  // Status 0 is WAITING, so a supply leaves this list as soon as it is supplied or lapses.
  const rows = async (who = phone) => (await who.get('/api/agency/distributor/orders?status=0')).body.list.data as Row[]
  const decide = (id: number, decision: string, who = phone) => who.post(`/api/agency/supplier/${id}/${decision}`)
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance as number

  const ready = (await rows()).find(({ can_do }) => can_do.can_profit)!
  const lacking = (await rows()).find(({ can_do }) => can_do.need_replenish)!
  expect(lacking.order.goods[0]!.num).toBeGreaterThan(lacking.order.goods[0]!.now_stock_num)
  expect((await decide(lacking.id, 'profit')).status).toBe(400)
  const before = await balance()
  // Both requests go out together, and either may win. Whichever comes second finds the supply no
  // longer WAITING, gets an empty can_do and is refused, so the gain is paid once. Sorting makes
  // the result independent of who won.
  const answers = await Promise.all([decide(ready.id, 'profit'), decide(ready.id, 'profit')])
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 400])
  expect(await balance()).toBeGreaterThan(before)
  expect((await rows()).some(({ id }) => id === ready.id)).toBe(false)

  const owner = await phoneOf(phone.server).as(OWNER)
  // Until the waive below, the record belongs to the reseller, so the owner's request doesn't even
  // find it.
  expect((await decide(lacking.id, 'unup', owner)).status).toBe(400)
  expect((await decide(lacking.id, 'waive')).status).toBe(200)
  // A waive puts a new supplier_id on the same record, which is why its id stays and it is still
  // waiting.
  expect((await rows(owner)).some(({ id }) => id === lacking.id)).toBe(true)
})

test('an order that waits too long begins anew with the next reseller above, also if nobody looks', async () => {
  const phone = await phoneOf().as(ZHOU)
  const { world } = phone.server
  const owner = await phoneOf(phone.server).as(OWNER)
  const own = async (who: typeof phone, status: number) =>
    (await who.get(`/api/agency/distributor/orders?status=${status}`)).body.list.data as Row[]
  const waiting = async (who: typeof phone) => (await own(who, 0)).map(({ id }) => id)
  const titles = async (who: typeof phone) =>
    ((await who.get('/api/messages')).body.list.data as { title: string; is_jump: number }[])
      .filter(({ is_jump }) => !is_jump)
      .map(({ title }) => title)
  // The first is passed on by hand, the second is left alone until its time runs out.
  const [passed, slept] = await own(phone, 0)
  const now = Date.now()
  // Only Date is faked, so promises and real timers go on running. Six days stay within the seven
  // of PATIENCE, so the waive is still accepted, and it starts the owner's seven days at this
  // moment.
  vi.useFakeTimers({ toFake: ['Date'], now: now + 6 * DAY })
  await phone.post(`/api/agency/supplier/${passed!.id}/waive`)
  expect(await titles(owner)).toEqual(['客户的订单等您供货'])

  vi.setSystemTime(now + 12 * DAY)
  // On day 12 the waived order has used six of the owner's seven days. The other lapsed seven days
  // after it was created, and its new record counts from that moment and not from today, so at
  // least five of its days are gone. Both therefore still wait for the owner.
  const left = [await waiting(phone), await waiting(owner)]
  const lapsed = await own(phone, 2)
  // A lapsed order gets a new record with a new id, while the old one stays with its reseller as
  // status 2. Only order_sn links the two.
  const later = (await own(owner, 0)).find(({ order }) => order.order_sn === slept!.order.order_sn)!
  const { user_id, id, goods } = world.get(orders).find(({ order_sn }) => order_sn === slept!.order.order_sn)!
  // The owner gets exactly the pieces the order wants, so nothing is lacking and can_profit holds.
  world
    .get(stocks)
    .push(...goods.map(({ goods_id, goods_sku_id, num }) => ({ user_id: OWNER, goods_id, goods_sku_id, num })))
  const before = (await owner.get('/api/user/paypasswords')).body.data.balance as number
  const supplied = (await owner.post(`/api/agency/supplier/${later.id}/profit`)).body.error_msg
  // It goes back to whom it came from, not to whoever had let it lapse.
  const buyer = await phoneOf(phone.server).as(user_id)
  // The order now has two records. Only the owner's is SUPPLIED, so the gain and the pieces are
  // taken back from him, and the lapsed record of the reseller costs nothing.
  await buyer.decide('orders', id, 'refuse')
  const after = (await owner.get('/api/user/paypasswords')).body.data.balance as number
  // The real clock returns before the expectations below, so that none of them leaves Date faked
  // for the next test when it fails.
  vi.useRealTimers()
  expect(left[0]).toEqual([])
  expect(left[1]).toEqual(expect.arrayContaining([passed!.id, later.id]))
  expect(lapsed.map(one => one.id)).toContain(slept!.id)
  expect([supplied, after]).toEqual(['ok', before])
})

test('what a supplier gave and got goes back to the fen and the piece, whatever the order’s lines', async () => {
  const phone = await phoneOf().as(ZHOU)
  const { world } = phone.server
  const [ready] = ((await phone.get('/api/agency/distributor/orders?status=0')).body.list.data as Row[]).filter(
    ({ can_do }) => can_do.can_profit,
  )
  const { body } = await phone.get(`/api/agency/distributor/orders/${ready!.id}`)
  // This is the stored order itself and no answer of a route, so the lines set below are what the
  // server works with.
  const order = world.get(orders).find(({ order_sn }) => order_sn === body.data.order.order_sn)!
  const line = order.goods[0]!
  const { goods_id, goods_sku_id } = line
  // The live stock row: has() reads num from this object again and again, so the test needs
  // moveStock to change rows in place.
  const own = world.get(stocks).find(one => one.user_id === ZHOU && one.goods_sku_id === goods_sku_id)!
  // A snapshot of the money and the pieces. Supplying moves pieces from the supplier's stock to
  // the shelf, so own falls while all, the sum of both, stays. The shelf is read from sku[0], so
  // the line must be of the first flavour.
  const has = async () => ({
    balance: (await phone.get('/api/user/paypasswords')).body.data.balance as number,
    last: (await phone.get('/api/user/paypasswords')).body.data.recent_benefit as number,
    earned: (await phone.get('/api/users')).body.data.receive_benefit as number,
    own: own.num,
    all: own.num + world.get(storedGoods).find(({ id }) => id === goods_id)!.sku[0]!.stock,
  })
  const supply = async () => (await phone.post(`/api/agency/supplier/${ready!.id}/profit`)).status

  // Two lines of the same goods, of which there is enough for either, but not for both.
  order.goods = [line, { ...line, id: 99 }]
  // With 3 pieces a line, the two lines want 6 and the stock has 5. Each line alone would pass,
  // but lackedIn adds up the lines of one flavour and finds it short.
  own.num = line.num * 2 - 1
  const short = await has()
  expect(await supply()).toBe(400)
  // A refused supply must leave money and stock untouched, not half moved.
  expect(await has()).toEqual(short)

  own.num++
  const before = await has()
  expect(await supply()).toBe(200)
  expect(await has()).toMatchObject({ own: 0, all: before.all })

  const buyer = await phoneOf(phone.server).as(order.user_id)
  // Once sent, the goods come back piece by piece through returnSupplied. Refusing a paid order
  // would take everything back at once instead.
  await buyer.decide('orders', order.id, 'send')
  const form = { order_id: order.id, type: 1, cause: '质量问题' }
  // Goes through a whole return in the order the shop needs: request, acceptance, parcel number,
  // repayment. The second call relies on the newest request standing first in the list.
  const giveBack = async (order_goods_ids: { id: number; num: number }[]) => {
    expect((await buyer.post('/api/shop/order/refund', { ...form, order_goods_ids })).status).toBe(200)
    const { id } = (await buyer.get('/api/shop/order/refund')).body.list.data[0]
    await buyer.decide('afterSale', id, 'accept')
    await buyer.put(`/api/shop/orders/aftersales/user/return/${id}`, { express_sn: 'SF1234567890' })
    await buyer.decide('afterSale', id, 'payBack')
  }
  const { balance, last, earned } = await has()
  // The latest benefit and the growth of the total must both equal what the balance gained.
  expect([last, earned - before.earned]).toEqual(Array(2).fill(balance - before.balance))
  const half = await giveBack([{ id: line.id, num: line.num }]).then(has)
  // The supplier has his pieces again, and the sum grows by as many because the buyer's pieces
  // have come back too.
  expect(half).toMatchObject({ own: line.num, all: before.all + line.num })
  // Rounding may miss the exact middle: of a gain of 101 fen, half would be 50.5, but 51 are kept.
  expect(Math.abs(half.balance - (before.balance + balance) / 2)).toBeLessThan(1)
  await giveBack([{ id: 99, num: line.num }])
  expect(await has()).toEqual({ ...before, all: before.all + line.num * 2 })
})

test('just what an order lacks can be restocked, flavour by flavour, and then the order is supplied', async () => {
  const phone = await phoneOf().as(ZHOU)
  const { world } = phone.server
  const rows = async () => (await phone.get('/api/agency/distributor/orders?status=0')).body.list.data as Row[]
  const lacking = (await rows()).find(({ can_do }) => can_do.need_replenish)!
  const order = world.get(orders).find(({ order_sn }) => order_sn === lacking.order.order_sn)!
  // Two lines of one flavour, of which there is enough for either, but not for both.
  order.goods = [6001, 6002, 6002].map((goods_sku_id, place) => {
    return { ...order.goods[0]!, id: place + 1, goods_id: 60, goods_sku_id, num: place + 2 }
  })
  world.get(stocks).push({ user_id: ZHOU, goods_id: 60, goods_sku_id: 6002, num: 4 })

  const shelf = (await phone.get('/api/agency/replenish/goodses')).body.list.data as StockGoods[]
  const { goods } = (await rows()).find(({ id }) => id === lacking.id)!.order
  // The first line has 0 of 2 and lacks 2. Of the 4 pieces of 6002 the second line takes 3, which
  // leaves 1 for the third, so that one lacks 3.
  const lines = goods.flatMap(({ goods_id: id, num, now_stock_num }) => {
    const sku_id = shelf.find(one => one.id === id)!.sku[0]!.id
    return num > now_stock_num ? [{ id, sku_id, num: num - now_stock_num }] : []
  })
  const { sku } = (await phone.post('/api/agency/replenish/order/confirms', { goods: lines })).body
    .data as PricedRestock
  expect(sku.map(({ goods, buy_num }) => [goods.id, goods.name, buy_num])).toEqual([
    [lines[0]!.id, '奶昔代餐 6瓶 燕麦', 2],
    [lines[1]!.id, '奶昔代餐 6瓶 红豆', 3],
  ])
  const { order_id } = (await phone.post('/api/agency/replenish/orders', { goods: lines })).body.data
  await phone.post('/api/shop/order/pay', { order_id, type: 'balancepay', pay_password: md5('123456') })
  expect((await phone.post(`/api/agency/supplier/${lacking.id}/profit`)).body.error_msg).toBe('ok')
  // Both rows remain with nothing in them: 2 restocked less 2 supplied, and 4 plus 3 less 7.
  const left = world.get(stocks).filter(({ user_id, goods_id }) => user_id === ZHOU && goods_id === 60)
  expect(left.map(({ num }) => num)).toEqual([0, 0])
})

test('what a supplier had spent before the goods came back is taken from what he earns next', async () => {
  const phone = await phoneOf().as(ZHOU)
  const { world } = phone.server
  const rows = (await phone.get('/api/agency/distributor/orders?status=0')).body.list.data as Row[]
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance as number
  const [small, large] = [
    rows.find(({ can_do }) => can_do.can_profit)!,
    rows.find(({ order }) => order.goods[0]!.num > 50)!,
  ]
  const orderOf = (sn: string) => world.get(orders).find(({ order_sn }) => order_sn === sn)!
  // Returns the net change of the balance, so a debt settled in the same request shows as a
  // smaller gain.
  const supply = async (row: Row) => {
    const before = await balance()
    expect((await phone.post(`/api/agency/supplier/${row.id}/profit`)).status).toBe(200)
    return (await balance()) - before
  }
  const gain = await supply(small)
  // Withdraws everything, the gain included, so that nothing is left to take back when the order
  // is refused.
  const all = { pay_password: md5('123456'), amount: await balance(), rate_id: 2 }
  expect((await phone.post('/api/user/withdraws', all)).status).toBe(200)
  const { id, user_id } = orderOf(small.order.order_sn)
  const buyer = await phoneOf(phone.server).as(user_id)
  await buyer.decide('orders', id, 'refuse')
  // settle takes no more than the balance holds, so the balance stops at 0 and the rest is kept in
  // owes.
  expect(await balance()).toBe(0)

  const order = orderOf(large.order.order_sn)
  const { goods_sku_id, num } = order.goods[0]!
  world.get(stocks).find(one => one.user_id === ZHOU && one.goods_sku_id === goods_sku_id)!.num += num
  // What was paid for the goods less a tenth for whoever brought the buyer: of 10_000 fen, 9_000
  // remain. The debt comes off in the next line, which needs this order to earn at least as much
  // as the small one did.
  const earned = order.actual_price - order.express_price - Math.round((order.actual_price - order.express_price) * 0.1)
  expect(await supply(large)).toBe(earned - gain)
})
