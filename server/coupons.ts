/*
 * Keeps the shop's coupons and the copies people hold, and works out what a held copy takes off an
 * order. A `StoredCoupon` is the offer with its stock and rules; a `HeldCoupon` points to it by
 * `coupon_id` and carries its own dates and use mark. Claiming runs from the route through
 * `takeCoupon`, which checks stock and personal limit, to `giveCoupon`, which adds the copy.
 * Pricing runs from `usableCoupons` through `reductionBy` for each copy that can be used now.
 * Prices are in hundredths of a yuan, as the coupon named 10.5元 with its 1050 shows.
 */
import type { Coupon, CouponGoods, CouponRule, MineCoupon, UserCoupon } from '../src/api/coupons'
import {
  body,
  DAY,
  mine,
  nextId,
  ok,
  okList,
  own,
  paged,
  Refusal,
  state,
  subject,
  user,
  visitor,
  type Call,
} from './frame'
import { SHELVES } from './content/goodsTable'
import { storedGoods } from './goods'
import { COACH, OWNER, XIAOMAN, ZHOU } from './people'
import { part } from './world'

/**
 * The shop's side of a coupon. What one person may still claim is left out of the type, since it
 * depends on who asks and is worked out in `claimable`.
 */
interface StoredCoupon extends Omit<Coupon, 'user_surplus_coupon_num'> {
  /** How many one person may hold in all. */
  most: number
  /** Empty: it is good for everything. */
  goods: number[]
  /** What it costs in points; without a price it is claimed for nothing. */
  unit_integral?: number
  /** Nobody can claim it: it is given for something. */
  isReward?: boolean
}

/** A coupon in somebody's hands. */
export interface HeldCoupon {
  /**
   * Counted over all holders, not per person; `reductionBy` finds a copy by this id alone.
   */
  id: number
  user_id: number
  coupon_id: number
  start_time: number
  /**
   * Fixed when the coupon is handed out, so a later change to the offer's dates doesn't reach
   * copies already held.
   */
  end_time: number
  is_use: number
}

/**
 * The three kinds of coupon. The numbers are stored as `type` and serve as keys of the tables in
 * `reductionBy`, so a new kind needs an entry in both tables there.
 */
const AMOUNT = 0
const FROM_A_SUM_ON = 1
const DISCOUNT = 2

/** What the shop sells itself. */
const OWN_GOODS = SHELVES.flatMap(({ goods }) => goods.filter(({ type = 2 }) => type === 2).map(({ id }) => id))

/** For ten invited people. */
const HOLIDAY_COUPON = 10

