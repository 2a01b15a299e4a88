import { expect, test } from 'vitest'
import { identityTrouble, nextStep, orderRequest, packLacks, type PayState } from './orderConfirm'

const state = (more: Partial<PayState> = {}): PayState => ({
  record: { goods_id: 1, num: 1 },
  priced: { is_verify_address: '', is_bind_phone: 1, is_first_order: 0, is_parent: 0 },
  address: { id: 7 },
  supervisor: '',
  isWithoutSupervisor: false,
  ...more,
})
const first = { is_verify_address: '', is_bind_phone: 0, is_first_order: 1, is_parent: 0 }
const pack = (...numbers: number[]) => ({
  is_first_order_discount_goods: true,
  goods_models: numbers.map((num, id) => ({ id, name: '', num, max_num: 3 })),
})

test.each<[string, Partial<PayState>, string]>([
  ['a pack that lacks a piece', { record: pack(1, 1), address: undefined }, 'wait'],
  ['no address', { address: undefined, priced: { ...first, is_verify_address: '太短' } }, 'tell'],
  ['a refused address', { priced: { ...first, is_verify_address: '太短' } }, 'correctAddress'],
  ['no phone', { priced: first, supervisor: '12' }, 'askForPhone'],
  ['a first order', { priced: first, bindsPhone: false }, 'askForSupervisor'],
  ['a wrong supervisor', { priced: first, bindsPhone: false, supervisor: '12700137000' }, 'tell'],
  ['a supervisor', { priced: first, bindsPhone: true, supervisor: '13700137000' }, 'create'],
  ['nobody wanted', { priced: first, bindsPhone: true, isWithoutSupervisor: true }, 'create'],
  ['somebody already', { priced: { ...first, is_parent: 1 }, bindsPhone: true }, 'create'],
  ['a later order', {}, 'create'],
  ['nothing to deliver', { priced: { ...first, is_parent: 1, sence: 9 }, address: undefined }, 'create'],
])('before an order is created: %s', (_, more, kind) => {
  expect(nextStep(state(more)).kind).toBe(kind)
})

test('a link can put nothing in the place of the chosen address and coupon', () => {
  const record = { goods_id: 1, user_address_id: 99, coupon_id: 5, provider: 'x' } as PayState['record']
  const request = orderRequest(state({ record }), { coupon_id: 0, provider: [] })
  expect(request).toMatchObject({ user_address_id: 7, coupon_id: undefined, provider: [] })
})

test('packs and identity cards', () => {
  expect([pack(2, 1), pack(1, 1), {}].map(packLacks)).toEqual([0, 1, 0])
  const [photo_front, photo_back] = [1, 2].map(upload_id => ({ url: 'a', upload_id }))
  const whole = { name: '林', idcard: '33010619950412002x', photo_front, photo_back }
  expect(identityTrouble(whole)).toBe('')
  expect(identityTrouble({ ...whole, idcard: '33010619951312002x' })).toBe('身份证无效')
  expect(identityTrouble({ ...whole, photo_back: undefined })).toBe('请上传身份证反面照')
})
