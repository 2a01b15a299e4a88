import { shallowRef } from 'vue'
import { getAddresses, type Address } from '@/api/addresses'
import { chosenAddress } from '@/common/chosenAddress'

/** Where an order goes: the address that was chosen last, else the default one. `read` looks again. */
export function useDelivery() {
  const address = shallowRef<Partial<Address>>()
  const read = async () => (address.value = chosenAddress.get() ?? (await getAddresses(true))[0])
  return { address, read }
}
