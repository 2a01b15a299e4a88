/*
 * Lets a person apply for a small shop, has the application decided at a desk, and shows the
 * keeper his visitors and what they bought. An application goes from WAITING to OPENED or
 * REJECTED, and a rejected one can be handed in again. Opening also sets has_shop on the person,
 * and that flag, not the application, admits him to the customer pages. Those pages join the
 * visits recorded in shopVisitors with the current orders of the same shop.
 */
import type { CustomerRecord, ShopApplication, ShopCustomer, ShopForm } from '../src/api/smallShops'
import { desk } from './desks'
import {
  body,
  mine,
  nextId,
  ok,
  okList,
  pagedRows,
  Refusal,
  state,
  subject,
  text,
  user,
  visitor,
  type Call,
} from './frame'
import { goodsCard, storedGoods } from './goods'
import { currentOrders, DONE, REVIEWED } from './orders'
import { OWNER, people } from './people'
import { shopVisitors } from './shopVisits'
import { paperAddress, paperPath, uploadedAddress } from './uploads'
import { part } from './world'

// A shop of one's own inside the shop.

const WAITING = 0
const OPENED = 1
const REJECTED = 2

type Pictures = 'photo_front' | 'photo_back' | 'shop_logo'

/**
 * The pictures are kept as stored paths and turned into addresses when shown. There is no
 * shop_code here, because it is the person's invite_code, revealed once the shop is open.
 */
interface Application extends Omit<ShopApplication, Pictures | 'status' | 'shop_code'>, Record<Pictures, string> {
  id: number
  user_id: number
  status: number
}

const applications = part('shopApplications', (): Application[] => [
  {
    id: 1,
    user_id: OWNER,
    shop_name: '晓芸的健康小铺',
    username: '陈晓芸',
    idcard: '330106198507221126',
    photo_front: '',
    photo_back: '',
    shop_logo: '',
    shop_desc: '减脂路上用得着的东西，我自己都吃过用过。',
    status: OPENED,
    reason: '',
  },
])

export const smallShops = subject()

smallShops.get('/api/is/shop/master', c => c.json(ok({ is_shop_master: user(c).has_shop ? 1 : 0 })))

/**
 * One application per person is enough to look for, since applying again changes the existing one.
 */
const applicationOf = (c: Call) => mine(c, state(c, applications))[0]

smallShops.get('/api/shop/user/store/verify', c => {
  const { invite_code } = user(c)
  const found = applicationOf(c)
  if (!found) return c.json(ok(null))
  // Takes the two ids out of the answer, and the photo paths too, which go back in as addresses
  // made for this call.
  const { id: _id, user_id: _user, photo_front, photo_back, ...application } = found
  return c.json(
    ok<ShopApplication>({
      ...application,
      photo_front: paperAddress(c, photo_front),
      photo_back: paperAddress(c, photo_back),
      shop_code: found.status === OPENED ? invite_code : '',
    }),
  )
})

smallShops.post('/api/shop/user/apply/store', async c => {
  const person = user(c)
  const form = await body<ShopForm>(c)
  const known = applicationOf(c)
  if (!person.phone) throw new Refusal('您还未绑定手机号')
  // A waiting or opened application blocks another; only a rejected one may be replaced.
  if (known && known.status !== REJECTED) throw new Refusal('您的小店申请已经提交')
  const field = (name: keyof ShopForm, longest: number, missing: string) => {
    // Trimming comes before the check, so a field of mere spaces counts as missing.
    const value = text(form[name], longest).trim()
    if (!value) throw new Refusal(missing)
    return value
  }
  const typed = {
    shop_name: field('shop_name', 50, '请输入小店名称'),
    username: field('username', 50, '请输入申请人真实姓名'),
    idcard: field('idcard', 18, '请输入申请人身份证号码'),
    shop_desc: field('shop_desc', 200, '请输入小店介绍'),
  }
  /** A new upload, or what an earlier application had. */
  const picture = (kind: Pictures) =>
    uploadedAddress(c, form[kind], kind) ?? (form[kind] === '' ? '' : paperPath(known?.[kind] ?? ''))
  // A new upload wins. An empty string means no picture, which the checks below refuse for the two
  // photos but not for the logo. A field left out falls back on the earlier application, so
  // somebody rejected need not upload everything again.
  const pictures = {
    photo_front: picture('photo_front'),
    photo_back: picture('photo_back'),
    shop_logo: picture('shop_logo'),
  }
  if (!pictures.photo_front) throw new Refusal('请上传身份证正面照')
  if (!pictures.photo_back) throw new Refusal('请上传身份证反面照')
  const all = state(c, applications)
  const application = { ...typed, ...pictures, user_id: person.id, status: WAITING, reason: '' }
  // Keeps the id and overwrites the rest, so the status returns to WAITING and the old reason
  // disappears.
  if (known) Object.assign(known, application)
  else all.push({ id: nextId(all), ...application })
  return c.json(ok())
})

