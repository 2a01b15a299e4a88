import { device, type Device } from '@/kit/device'
import { onShow } from '@/kit/pages'
import type { Heard } from '@/rules/payments'

/** How long it may take to answer once its user is back. */
const PATIENCE = 5000

/**
 * The phone's payment service, which may never answer: after a return by the task switcher, for instance. `first` is what
 * is heard of it in time, `last` what it says in the end.
 */
export function usePayService() {
  let giveUp: (() => void) | undefined

  onShow(() => {
    const timer = giveUp && setTimeout(giveUp, PATIENCE)
    return () => clearTimeout(timer)
  })

  return (...payment: Parameters<Device['pay']>) => {
    const last = device()
      .pay(...payment)
      .then(
        (): Heard => 'success',
        (reason): Heard => (String(reason?.message).includes('cancel') ? 'cancelled' : 'failed'),
      )
    const silence = new Promise<Heard>(resolve => (giveUp = () => resolve('silent')))
    return { first: Promise.race([last, silence]), last }
  }
}
