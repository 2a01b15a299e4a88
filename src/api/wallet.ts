import { call, LOOKED_FOR, PAYMENT, type CallOptions } from '@/common/call'
import { completed } from '@/common/records'
import type { PagedList } from '@/store/services'
import type { PayAnswer, PayMethodFlags, PayRequest } from './payments'

export interface Wallet {
  is_exist_password: number
  /** In fen, as are all amounts. */
  balance: number
  education: number
  /** What was earned last. */
  recent_benefit: number
  is_realname: number
  /** In hundredths. */
  electronic_token: number
  /** A card to withdraw to. */
  is_bankcard: number
  /** A card to pay with. */
  is_yse_bankcard: number
}

export const getWallet = () => call<{ data: Wallet }>('GET', '/api/user/paypasswords').then(({ data }) => data)

// Putting money in

const DEVICE = { device: 'app' }

export const getTopUpMethods = () =>
  call<{ data?: { pay_list?: PayMethodFlags } }>('GET', '/api/user/recharg/create', DEVICE).then(
    ({ data }) => data?.pay_list ?? {},
  )

/** The amount is in fen. */
export const topUp = (amount: number, request: PayRequest) =>
  call<{ data?: PayAnswer }>('POST', '/api/user/recharges', { amount, ...DEVICE, ...request }, PAYMENT).then(
    ({ data }) => data ?? {},
  )

// Taking it out

export interface WithdrawalRate {
  id: number
  /** In per mille. */
  rate: number
  /** 1: draws on a free quota, of which so many fen are left. */
  is_free: number
  residue_amount: number
  /** Least and largest amount, in fen. */
  min_fee: number
  max_fee: number
  /** Working days until the money is there. */
  work_day: number
}

export interface WithdrawalSettings {
  balance: number
  bank?: Pick<WithdrawalCard, 'name' | 'card_num' | 'sub_branch'> & { bank_type: number }
  rates: WithdrawalRate[]
}

export const getCardTypes = () =>
  call<{ list: { id: number }[] }>('GET', '/api/bank/type').then(({ list = [] }) => list)

export const getWithdrawalSettings = () =>
  call<{ data: WithdrawalSettings }>('GET', '/api/user/withdraw/configs').then(
    ({ data }) => data && completed(data, { rates: [] }),
  )

export const withdraw = (form: { pay_password: string; amount: number; type: 1; rate_id: number | '' }) =>
  call('POST', '/api/user/withdraws', form, LOOKED_FOR)

export interface WithdrawalCard {
  id: number
  name: string
  card_num: string
  bank_code: string
  bank_name: string
  sub_branch: string
  province_code: string
  city_code: string
}

export type CardForm = Omit<WithdrawalCard, 'id'>

/** `null` without one. */
export const getBankCard = () =>
  call<{ data: WithdrawalCard | null }>('GET', '/api/user/bankcards').then(({ data }) => (data?.id ? data : null))

/** With its whole number. */
export const getOwnCard = (id: string) =>
  call<{ data: WithdrawalCard }>('GET', `/api/user/bankcards/${encodeURIComponent(id)}`).then(({ data }) => data)

export const saveBankCard = (form: CardForm, id?: string) =>
  call(id ? 'PUT' : 'POST', `/api/user/bankcards${id ? `/${encodeURIComponent(id)}` : ''}`, form, { isLoading: true })

export interface Bank {
  bank_code: string
  bank_name: string
  bank_id: string | number
}

export const getBanks = () => call<{ list: Bank[] }>('GET', '/api/banks').then(({ list = [] }) => list)

/** One city a row. */
export interface BankArea {
  id: number
  province_code: string
  province_name: string
  city_code: string
  city_name: string
}

export const getBankAreas = () => call<{ list: BankArea[] }>('GET', '/api/bank/areas').then(({ list = [] }) => list)

// Cards to pay with

export interface PayCard {
  id: number
  bank_name: string
  bank_no: string
  /** Names the agreement by which the card can be charged. */
  protocol_no: string
}

export const getPayCards = () =>
  call<{ data?: PayCard[] }>('GET', '/api/yse/user/bankcards', undefined, { quiet: true }).then(({ data = [] }) => data)

export const getPayCardBanks = (bank_type: number) =>
  call<{ list: { code: string; bankName: string }[] }>('GET', '/api/yse/bank/list', { bank_type }).then(
    ({ list = [] }) => list,
  )

/** What the card already says to which one withdraws. */
export const getKnownCard = () =>
  call<{ data?: Partial<Record<'bankcard' | 'idcard' | 'card_num' | 'bank_name' | 'phone', string>> }>(
    'GET',
    '/api/yse/user/bankcards/history',
    {},
    { isLoading: true },
  ).then(({ data }) => data ?? {})

export interface PayCardForm {
  bank_type: number | ''
  name: string
  identity_no: string
  bank_no: string
  bank_code: string
  bank_name: string
  cvv: string
  valid_time_end: string
  phone: string
}

export const signPayCard = (form: Partial<PayCardForm>) =>
  call<{ data: { request_no: string } }>('POST', '/api/yse/protocol/sign', form, {
    isLoading: true,
    quiet: true,
    noReason: '参数错误',
  }).then(({ data }) => data.request_no)

export const confirmPayCard = (
  form: PayCardForm & { user_id?: number; request_no: string; code: string; bank_phone: string },
) =>
  call<{ data: { id: number; protocol_no: string } }>('POST', '/api/yse/protocol/sign/confirm', form, {
    isLoading: true,
    quiet: true,
  }).then(({ data }) => data)

export const removePayCard = (protocol_no: string) =>
  call('POST', '/api/yse/protocol/unsign', { protocol_no }, { isLoading: true })

// What has moved

export interface LedgerDay {
  date: string
  list: {
    id: number
    type_name: string
    created_at: number
    remark: string
    /** 1 came in, 0 went out. */
    is_plus: number
    /** In fen, without a sign. */
    amount: number
  }[]
}

export const getLedger = (account: 'balances' | 'educations', page: number, type?: number, options?: CallOptions) =>
  call<{ list?: { list?: PagedList<LedgerDay> } }>(
    'GET',
    `/api/user/log/${account}`,
    { page, ...(type && { type }) },
    options,
  ).then(({ list }) => list?.list)