export const storedCoupons = part(
  'coupons',
  (began): StoredCoupon[] => {
    // Fills in the usual values. `more` is spread last and so overrides any of them, while `goods`
    // is taken out first because `is_all_goods` is derived from it: no goods listed means good for
    // everything.
    const coupon = (
      id: number,
      name: string,
      type: number,
      coupon_rule: CouponRule,
      { goods = [], ...more }: Partial<StoredCoupon> = {},
    ): StoredCoupon => ({
      id,
      name,
      type,
      coupon_rule,
      valid_time_type: 0,
      end_time: began + 30 * DAY,
      is_all_goods: goods.length ? 0 : 1,
      goods,
      surplus_coupon_num: 200,
      most: 1,
      receive_start_time: began - 10 * DAY,
      receive_end_time: began + 20 * DAY,
      text: `<p>${name}，每人限领一张，一笔订单只能用一张。</p><p>取消订单后，券会退回到“我的优惠券”。</p>`,
      ...more,
    })
    // Chosen to show different cases: number 5 has no stock left, number 6 opens two days after
    // `began`, 7 to 9 cost points, and the last is a reward. With `valid_time_type: 1` a copy runs
    // `valid_day` days from the moment it is given.
    return [
      coupon(
        1,
        '冬日暖锅满减券',
        FROM_A_SUM_ON,
        { reach_condition_price: 19_900, reach_reduce_price: 3000 },
        { goods: [19, 21, 23, 25, 26, 40] },
      ),
      coupon(2, '会员日见面礼', AMOUNT, { coupon_price: 880 }, { valid_time_type: 1, valid_day: 7 }),
      coupon(
        3,
        '轻食代餐折扣券',
        DISCOUNT,
        {
          discount: 8.5,
          discount_is_all_allow: 1,
          discount_condition_price: 9900,
          is_upper_limit_price: 1,
          discount_upper_limit_price: 5000,
        },
        { goods: [14, 19, 20, 60] },
      ),
      coupon(
        4,
        '早餐全麦面包券',
        FROM_A_SUM_ON,
        { reach_condition_price: 3900, reach_reduce_price: 500 },
        { valid_time_type: 1, valid_day: 15, goods: [2, 13] },
      ),
      coupon(
        5,
        '年末囤货大额券',
        FROM_A_SUM_ON,
        { reach_condition_price: 69_900, reach_reduce_price: 12_000 },
        { surplus_coupon_num: 0 },
      ),
      coupon(
        6,
        '体脂秤专享券',
        FROM_A_SUM_ON,
        { reach_condition_price: 19_900, reach_reduce_price: 4000 },
        { goods: [1], receive_start_time: began + 2 * DAY },
      ),
      coupon(
        7,
        '商城满199减30券',
        FROM_A_SUM_ON,
        { reach_condition_price: 19_900, reach_reduce_price: 3000 },
        { unit_integral: 300, most: 2, valid_time_type: 1, valid_day: 30 },
      ),
      coupon(
        8,
        '运动装备8.5折券',
        DISCOUNT,
        { discount: 8.5, discount_is_all_allow: 0, is_upper_limit_price: 1, discount_upper_limit_price: 5000 },
        { unit_integral: 460, goods: [7, 12, 49, 50, 51, 52, 56] },
      ),
      coupon(9, '10.5元无门槛券', AMOUNT, { coupon_price: 1050 }, { unit_integral: 880, surplus_coupon_num: 0 }),
      coupon(
        HOLIDAY_COUPON,
        '国庆50元代金券',
        AMOUNT,
        { coupon_price: 5000 },
        { isReward: true, goods: OWN_GOODS, valid_time_type: 1, valid_day: 30 },
      ),
    ]
  },
  3,
)

/**
 * `from` and `until` are days counted from `began`: the third entry, from -40 to -10, has thus
 * expired at the start. Entries without a `user_id` go to XIAOMAN, which works because `held` is
 * spread after that default.
 */
export const heldCoupons = part('heldCoupons', (began): HeldCoupon[] =>
  [
    { coupon_id: 4, is_use: 0, from: -2, until: 13 },
    { coupon_id: 2, is_use: 1, from: -5, until: 2 },
    { coupon_id: 1, is_use: 0, from: -40, until: -10 },
    ...[COACH, ZHOU, OWNER].flatMap(user_id => [
      { user_id, coupon_id: 2, is_use: 0, from: -1, until: 6 },
      { user_id, coupon_id: 1, is_use: 0, from: -1, until: 29 },
    ]),
  ].map(({ from, until, ...held }, place) => ({
    id: place + 1,
    user_id: XIAOMAN,
    start_time: began + from * DAY,
    end_time: began + until * DAY,
    ...held,
  })),
)

/**
 * States worked out from a held coupon when asked for, not stored, so nothing has to run when one
 * expires. `sorted` counts them in this order.
 */
const UNUSED = 0
const USED = 1
const EXPIRED = 2

/**
 * Use is checked first, so a used coupon stays used after its end. One whose `start_time` is still
 * to come counts as unused too; `usableCoupons` leaves it out by a check of its own.
 */
const stateOf = ({ is_use, end_time }: HeldCoupon) => (is_use ? USED : end_time < Date.now() ? EXPIRED : UNUSED)

/**
 * Gives the stored record itself, which `takeCoupon` needs in order to lower the stock. Ids that
 * aren't numbers arrive as NaN and are refused like unknown ones.
 */
