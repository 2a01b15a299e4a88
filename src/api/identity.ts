import { call } from '@/common/call'
import type { CompletionFields } from '@/rules/identity'
import { md5Hex } from './account'

export interface PhoneProof {
  phone: string
  verification_code: string
}

interface PhoneAnswer {
  data?: {
    /** A coupon that the person is given for it. */
    coupon_name?: string
  }
}

/** Gives the name of the coupon that rewards it, if any. */
export const bindPhone = (proof: PhoneProof) =>
  call<PhoneAnswer>('POST', '/api/user/phones', proof, { isLoading: true }).then(({ data }) => data?.coupon_name)

/** Proves that the account's phone is at hand; the token then allows another one. */
export const proveOldPhone = (proof: PhoneProof) =>
  call<{ data?: PhoneAnswer['data'] & { edit_phone_token?: string } }>('POST', '/api/user/phone/verifysms', proof).then(
    ({ data = {} }) => data,
  )

export const changePhone = (proof: PhoneProof, edit_phone_token: string) =>
  call<PhoneAnswer>(
    'PUT',
    '/api/user/phones',
    { ...proof, ...(edit_phone_token && { edit_phone_token }) },
    { isLoading: true },
  ).then(({ data }) => data?.coupon_name)

export const savePayPassword = (proof: PhoneProof, digits: string) =>
  call('PUT', '/api/user/pay/passwords', { ...proof, type: 'phone', pay_password: md5Hex(digits) }, { isLoading: true })

export interface LegalName {
  name: string
  idcard: string
}

/** The legal name can't be changed afterwards. The screen itself says what went wrong. */
export const saveLegalName = (form: LegalName & { area_id: number }) =>
  call('POST', '/api/user/realnames', form, { isLoading: true, quiet: true })

/** The name that orders are declared under. Where there is none, the server may also send an empty list or text. */
export const getOrderName = () =>
  call<{ data?: LegalName | [] | '' }>('GET', '/api/order/realInfo').then(({ data }): LegalName => ({
    name: '',
    idcard: '',
    ...(data || {}),
  }))

export const saveOrderName = (record: LegalName) => call('POST', '/api/set/order/realInfo', record, { isLoading: true })

export const getCompletionFields = () =>
  call<{ data?: CompletionFields }>('GET', '/api/wechat/register/perfect/info', undefined, { isLoading: true }).then(
    ({ data = {} }) => data,
  )

/** What was filled in, with the messaging platform's proof of who it is. */
export interface ProfileCompletion extends Partial<PhoneProof> {
  /** MD5, in lower case. */
  password?: string
  invite_code?: string
  /** 1: nothing was asked for, and nothing given. */
  is_skip?: number
  code: string
  iv: string
  encrypted_data?: string
  raw_data?: string
  signature?: string
}

export const completeProfile = (form: ProfileCompletion) =>
  call('PUT', '/api/wechat/register/perfect/info', form, { isLoading: true })

/** Only `invite_code` says whether there is one. */
export interface Inviter {
  invite_code?: string
  headimg?: string
  username?: string
  phone?: string
}

export const findInviter = (invite_code: string) =>
  call<{ data?: Inviter }>('GET', '/api/get/user/share_code', { invite_code }).then(answer => answer.data ?? {})

export const confirmInviter = (invite_code: string) =>
  call('POST', '/api/set/user/share_code', { invite_code }, { isLoading: true })

/** The phone that one logs in with; empty where there is none. */
export const getBoundPhone = () =>
  call<{ data?: { is_phone?: number; phone?: string } }>('GET', '/api/is/bind/phone').then(({ data }) =>
    data?.is_phone ? (data.phone ?? '') : '',
  )
