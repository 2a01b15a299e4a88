/*
 * Lets a logged-in person bind or change a phone, set a pay password, give a legal name and
 * complete an account. One call sends a code for a purpose, and a later call proves the phone with
 * that code under the same purpose. Changing a phone takes one step more: proving the old phone
 * yields a ticket, which the final call must present. Handlers check first and write to the stored
 * person afterwards, and where an answer may get lost they recognise the repeat before the checks
 * that would now refuse it.
 */
import type { PhoneProof, ProfileCompletion } from '../src/api/identity'
import { findCoupon, giveCoupon } from './coupons'
import { body, fingerprint, logOutElsewhere, ok, Refusal, subject, text, user, type Call, type Sent } from './frame'
import { provenOwner, provePhone, REGISTRATION, sentPassword } from './account'
import { inviterFor, join } from './distribution'
import { provenProfile } from './messengerProfile'
import { hashPassword } from './passwords'
import type { LegalName, Person } from './people'
import { regionName } from './regions'
import { giveTicket, sendCode, useTicket, wasSent } from './sms'

// What a person proves about himself: phone, pay password, legal name.

const BINDING = '绑定手机'
const OLD_PHONE = '验证手机'
const NEW_PHONE = '更换手机'
const PAY_PASSWORD = '设置支付密码'

export const identity = subject()

/**
 * Gives back the phone as text if nobody has proved it. A number that another account merely
 * named, in an order for example, has no proven owner and counts as free.
 */
function freePhone(c: Call, value: unknown) {
  const phone = text(value)
  const owner = provenOwner(c, phone)
  // So it is after a change whose answer got lost.
  if (owner && owner === user(c)) throw new Refusal('您的账号已经绑定这个手机号')
  if (owner) throw new Refusal('该手机号已被其他账号使用')
  return phone
}

/** Whoever gets no answer sends his new phone with its code again: by then it is his. */
function isBound(c: Call, form: Sent<PhoneProof>, purpose: string) {
  const { phone } = user(c)
  // An account without a phone is not bound, even if the form names none either. The code must
  // have been sent for the same purpose, so one from another step doesn't pass as a repeat.
  return Boolean(phone) && phone === text(form.phone) && wasSent(c, phone, purpose, text(form.verification_code))
}

/** The person, if the phone that the call names is his. */
function ownerOf(c: Call, phone: unknown): Person {
  const person = user(c)
  if (!person.phone) throw new Refusal('请先绑定手机')
  if (person.phone !== text(phone)) throw new Refusal('请使用账号绑定的手机号')
  return person
}

function withoutPhone(c: Call): Person {
  const person = user(c)
  if (person.phone) throw new Refusal('账号已经绑定手机，请使用修改手机')
  return person
}

interface PhoneForm extends PhoneProof {
  edit_phone_token: string
}

identity.get('/api/is/bind/phone', c => {
  const { phone } = user(c)
  return c.json(ok({ is_phone: phone ? 1 : 0, phone }))
})

identity.post('/api/user/phone/add/sms', async c => {
  const phone = freePhone(c, (await body<PhoneForm>(c)).phone)
  withoutPhone(c)
  sendCode(c, phone, BINDING)
  return c.json(ok())
})

/** The coupon for whoever binds his phone. */
const WELCOME = 1

identity.post('/api/user/phones', async c => {
  const form = await body<PhoneForm>(c)
  // Must come before withoutPhone, which would refuse the repeat because the first try did bind
  // the phone. It looks up the coupon's name and gives no second coupon.
  if (isBound(c, form, BINDING)) return c.json(ok({ coupon_name: findCoupon(c, WELCOME).name }))
  const person = withoutPhone(c)
  const phone = freePhone(c, form.phone)
  provePhone(c, person, BINDING, form.verification_code, phone)
  return c.json(ok({ coupon_name: giveCoupon(c, person.id, WELCOME) }))
})

identity.post('/api/user/phone/sms', async c => {
  sendCode(c, ownerOf(c, (await body<PhoneForm>(c)).phone).phone, OLD_PHONE)
  return c.json(ok())
})

identity.post('/api/user/phone/verifysms', async c => {
  const form = await body<PhoneForm>(c)
  const person = ownerOf(c, form.phone)
  provePhone(c, person, OLD_PHONE, form.verification_code)
  // The ticket is tied to the present phone and this purpose, so it loses its use once the account
  // has another phone.
  return c.json(ok({ edit_phone_token: giveTicket(c, person.phone, OLD_PHONE) }))
})

identity.post('/api/user/phone/new/sms', async c => {
  // Asks for the user in every case; freePhone does so only when the phone already has an owner.
  user(c)
  sendCode(c, freePhone(c, (await body<PhoneForm>(c)).phone), NEW_PHONE)
  return c.json(ok())
})

