import { createHash } from 'node:crypto'
import { AUTHORS, authorAvatar } from './content/authors'
import { avatar } from './pictureAddress'
import { hashAtOnce } from './passwords'
import { part } from './world'

// Those of whom other subjects have something to tell from the start.
export const XIAOMAN = 10086
export const COACH = 10010
export const ZHOU = 10020
export const CHEN = 10011
export const WANG = 10035
/** Owns a small shop. */
export const OWNER = 10030

export interface LegalName {
  name: string
  idcard: string
}

export interface Person {
  id: number
  username: string
  headimg: string
  phone: string
  /** He has only named his phone in an order: whoever gets a code there can make it his own. */
  is_phone_unproven?: boolean
  /** Salted and hashed slowly; empty for somebody who only logs in by code. */
  password: string
  /** Kept in the same way. */
  pay_password?: string
  /** Given once. */
  legal_name?: LegalName & { area_id: number }
  /** Has a small shop of his own. */
  has_shop?: boolean
  /** What his orders are declared under; he may change it. */
  order_name?: LegalName
  /** 1 until somebody who came through the messaging platform has completed his account. */
  is_need_perfect_info?: number
  /** 1 to 5. */
  level_id: number
  /** Who invited him; 0 nobody. */
  parent_user_id: number
  coach_id: number
  /** 1 for somebody who looks after others. */
  is_coach?: number
  invite_code: string
  /** The pick-up point that he keeps. */
  point_id?: number
  /** Points, in hundredths. */
  created_at: number
  last_login_time: number
  /** Where he lives; 0 and empty texts until he says so. */
  province_id: number
  province: string
  city: string
  area: string
  /** What the server offers him: closing his account, switching recommendations off, his list of blocked users. */
  is_app_log_off: number
  is_open_recommend_coach_list: number
  is_open_content_block: number
  /** 1 when he wants no recommendations. */
  is_open_user_recommend_coach_list: number
  /** His account ends then; a login before takes that back. */
  closes_at?: number
  /** The level from which he rose by what he bought. */
  level_before_orders?: number
  /** What he is, for whoever chooses somebody in the simulator; empty for those who can't be chosen. */
  role: string
}

export const md5 = (value: string) => createHash('md5').update(value).digest('hex')

/** The password of all seeded people; hashed once, since that is slow on purpose. */
const SEEDED_PASSWORD = 'molvi123'
let seededHash = ''

/** What pays for the seeded people who have set it. */
const SEEDED_PAY_PASSWORD = '123456'
let seededPayHash = ''

const HOUR = 3_600_000
const DAY = 24 * HOUR

/** What is so of everybody who has just come. */
export const NEWCOMER = {
  level_id: 1,
  parent_user_id: 0,
  coach_id: 0,
  province_id: 0,
  province: '',
  city: '',
  area: '',
  is_app_log_off: 1,
  is_open_recommend_coach_list: 1,
  is_open_content_block: 1,
  is_open_user_recommend_coach_list: 0,
}

