import type { Address } from '@/api/addresses'
import type { BookedOrder } from '@/api/groupBookings'
import type { FlashOrder } from '@/api/flashSales'
import type {
  ConfirmGroup,
  IdentityRecord,
  OrderConfirmParams,
  OrderRequest,
  PricedOrder,
  SellerNote,
  UsableCoupon,
} from '@/api/orders'
import type { FlatCoupon, PickUpGroup } from '@/api/pickUpOrders'
import type { SelfMention } from '@/api/pickUpPoints'
import { saysNo } from './answers'
import { FROM_ABROAD, OWN } from './goods'
import { ID_CARD } from './identity'
import { PACK } from './packages'

const NOT_DELIVERED = 9

/** Advice, for instance, needs no address. */
export const isDelivered = ({ sence }: Pick<PricedOrder, 'sence'>) => sence !== NOT_DELIVERED

/** How many of its three pieces a first order's pack still lacks. */
export const packLacks = ({ goods_models = [], is_first_order_discount_goods }: OrderConfirmParams) =>
  is_first_order_discount_goods && goods_models.length ? PACK - goods_models.reduce((sum, { num }) => sum + num, 0) : 0

export interface Identity {
  name: string
  idcard: string
  /** Without an id it was sent with an earlier order. */
  photo_front?: { url: string; upload_id: number }
  photo_back?: { url: string; upload_id: number }
}

/** As it was told with an earlier order. */
export const identityOf = ({ photo_front, photo_back, name = '', idcard = '' }: IdentityRecord): Identity => ({
  name,
  idcard,
  photo_front: { url: photo_front, upload_id: 0 },
  photo_back: { url: photo_back, upload_id: 0 },
})

export const isFromAbroad = ({ order_list }: Pick<PricedOrder, 'order_list'>) =>
  order_list.some(({ order_goods }) => order_goods.some(({ goods_type }) => goods_type === FROM_ABROAD))

/** So much is missing that a toast would be gone before it has been read. */
export const NO_IDENTITY = '当前商品为跨境商品，请填写姓名和身份证'

/** What customs would miss; empty when nothing is missing. */
export function identityTrouble({ name, idcard, photo_front, photo_back }: Identity) {
  if (!name.trim() || !idcard.trim()) return NO_IDENTITY
  if (!ID_CARD.test(idcard)) return '身份证无效'
  if (!photo_front?.url) return '请上传身份证正面照'
  return photo_back?.url ? '' : '请上传身份证反面照'
}

/** Who gets what a code pays for. */
export interface Exchange {
  account_manager: string
  account_username: string
  account_crm_phone: string
}

export function exchangeTrouble({ account_manager, account_username, account_crm_phone }: Exchange) {
  if (!account_manager) return '请填写客户经理'
  if (!account_username) return '请输入客户姓名'
  return account_crm_phone ? '' : '请输入客户CRM手机号码'
}

/** Numbers that people carry: the others belong to machines, or to nobody yet. */
const CARRIED = /^1([3589]\d|4[5-9]|6[124-7]|7[0-8])\d{8}$/

/** Nobody has to be named. */
export const recommenderTrouble = (phone: string) => (phone && !CARRIED.test(phone) ? '请输入正确的手机号' : '')

export interface PayState {
  record: OrderConfirmParams
  priced: Pick<PricedOrder, 'is_verify_address' | 'is_bind_phone' | 'is_first_order' | 'is_parent' | 'sence'>
  address?: Partial<Address>
  /** Whether the consignee's phone shall be the buyer's own; nothing until he was asked. */
  bindsPhone?: boolean
  /** The supervisor's, typed or chosen. */
  supervisor: string
  /** He was asked for one and wants none. */
  isWithoutSupervisor: boolean
}

/** What has to happen before the order is created, one thing after the other. */
export type PayStep =
  | { kind: 'wait' }
  | { kind: 'tell'; message: string }
  | { kind: 'correctAddress' }
  | { kind: 'askForPhone' }
  | { kind: 'askForSupervisor' }
  | { kind: 'create' }

