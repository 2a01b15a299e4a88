/*
 * Drives the server through simulated phones and checks how accounts get and change their phone,
 * passwords, inviter and names. The tests begin with a phone from phoneOf; where two people or two
 * logins must meet, a second phone is opened on the server of the first. Codes are requested by
 * one call and read back with lastCode, so the order of the calls matters: a later code takes the
 * place of the one read before. Much of it is about repeats, since a call whose answer got lost
 * must be able to come again without doing its work twice.
 */
import { expect, test } from 'vitest'
import { heldCoupons } from './coupons'
import { isPassword } from './passwords'
import { md5, people } from './people'
import { phoneOf } from './testing'

const XIAOMAN = 10086
const WITHOUT_PHONE = 10040
/**
 * OLD is the phone that the first account starts with, TAKEN belongs to somebody else, and NEW is
 * free at the start of a test.
 */
const [OLD, TAKEN, NEW] = ['13800138000', '13900139000', '13100001111']

test('a phone is changed by whoever proves the old one and the new one, only once, and ends other logins', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  // A second login of the same account on the same server, there to be ended by the change.
  const lost = await phoneOf(phone.server).as(XIAOMAN)
  // Reads the latest code at the moment of the call, so it must run before another code is
  // requested. Without an argument it sends no token.
  const change = async (edit_phone_token?: string) =>
    (await phone.put('/api/user/phones', { phone: NEW, verification_code: await phone.lastCode(), edit_phone_token }))
      .body.error_msg
  // The code for the old phone goes to the account's own phone alone, so another number is refused
  // before anything is sent.
  expect((await phone.post('/api/user/phone/sms', { phone: TAKEN })).status).toBe(400)
  expect((await phone.post('/api/user/phone/new/sms', { phone: TAKEN })).body.error_msg).toContain('已被其他账号使用')
  await phone.post('/api/user/phone/sms', { phone: OLD })
  const verification_code = await phone.lastCode()
  const { data } = (await phone.post('/api/user/phone/verifysms', { phone: OLD, verification_code })).body
  await phone.post('/api/user/phone/new/sms', { phone: NEW })
  // The code for the new phone is right, but without the token from the old phone it isn't enough.
  // The refusal leaves the code usable: the successful change below sends it again.
  expect(await change()).toContain('验证已失效')

  const other = await phoneOf(phone.server).as(10087)
  // Token and code are both genuine, but the token was given for another account's phone, so it
  // doesn't work from this login.
  const stolen = { phone: NEW, verification_code: await phone.lastCode(), edit_phone_token: data.edit_phone_token }
  expect((await other.put('/api/user/phones', stolen)).body.error_msg).toContain('验证已失效')

  expect(await change(data.edit_phone_token)).toBe('ok')
  expect((await phone.get('/api/users')).body.data.phone).toBe(NEW)
  // The login that made the change goes on, as the line before shows; the other one has to log in
  // again.
  expect((await lost.get('/api/users')).body.error_code).toBe('RESET LOGIN')
  // Who got no answer sends the same again; the token changes nothing more.
  expect(await change(data.edit_phone_token)).toBe('ok')
  await phone.post('/api/user/phone/new/sms', { phone: '13100002222' })
  // A fresh code for a third phone, with the token of the first change spread in from data. One
  // proof of the old phone pays for one change.
  const next = { phone: '13100002222', verification_code: await phone.lastCode(), ...data }
  expect((await phone.put('/api/user/phones', next)).body.error_msg).toContain('验证已失效')
})

test('a phone and a first password that got no answer are there with the next try, and the coupon once', async () => {
  const phone = await phoneOf().as(WITHOUT_PHONE)
  await phone.post('/api/user/phone/add/sms', { phone: NEW })
  const form = { phone: NEW, verification_code: await phone.lastCode() }
  const first = await phone.post('/api/user/phones', form)
  expect(first.body.data.coupon_name).toBeTruthy()
  // The repeat must give the same body, coupon name included, though the account has a phone by
  // now and would otherwise be refused.
  expect((await phone.post('/api/user/phones', form)).body).toEqual(first.body)
  // Looks into the stored coupons, because the equal answers alone wouldn't show whether a second
  // one was given.
  expect(phone.server.world.get(heldCoupons).filter(({ user_id }) => user_id === WITHOUT_PHONE)).toHaveLength(1)
  // A repeat is recognised by its code as well as its phone. With another code it is a new attempt
  // to bind, and the account already has a phone.
  expect((await phone.post('/api/user/phones', { ...form, verification_code: 'x' })).status).toBe(400)

  await phone.post('/api/user/password/sms')
  const verification_code = await phone.lastCode()
  const set = (password: string) =>
    phone.post('/api/set/user/passwords', { password: md5(password), verification_code })
  // The awaits in the array run one after another. The same password with the same code passes
  // twice; another password with that code is refused.
  expect([await set('molvi123'), await set('molvi123'), await set('molvi124')].map(({ status }) => status)).toEqual([
    200, 200, 400,
  ])
})

