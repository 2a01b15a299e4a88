/*
 * Serves the routes by which somebody gets a session, logs in, registers and changes a password,
 * along with the legal texts. A token starts out with user 0, logIn binds it to a person and
 * logging out binds it to 0 again. Text codes are sent and checked under the same purpose, and a
 * phone counts as taken only once its holder has proved it, so registration, login and reset go
 * through provenOwner and givePhone. Failed logins are counted by phone, captchas are kept by
 * token.
 */
import { randomBytes, randomInt } from 'node:crypto'
import type { LoginForm, PasswordReset, RegistrationForm } from '../src/api/account'
import type { LoginStatus } from '../src/store'
import { badgesOf } from './badges'
import { coachNamed } from './coaches'
import { AGREEMENT, PRIVACY, SCHEME, SUPPORT } from './content/documents'
import { join } from './distribution'
import {
  bind,
  body,
  logOutElsewhere,
  nextId,
  ok,
  Refusal,
  sessions,
  state,
  subject,
  text,
  user,
  visitor,
  type Call,
} from './frame'
import { standingOf } from './members'
import { noticeNews } from './notices'
import { hashPassword, isPassword, tryPassword, wrongTries, type Tries } from './passwords'
import { endClosedAccounts, md5, NEWCOMER, ownRecord, people, type Person } from './people'
import { avatar } from './pictureAddress'
import { shopNews } from './shopMessages'
import { giveTicket, sendCode, useCode, useTicket, wasSent } from './sms'
import { uploadedAddress } from './uploads'
import { part } from './world'

const LOGIN = '登录'
export const REGISTRATION = '注册'
const RESET = '重置密码'
const CHANGE = '修改密码'

/**
 * Both count the failures before the present try: with 3 the next one needs the picture, with 10
 * it is refused outright. The refusal names the 30 minutes of PAUSE in words, so the two have to
 * change together.
 */
const FAILURES_BEFORE_CAPTCHA = 3
const FAILURES_BEFORE_PAUSE = 10
const PAUSE = 30 * 60_000

/** Failed logins by phone, so that another token is no way around the captcha. */
const failures = part('loginFailures', (): Tries => ({}))

const captchas = part('captchas', (): Record<string, string> => ({}))

const userCodes = part('userCodes', (): Record<string, number> => ({}))

/**
 * Returns undefined for an empty phone instead of searching: givePhone leaves '' with whoever
 * loses a number, and a search for '' would find such a person.
 */
export function findByPhone(c: Call, phone: string) {
  const all = state(c, people)
  endClosedAccounts(all)
  // Not everybody has one.
  return phone ? all.find(person => person.phone === phone) : undefined
}

/** A phone that somebody hasn't proved to be his opens no account, and goes to whoever does. */
export function provenOwner(c: Call, phone: string) {
  const person = findByPhone(c, phone)
  // An unproven holder counts as nobody, so registration goes ahead with his number, while login
  // and reset answer that it isn't registered.
  return person?.is_phone_unproven ? undefined : person
}

/** Gives somebody the phone that got his code, also if another one has named it before. */
export function givePhone(c: Call, person: Person, phone: string) {
  // If the person already holds the number, other and person are the same: it is emptied and set
  // again, which changes nothing. Emptying comes first for that reason; the other way round he
  // would end up without a phone.
  const other = findByPhone(c, phone)
  if (other) other.phone = ''
  person.phone = phone
  for (const one of [other, person]) delete one?.is_phone_unproven
}

export function provePhone(c: Call, person: Person, purpose: string, code: unknown, phone = person.phone) {
  useCode(c, phone, purpose, text(code))
  givePhone(c, person, phone)
}

const recordOf = (c: Call, person: Person) => ({
  ...ownRecord(person, state(c, people)),
  badge: [...badgesOf(c, person), ...(coachNamed(c, person.id)?.badge ?? [])],
  unread_num: [noticeNews, shopNews].flatMap(news => news.of(c, person)).filter(({ isRead }) => !isRead).length,
})

function logIn(c: Call, person: Person) {
  bind(c, person.id)
  return { user_id: person.id, user_info: recordOf(c, person) }
}

/** A password as the app sends it. */
export function sentPassword(value: unknown, missing = '请输入密码') {
  const digest = text(value)
  // The password arrives as 32 lower-case hex digits. An empty field has a digest too, that of '',
  // so it is refused like a missing one.
  if (!/^[0-9a-f]{32}$/.test(digest) || digest === md5('')) throw new Refusal(missing)
  return digest
}

export const account = subject()

account.get('/api/init', c => {
  const token = randomBytes(20).toString('hex')
  state(c, sessions).tokens[token] = { user_id: 0 }
  return c.json({ error_msg: 'ok', token })
})

