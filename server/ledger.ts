import { incomeOf } from './benefits'
import { DAY, dayOf, Refusal, state, type Call } from './frame'
import { seededOrders } from './content/orderSeeds'
import { people, XIAOMAN, ZHOU } from './people'
import { part } from './world'

// Every movement of money and points is a line of one book. What somebody has is the sum of his lines.

/** Money in fen, points in hundredths. */
export type Account = 'balance' | 'education' | 'points'

export interface Entry {
  id: number
  user_id: number
  account: Account
  /** Below zero when it was spent. */
  amount: number
  /** What it was, in the words that the person reads. */
  kind: string
  remark: string
  /** Of the order that it belongs to. Older lines have this number as their remark. */
  order_sn?: string
  created_at: number
  /** Points run out: when, and how many of these are still there. */
  expires_at?: number
  left?: number
}

/** What moves money, in the words that people read and choose from. */
export const KINDS = {
  topUp: '余额充值',
  payment: '余额支付订单',
  refund: '售后退款',
  withdrawal: '余额提现',
  withdrawalBack: '余额提现退回',
  income: '代理商收益',
  exam: '营养师考试',
  ticket: '门票订单',
  ticketRefund: '门票退款',
}

interface Bought {
  order_sn: string
  goods: { goods_name: string }[]
}

/** What was bought, in a few words. */
export const nameOf = ({ goods }: Pick<Bought, 'goods'>) =>
  `${goods[0]!.goods_name}${goods.length > 1 ? `等${goods.length}件商品` : ''}`

const POINTS_LAST = 365 * DAY
const PAID_FROM_BALANCE = 0
/** The states of an order whose goods have arrived. */
const [DONE, REVIEWED] = [3, 10]

/** Points that came since then, in hundredths. */
const GAINS: [user_id: number, daysAgo: number, amount: number, kind: string, remark: string][] = [
  [XIAOMAN, 1.1, 5000, '活动奖励', '冬日打卡周'],
  [XIAOMAN, 9.4, 30_000, '活动奖励', '21天减脂营结营'],
  [XIAOMAN, 24.3, 2990, '客服补偿', '全麦欧包少发一袋'],
  [XIAOMAN, 43.2, 68_010, '活动奖励', '双十一返积分'],
  [XIAOMAN, 71.5, 20_000, '活动奖励', '秋季减脂挑战'],
  [XIAOMAN, 96.2, 10_000, '生日礼', '生日快乐'],
  [XIAOMAN, 130.6, 26_000, '活动奖励', '21天减脂营结营'],
  [XIAOMAN, 158.4, 1000, '客服补偿', '包裹晚到两天'],
  [XIAOMAN, 189.3, 60_000, '活动奖励', '年中会员日'],
  [XIAOMAN, 214.5, 15_000, '活动奖励', '春季减脂挑战'],
  [XIAOMAN, 251.1, 48_000, '活动奖励', '三月会员日'],
  [XIAOMAN, 290.7, 30_000, '活动奖励', '新年打卡周'],
  [ZHOU, 30.2, 48_000, '活动奖励', '双十一返积分'],
]

const WELCOME = '新人礼'

/** Who weighs in for the first time is given fifty points. */
export function welcome(c: Call, user_id: number) {
  const isKnown = linesOf(c, user_id, 'points').some(({ kind }) => kind === WELCOME)
  if (!isKnown) move(c, user_id, 'points', 5000, WELCOME, '首次上秤')
}

/** What people have when the shop opens, with the way there. */
function seed(began: number): Entry[] {
  const now: [user_id: number, account: Account, amount: number][] = [
    [XIAOMAN, 'balance', 26_850],
    [XIAOMAN, 'points', 328_000],
    [ZHOU, 'balance', 586_000],
    [ZHOU, 'education', 128_000],
    [ZHOU, 'points', 48_000],
    [10030, 'balance', 1_260_000],
    [10030, 'education', 300_000],
  ]
  const spent = seededOrders(began).flatMap(({ user_id, pay_time, pay_method, ...order }): Omit<Entry, 'id'>[] => {
    if (!pay_time) return []
    const line = { user_id, remark: nameOf(order), order_sn: order.order_sn, created_at: pay_time }
    return [
      {
        ...line,
        account: 'balance',
        amount: pay_method === PAID_FROM_BALANCE ? -order.actual_price : 0,
        kind: KINDS.payment,
      },
      { ...line, account: 'points', amount: -order.integral_deduction, kind: '下单抵扣' },
    ]
  })
  const everybody = people.seed(began)
  const earned = seededOrders(began).flatMap(({ user_id, status, express_time, ...order }): Omit<Entry, 'id'>[] => {
    const promoter = everybody.find(({ id }) => id === user_id)?.parent_user_id
    if (!promoter || !express_time || ![DONE, REVIEWED].includes(status)) return []
    const line = { user_id: promoter, account: 'balance' as const, kind: KINDS.income, remark: nameOf(order) }
    return [{ ...line, order_sn: order.order_sn, amount: incomeOf(order), created_at: express_time }]
  })
  const gains = GAINS.map(([user_id, daysAgo, amount, kind, remark]): Omit<Entry, 'id'> => {
    const created_at = began - daysAgo * DAY
    const expires_at = created_at + POINTS_LAST
    return { user_id, account: 'points', amount, kind, remark, created_at, expires_at, left: amount }
  })
  const opened = now.map(([user_id, account, amount]): Omit<Entry, 'id'> => {
    const own = [...spent, ...gains].filter(entry => entry.user_id === user_id && entry.account === account)
    const before = amount - own.reduce((sum, entry) => sum + entry.amount, 0)
    const isPoints = account === 'points'
    // The first points were spent first, and what is left of them runs out soon.
    const created_at = began - (isPoints ? 358 : 60) * DAY
    const line = { user_id, account, amount: before, remark: '', created_at }
    if (!isPoints) return { ...line, kind: account === 'balance' ? KINDS.topUp : '系统发放' }
    const left = gains.reduce((sum, one) => sum - (one.user_id === user_id ? one.amount : 0), amount)
    return { ...line, kind: WELCOME, expires_at: created_at + POINTS_LAST, left }
  })
  return [...opened, ...gains, ...earned, ...spent]
    .filter(({ amount }) => amount)
    .sort((one, other) => one.created_at - other.created_at)
    .map((entry, place) => ({ id: place + 1, ...entry }))
}