export function nextStep({ record, priced, address, ...answers }: PayState): PayStep {
  const { bindsPhone, supervisor, isWithoutSupervisor } = answers
  if (packLacks(record)) return { kind: 'wait' }
  if (isDelivered(priced)) {
    if (!address?.id) return { kind: 'tell', message: '请选择地址' }
    if (priced.is_verify_address) return { kind: 'correctAddress' }
    if (record.group_booking_id) return { kind: 'create' }
    if (saysNo(priced.is_bind_phone) && bindsPhone === undefined) return { kind: 'askForPhone' }
  }
  if (!priced.is_first_order) return { kind: 'create' }
  const message = recommenderTrouble(supervisor)
  if (message) return { kind: 'tell', message }
  return supervisor || priced.is_parent || isWithoutSupervisor ? { kind: 'create' } : { kind: 'askForSupervisor' }
}

/** What is typed for a seller stays with his part of the order, however the others change. */
export const notesFor = (groups: Pick<SellerNote, 'provider_template_id'>[], typed: Record<number, string>) =>
  groups.map(({ provider_template_id }) => ({ provider_template_id, desc: typed[provider_template_id] ?? '' }))

const PICKED_UP = 1

/** Where the goods of a group wait for whoever ordered them. */
export const isPickedUp = ({ group_booking }: Pick<PricedOrder, 'group_booking'>) =>
  group_booking?.express_type === PICKED_UP

/** 2: paid once the group has closed. */
export const isPaidLater = ({ type, group_order_type }: Pick<PricedOrder, 'type' | 'group_order_type'>) =>
  type === 4 && group_order_type === 2

/** The usual order: a link's fields never take the place of what the page itself knows. */
export function orderRequest(
  { record, priced, address, bindsPhone, supervisor }: Omit<PayState, 'isWithoutSupervisor'>,
  { coupon_id, provider, identity }: { coupon_id?: number; provider: SellerNote[]; identity?: Identity },
): OrderRequest {
  const photo = (picture: Identity['photo_front']) => picture?.upload_id || picture?.url
  const { tongue_diagnosis_id } = record
  return {
    ...record,
    user_address_id: address?.id,
    coupon_id: coupon_id || undefined,
    provider,
    bind_phone: priced.is_first_order ? supervisor : '',
    is_bind_address_phone: bindsPhone === undefined ? undefined : Number(bindsPhone),
    ...(tongue_diagnosis_id && { is_tongue_diagnosis: 1 }),
    ...(identity && {
      name: identity.name.trim(),
      idcard: identity.idcard.trim(),
      photo_front: photo(identity.photo_front),
      photo_back: photo(identity.photo_back),
    }),
  }
}

interface GroupState extends Pick<PayState, 'record' | 'address'> {
  priced: Pick<PricedOrder, 'type' | 'group_order_type' | 'group_booking'>
  point?: Pick<SelfMention, 'id'>
}

/** An order with a group. What is paid once the group has closed is created where the usual orders are. */
export function groupRequest(
  { record, priced, address, point }: GroupState,
  told: Pick<OrderRequest, 'share_from' | 'provider'>,
): OrderRequest {
  const { group_booking_id, tongue_diagnosis_id } = record
  const more = { ...told, ...(tongue_diagnosis_id && { tongue_diagnosis_id, is_tongue_diagnosis: 1 }) }
  const pick_up_address_id = point?.id
  // The two calls have different names for the same place.
  if (isPaidLater(priced)) {
    const place = isPickedUp(priced) ? { pick_up_address_id, self_mention_id: point?.id } : { adderss_id: address?.id }
    return { ...record, ...place, ...more }
  }
  return { group_booking_id, ...(isPickedUp(priced) ? { pick_up_address_id } : { address_id: address?.id }), ...more }
}

