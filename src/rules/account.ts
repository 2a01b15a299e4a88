export const MOBILE = /^1\d{10}$/

/** What is wrong with a phone number, in the words of the code buttons; nothing when it will do. */
export function phoneTrouble(phone: string) {
  if (!phone) return '请输入手机号码'
  if (!MOBILE.test(phone)) return '请输入正确的手机号码'
}
