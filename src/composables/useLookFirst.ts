import { alert } from '@/common/alert'
import { useDraft } from './useDraft'

/**
 * Sends a form that must not arrive twice. After a try without an answer, also one before a restart, it looks first
 * whether that has arrived.
 */
export function useLookFirst<Form extends object>(
  isThere: () => Promise<boolean>,
  send: (form: Form) => Promise<unknown>,
) {
  const sent = useDraft('sent', '')
  return async (form: Form) => {
    const text = JSON.stringify(form)
    if (sent.value && (await isThere())) {
      if (sent.value !== text) await alert.info('刚才的内容已经提交成功，之后的修改没有包括在内')
      return
    }
    sent.value = text
    await send(form)
  }
}
