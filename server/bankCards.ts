import type { Bank, BankArea, CardForm, PayCard, PayCardForm, WithdrawalCard } from '../src/api/wallet'
import {
  body,
  mine,
  nextId,
  ok,
  okList,
  own,
  Refusal,
  serialNumber,
  state,
  subject,
  text,
  user,
  type Call,
} from './frame'
import { OWNER, XIAOMAN, ZHOU } from './people'
import { readTree } from './regions'
import { isMobile, sendCode, useCode } from './sms'
import { storeOnce } from './storeOnce'
import { part } from './world'

// Cards that one pays with, and the one that one's money goes to.

export const bankCards = subject()

const BANKS: [code: string, name: string, hasCredit: boolean][] = [
  ['ICBC', '中国工商银行', true],
  ['ABC', '中国农业银行', true],
  ['BOC', '中国银行', true],
  ['CCB', '中国建设银行', true],
  ['COMM', '交通银行', true],
  ['PSBC', '中国邮政储蓄银行', false],
  ['CMB', '招商银行', true],
  ['CIB', '兴业银行', true],
]

/** The number is typed once and never shown whole again. */
export const maskCard = (number: string) =>
  `${number.slice(0, 4)}${'*'.repeat(Math.max(0, number.length - 8))}${number.slice(-4)}`

const digitsOf = (value: unknown) => text(value, 40).replace(/\s/g, '')

function cardNumber(value: unknown) {
  const number = digitsOf(value)
  if (!/^\d{13,19}$/.test(number)) throw new Refusal('银行卡号有误，请核对后再提交')
  return number
}

// To pay with

type StoredCard = PayCard & { user_id: number; phone: string }

/** Each with the phone that its bank sends codes to. */
const payCards = part('payCards', (): StoredCard[] => [
  {
    id: 1,
    user_id: XIAOMAN,
    bank_name: '中国银行',
    bank_no: '6217850000000008613',
    protocol_no: 'P20261108000001',
    phone: '13800138000',
  },
])

export const payCardsOf = (c: Call) => mine(c, state(c, payCards))

bankCards.get('/api/yse/user/bankcards', c =>
  c.json(
    ok(
      payCardsOf(c).map(({ user_id: _user, phone: _phone, bank_no, ...card }): PayCard => ({
        ...card,
        bank_no: maskCard(bank_no),
      })),
    ),
  ),
)

const CREDIT = 2

bankCards.get('/api/yse/bank/list', c =>
  c.json(
    okList(
      BANKS.filter(([, , hasCredit]) => hasCredit || Number(c.req.query('bank_type')) !== CREDIT).map(
        ([code, bankName]) => ({ code, bankName }),
      ),
    ),
  ),
)

/** What the withdrawal card already says. */
bankCards.get('/api/yse/user/bankcards/history', c => {
  const card = bankCardOf(c)
  const { legal_name, phone } = user(c)
  return c.json(
    ok(
      card && {
        bankcard: card.name,
        idcard: legal_name?.idcard ?? '',
        card_num: card.card_num,
        bank_name: card.bank_name,
        phone,
      },
    ),
  )
})

interface Agreement {
  request_no: string
  user_id: number
  bank_no: string
  bank_name: string
  phone: string
  /** Once it holds. */
  protocol_no?: string
}

/** Each person's last agreement, which waits for the code of the card's bank. Check codes are never kept. */
const agreements = part('cardAgreements', (): Agreement[] => [])

const BINDING = '绑定银行卡'
const ID_CARD = /^\d{17}[\dXx]$/

bankCards.post('/api/yse/protocol/sign', async c => {
  const { id: user_id } = user(c)
  const form = await body<PayCardForm>(c)
  const bank = BANKS.find(([code]) => code === form.bank_code)
  if (!text(form.name).trim()) throw new Refusal('请填写姓名')
  if (!ID_CARD.test(text(form.identity_no))) throw new Refusal('身份证号有误，请核对后再提交')
  const bank_no = cardNumber(form.bank_no)
  if (!bank) throw new Refusal('请选择银行')
  const phone = text(form.phone)
  if (!isMobile(phone)) throw new Refusal('银行预留手机号有误')
  if (payCardsOf(c).some(card => card.bank_no === bank_no)) throw new Refusal('这张银行卡已经绑定')
  sendCode(c, phone, BINDING, true)
  const request_no = serialNumber(Date.now())
  const others = state(c, agreements).filter(one => one.user_id !== user_id)
  state(c, agreements).splice(0, Infinity, ...others, { request_no, user_id, bank_no, bank_name: bank[1], phone })
  return c.json(ok({ request_no, srcMerchantNo: 'M0001', protocol_no: '' }))
})