export const ledger = part('ledger', seed)

const linesOf = (c: Call, user_id: number, account: Account) =>
  state(c, ledger).filter(entry => entry.user_id === user_id && entry.account === account)

function add(c: Call, entry: Omit<Entry, 'id'>) {
  const all = state(c, ledger)
  all.push({ id: all.length + 1, ...entry })
}

/** Points whose day has come leave by a line of their own. */
function expire(c: Call, user_id: number) {
  for (const gain of linesOf(c, user_id, 'points')) {
    const { left, expires_at = Infinity } = gain
    if (!left || expires_at > Date.now()) continue
    gain.left = 0
    add(c, { user_id, account: 'points', amount: -left, kind: '积分过期', remark: '', created_at: expires_at })
  }
}

/** What somebody has. */
export function balanceOf(c: Call, user_id: number, account: Account) {
  if (account === 'points') expire(c, user_id)
  return linesOf(c, user_id, account).reduce((sum, { amount }) => sum + amount, 0)
}

const SOON = 30 * DAY

/** The points that run out next, if that is soon, and when. */
export function runningOut(c: Call, user_id: number) {
  expire(c, user_id)
  const soon = linesOf(c, user_id, 'points')
    .flatMap(({ left = 0, expires_at = Infinity }) => (left ? { left, expires_at } : []))
    .filter(({ expires_at }) => expires_at < Date.now() + SOON)
    .sort((one, other) => one.expires_at - other.expires_at)
  const [first] = soon
  if (!first) return undefined
  const sameDay = soon.filter(({ expires_at }) => dayOf(expires_at) === dayOf(first.expires_at))
  return { amount: sameDay.reduce((sum, { left }) => sum + left, 0), expires_at: first.expires_at }
}

/** The newest lines first. */
export function historyOf(c: Call, user_id: number, account: Account) {
  if (account === 'points') expire(c, user_id)
  return linesOf(c, user_id, account).sort((one, other) => other.created_at - one.created_at || other.id - one.id)
}

/** What somebody has of what others have bought, of one order or of all: less what he had to give back. */
export const earnings = (c: Call, user_id: number, order_sn?: string) =>
  linesOf(c, user_id, 'balance')
    .filter(({ kind }) => kind.startsWith(KINDS.income))
    .filter(entry => !order_sn || (entry.order_sn ?? entry.remark) === order_sn)
    .reduce((sum, { amount }) => sum + amount, 0)

const MISSING: Record<Account, string> = {
  balance: '余额不足，请使用其他支付方式',
  education: '教育基金不足',
  points: '积分不足',
}

const wordsFor = (about: string | Bought) =>
  typeof about === 'string' ? { remark: about } : { remark: nameOf(about), order_sn: about.order_sn }

/** The only place where money and points move. Nobody spends what he doesn't have. */
export function move(
  c: Call,
  user_id: number,
  account: Account,
  amount: number,
  kind: string,
  about: string | Bought = '',
) {
  if (!amount) return
  if (amount < 0 && balanceOf(c, user_id, account) + amount < 0) throw new Refusal(MISSING[account])
  const now = Date.now()
  const entry = { user_id, account, amount, kind, ...wordsFor(about), created_at: now }
  if (account !== 'points') return add(c, entry)
  if (amount > 0) return add(c, { ...entry, expires_at: now + POINTS_LAST, left: amount })
  // What runs out first is spent first.
  let rest = -amount
  const gains = linesOf(c, user_id, 'points').filter(({ left }) => left)
  for (const gain of gains.sort((one, other) => one.expires_at! - other.expires_at!)) {
    const taken = Math.min(rest, gain.left!)
    gain.left! -= taken
    rest -= taken
  }
  add(c, entry)
}

/** Points that come back go where the last ones were taken, so that they run out on the day that they had. */
export function returnPoints(c: Call, user_id: number, amount: number, kind: string, about: string | Bought = '') {
  const now = Date.now()
  let rest = amount
  const gains = linesOf(c, user_id, 'points').filter(({ expires_at = 0 }) => expires_at > now)
  for (const gain of gains.sort((one, other) => other.expires_at! - one.expires_at!)) {
    const returned = Math.min(rest, gain.amount - gain.left!)
    gain.left! += returned
    rest -= returned
  }
  const entry = { user_id, account: 'points' as const, kind, ...wordsFor(about), created_at: now }
  if (rest < amount) add(c, { ...entry, amount: amount - rest })
  // The day of these has passed while they were away.
  move(c, user_id, 'points', rest, kind, about)
}
