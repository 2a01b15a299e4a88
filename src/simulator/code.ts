import { copyText } from '@/kit/clipboard'
import { showToast } from '@/kit/feedback'

const codeField = () =>
  [...document.querySelectorAll<HTMLInputElement>('#phone input[autocomplete="one-time-code"]')].find(
    field => field.offsetParent && !field.closest('[inert]'),
  )

/** Types a code where the app asks for one, as a phone's keyboard does; without such a field it is copied. */
export async function takeCode(code: string) {
  const field = codeField()
  if (field) {
    field.value = code
    field.dispatchEvent(new Event('input', { bubbles: true }))
    field.focus()
  } else {
    await copyText(code)
    showToast({ title: '验证码已复制' })
  }
}