account.get('/api/status', c => {
  const person = visitor(c)
  const status: LoginStatus = {
    is_user: person ? 1 : 0,
    is_auth: 0,
    is_bind: 0,
    user_id: person?.id ?? 0,
    openid: '',
    // A real server hands out the messaging platform's key here.
    session_key: '',
    is_can_auth_login: 0,
    is_need_perfect_info: person?.is_need_perfect_info ?? 0,
  }
  return c.json(ok(status))
})

account.get('/api/users', c => {
  const person = user(c)
  return c.json(ok({ ...recordOf(c, person), ...standingOf(c, person) }))
})

account.get('/api/user/code', c => {
  const code = randomBytes(8).toString('hex')
  state(c, userCodes)[code] = user(c).id
  return c.json(ok({ code }))
})

account.post('/api/login/sms', async c => {
  sendCode(c, text((await body<{ phone: string }>(c)).phone), LOGIN)
  return c.json(ok())
})

account.get('/api/login/captchas', c => {
  // A missing token becomes '', and hasOwn accepts only tokens that were stored, not names such as
  // toString that an object inherits.
  const token = c.req.query('token') ?? ''
  // The app renews its token when this picture fails to load.
  if (!Object.hasOwn(state(c, sessions).tokens, token))
    throw new Refusal('登录信息已失效', 'AUTHORIZATION_INVALID', 401)
  const digits = String(randomInt(10_000)).padStart(4, '0')
  state(c, captchas)[token] = digits
  return c.body(drawCaptcha(digits), 200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'no-store' })
})

account.post('/api/logins', async c => {
  const form = await body<LoginForm>(c)
  const phone = text(form.phone)

  // A text code logs in without looking at the failures, so it still works while passwords are
  // paused.
  if (form.verification_code) {
    useCode(c, phone, LOGIN, text(form.verification_code))
    const person = provenOwner(c, phone)
    if (!person) throw new Refusal('该手机号还没有注册')
    givePhone(c, person, phone)
    return c.json(ok(logIn(c, person)))
  }

  // An unknown phone goes the same way with '' as its stored password and gets the same answer as
  // a wrong password. The pause is checked before the captcha, so a try refused for it doesn't use
  // up the picture.
  const counted = state(c, failures)
  const person = provenOwner(c, phone)
  const password = person?.password ?? ''
  const failed = wrongTries(counted, phone, password, PAUSE)
  if (failed >= FAILURES_BEFORE_PAUSE) throw new Refusal('密码错误次数过多，请30分钟后再试，或用验证码登录')
  if (failed >= FAILURES_BEFORE_CAPTCHA) checkCaptcha(c, text(form.locked_verification_code))
  const isRight = await tryPassword(counted, phone, password, PAUSE, text(form.password))
  // Checking takes a while, and the password may have been changed meanwhile: then the stored one
  // differs from the one that was tried, and the login is refused. The comparison also catches an
  // unknown phone, where undefined differs from ''.
  if (!isRight || person?.password !== password) throw new Refusal('手机号或密码错误')
  return c.json(ok(logIn(c, person)))
})

/** Each picture serves one try. */
function checkCaptcha(c: Call, typed: string) {
  const all = state(c, captchas)
  const wanted = all[c.var.token]
  delete all[c.var.token]
  if (!typed || !wanted) throw new Refusal('请输入图中的验证码。', 'NEED_LOCKED_VERIFICATION_CODE')
  if (typed.trim() !== wanted) throw new Refusal('图形验证码错误')
}

/**
 * The four digits stand at x 28, 72, 116 and 160 in a picture 200 wide, each turned by -25 to 24
 * degrees about its own place. The lines come first in the markup, so they lie under the digits.
 */
function drawCaptcha(digits: string) {
  const shapes = [...digits].map((digit, place) => {
    const turn = randomInt(50) - 25
    const x = 28 + place * 44
    return `<text x="${x}" y="${50 + randomInt(12)}" transform="rotate(${turn} ${x} 44)" fill="hsl(${randomInt(360)} 60% 32%)">${digit}</text>`
  })
  const lines = Array.from(
    { length: 5 },
    () =>
      `<path d="M${randomInt(40)} ${randomInt(72)}Q${randomInt(200)} ${randomInt(72)} ${160 + randomInt(40)} ${randomInt(72)}" stroke="hsl(${randomInt(360)} 40% 60%)" fill="none" stroke-width="2"/>`,
  )
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 72" width="200" height="72" font-family="sans-serif" font-size="44" font-weight="700" text-anchor="middle"><rect width="200" height="72" fill="#eef1f2"/>${lines.join('')}${shapes.join('')}</svg>`
}

account.post('/api/register/sms', async c => {
  const phone = text((await body<{ phone: string }>(c)).phone)
  if (provenOwner(c, phone)) throw new Refusal('该手机号已经注册，请直接登录')
  sendCode(c, phone, REGISTRATION)
  return c.json(ok())
})

