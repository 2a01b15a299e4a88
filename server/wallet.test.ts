/*
 * Checks that money is neither lost nor doubled when people top up, pay, withdraw and bind cards.
 * The first test lets three people act at once and keeps its own account of what each must have,
 * which it compares with the balances and with the ledger. The others take single rules: limits
 * and repeats of a withdrawal, a payment that comes too late, and cards bound or mistyped. Amounts
 * are in fen.
 */
import { expect, test, vi } from 'vitest'
import { HOUR } from './frame'
import { ledger } from './ledger'
import { md5, OWNER, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'
import { withdrawals } from './withdrawals'

const PIN = md5('123456')
const balanceOn = async (phone: ReturnType<typeof phoneOf>) =>
  (await phone.get('/api/user/paypasswords')).body.data.balance as number

test('no fen is lost or made, whatever people do at the same time', async () => {
  const first = await phoneOf().as(XIAOMAN)
  // All three phones use the first one's server, so their requests meet in one world.
  const phones = [first, ...(await Promise.all([ZHOU, OWNER].map(id => phoneOf(first.server).as(id))))]
  const expected = await Promise.all(phones.map(balanceOn))
  // A fixed seed gives the same sequence of numbers in each run. From 7 the first step is 7 *
  // 48271 = 337897, so `roll(30_000)` gives 7897 and the first amount is 7898. The products stay
  // far below 2 ** 53, so no digit is lost.
  let dice = 7
  const roll = (sides: number) => (dice = (dice * 48271) % 2147483647) % sides

  /** One thing that somebody does, and by how much it must change what he has. */
  async function act(place: number) {
    const phone = phones[place]!
    const amount = 1 + roll(30_000)
    // Of the four results, 3 falls to the default and does nothing.
    switch (roll(4)) {
      case 0: {
        const { sign } = (await phone.post('/api/user/recharges', { amount, type: 'wechatpay' })).body.data
        // Four times in five the top-up is paid; otherwise it stays open and must not change the
        // balance.
        if (roll(5)) {
          // The notice may come twice.
          await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
          // The amount is returned once for two notices, so a second credit would show up in the
          // comparison.
          await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
          return amount
        }
        return 0
      }
      case 1: {
        // The current `dice` in `desc` makes the order differ from earlier ones for the same
        // goods.
        const form = { goods_id: 14, goods_sku_id: 1401, num: 1, user_address_id: 1, coupon_id: 0, desc: String(dice) }
        const { data } = (await phone.post('/api/shop/orders', form)).body
        if (!data) return 0
        const pay = { main_order_id: data.main_order_id, type: 'balancepay', pay_password: PIN }
        // The price is read before paying. The order may be missing here, but it is only used once
        // the payment has succeeded.
        const { order } = (await phone.get(`/api/shop/order/pay?main_order_id=${data.main_order_id}`)).body.data ?? {}
        const paid = await phone.post('/api/shop/order/pay', pay)
        if (paid.status !== 200) return 0
        if (roll(2)) return -order.actual_price
        // The refused order must bring back the whole price, hence a change of 0.
        await phone.decide('orders', data.order_id, 'refuse')
        return 0
      }
      case 2: {
        const form = { pay_password: PIN, amount, type: 1, rate_id: 2 }
        const known = (await phone.jobs('withdrawals')).length
        if ((await phone.post('/api/user/withdraws', form)).status !== 200) return 0
        const jobs = await phone.jobs('withdrawals')
        // A successful answer without a new job counts as no withdrawal, so no change is expected.
        if (jobs.length === known) return 0
        if (roll(2)) return -amount
        // A withdrawal that is sent back must return its full amount to the balance.
        await phone.decide('withdrawals', jobs.at(-1)!.id, 'sendBack')
        return 0
      }
      default:
        return 0
    }
  }

  for (let round = 0; round < 100; round++) {
    // Everybody at once.
    const changes = await Promise.all(phones.map((_, place) => act(place)))
    // Added only after everybody has finished, so a change can't land in `expected` halfway
    // through a round. In all there are 300 acts.
    changes.forEach((change, place) => (expected[place]! += change))
  }
  expect(await Promise.all(phones.map(balanceOn))).toEqual(expected)
  const lines = first.server.world.get(ledger)
  // The balance must also equal the sum of its ledger lines from zero, so a change without a line,
  // or a line without a change, fails here.
  for (const [place, user_id] of [XIAOMAN, ZHOU, OWNER].entries()) {
    const own = lines.filter(line => line.user_id === user_id && line.account === 'balance')
    expect(own.reduce((sum, { amount }) => sum + amount, 0)).toBe(expected[place])
    expect(expected[place]).toBeGreaterThanOrEqual(0)
  }
}, 60_000)

test('a withdrawal needs a name, a card, the quota and the money, and happens once', async () => {
  const phone = await phoneOf().as(OWNER)
  // `form` is spread last, so a test can replace the password or the rate.
  const ask = (form: object) => phone.post('/api/user/withdraws', { pay_password: PIN, type: 1, rate_id: 1, ...form })
  // 10 fen are less than the 1 yuan that the message asks for.
  expect((await ask({ amount: 10 })).body.error_msg).toMatch('至少提现 1 元')
  expect((await ask({ amount: 100_001 })).body.error_msg).toMatch('最多')
  expect((await ask({ amount: 5000, pay_password: md5('000000') })).body.error_msg).toMatch('支付密码')
  const before = await balanceOn(phone)
  // Two equal requests at the same moment must take the money once: 60,000 less, not 120,000.
  await Promise.all([ask({ amount: 60_000 }), ask({ amount: 60_000 })])
  expect(await balanceOn(phone)).toBe(before - 60_000)
  // The answer got lost, and the phone has waited a minute for it.
  phone.server.world.get(withdrawals)[0]!.created_at -= 62_000
  // The withdrawal is now more than a minute old, and the same request is still recognised as a
  // repeat.
  expect((await ask({ amount: 60_000, rate_id: 1 })).body.error_msg).toMatch('已经提交')
  // One fen more makes it a new withdrawal, which then meets the quota that the first has partly
  // used.
  expect((await ask({ amount: 60_001 })).body.error_msg).toMatch('额度不足')
  const stranger = await phoneOf(phone.server).as(XIAOMAN)
  expect((await stranger.post('/api/user/withdraws', { pay_password: PIN, amount: 100 })).body.error_msg).toMatch(
    '实名',
  )
})

test('money that comes for a top-up that is no more goes back', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const begin = async () => (await phone.post('/api/user/recharges', { amount: 5000, type: 'wechatpay' })).body.data
  const { out_trade_no } = (await begin()).sign
  // Only `Date` is faked, so promises and timers go on as usual while the clock stands three hours
  // later. The second top-up begins at that hour, before the first one's payment arrives.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * HOUR })
  await begin()
  const late = await phone.post('/simulator/payment', { out_trade_no })
  vi.useRealTimers()
  // The late payment is reported as returned, not credited to the top-up it was meant for.
  expect(late.body.data).toEqual({ state: 'returned' })
})

