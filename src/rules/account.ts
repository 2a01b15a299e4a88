const HOME = '/pages/index/index'

/**
 * Where a login leads. The address comes from links that anybody can write, so only pages of the app count; anything
 * else leads to the entry page.
 */
export function callbackRoute(callback: string | undefined, hasPage: (address: string) => boolean) {
  try {
    const address = `/${decodeURIComponent(callback || HOME).replace(/^\/+/, '')}`
    return hasPage(address) ? address : HOME
  } catch {
    return HOME
  }
}

export const MOBILE = /^1\d{10}$/

/** What is wrong with a phone number, in the words of the code buttons; nothing when it will do. */
export function phoneTrouble(phone: string) {
  if (!phone) return '请输入手机号码'
  if (!MOBILE.test(phone)) return '请输入正确的手机号码'
}

/** A web page that the app may show inside itself, or nothing. */
export function webAddress(address: string) {
  try {
    const url = new URL(/^[a-z][a-z\d+.-]*:/i.test(address) ? address : `https://${address}`)
    return url.protocol === 'http:' || url.protocol === 'https:' ? url : undefined
  } catch {
    return undefined
  }
}