export const findCoupon = (c: Call, id: number) => {
  const coupon = state(c, storedCoupons).find(one => one.id === id)
  if (!coupon) throw new Refusal('优惠券不存在')
  return coupon
}

/** As the person who asks can claim it. */
export function claimable(
  c: Call,
  { most, goods: _goods, unit_integral: _points, isReward: _given, ...coupon }: StoredCoupon,
): Coupon {
  // Nobody signed in is allowed: no held coupon matches then, and the full personal limit is
  // shown.
  const person = visitor(c)
  // Used and expired copies count as well, so `most` is a limit for good, not for what is in hand
  // now. With `most` 2 and one copy already used, one is left.
  const held = state(c, heldCoupons).filter(one => one.user_id === person?.id && one.coupon_id === coupon.id)
  const now = Date.now()
  // Both ends belong to the window. `is_receive` tells of the time alone; stock and personal limit
  // are separate fields.
  const isOpen = now >= coupon.receive_start_time! && now <= coupon.receive_end_time!
  return {
    ...coupon,
    is_receive: isOpen ? 1 : 0,
    user_surplus_coupon_num: Math.max(0, most - held.length),
  }
}

/**
 * `status` is 2 for an expired coupon and 1 for both unused and used ones; `is_use` tells those
 * two apart.
 */
function userCoupon(c: Call, held: HeldCoupon): UserCoupon {
  const coupon = claimable(c, findCoupon(c, held.coupon_id))
  return {
    id: held.id,
    coupon,
    start_time: held.start_time,
    end_time: held.end_time,
    valid_time_type: 0,
    is_use: held.is_use,
    status: stateOf(held) === EXPIRED ? 2 : 1,
    scens: [{ scen_id: 1 }, { scen_id: 2 }],
  }
}

/** What a held coupon takes off some goods, and what the goods cost that it is good for. */
export function reductionBy(c: Call, held_id: number, lines: { goods: { id: number }; price: number; num: number }[]) {
  // The id must belong to a held coupon. Owner, dates and use are not looked at here, so the
  // caller has to choose coupons that may be used.
  const held = state(c, heldCoupons).find(({ id }) => id === held_id)!
  const { type, goods, coupon_rule: rule } = findCoupon(c, held.coupon_id)
  // The lines the coupon is good for count alone, towards the threshold as well as the reduction.
  const eligible = lines
    .filter(line => !goods.length || goods.includes(line.goods.id))
    .reduce((sum, { price, num }) => sum + price * num, 0)
  // For a discount, the minimum sum applies when `discount_is_all_allow` is set; otherwise it
  // starts from nothing.
  const threshold = {
    [AMOUNT]: 0,
    [FROM_A_SUM_ON]: rule.reach_condition_price ?? 0,
    [DISCOUNT]: rule.discount_is_all_allow ? (rule.discount_condition_price ?? 0) : 0,
  }[type]!
  // The sum is tested for zero too, so a coupon without threshold takes nothing off goods it isn't
  // good for.
  if (!eligible || eligible < threshold) return { eligible, reduce_price: 0 }
  // No upper limit, or one of 0, becomes Infinity, and `Math.min` then leaves the discount as it
  // is.
  const most = (rule.is_upper_limit_price && rule.discount_upper_limit_price) || Infinity
  // `discount` is the tenths still to be paid. At 8.5, goods for 20000 give 20000 × 1.5 / 10 =
  // 3000 off; goods for 40000 would give 6000, which a limit of 5000 cuts. A missing discount
  // counts as 10 and takes off nothing.
  const reduction = {
    [AMOUNT]: rule.coupon_price ?? 0,
    [FROM_A_SUM_ON]: rule.reach_reduce_price ?? 0,
    [DISCOUNT]: Math.min(most, Math.round((eligible * (10 - (rule.discount ?? 10))) / 10)),
  }[type]!
  // A coupon can't take off more than its goods cost: 880 off goods for 500 gives 500.
  return { eligible, reduce_price: Math.min(eligible, reduction) }
}

