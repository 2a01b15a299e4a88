import type { UploadedFile } from '@/api/app'
import type { AfterSaleRecord, AfterSaleRequest, AfterSaleType, ClaimableGoods } from '@/api/afterSale'
import type { Address } from '@/api/addresses'

/** The forms by which goods are given back, exchanged or asked for again. */
export type AfterSaleKind = 'return' | 'exchange' | 'reissue'

interface Kind {
  type: AfterSaleType
  /** Which list of reasons belongs to it. */
  causes: number
  /** As a button and as a whole. */
  word: string
  title: string
  /** Something comes to the buyer. */
  isSent: boolean
}

export const KINDS: Record<AfterSaleKind, Kind> = {
  return: { type: 1, causes: 1, word: '退货', title: '退货', isSent: false },
  exchange: { type: 2, causes: 4, word: '换货', title: '换货', isSent: true },
  reissue: { type: 3, causes: 3, word: '补发', title: '补发商品', isSent: true },
}

export const REFUND_CAUSES = 2

/** Goods of an order with how many of them are meant; `num` can be. */
export interface ClaimedGoods extends ClaimableGoods {
  select_num: number
}

export const piecesOf = (goods: ClaimedGoods[]) => goods.reduce((sum, { select_num }) => sum + select_num, 0)

interface Form {
  order_id: string
  goods: ClaimedGoods[]
  cause?: string
  cause_many: string
  proofs: Pick<UploadedFile, 'upload_id'>[]
  address?: Partial<Address>
}

export function afterSaleRequest(kind: AfterSaleKind, form: Form): AfterSaleRequest {
  const { type, isSent } = KINDS[kind]
  const { order_id, goods, cause, cause_many, proofs, address } = form
  return {
    order_id,
    type,
    cause,
    cause_many,
    order_goods_ids: goods.map(({ id, select_num }) => ({ id, ...(kind === 'return' && { type }), num: select_num })),
    proof_one: proofs[0]?.upload_id,
    proof_two: proofs[1]?.upload_id,
    proof_three: proofs[2]?.upload_id,
    ...(isSent && { linkman: address?.consignee, phone: address?.phone, address_id: address?.id }),
  }
}

/** How a request stands, for its sign and colour. */
export function afterSaleOutcome(status: number) {
  if (status === 1) return 'done'
  if (status === 3) return 'refused'
  return status === 4 ? 'cancelled' : 'running'
}

const REFUND = 0
const RETURN = 1
const EXCHANGE = 2

export const givesMoneyBack = ({ type }: Pick<AfterSaleRecord, 'type'>) => type === REFUND || type === RETURN

/** Whether the shop has agreed to get its goods back. */
export const givesGoodsBack = ({ type, is_allow_return }: Pick<AfterSaleRecord, 'type' | 'is_allow_return'>) =>
  (type === RETURN || type === EXCHANGE) && is_allow_return === 1
