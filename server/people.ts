import { createHash, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { avatar } from './pictureAddress'
import { part } from './world'

export interface Person {
  id: number
  username: string
  headimg: string
  phone: string
  /** Salted and hashed slowly; empty for somebody who only logs in by code. */
  password: string
  /** Kept in the same way. */
  pay_password?: string
  /** 1 until somebody who came through the messaging platform has completed his account. */
  is_need_perfect_info?: number
  /** 1 to 5. */
  level_id: number
  /** Who invited him; 0 nobody. */
  parent_user_id: number
  coach_id: number
  invite_code: string
  /** Points, in hundredths. */
  integral: number
  created_at: number
  /** What he is, for whoever chooses somebody in the simulator. */
  role: string
}

/** Takes the digest that the app sends. */
export function hashPassword(digest: string, salt = randomBytes(16).toString('hex')) {
  return `${salt}:${scryptSync(digest, salt, 32).toString('hex')}`
}

export function isPassword(digest: string, stored: string) {
  const [salt, hash] = stored.split(':')
  if (!salt || !hash) return false
  return timingSafeEqual(Buffer.from(hash, 'hex'), scryptSync(digest, salt, 32))
}

export const md5 = (value: string) => createHash('md5').update(value).digest('hex')

/** The password of all seeded people; hashed once, since that is slow on purpose. */
const SEEDED_PASSWORD = 'molvi123'
let seededHash = ''

const DAY = 86_400_000

function seed(began: number): Person[] {
  seededHash ||= hashPassword(md5(SEEDED_PASSWORD))
  const person = (id: number, username: string, role: string, phone: string, more: Partial<Person> = {}): Person => ({
    id,
    username,
    role,
    phone,
    headimg: avatar('bust-in-silhouette', 'mist'),
    password: seededHash,
    level_id: 1,
    parent_user_id: 0,
    coach_id: 0,
    invite_code: `M${id}`,
    integral: 0,
    created_at: began - 36 * DAY,
    ...more,
  })
  return [
    person(10086, '小满', '会员，有督导和体重记录', '13800138000', {
      headimg: avatar('woman-light', 'mint'),
      coach_id: 10010,
      parent_user_id: 10010,
      integral: 126_000,
    }),
    person(10087, '阿新', '刚注册，还没有任何数据', '13900139000', {
      headimg: avatar('boy-light', 'sky'),
      created_at: began,
    }),
    person(10010, '林教练', '体脂督导', '13700137000', {
      headimg: avatar('woman-health-worker-light', 'lilac'),
      level_id: 2,
      created_at: began - 720 * DAY,
    }),
    person(10020, '周代理', '代理，经营自己的客户', '13600136000', {
      headimg: avatar('man-office-worker-light', 'sand'),
      level_id: 4,
      created_at: began - 400 * DAY,
    }),
    person(10030, '陈店长', '特约经销商，开了小店', '13500135000', {
      headimg: avatar('woman-cook-light', 'peach'),
      level_id: 5,
      created_at: began - 500 * DAY,
    }),
    person(10040, '微信用户', '用微信登录的，还没有手机和密码', '', {
      password: '',
      is_need_perfect_info: 1,
      created_at: began,
    }),
  ]
}

export const people = part('people', seed)

export const maskPhone = (phone: string) => phone.replace(/^(\d{3})\d*(\d{4})$/, '$1****$2')

/** What a person may see of himself. */
export const ownRecord = ({ password, pay_password: _pay_password, role: _role, ...person }: Person) => ({
  ...person,
  is_have_password: password ? 1 : 0,
  is_wechat: 0,
  is_evaluation: 1,
  badge: [] as { style: string }[],
  unread_num: 0,
  distribution_level_id: person.level_id >= 4 ? 1 : 0,
  shop_status: person.level_id === 5 ? 1 : 0,
  is_provider_admin: 0,
})
