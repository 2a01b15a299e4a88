/*
 * Plays the small shop through from application to earnings, by requests from phones that share
 * one server where several people are involved. Where a state would be tedious to reach by
 * requests, such as a refund, a parent or a payment, it is written straight into server.world, and
 * the desks are worked with jobs and decide. The expected numbers lean on the seeded people,
 * orders and visits.
 */
import { expect, test } from 'vitest'
import { orders, PAID } from './orders'
import { OWNER, people, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

/**
 * Gives undefined when the upload is refused, since the answer then has no data; the first test
 * relies on this before anybody is logged in.
 */
async function upload(phone: ReturnType<typeof phoneOf>, upload_type: string) {
  const form = new FormData()
  form.append('file', new File([PNG], 'a.png', { type: 'image/png' }))
  form.append('upload_type', upload_type)
  return (await phone.post('/api/wechat/miniapp/uploads', form)).body.data as { upload_id: number; url: string }
}

test('a shop is opened by whoever looks at its papers, and nobody else sees these', async () => {
  const phone = await phoneOf().start()
  // Whose paper would it be?
  expect(await upload(phone, 'photo_front')).toBeUndefined()
  await phone.as(XIAOMAN)
  const front = await upload(phone, 'photo_front')
  const back = await upload(phone, 'photo_back')
  expect((await phone.get(front.url)).status).toBe(200)
  // A paper's address works only as it was handed out: without its query, or with the first digit
  // of until changed, the answer is 404.
  expect((await phone.get(front.url.split('?')[0]!)).status).toBe(404)
  expect((await phone.get(front.url.replace(/until=\d/, 'until=9'))).status).toBe(404)

  const form = { shop_name: '小满的店', username: '林小满', idcard: '33010619950412002x', shop_desc: '都是我自己吃的' }
  const apply = (more: object) => phone.post('/api/shop/user/apply/store', { ...form, ...more })
  // The pictures are checked after the typed fields, so the complete form gets as far as the
  // missing front photo.
  expect((await apply({})).body.error_msg).toMatch('正面照')
  const papers = { photo_front: front.upload_id, photo_back: back.upload_id, shop_logo: '' }
  // An applicant doesn't approve himself.
  expect((await apply({ ...papers, status: 1, shop_code: 'M1' })).status).toBe(200)
  const stands = async () => (await phone.get('/api/shop/user/store/verify')).body.data
  // The status and shop_code sent along have no effect: the application waits at 0 and shows no
  // code until it is opened.
  expect(await stands()).toMatchObject({ status: 0, shop_code: '' })
  const [job] = await phone.jobs('shops')
  await phone.decide('shops', job!.id, 'reject')
  expect((await stands()).reason).toMatch('身份证')
  // The pictures of the first try still count.
  expect((await apply({})).status).toBe(200)
  // The job's id from before the rejection still fits, because applying again overwrites the
  // rejected application instead of adding one.
  await phone.decide('shops', job!.id, 'open')
  expect((await phone.get('/api/is/shop/master')).body.data.is_shop_master).toBe(1)
})

test('a keeper sees who bought in his shop, and only that', async () => {
  const keeper = await phoneOf().as(OWNER)
  const stranger = await phoneOf(keeper.server).as(XIAOMAN)
  const { list } = (await keeper.get('/api/shop/orders?is_shop=1&allot_type=0')).body
  expect(list.data.length).toBeGreaterThan(0)
  const { id } = list.data[0]
  expect((await keeper.get(`/api/shop/orders/${id}`)).status).toBe(200)
  // The same order that the keeper may open is refused to somebody who doesn't keep the shop.
  expect((await stranger.get(`/api/shop/orders/${id}`)).status).toBe(400)
  expect((await keeper.put(`/api/shop/order/cancels/${id}`, {})).status).toBe(400)
  expect((await stranger.get('/api/shop/user/manage/index')).status).toBe(400)
  const spent = async () => (await keeper.get('/api/shop/user/manage/info/10061')).body.data.total_success_order_amount
  const before = await spent()
  // The sum falls by exactly 1000 only if this order had no refund before and is done or reviewed,
  // since other orders don't enter the total.
  const kept = keeper.server.world.get(orders).find(one => one.user_id === 10061 && one.shop_user_id === OWNER)!
  kept.refunded = 1000
  expect(await spent()).toBe(before - 1000)
})

test('whoever comes by a keeper’s code counts as a visitor, and what he buys as an order of the shop', async () => {
  const keeper = await phoneOf().as(OWNER)
  const visits = async () => (await keeper.get(`/api/shop/user/manage/info/${XIAOMAN}`)).body.data.total as number
  const before = await visits()
  const guest = await phoneOf(keeper.server, { 'X-CODE': 'M10030' }).as(XIAOMAN)
  await guest.get('/api/users')
  // The seeded visit lies a day before the world began, far beyond the half hour after which a
  // return counts anew, so the total rises. It rises by one although the guest sends several
  // requests, as the later ones fall within that half hour.
  expect(await visits()).toBe(before + 1)
  const wanted = { goods_id: 5, goods_sku_id: 501, num: 1, user_address_id: 1 }
  const { order_id } = (await guest.post('/api/shop/orders', wanted)).body.data
  const { list } = (await keeper.get('/api/shop/orders?is_shop=1&status=0')).body
  // An exact comparison: the shop must have no other unpaid order when this one is placed.
  expect(list.data.map(({ id }: { id: number }) => id)).toEqual([order_id])
  // He can say that its time is over, not end it.
  const close = async (form: object) => (await keeper.put(`/api/shop/cancel/orders/${order_id}`, form)).body.error_msg
  expect(await close({ is_pay_timeout: 1 })).toBe('订单还没有超时')
  expect(await close({})).not.toBe('ok')
  // Lets the time for payment run out, after which the request refused above goes through.
  await keeper.decide('orders', order_id, 'lapse')
  expect(await close({ is_pay_timeout: 1 })).toBe('ok')
})

test('who opens a keeper’s link is his customer, and he finds settled what he has earned with', async () => {
  const keeper = await phoneOf().as(OWNER)
  const { server } = keeper
  // Takes two people without a role who already have a parent, then gives one to the keeper and
  // the other to somebody else. Both will buy in the same shop, so any difference in the lists
  // below comes from the parent alone.
  const [byOwner, byOther] = server.world.get(people).filter(({ role, parent_user_id }) => !role && parent_user_id)
  byOwner!.parent_user_id = OWNER
  byOther!.parent_user_id = ZHOU
  const shown = async (query: string) =>
    ((await keeper.get(`/api/shop/orders?is_shop=1&${query}`)).body.list.data as { id: number }[]).map(({ id }) => id)
  const bought = []
  for (const { id: user_id } of [byOwner!, byOther!]) {
    // The link is opened before anybody has logged in.
    const phone = await phoneOf(server).start()
    await phone.post('/api/add/visitor', { share_from: String(OWNER), type: '3' })
    // Puts the person behind the very token that opened the link. The link was remembered under
    // that token, so with another one it would never become a visit.
    await phone.post('/simulator/person', { token: phone.token, user_id })
    await phone.get('/api/users')
    expect((await keeper.get(`/api/shop/user/manage/info/${user_id}`)).status).toBe(200)
    // Buying happens on a fresh phone which has opened no link and sends no code, so the order can
    // reach the keeper only through the stored visit.
    const later = await phoneOf(server).as(user_id)
    const address = { consignee: '李雷', phone: '13712345678', area_id: 330106, address: '文三路1号' }
    const user_address_id = (await later.post('/api/user/addresses', address)).body.data.address_id
    const wanted = { goods_id: 5, goods_sku_id: 501, num: 1, user_address_id }
    const { order_id } = (await later.post('/api/shop/orders', wanted)).body.data
    bought.push({ later, order_id })
  }
  // Follows the order of the loop: first the buyer whose parent is the keeper, then the other one.
  const [mine, other] = bought.map(({ order_id }) => order_id)
  // Both orders are the shop's, but allot_type lists just the one whose buyer has the keeper as
  // parent.
  expect(await shown('status=0')).toEqual(expect.arrayContaining([mine, other]))
  expect(await shown('allot_type=0')).toContain(mine)
  expect(await shown('allot_type=0')).not.toContain(other)
  // His screens show no more of them.
  const { address, user } = (await keeper.get(`/api/shop/orders/${mine}`)).body.data
  expect([address.phone, user.phone]).toEqual(['137****5678', expect.stringContaining('****')])

  for (const { later, order_id } of bought) {
    // Skips the payment by setting the status, since dispatch and receipt are what matter here.
    // The receipt must come from the buyer's own phone.
    server.world.get(orders).find(({ id }) => id === order_id)!.status = PAID
    await later.decide('orders', order_id, 'send')
    await later.put(`/api/shop/order/receipts/${order_id}`, {})
  }
  expect(await shown('allot_type=1')).toContain(mine)
  // Receipt moves the first order from allot_type 0 to 1, while the other stays out of both.
  expect([...(await shown('allot_type=0')), ...(await shown('allot_type=1'))]).not.toContain(other)
})