/** Those of a person's coupons that take something off his order, the best one first. */
export const usableCoupons = (c: Call, lines: Parameters<typeof reductionBy>[2]) =>
  mine(c, state(c, heldCoupons))
    .filter(held => stateOf(held) === UNUSED && held.start_time <= Date.now())
    .map(held => ({ ...userCoupon(c, held), reduce_price: reductionBy(c, held.id, lines).reduce_price }))
    .filter(({ reduce_price }) => reduce_price > 0)
    .sort((one, other) => other.reduce_price - one.reduce_price || one.end_time - other.end_time)

/** The same in one record. */
function mineCoupon(c: Call, { id, coupon_id, start_time, end_time }: HeldCoupon): MineCoupon {
  // Here the discount is in hundredths, 8.5 becoming 85, and rounding removes any remainder from
  // the multiplication. Fields of the other kinds stay undefined or 0.
  const { name, type, coupon_rule: rule, goods } = findCoupon(c, coupon_id)
  return {
    id,
    name,
    type,
    validity_period_type: 0,
    start_time,
    end_time,
    is_shop_limit: goods.length ? 1 : 0,
    no_threshold_coupon_amount: rule.coupon_price,
    threshold_coupon_amount: rule.reach_condition_price,
    threshold_coupon_preferential_amount: rule.reach_reduce_price,
    discount_coupon_discount: Math.round((rule.discount ?? 0) * 10),
    discount_coupon_threshold_amount: rule.discount_is_all_allow ? rule.discount_condition_price : 0,
    is_discount_coupon_max_amount: rule.is_upper_limit_price,
    discount_coupon_max_amount: rule.discount_upper_limit_price,
  }
}

/** The held coupons of a state, and how many there are of each. */
function sorted(c: Call, wanted: number) {
  const held = mine(c, state(c, heldCoupons))
  // The counts cover all of the caller's coupons, whatever state is wanted, and callers unpack
  // them by position: unused, used, expired.
  const counts = [UNUSED, USED, EXPIRED].map(kind => held.filter(one => stateOf(one) === kind).length)
  // `filter` makes a new array, so reversing it leaves the stored order alone. Copies are added at
  // the end, so the latest come first.
  return { held: held.filter(one => stateOf(one) === wanted).reverse(), counts }
}

/** Puts a coupon into somebody's hands; gives its name. */
export function giveCoupon(c: Call, user_id: number, coupon_id: number) {
  // Checks neither stock nor personal limit and lowers no stock; that is the work of `takeCoupon`.
  // Rewards are given through here directly.
  const { name, valid_time_type, valid_day = 0, end_time: last = 0 } = findCoupon(c, coupon_id)
  const all = state(c, heldCoupons)
  const now = Date.now()
  // Seven valid days end 7 × DAY from now; the other kind ends with the offer, however late it is
  // claimed.
  const end_time = valid_time_type === 1 ? now + valid_day * DAY : last
  all.push({ id: nextId(all), user_id, coupon_id, start_time: now, end_time, is_use: 0 })
  return name
}

export function giveHolidayCoupon(c: Call, user_id: number) {
  // A used or expired copy counts as having had it, so nobody gets a second one this way.
  const has = state(c, heldCoupons).some(held => held.user_id === user_id && held.coupon_id === HOLIDAY_COUPON)
  if (!has) giveCoupon(c, user_id, HOLIDAY_COUPON)
}

/** One of those that are left goes to the person who asks, if he may have it; `pay` refuses where he can't. */
export function takeCoupon(c: Call, stored: StoredCoupon, pay = () => {}) {
  // Refusals come first, then payment, then the changes. If `pay` throws, stock and held coupons
  // are as before, and nobody pays for a coupon that has run out.
  const { surplus_coupon_num, user_surplus_coupon_num } = claimable(c, stored)
  if (!surplus_coupon_num) throw new Refusal('优惠券已抢完')
  if (!user_surplus_coupon_num) throw new Refusal('已达领取上限')
  pay()
  // Lowers the stored record; the object from `claimable` is a copy, and counting down there would
  // be lost.
  stored.surplus_coupon_num!--
  giveCoupon(c, user(c).id, stored.id)
}

