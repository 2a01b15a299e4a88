import { md5 } from 'js-md5'
import { call } from '@/common/call'
import { trim } from '@/common/records'
import type { User } from '@/store'

/** A password leaves the phone only as the digest of what was typed. */
export const md5Hex = (typed: string) => md5(trim(typed))

export interface LoginAnswer {
  data: { user_id: number; user_info?: User }
}

export interface LoginForm {
  phone: string
  /** A digest. */
  password?: string
  verification_code?: string
  /** The digits of the captcha, once the server has asked for them. */
  locked_verification_code?: string
  openid?: string
  session_key?: string
  share_from?: string
  cid?: string
}

export const CAPTCHA_WANTED = 'NEED_LOCKED_VERIFICATION_CODE'

/** The screen itself says what went wrong. */
export const logIn = (form: LoginForm) =>
  call<LoginAnswer>('POST', '/api/logins', form, { isLoading: true, quiet: true }).then(answer => answer.data)

export interface RegistrationForm {
  phone: string
  verification_code: string
  password: string
  username: string
  headimg_upload_id?: number
  share_from?: string
  /** The title of the page that was shared; an invitation has none, or says that its code was scanned. */
  share_from_link?: string
  is_compulsion_bind?: string
  role_type?: string
  inviter_id?: string
  device: 'app'
  cid: string
}

export const register = (form: RegistrationForm) =>
  call<{ data: { user_id: number } }>('POST', '/api/register/phones', form, { isLoading: true }).then(
    answer => answer.data,
  )

export const logOut = (cid: string) => call('POST', '/api/appLogout', { cid }, { isLoading: true })

/** First the phone is proved, then the password is changed. */
export interface PasswordReset {
  step: 1 | 2
  phone: string
  verification_code?: string
  /** Always empty. */
  account?: string
  /** What the proof was answered with. */
  edit_password_token?: string
  /** A digest. */
  password?: string
}

const resetStep = (form: PasswordReset) =>
  call<{ data: { edit_password_token: string } }>('POST', '/api/user/register/forget/passwords', form)

/** Proves that the phone is the user's; the token works once, for that phone. */
export const startPasswordReset = (phone: string, verification_code: string) =>
  resetStep({ phone, verification_code, account: '', step: 1 }).then(answer => answer.data.edit_password_token)

export const finishPasswordReset = (phone: string, edit_password_token: string, typed: string) =>
  resetStep({ phone, edit_password_token, password: md5Hex(typed), step: 2 })

/** Sets a first password, or changes the one that there is. */
export const savePassword = (isFirst: boolean, verification_code: string, typed: string) =>
  call(
    'POST',
    isFirst ? '/api/set/user/passwords' : '/api/user/passwords',
    { verification_code, password: md5Hex(typed), type: 'phone' },
    { isLoading: true },
  )

const documents = {
  agreement: '/api/user/agreements',
  privacy: '/api/privacys',
  scheme: '/api/get/customer/discount/plan',
  support: '/api/config/special/get?code=ad_config',
  scaleIndicators: '/api/scale/config/explain',
  bodyIndicators: '/api/scale/get/body/index/config',
}

export type DocumentName = keyof typeof documents

/** The HTML of one of the texts that the server keeps. */
export const getDocument = (name: DocumentName) =>
  call<{ data?: string | { value?: string } }>('GET', documents[name], undefined, { isLoading: true }).then(
    ({ data }) => (typeof data === 'string' ? data : data?.value),
  )