account.post('/api/register/phones', async c => {
  // Whatever role or level the form asks for, a new person is an ordinary member.
  const form = await body<RegistrationForm>(c)
  const phone = text(form.phone)
  const username = text(form.username, 30).trim()
  // Asked twice: first to refuse before a code is used, then after the hashing, during which
  // another request may have registered the phone. Nothing is awaited after the second time, so no
  // other request gets in before the push.
  const refuseKnown = () => {
    if (provenOwner(c, phone)) throw new Refusal('该手机号已经注册，请直接登录')
  }
  refuseKnown()
  if (!username) throw new Refusal('请输入用户名')
  const digest = sentPassword(form.password)
  useCode(c, phone, REGISTRATION, text(form.verification_code))
  const password = await hashPassword(digest)
  refuseKnown()

  const all = state(c, people)
  const inviter = all.find(({ id }) => id === Number(form.share_from))
  const id = nextId(all)
  const person: Person = {
    ...NEWCOMER,
    id,
    username,
    phone,
    password,
    headimg: uploadedAddress(c, form.headimg_upload_id, 'headimg') ?? avatar('bust-in-silhouette', 'mist'),
    parent_user_id: inviter?.id ?? 0,
    invite_code: `M${id}`,
    created_at: Date.now(),
    last_login_time: Date.now(),
    role: '自己注册的会员',
  }
  // Who has only opened a page that a coach has shared doesn't name him by that.
  const isInvited = ['', '扫码注册绑定'].includes(text(form.share_from_link))
  // parent_user_id names the inviter in either case; join is called only for the two values of
  // share_from_link above.
  if (inviter && isInvited) join(c, person, inviter)
  givePhone(c, person, phone)
  all.push(person)
  logIn(c, person)
  return c.json(ok({ user_id: id }))
})

account.post('/api/appLogout', c => {
  bind(c, 0)
  return c.json(ok())
})

account.post('/api/user/register/forget/password/sms', async c => {
  const phone = text((await body<{ phone: string }>(c)).phone)
  if (!provenOwner(c, phone)) throw new Refusal('该手机号还没有注册')
  sendCode(c, phone, RESET)
  return c.json(ok())
})

const PASSWORD_CHANGED = '您的登录密码已修改，请重新登录'

// Two steps in one route: step 1 trades the text code for a ticket, any other step trades the
// ticket and a new password for the change.
account.post('/api/user/register/forget/passwords', async c => {
  const form = await body<PasswordReset>(c)
  const phone = text(form.phone)

  if (Number(form.step) === 1) {
    useCode(c, phone, RESET, text(form.verification_code))
    return c.json(ok({ edit_password_token: giveTicket(c, phone, RESET) }))
  }

  const person = provenOwner(c, phone)
  if (!person) throw new Refusal('该手机号还没有注册')
  const digest = useTicket(c, text(form.edit_password_token), phone, RESET, () => sentPassword(form.password))
  givePhone(c, person, phone)
  person.password = await hashPassword(digest)
  logOutElsewhere(c, person, PASSWORD_CHANGED)
  // Whoever resets a password logs in with it next.
  bind(c, 0)
  return c.json(ok())
})

account.post('/api/user/password/sms', c => {
  sendCode(c, user(c).phone, CHANGE)
  return c.json(ok())
})

/**
 * Serves both routes that set a password with a text code. The form's password is checked before
 * the code is used, and the present session isn't bound to 0 as it is after a reset.
 */
async function changePassword(c: Call) {
  const person = user(c)
  const form = await body<{ verification_code: string; password: string }>(c)
  const digest = sentPassword(form.password)
  provePhone(c, person, CHANGE, form.verification_code)
  person.password = await hashPassword(digest)
  logOutElsewhere(c, person, PASSWORD_CHANGED)
  return c.json(ok())
}

account.post('/api/set/user/passwords', async c => {
  // Somebody without a password sets his first one here. With one, nothing is changed: the answer
  // is ok only if the code was sent for this purpose and the password equals the stored one, as it
  // does when the first request got through and is repeated.
  const { password, phone } = user(c)
  if (!password) return changePassword(c)
  const form = await body<{ verification_code: string; password: string }>(c)
  // Who got no answer sends the same again.
  const hasCode = wasSent(c, phone, CHANGE, text(form.verification_code))
  if (!hasCode || !(await isPassword(sentPassword(form.password), password)))
    throw new Refusal('已经设置过密码，请使用修改密码')
  return c.json(ok())
})
account.post('/api/user/passwords', changePassword)

const documents = part('documents', () => ({ agreement: AGREEMENT, privacy: PRIVACY, scheme: SCHEME }))

const SPECIAL: Record<string, string | undefined> = { ad_config: SUPPORT }

account.get('/api/user/agreements', c => c.json(ok({ value: state(c, documents).agreement })))
account.get('/api/privacys', c => c.json(ok({ value: state(c, documents).privacy })))
account.get('/api/get/customer/discount/plan', c => c.json(ok({ value: state(c, documents).scheme })))
account.get('/api/config/special/get', c => c.json(ok({ value: SPECIAL[c.req.query('code') ?? ''] ?? '' })))