/** What a coupon is good for, as its page lists it. */
export const couponGoods = (c: Call, { goods }: Pick<StoredCoupon, 'goods'>): CouponGoods[] =>
  state(c, storedGoods)
    .filter(({ id }) => !goods.length || goods.includes(id))
    .map(({ id, name, main_image, goods_sale_num = 0, cost_price = 0, market_price, tag_name = [] }) => ({
      goods_id: id,
      shop_goods: {
        cover: main_image!,
        name,
        sale_num: goods_sale_num,
        cost_price,
        market_price,
        tagname: tag_name.map(tag => tag.tag_name.tag_name),
      },
    }))

export const coupons = subject()

// Coupons for points and rewards are left out. Those sold out or not yet open stay in, marked by
// their stock and `is_receive`.
coupons.get('/api/coupons', c =>
  c.json(
    okList(
      paged(
        c,
        state(c, storedCoupons)
          .filter(({ unit_integral, isReward }) => !unit_integral && !isReward)
          .map(one => claimable(c, one)),
      ),
    ),
  ),
)

coupons.get('/api/coupon/desc', c =>
  c.json(
    ok(
      '<h3>怎么用</h3><p>确认订单时会自动选出最划算的一张，也可以自己换。</p><h3>什么时候不能用</h3><p>没有达到使用门槛、不在适用商品里，或者已经过了有效期。</p><h3>退款后</h3><p>整笔订单取消，或者商品全部退回后，券会还给您；只退一部分，不退券。</p>',
    ),
  ),
)

coupons.get('/api/coupon/mine/get/list', c => {
  // A missing status means unused.
  const status = Number(c.req.query('status')) || UNUSED
  const { held, counts } = sorted(c, status)
  const [no_use, used, expired] = counts
  const list = held.map(one => ({ status, coupon: mineCoupon(c, one) }))
  // `data` holds the counts of all states, while the list is one page of the wanted state.
  return c.json({ ...okList(paged(c, list)), data: { no_use, used, expired } })
})

// Has to stay below `/api/coupon/desc`: routes are tried in the order they are added, and `desc`
// would otherwise be taken for an id and refused.
coupons.get('/api/coupon/:id', c => c.json(ok(claimable(c, findCoupon(c, Number(c.req.param('id')))))))

coupons.post('/api/coupons', async c => {
  const stored = findCoupon(c, Number((await body<{ coupon_id: number }>(c)).coupon_id))
  // `takeCoupon` knows nothing of points, rewards or the claiming window, so these are refused
  // before it is called.
  if (stored.unit_integral) throw new Refusal('这张券需要用积分兑换')
  if (stored.isReward || !claimable(c, stored).is_receive) throw new Refusal('不在活动领取时间内')
  takeCoupon(c, stored)
  return c.json(ok())
})

coupons.get('/api/user/coupons', c => {
  const { is_use, is_useless } = c.req.query()
  // `is_useless` wins over `is_use`; without either, the unused ones are listed.
  const { held, counts } = sorted(c, is_useless ? EXPIRED : is_use === '1' ? USED : UNUSED)
  const [no_use_num, use_num, useless_num] = counts
  const list = held.map(one => userCoupon(c, one))
  return c.json({ ...okList(paged(c, list)), data: { no_use_num, use_num, useless_num } })
})

coupons.get('/api/user/coupons/goods/:id', c => {
  // A held coupon is picked here, not an offer, so its goods are found by way of `coupon_id`.
  const held = own(c, state(c, heldCoupons))
  const list = couponGoods(c, findCoupon(c, held.coupon_id))
  return c.json({ ...okList(paged(c, list)), data: { user_coupon: userCoupon(c, held) } })
})