desk('shops', {
  title: '小店审核',
  // Lists the visitor's own waiting applications, so a decided one drops out until it is handed in
  // again.
  jobs: c =>
    state(c, applications)
      .filter(({ user_id, status }) => user_id === visitor(c)?.id && status === WAITING)
      .map(({ id, shop_name, username }) => ({
        id,
        name: shop_name,
        state: username,
        actions: [
          ['开通', 'open'],
          ['驳回', 'reject'],
        ],
      })),
  act(c, id, action) {
    const application = state(c, applications).find(one => one.id === id)
    // Covers an unknown id as well, where application is undefined, and keeps a second decision
    // from overturning the first.
    if (application?.status !== WAITING) throw new Refusal('这个申请已经处理')
    if (action === 'open') {
      application.status = OPENED
      // Without this the application would read as opened while keeper still refused its owner.
      // The person is taken to exist.
      state(c, people).find(person => person.id === application.user_id)!.has_shop = true
    } else Object.assign(application, { status: REJECTED, reason: '身份证照片看不清，请重新拍摄' })
  },
})

// Who comes and buys

function keeper(c: Call) {
  const person = user(c)
  if (!person.has_shop) throw new Refusal('您还没有开通小店')
  return person
}

/** What somebody has bought in one's shop and kept. */
const boughtBy = (c: Call, shop_user_id: number, user_id: number) =>
  currentOrders(c).filter(
    order =>
      order.shop_user_id === shop_user_id && order.user_id === user_id && [DONE, REVIEWED].includes(order.status),
  )

smallShops.get('/api/shop/user/manage/index', c => {
  const { id } = keeper(c)
  // Without a search text this is an empty string, which every name includes, so all visitors are
  // listed.
  const wanted = (c.req.query('username') ?? '').trim()
  const visitors = state(c, shopVisitors).filter(({ shop_user_id }) => shop_user_id === id)
  const found = visitors
    .flatMap(visits => {
      const person = state(c, people).find(one => one.id === visits.user_id)
      return person?.username.includes(wanted) ? [{ visits, person }] : []
    })
    .sort((one, other) => other.visits.last - one.visits.last)
  const list = pagedRows(c, found, ({ visits, person }): ShopCustomer => {
    const { user_id, created_at, total } = visits
    const { headimg, username } = person
    return { user_id, headimg, username, is_success_order: boughtBy(c, id, user_id).length, created_at, total }
  })
  // The count is taken before the search: with six visitors and one match the list has one row and
  // visit_user_num stays 6.
  return c.json({ ...okList(list), data: { visit_user_num: visitors.length } })
})

/**
 * Both customer pages start here. The keeper is checked first, then the visit, so he can't look up
 * somebody who has never been to his shop. An id that isn't a number becomes NaN, equals no
 * user_id and ends in the same refusal.
 */
function customer(c: Call) {
  const { id } = keeper(c)
  const user_id = Number(c.req.param('id'))
  const visits = state(c, shopVisitors).find(one => one.shop_user_id === id && one.user_id === user_id)
  if (!visits) throw new Refusal('没有找到这位客户')
  return { visits, person: state(c, people).find(one => one.id === user_id)!, orders: boughtBy(c, id, user_id) }
}

smallShops.get('/api/shop/user/manage/info/:id', c => {
  const { visits, person, orders } = customer(c)
  return c.json(
    ok<CustomerRecord>({
      username: person.username,
      headimg: person.headimg,
      created_at: visits.created_at,
      total: visits.total,
      total_success_order_num: orders.length,
      total_success_order_amount: orders.reduce(
        (sum, { actual_price, refunded = 0 }) => sum + actual_price - refunded,
        0,
      ),
    }),
  )
})

smallShops.get('/api/shop/user/order/goods/:id', c => {
  // The set makes goods bought twice appear once, and the list follows the order of storedGoods,
  // not that of the purchases. Goods no longer stored there are left out.
  const bought = new Set(customer(c).orders.flatMap(({ goods }) => goods.map(({ goods_id }) => goods_id)))
  const list = state(c, storedGoods).filter(({ id }) => bought.has(id))
  return c.json(okList(pagedRows(c, list, goodsCard)))
})
