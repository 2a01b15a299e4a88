import { shallowRef } from 'vue'
import { getAddresses, type Address } from '@/api/addresses'
import { chosenAddress } from '@/common/chosenAddress'
import { url } from '@/common/jumps'
import { showModal } from '@/kit/feedback'
import { readBook } from './readBook'

/** Where an order goes: the address that was chosen last, else the default one. `read` looks again. */
export function useDelivery() {
  const address = shallowRef<Partial<Address>>()
  return {
    address,
    async read() {
      if (chosenAddress.get()) await readBook()
      const usual = chosenAddress.get() ? undefined : (await getAddresses(true))[0]
      // One that was saved late may have been chosen meanwhile.
      address.value = chosenAddress.get() ?? usual
    },
    /** Nothing can be sent there: says why, and leads to where it is put right. */
    async correct(content: string) {
      if (await showModal({ title: '温馨提示', content, confirmText: '去修改' })) {
        url.toUrl('/subPackages/address/edit', { address_id: address.value?.id, form: 'order' })
      }
    },
  }
}
