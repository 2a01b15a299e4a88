import { ref, watch, type Ref } from 'vue'
import type { Address } from '@/api/addresses'
import { cache } from '@/common/cache'
import { showModal } from '@/kit/feedback'

/** Who has no phone of his own in the app can take that of his address. */
export function usePhoneQuestion(address: Ref<Partial<Address> | undefined>) {
  /** Nothing until he was asked. */
  const bindsPhone = ref<boolean>()
  // Said of one phone, it isn't said of another.
  watch(
    () => address.value?.phone,
    () => (bindsPhone.value = undefined),
  )

  async function askForPhone() {
    bindsPhone.value = await showModal({
      title: '是否绑定收件人手机号',
      content: '（绑定后，下次可使用手机号登录）',
      confirmText: '绑定',
      cancelText: '暂不绑定',
    })
    if (bindsPhone.value) cache.set('phone', address.value?.phone)
  }
  return { bindsPhone, askForPhone }
}