function seed(began: number): Person[] {
  seededHash ||= hashAtOnce(md5(SEEDED_PASSWORD))
  seededPayHash ||= hashAtOnce(md5(SEEDED_PAY_PASSWORD))
  const person = (id: number, username: string, role: string, phone: string, more: Partial<Person> = {}): Person => ({
    ...NEWCOMER,
    id,
    username,
    role,
    phone,
    headimg: avatar('bust-in-silhouette', 'mist'),
    password: seededHash,
    invite_code: `M${id}`,
    created_at: began - 36 * DAY,
    last_login_time: Math.max(more.created_at ?? 0, began - (id % 50) * HOUR),
    ...more,
  })
  return [
    person(XIAOMAN, '小满', '会员，有督导和体重记录', '13800138000', {
      headimg: avatar('woman-light', 'mint'),
      coach_id: COACH,
      parent_user_id: COACH,
      pay_password: seededPayHash,
      province_id: 33,
      province: '浙江省',
      city: '杭州市',
      area: '西湖区',
    }),
    person(10087, '阿新', '刚注册，还没有任何数据', '13900139000', {
      headimg: avatar('boy-light', 'sky'),
      created_at: began,
    }),
    person(COACH, '林教练', '体脂督导', '13700137000', {
      headimg: avatar('woman-health-worker-light', 'lilac'),
      level_id: 2,
      is_coach: 1,
      created_at: began - 720 * DAY,
      is_app_log_off: 0,
      is_open_recommend_coach_list: 0,
      is_open_content_block: 0,
    }),
    person(CHEN, '陈营养师', '', '13700137001', {
      headimg: avatar('man-health-worker-light', 'sky'),
      level_id: 2,
      is_coach: 1,
      created_at: began - 300 * DAY,
    }),
    person(ZHOU, '周代理', '代理，正跟着减脂方案吃', '13600136000', {
      headimg: avatar('man-office-worker-light', 'sand'),
      level_id: 4,
      pay_password: seededPayHash,
      legal_name: { name: '周立国', idcard: '330106198203154210', area_id: 330106 },
      parent_user_id: OWNER,
      created_at: began - 400 * DAY,
    }),
    person(OWNER, '陈店长', '特约经销商，开了小店', '13500135000', {
      headimg: avatar('woman-cook-light', 'peach'),
      level_id: 5,
      pay_password: seededPayHash,
      has_shop: true,
      legal_name: { name: '陈晓芸', idcard: '330106198507221126', area_id: 330108 },
      created_at: began - 500 * DAY,
    }),
    person(WANG, '王姐', '便利店主，替邻居收自提的订单', '13400134000', {
      headimg: avatar('woman-curly-hair-light', 'sand'),
      point_id: 1,
      created_at: began - 200 * DAY,
    }),
    person(10040, '微信用户', '用微信登录的，还没有手机和密码', '', {
      password: '',
      is_need_perfect_info: 1,
      created_at: began,
    }),
    person(10051, '七天瘦十斤', '', '13100010051', { headimg: avatar('man-light', 'peach') }),
    person(10052, '月月代购', '', '13100010052', { headimg: avatar('woman-curly-hair-light', 'rose') }),
    person(10053, '夜宵搭子', '', '13100010053', { headimg: avatar('person-beard-light', 'sky') }),
    ...AUTHORS.map((author, place) =>
      person(author.id, author.name, '', `131000${author.id}`, {
        headimg: authorAvatar(author),
        coach_id: place < 8 ? COACH : CHEN,
        // Those who sell have brought them.
        parent_user_id: place % 3 ? ZHOU : OWNER,
        level_id: place % 4 ? 1 : 2,
        created_at: began - (author.days + 30) * DAY,
      }),
    ),
  ]
}

export const people = part('people', seed, 6)

/** From this level on people sell: what they buy lies with the house until it is sold. */
export const RESELLER = 3

/** Those who stand above somebody, the nearest first. Where they stand in a ring, it ends before it comes round. */
export function peopleAbove(all: Person[], person: Person) {
  const line = [person]
  const next = () => all.find(({ id }) => id === line.at(-1)!.parent_user_id)
  for (let one = next(); one && !line.includes(one); one = next()) line.push(one)
  return line.slice(1)
}

/** Whose time to come back is over is nobody any more. His id stays: what others have of him names it. */
export function endClosedAccounts(all: Person[]) {
  for (const person of all) {
    if (!person.closes_at || person.closes_at > Date.now()) continue
    const nothing = { phone: '', password: '', pay_password: '', province_id: 0, province: '', city: '', area: '' }
    delete person.legal_name
    delete person.order_name
    const left = { username: '已注销用户', role: '', headimg: avatar('bust-in-silhouette', 'mist') }
    Object.assign(person, nothing, left, { closes_at: undefined, is_phone_unproven: undefined })
  }
}

export const maskPhone = (phone: string) => phone.replace(/^(\d{3})\d*(\d{4})$/, '$1****$2')

/** What a person may see of himself. */
export const ownRecord = (
  {
    password,
    pay_password: _pay,
    legal_name: _legal,
    order_name: _order,
    closes_at: _end,
    level_before_orders: _before,
    is_phone_unproven: _unproven,
    has_shop,
    role: _role,
    ...person
  }: Person,
  all: Person[],
) => ({
  ...person,
  parent_user: { username: all.find(({ id }) => id === person.parent_user_id)?.username ?? '' },
  is_have_password: password ? 1 : 0,
  is_wechat: 0,
  is_evaluation: 1,
  distribution_level_id: person.level_id >= RESELLER ? 1 : 0,
  shop_status: has_shop ? 1 : 0,
  is_provider_admin: person.point_id ? 1 : 0,
})
