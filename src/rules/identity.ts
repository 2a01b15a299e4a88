import { phoneTrouble } from './account'

/** An identity-card number, as far as its form tells. */
export const ID_CARD = /^[1-9]\d{5}[1-9]\d{3}(0\d|1[0-2])([012]\d|3[01])\d{3}[\dXx]$/

/** Which fields the completion of a profile shows, and which of them must be filled in. */
export type CompletionFields = Partial<
  Record<`${'phone' | 'password' | 'invite_code'}_${'show' | 'require'}`, number | boolean>
>

export interface CompletionForm {
  phone: string
  verification_code: string
  password: string
  invite_code: string
}

/** What keeps a completed profile from being sent, in words for the user; nothing when all is there. */
export function completionTrouble(fields: CompletionFields, form: CompletionForm) {
  if (fields.phone_require || form.phone) {
    const trouble = phoneTrouble(form.phone)
    if (trouble) return trouble
    if (!form.verification_code.trim()) return '请填写手机校验码'
  }
  if (fields.invite_code_require && !form.invite_code) return '请填写推荐码'
  if (fields.password_require && !form.password.trim()) return '登录密码不能为空'
}

/** Nothing is asked for and nothing was given: the user goes on without. */
export const canSkip = (fields: CompletionFields, { phone, password, invite_code }: CompletionForm) =>
  !(fields.phone_require || fields.password_require || fields.invite_code_require || phone || password || invite_code)