test('the pay password needs a code of the own phone, and is kept as a salted hash', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const save = (verification_code: string, of = OLD) =>
    phone.put('/api/user/pay/passwords', { phone: of, verification_code, pay_password: md5('135790'), type: 'phone' })
  expect((await phone.post('/api/user/pay/password/sms', { phone: TAKEN })).status).toBe(400)
  await phone.post('/api/user/pay/password/sms', { phone: OLD })
  expect((await save('x')).body.error_msg).toBe('验证码错误')
  // The code is right but the phone is somebody else's. That is refused before the code is looked
  // at, so the next line can still use it.
  expect((await save(await phone.lastCode(), TAKEN)).status).toBe(400)
  expect((await save(await phone.lastCode())).status).toBe(200)
  expect((await phone.get('/api/user/paypasswords')).body.data.is_exist_password).toBe(1)
  const { pay_password } = phone.server.world.get(people).find(({ id }) => id === XIAOMAN)!
  // The client sends an MD5 digest. The stored value must not contain it, and isPassword must
  // still recognise it.
  expect(pay_password).not.toContain(md5('135790'))
  expect(await isPassword(md5('135790'), pay_password!)).toBe(true)
  expect(JSON.stringify((await phone.get('/api/users')).body)).not.toContain('pay_password')
})

test('an account is completed with a profile that the messaging platform vouches for', async () => {
  const phone = await phoneOf().as(WITHOUT_PHONE)
  const path = '/api/wechat/register/perfect/info'
  const { encryptedData, ...profile } = (await phone.post('/simulator/messenger/profile')).body.data
  // Fetches a new login code for each attempt but reuses the one signed profile. What is passed in
  // more is spread last and so replaces a good value with a bad one.
  const complete = async (more: object) => {
    const code = (await phone.post('/simulator/messenger/code')).body.data
    const { iv, rawData: raw_data, signature } = profile
    return phone.put(path, { encrypted_data: encryptedData, iv, raw_data, signature, code, ...more })
  }
  expect((await phone.get(path)).body.data).toMatchObject({ phone_show: 1, password_show: 1, invite_code_show: 1 })
  expect((await phone.get('/api/status')).body.data.is_need_perfect_info).toBe(1)
  expect((await complete({ code: 'x' })).body.error_msg).toContain('登录已失效')
  // The raw data no longer fits the signature that was made for the profile.
  expect((await complete({ raw_data: '{"nickName":"别人"}' })).body.error_msg).toContain('资料有误')
  // This is the invitation code of the very account that is being completed.
  expect((await complete({ invite_code: 'M10040' })).body.error_msg).toContain('不能是自己')
  expect((await complete({ phone: NEW, verification_code: 'x' })).status).toBe(400)

  await phone.post('/api/register/sms', { phone: NEW })
  const more = { phone: NEW, verification_code: await phone.lastCode(), invite_code: 'M10010' }
  expect((await complete(more)).body.error_msg).toBe('ok')
  // The name comes from the signed profile and the inviter from the code M10010. No password was
  // sent, so the account still has none.
  const person = { phone: NEW, username: '舟舟', parent_user_id: 10010, is_have_password: 0 }
  expect((await phone.get('/api/users')).body.data).toMatchObject(person)
  expect((await phone.get('/api/status')).body.data.is_need_perfect_info).toBe(0)
})

test('an inviter counts once, and not one who came through the person himself', async () => {
  const phone = await phoneOf().as(10010)
  const bind = async (invite_code: string) =>
    (await phone.post('/api/set/user/share_code', { invite_code })).body.error_msg as string
  const found = await phone.get('/api/get/user/share_code?invite_code=M10086')
  expect(found.body.data).toMatchObject({ invite_code: 'M10086', username: '小满', phone: '138****8000' })
  expect((await phone.get('/api/get/user/share_code?invite_code=none')).body.data).toEqual({})
  // Refused because that person was himself invited by this account; binding would close a circle.
  expect(await bind('M10086')).toContain('自己邀请来的人')
  // Naming the same inviter again is answered like the first time; a different one, below, is
  // refused.
  for (let tries = 0; tries < 2; tries++) expect(await bind('M10020')).toBe('ok')
  expect(await bind('M10030')).toContain('已经有邀请人')
  // Anybody can name anybody, and learns no more of him by it.
  expect((await phone.get('/api/agency/juniors')).body.data.phone).toContain('****')
})

