import type { Address } from '@/api/addresses'
import { storedRecord } from './storedRecord'

/** The address that the next order is sent to, handed from the address book to whoever asks when it shows again. */
export const chosenAddress = storedRecord<Partial<Address>>('userAddress')