identity.put('/api/user/phones', async c => {
  const form = await body<PhoneForm>(c)
  // After a successful change person.phone is the new one, and the ticket for the old one would no
  // longer fit. The repeat is therefore answered here.
  if (isBound(c, form, NEW_PHONE)) return c.json(ok({}))
  const person = user(c)
  const phone = freePhone(c, form.phone)
  // The new phone is proved inside the ticket's callback, so a bad ticket is refused without
  // touching the code. The old phone is passed in before provePhone can replace it.
  useTicket(c, text(form.edit_phone_token), person.phone, OLD_PHONE, () =>
    provePhone(c, person, NEW_PHONE, form.verification_code, phone),
  )
  logOutElsewhere(c, person, '您绑定的手机号已更换，请重新登录')
  return c.json(ok({}))
})

identity.post('/api/user/pay/password/sms', async c => {
  sendCode(c, ownerOf(c, (await body<PhoneForm>(c)).phone).phone, PAY_PASSWORD)
  return c.json(ok())
})

identity.put('/api/user/pay/passwords', async c => {
  const form = await body<PhoneForm & { pay_password: string }>(c)
  const person = ownerOf(c, form.phone)
  // Checked before the code, so that a missing password doesn't cost the person his code.
  const digest = sentPassword(form.pay_password, '请输入支付密码')
  provePhone(c, person, PAY_PASSWORD, form.verification_code)
  person.pay_password = await hashPassword(digest)
  return c.json(ok())
})

async function readName(c: Call) {
  const form = await body<LegalName & { area_id: number }>(c)
  const name = text(form.name, 50).trim()
  const idcard = text(form.idcard, 18).trim()
  if (!name) throw new Refusal('请输入真实姓名')
  if (!idcard) throw new Refusal('请输入身份证号码')
  return { name, idcard, area_id: Number(form.area_id) }
}

identity.post('/api/user/realnames', async c => {
  const person = user(c)
  const record = await readName(c)
  // Seventeen digits and then a digit or an X of either case: 33010619920315002x passes, 123
  // doesn't.
  if (!/^\d{17}[\dXx]$/.test(record.idcard)) throw new Refusal('身份证号码有误，请核对后再提交')
  if (!(await regionName(record.area_id))) throw new Refusal('请选择地址')
  // Who got no answer sends the same again.
  if (person.legal_name && fingerprint(person.legal_name) !== fingerprint(record))
    throw new Refusal('您已完成实名认证，认证后无法修改')
  person.legal_name = record
  return c.json(ok())
})

identity.get('/api/order/realInfo', c => c.json(ok(user(c).order_name)))

identity.post('/api/set/order/realInfo', async c => {
  const person = user(c)
  // Takes two fields out of the body by name. The region isn't asked for here, and whatever else
  // was sent is left behind.
  const { name, idcard } = await readName(c)
  person.order_name = { name, idcard }
  return c.json(ok())
})

const COMPLETION = '/api/wechat/register/perfect/info'

/** Asks for what the account lacks, and insists on nothing. */
identity.get(COMPLETION, c => {
  const { phone, password, parent_user_id } = user(c)
  return c.json(
    ok({
      phone_show: phone ? 0 : 1,
      phone_require: 0,
      password_show: password ? 0 : 1,
      password_require: 0,
      invite_code_show: parent_user_id ? 0 : 1,
      invite_code_require: 0,
    }),
  )
})

identity.put(COMPLETION, async c => {
  const form = await body<ProfileCompletion>(c)
  const person = user(c)
  const { nickName, avatarUrl } = provenProfile(c, form)
  // A password that the account already has is not replaced: the one sent is ignored, without an
  // error. The digest is made here so that a bad one is refused before anything is written.
  const digest = form.password && !person.password ? sentPassword(form.password) : ''
  // The app may still know an invitation from earlier; it doesn't count for somebody who has an inviter.
  const code = person.parent_user_id ? '' : text(form.invite_code)
  // Found before the phone is bound but joined after it, so a refused inviter or a wrong code
  // leaves the account without half of the changes.
  const inviter = code && inviterFor(c, person, ({ invite_code }) => invite_code === code)
  if (form.phone && !isBound(c, form, REGISTRATION)) {
    withoutPhone(c)
    const phone = freePhone(c, form.phone)
    provePhone(c, person, REGISTRATION, form.verification_code, phone)
  }
  if (inviter) join(c, person, inviter)
  // Name and picture are taken over the first time only. The flag is cleared below, so a repeat
  // doesn't overwrite a name that was changed since.
  if (person.is_need_perfect_info) Object.assign(person, { username: nickName, headimg: avatarUrl })
  person.is_need_perfect_info = 0
  if (digest) person.password = await hashPassword(digest)
  return c.json(ok())
})