/** One piece of what a code pays for. */
export function exchangeRequest(
  { record, priced, address }: Pick<PayState, 'record' | 'address'> & { priced: Pick<PricedOrder, 'sence'> },
  told: Exchange & Pick<OrderRequest, 'provider'>,
): OrderRequest {
  const { exchange_code, goods_id, goods_sku_id } = record
  return {
    exchange_code,
    goods_id,
    goods_sku_id,
    num: 1,
    device: 'WX',
    adderss_id: address?.id,
    ...(!isDelivered(priced) && { type: priced.sence, phone: '' }),
    ...told,
  }
}

const WITHOUT_EXTRAS = {
  full_reduction_amount: 0,
  coupon_list: [],
  gift_info: [],
  full_gift_activity_info: [],
  is_first_order: 0,
  is_parent: 1,
  is_need_integral: 0,
}

const moneyOnly = (goods: number, freight: number, total_actual_price: number) => ({
  total_goods_sale_price: goods,
  total_express_price: freight,
  total_tax_price: 0,
  total_actual_price,
  total_integral_deduction: 0,
})

/** What is bought in a flash sale in the form of any other order. */
export function flashAsOrder({ skus, seckill, ...order }: FlashOrder): PricedOrder {
  const limit_num = seckill?.limit_num
  return {
    ...WITHOUT_EXTRAS,
    is_verify_address: '',
    is_bind_phone: order.is_bind_phone,
    is_first_order: order.is_first_order,
    ...(order.real_name && { real_name: order.real_name }),
    total_data: moneyOnly(order.goods_price, order.express_price, order.actual_price),
    order_list: [
      {
        provider_template_id: skus[0]?.goods?.type ?? OWN,
        order_goods: skus.map(({ goods, buy_num, sale_price = 0, goods_model_name = '' }) => ({
          goods_id: goods?.id,
          goods_name: goods?.name,
          goods_cover: goods?.cover,
          goods_type: goods?.type,
          goods_model_name,
          num: buy_num,
          can_buy_num: limit_num || -1,
          buyTips: `活动限购${limit_num}件`,
          minimum_purchase: 1,
          goods_price: sale_price,
          total_actual_price: sale_price * buy_num,
          integral_deduction: 0,
        })),
      },
    ],
  }
}

/** What one seller sends to a point, or from there. */
export const pickUpGroup = ({ goods_list, ...seller }: PickUpGroup): ConfirmGroup => ({
  ...seller,
  order_goods: goods_list.map(({ stock = -1, goods_cost_price = 0, ...line }) => ({
    ...line,
    goods_type: 0,
    can_buy_num: stock,
    buyTips: '亲，不能再加了',
    goods_price: goods_cost_price,
    total_actual_price: goods_cost_price * line.num,
    integral_deduction: 0,
  })),
})

/** A coupon that came in one record. */
export function couponOf({ id, name, type, end_time, is_all_goods, ...coupon_rule }: FlatCoupon): UsableCoupon {
  return {
    id,
    end_time,
    coupon: { id, name, type, is_all_goods, valid_time_type: 0, coupon_rule },
    start_time: 0,
    valid_time_type: 0,
    is_use: 0,
    status: 1,
    scens: [],
    reduce_price: 0,
  }
}

/** An order with a group in the form of any other: what is to be paid now is its deposit. */
export function bookingAsOrder({ skus, goods_price, express_price, total_deposit, ...more }: BookedOrder): PricedOrder {
  return {
    ...WITHOUT_EXTRAS,
    ...more,
    // One seller sends it all, and reads one note.
    order_list: [
      {
        provider_template_id: OWN,
        order_goods: skus.map(({ goods, buy_num, sale_price, total_sale_price, goods_model_name = '' }) => ({
          goods_id: goods?.id,
          goods_name: goods?.name,
          goods_cover: goods?.cover,
          goods_type: OWN,
          num: buy_num,
          can_buy_num: buy_num,
          minimum_purchase: buy_num,
          goods_model_name,
          goods_price: sale_price,
          total_actual_price: total_sale_price,
          integral_deduction: 0,
          isGroup: true,
        })),
      },
    ],
    total_data: moneyOnly(goods_price, express_price, total_deposit),
  }
}
