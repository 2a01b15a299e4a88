/*
 * Checks that coupons arriving in different records come out as one common face, with amounts in
 * fen. It covers the amounts, thresholds and scope of claimable coupons, then compares the nested
 * and the flat record of one held coupon, and ends with the reasons why a claim is refused.
 */
import { expect, test } from 'vitest'
import type { Coupon, CouponRule, MineCoupon, UserCoupon } from '@/api/coupons'
import { claimTrouble, couponFace, heldFace, mineFace, plainYuan, scopeText } from './coupons'

const coupon = (type: number, coupon_rule: CouponRule, more: Partial<Coupon> = {}) =>
  ({ id: 1, name: '券', type, coupon_rule, valid_time_type: 1, valid_day: 7, is_all_goods: 1, ...more }) as Coupon

// Both 8.5 discounts carry a condition of 9900, but where discount_is_all_allow is 0 it is ignored
// and the threshold is 0. The limit of 5000 fen reads as 50元.
test.each([
  [
    coupon(0, { coupon_price: 880, is_upper_limit_price: 1, discount_upper_limit_price: 5000 }),
    880,
    0,
    0,
    '全部商品可用 | 最高抵扣50元',
  ],
  [
    coupon(1, { reach_condition_price: 9900, reach_reduce_price: 1050 }, { is_all_goods: 0 }),
    1050,
    0,
    9900,
    '限指定商品可用',
  ],
  [coupon(2, { discount: 8.5, discount_condition_price: 9900, discount_is_all_allow: 0 }), 0, 8.5, 0, '全部商品可用'],
  [
    coupon(2, { discount: 8.5, discount_condition_price: 9900, discount_is_all_allow: 1 }),
    0,
    8.5,
    9900,
    '全部商品可用',
  ],
])('a coupon says what it takes off, from when on and of what', (record, fen, discount, threshold, scope) => {
  const face = couponFace(record)
  expect(face).toMatchObject({ fen, discount, threshold, validity: '领取后有效期 7 天' })
  expect(scopeText(face)).toBe(scope)
})

test('both records of a held coupon show the same', () => {
  const end_time = Date.parse('2026-12-31T00:00:00+08:00')
  const held = {
    id: 9,
    coupon: coupon(2, { discount: 8.5, discount_is_all_allow: 0 }),
    start_time: 1,
    end_time,
    valid_time_type: 0,
    is_use: 1,
    status: 1,
  }
  // Number 7 is beyond the table of order names and is dropped, which leaves 零售 and 自提.
  const scens = [1, 7, 6].map(scen_id => ({ scen_id }))
  // The flat record holds the discount times ten: 85 becomes 8.5.
  const flat = {
    id: 9,
    name: '券',
    type: 2,
    validity_period_type: 0,
    start_time: 1,
    end_time,
    is_shop_limit: 0,
    discount_coupon_discount: 85,
  }
  const one = heldFace({ ...held, scens } as UserCoupon)
  // The state is not part of the flat record and is passed beside it; 1 means used, matching
  // is_use above.
  const other = mineFace(flat as MineCoupon, 1)
  expect(one.orders).toBe('零售/自提')
  // Two differences are evened out before comparing: the flat record yields no order names, and
  // its validity text has no space before the date.
  expect({ ...one, orders: '', validity: one.validity.replace(' ', '') }).toEqual(other)
  expect(plainYuan(1050)).toBe('10.5')
})

// The overall stock is looked at first, so a coupon that has run out says so even when the own
// allowance is 0 too.
test.each([
  [{ surplus_coupon_num: 0, user_surplus_coupon_num: 0 }, '已抢完'],
  [{ surplus_coupon_num: 3, user_surplus_coupon_num: 0 }, '已达领取上限'],
  [{ surplus_coupon_num: 3, user_surplus_coupon_num: 1 }, ''],
])('%j: "%s"', (record, trouble) => expect(claimTrouble(record)).toBe(trouble))