test('a card is bound once, and asking again for a lost answer brings the same card', async () => {
  const phone = await phoneOf().as(OWNER)
  const card = { name: '陈晓芸', identity_no: '330106198507221126', bank_no: '6222021202000123456', bank_code: 'ICBC' }
  const { request_no } = (await phone.post('/api/yse/protocol/sign', { ...card, phone: '13500135000' })).body.data
  const form = { request_no, code: await phone.lastCode() }
  // Both calls send the same `request_no` and code, so the second is a repeat and must not bind
  // another card.
  const confirm = async () => (await phone.post('/api/yse/protocol/sign/confirm', form)).body.data
  const bound = await confirm()
  expect(await confirm()).toEqual(bound)
  expect((await phone.get('/api/yse/user/bankcards')).body.data).toHaveLength(1)
})

test('who mistypes a card, or its code, gets the next one at once, but no more of them than others', async () => {
  const phone = await phoneOf().as(OWNER)
  // Gives the message even on success, where it is 'ok'.
  const sign = async (bank_no: number) =>
    (
      await phone.post('/api/yse/protocol/sign', {
        name: '陈晓芸',
        identity_no: '330106198507221126',
        bank_no: String(bank_no),
        bank_code: 'ICBC',
        phone: '13500135000',
      })
    ).body.error_msg
  // Sixteen digits that begin with 6 stay below 2 ** 53, so adding 1 to 5 gives exact card
  // numbers.
  const first = 6222021202000123
  for (const mistyped of [1, 2, 3, 4, 5]) expect(await sign(first + mistyped)).toBe('ok')
  // This number hasn't been tried before, so the refusal comes from the five requests already made
  // and not from a repeated card.
  expect(await sign(first)).toMatch('太频繁')
})
