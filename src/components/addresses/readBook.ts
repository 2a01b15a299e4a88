import { getAddresses } from '@/api/addresses'
import { chosenAddress } from '@/common/chosenAddress'

/** The address book. What was chosen from it stays chosen as it stands there now, and no longer once it is gone. */
export async function readBook() {
  const chosen = JSON.stringify(chosenAddress.get())
  const book = await getAddresses()
  // What was chosen or saved meanwhile is newer than this answer.
  if (chosen && chosen === JSON.stringify(chosenAddress.get())) {
    const id = chosenAddress.get()?.id
    const current = book.find(address => address.id === id)
    if (current) chosenAddress.set(current)
    else chosenAddress.drop()
  }
  return book
}