bankCards.post('/api/yse/protocol/sign/confirm', async c => {
  const form = await body<{ request_no: string; code: string }>(c)
  const agreement = mine(c, state(c, agreements)).find(({ request_no }) => request_no === form.request_no)
  if (!agreement) throw new Refusal('请重新获取验证码')
  // An answer that got lost: the card is there already.
  const known = payCardsOf(c).find(({ protocol_no }) => protocol_no === agreement.protocol_no)
  if (known) return c.json(ok({ id: known.id, protocol_no: known.protocol_no }))
  const { user_id, bank_no, bank_name, phone } = agreement
  useCode(c, phone, BINDING, text(form.code))
  const all = state(c, payCards)
  const card = { id: nextId(all), user_id, bank_name, bank_no, phone, protocol_no: `P${serialNumber(Date.now())}` }
  all.push(card)
  agreement.protocol_no = card.protocol_no
  return c.json(ok({ id: card.id, protocol_no: card.protocol_no }))
})

bankCards.post('/api/yse/protocol/unsign', async c => {
  const { protocol_no } = await body<{ protocol_no: string }>(c)
  const card = payCardsOf(c).find(one => one.protocol_no === protocol_no)
  if (!card) throw new Refusal('没有找到这张银行卡')
  const all = state(c, payCards)
  all.splice(all.indexOf(card), 1)
  return c.json(ok())
})

// To withdraw to

type StoredBankCard = WithdrawalCard & { user_id: number }

const withdrawalCards = part('withdrawalCards', (): StoredBankCard[] => [
  {
    id: 1,
    user_id: OWNER,
    name: '陈晓芸',
    card_num: '6222021202000123456',
    bank_code: 'ICBC',
    bank_name: '中国工商银行',
    sub_branch: '杭州滨江支行',
    province_code: '33',
    city_code: '3301',
  },
  {
    id: 2,
    user_id: ZHOU,
    name: '周立国',
    card_num: '6228480322345678901',
    bank_code: 'ABC',
    bank_name: '中国农业银行',
    sub_branch: '杭州文三路支行',
    province_code: '33',
    city_code: '3301',
  },
])

/** Everybody withdraws to one card. */
export const bankCardOf = (c: Call) => mine(c, state(c, withdrawalCards))[0]

const shown = ({ user_id: _user, ...card }: StoredBankCard): WithdrawalCard => card

bankCards.get('/api/user/bankcards', c => {
  const card = bankCardOf(c)
  return c.json(ok(card ? { ...shown(card), card_num: maskCard(card.card_num) } : null))
})

/** The form in which it is changed has it whole. */
bankCards.get('/api/user/bankcards/:id', c => c.json(ok(shown(own(c, state(c, withdrawalCards))))))

async function readCard(c: Call) {
  if (!user(c).legal_name) throw new Refusal('请先完成实名认证')
  const form = await body<CardForm>(c)
  const bank = BANKS.find(([code]) => code === form.bank_code)
  const name = text(form.name, 50).trim()
  const sub_branch = text(form.sub_branch, 100).trim()
  if (!name) throw new Refusal('请填写姓名')
  if (!sub_branch) throw new Refusal('请填写开户行')
  if (!bank) throw new Refusal('请选择银行')
  const [province_code, city_code] = [text(form.province_code), text(form.city_code)]
  if (!province_code || !city_code) throw new Refusal('请选择开户省市')
  const card_num = cardNumber(form.card_num)
  return { name, card_num, sub_branch, bank_code: bank[0], bank_name: bank[1], province_code, city_code }
}

bankCards.post('/api/user/bankcards', async c => {
  const card = await readCard(c)
  const all = state(c, withdrawalCards)
  const bind = () => {
    const known = bankCardOf(c)
    if (known && known.card_num !== card.card_num) throw new Refusal('只能绑定一张银行卡，请更换现有的银行卡')
    // The same card once more: its bank and its place are those that he names now.
    if (known) all.splice(all.indexOf(known), 1)
    return { id: known?.id ?? nextId(all), user_id: user(c).id, ...card }
  }
  // Whoever got no answer may have corrected the number itself.
  await storeOnce(c, all, bind, stored => Boolean(Object.assign(stored, card)))
  return c.json(ok())
})

bankCards.put('/api/user/bankcards/:id', async c => {
  Object.assign(own(c, state(c, withdrawalCards)), await readCard(c))
  return c.json(ok())
})

bankCards.get('/api/banks', c =>
  c.json(okList(BANKS.map(([bank_code, bank_name]): Bank => ({ bank_code, bank_name, bank_id: bank_code })))),
)

bankCards.get('/api/bank/areas', async c => {
  const rows = (await readTree()).flatMap(province =>
    (province.c ?? []).map((city): BankArea => ({
      id: city.v,
      province_code: String(province.v),
      province_name: province.n,
      city_code: String(city.v),
      // A municipality's only city is itself.
      city_name: city.n === '市辖区' ? province.n : city.n,
    })),
  )
  return c.json(okList(rows))
})