test('who shares a link learns no phone of those who open it', async () => {
  const sharer = await phoneOf().as(XIAOMAN)
  const reader = await phoneOf(sharer.server).as(10087)
  await reader.post('/api/user/share/binds', { from: XIAOMAN })
  await reader.get(`/api/articles/4?from=${XIAOMAN}`)
  // Opening the link made the reader a junior of the sharer. The masked number keeps its first
  // three and last four digits.
  expect((await sharer.get('/api/agency/juniors')).body.list.data).toMatchObject([{ id: 10087, phone: '139****9000' }])
  const readers = (await sharer.get('/api/article/promotion/details?article_id=4')).body.list.data
  expect(readers).toMatchObject([{ id: 10087, user: { phone: '139****9000' } }])
})

test('a phone that was only named in an order opens no account, and goes to whoever proves that it is his', async () => {
  const buyer = await phoneOf().as(WITHOUT_PHONE)
  const owner = await phoneOf(buyer.server).start()
  const phone = '13100002222'
  const phoneOfBuyer = async () => (await buyer.get('/api/is/bind/phone')).body.data.phone
  const order = async () => {
    const address = { consignee: '妈妈', phone, area_id: 330106, address: '文三路 12 号' }
    const { address_id } = (await buyer.post('/api/user/addresses', address)).body.data
    const goods = { goods_id: 1, goods_sku_id: 101, num: 1 }
    // With is_bind_address_phone set, the order puts the phone of the address on the buyer's
    // account, though nobody has proved it with a code.
    await buyer.post('/api/shop/orders', { ...goods, user_address_id: address_id, is_bind_address_phone: 1 })
    return phoneOfBuyer()
  }
  expect(await order()).toBe(phone)
  await owner.post('/api/login/sms', { phone })
  const { body } = await owner.post('/api/logins', { phone, verification_code: await owner.lastCode() })
  expect(body.error_msg).toContain('还没有注册')
  // The way through a forgotten password must give the same refusal as the login, or the named
  // phone would lead into the buyer's account.
  expect((await owner.post('/api/user/register/forget/password/sms', { phone })).body).toEqual(body)

  await owner.post('/api/register/sms', { phone })
  const form = { phone, username: '妈妈', password: md5('abc123'), verification_code: await owner.lastCode() }
  expect((await owner.post('/api/register/phones', form)).body.error_msg).toBe('ok')
  expect((await owner.get('/api/users')).body.data).toMatchObject({ username: '妈妈', phone })
  // Registration with a code proves the phone, and the buyer's unproven claim to it is dropped.
  expect(await phoneOfBuyer()).toBe('')
})

test('the legal name is given once; the one for orders can be changed, and takes nothing else along', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const form = { name: '林小满', idcard: '33010619920315002x', area_id: 330106 }
  // Each round spoils one field of a good form: a number too short, a region that doesn't exist, a
  // name that is empty once trimmed.
  for (const wrong of [{ idcard: '123' }, { area_id: 0 }, { name: ' ' }]) {
    expect((await phone.post('/api/user/realnames', { ...form, ...wrong })).status).toBe(400)
  }
  expect((await phone.post('/api/user/realnames', form)).status).toBe(200)
  expect((await phone.post('/api/user/realnames', form)).status).toBe(200)
  const other = { ...form, name: '林大满' }
  expect((await phone.post('/api/user/realnames', other)).body.error_msg).toContain('无法修改')

  // Still nothing here after the legal name was stored: the two names are kept apart.
  expect((await phone.get('/api/order/realInfo')).body.data).toBeUndefined()
  for (const name of ['小满', '林小满']) {
    // The number A1 passes, as the name for orders has no rule for its form. The user_id is sent
    // to show that it is neither stored nor obeyed; toEqual would fail on an extra field.
    await phone.post('/api/set/order/realInfo', { name, idcard: 'A1', user_id: 10087 })
    expect((await phone.get('/api/order/realInfo')).body.data).toEqual({ name, idcard: 'A1' })
  }
  expect(JSON.stringify((await phone.get('/api/users')).body)).not.toContain('idcard')
})
