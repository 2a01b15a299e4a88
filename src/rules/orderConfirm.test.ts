/*
 * Checks what stands between a buyer and his order, and what is then sent. One table goes through
 * the steps before an order is created, the other compares whole requests for usual orders, group
 * bookings and exchange codes. Both start from small shared records, of which a row replaces only
 * what matters to it. Packs and identity cards follow at the end.
 */
import { expect, test } from 'vitest'
import type { OrderRequest } from '@/api/orders'
import {
  exchangeRequest,
  groupRequest,
  identityTrouble,
  nextStep,
  orderRequest,
  packLacks,
  type PayState,
} from './orderConfirm'

/**
 * By itself this state is ready to be created: a later order with a phone and an address. What a
 * row gives replaces record or priced as a whole, without merging their fields.
 */
const state = (more: Partial<PayState> = {}): PayState => ({
  record: { goods_id: 1, num: 1 },
  priced: { is_verify_address: '', is_bind_phone: 1, is_first_order: 0, is_parent: 0 },
  address: { id: 7 },
  supervisor: '',
  isWithoutSupervisor: false,
  ...more,
})
/**
 * A first order of somebody who has neither a phone nor a supervisor yet, so each of the later
 * questions still comes up.
 */
const first = { is_verify_address: '', is_bind_phone: 0, is_first_order: 1, is_parent: 0 }
/**
 * Each number is how many pieces of one model are chosen.
 */
const pack = (...numbers: number[]) => ({
  is_first_order_discount_goods: true,
  goods_models: numbers.map((num, id) => ({ id, name: '', num, max_num: 3 })),
})

// Several rows have more than one trouble, and so fix the order of the steps: the pack comes
// before the address, a missing address before a refused one, the phone before the supervisor.
// bindsPhone left out means that the question is still open, while false is an answer and lets the
// next step come.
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
  // Only the kind is compared, not the words that go with it.
  expect(nextStep(state(more)).kind).toBe(kind)
})

const provider = [{ provider_template_id: 2, desc: '' }]
const exchange = { account_manager: '周', account_username: '林', account_crm_phone: '1' }
/**
 * Carries an address and a coupon of its own, which must not reach the request: 7 is sent instead
 * of 99, and no coupon.
 */
const link = { goods_id: 1, user_address_id: 99, coupon_id: 5, provider: 'x' } as PayState['record']
const group = { group_booking_id: 3, tongue_diagnosis_id: '4', type: 4 }
const later = { type: 4, group_order_type: 2 }
const fetched = { group_booking: { express_type: 1 } }
/**
 * Both are handed to the group requests, so that a row shows which of them is used: the address
 * for delivery, the point for what is fetched.
 */
const [address, point] = [{ id: 7 }, { id: 8 }]

// The names of the address fields differ by request, adderss_id among them, and have to be kept as
// they stand here. A tongue_diagnosis_id brings is_tongue_diagnosis: 1 along. An exchange by code
// asks for one piece even where the record says 2, and without delivery it sends the sence of 9 as
// its type.
test.each<[string, OrderRequest, OrderRequest]>([
  [
    'usual, of whose address and coupon a link decides nothing',
    orderRequest(state({ record: link, bindsPhone: false, supervisor: '1' }), { coupon_id: 0, provider }),
    { goods_id: 1, user_address_id: 7, provider, bind_phone: '', is_bind_address_phone: 0 },
  ],
  [
    'with a group',
    groupRequest({ record: group, priced: {}, address, point }, { share_from: '6', provider }),
    { group_booking_id: 3, address_id: 7, share_from: '6', provider, tongue_diagnosis_id: '4', is_tongue_diagnosis: 1 },
  ],
  [
    'with a group, fetched',
    groupRequest({ record: { group_booking_id: 3 }, priced: fetched, address, point }, { provider }),
    { group_booking_id: 3, pick_up_address_id: 8, provider },
  ],
  [
    'with a group, paid later',
    groupRequest({ record: group, priced: later, address, point }, { provider }),
    { ...group, adderss_id: 7, provider, is_tongue_diagnosis: 1 },
  ],
  [
    'with a group, fetched and paid later',
    groupRequest({ record: group, priced: { ...later, ...fetched }, address, point }, { provider }),
    { ...group, pick_up_address_id: 8, self_mention_id: 8, provider, is_tongue_diagnosis: 1 },
  ],
  [
    'by code',
    exchangeRequest({ record: { exchange_code: 'A', goods_id: 1, num: 2 }, priced: {}, address }, exchange),
    { exchange_code: 'A', goods_id: 1, num: 1, device: 'WX', adderss_id: 7, ...exchange },
  ],
  [
    'by code, not delivered',
    exchangeRequest({ record: { exchange_code: 'A', goods_id: 1 }, priced: { sence: 9 } }, exchange),
    { exchange_code: 'A', goods_id: 1, num: 1, device: 'WX', type: 9, phone: '', ...exchange },
  ],
])('what is sent for an order %s', (_, request, expected) => {
  // toEqual takes a field that is undefined as one that is absent, so the requests may hold such
  // fields.
  expect(request).toEqual(expected)
})

test('packs and identity cards', () => {
  // 2 + 1 pieces fill the pack, 1 + 1 lack one, and a record that is no pack lacks nothing.
  expect([pack(2, 1), pack(1, 1), {}].map(packLacks)).toEqual([0, 1, 0])
  const [photo_front, photo_back] = [1, 2].map(upload_id => ({ url: 'a', upload_id }))
  const whole = { name: '林', idcard: '33010619950412002x', photo_front, photo_back }
  expect(identityTrouble(whole)).toBe('')
  // The digits for the month are 13 here, so the form of the number is refused.
  expect(identityTrouble({ ...whole, idcard: '33010619951312002x' })).toBe('身份证无效')
  expect(identityTrouble({ ...whole, photo_back: undefined })).toBe('请上传身份证反面照')
})
