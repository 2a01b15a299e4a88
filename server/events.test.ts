/*
 * Registers friends under one inviter until ten have come, then checks that reading the holiday
 * adds one coupon at the head of his list.
 */
import { expect, test } from 'vitest'
import { md5, ZHOU } from './people'
import { phoneOf } from './testing'

test('the tenth person whom somebody has brought brings him the holiday’s coupon, once', async () => {
  const zhou = await phoneOf().as(ZHOU)
  const names = async () => {
    const { activit_user } = (await zhou.get('/api/guoqing/activitys')).body.data
    const { list } = (await zhou.get('/api/user/coupons')).body
    return [activit_user.drink_complete_num, list.data.map((one: { coupon: { name: string } }) => one.coupon.name)]
  }
  const [invited, before] = await names()
  for (let place = invited; place < 10; place++) {
    const friend = await phoneOf(zhou.server).start()
    const phone = `1310000222${place}`
    await friend.post('/api/register/sms', { phone })
    const form = { phone, username: `好友${place}`, password: md5('abc123'), share_from: String(ZHOU) }
    await friend.post('/api/register/phones', { ...form, verification_code: await friend.lastCode() })
  }
  // Reading the activity is what hands out the coupon, so this read already triggers it and the
  // next would show a second one.
  await names()
  expect(await names()).toEqual([10, ['国庆50元代金券', ...before]])
})
