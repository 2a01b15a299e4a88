import { getTape, unbindTape, type Tape } from '@/api/girth'
import { alert } from '@/common/alert'
import { removal } from '@/common/removal'
import { device } from '@/kit/device'
import { replacePage, useLater } from '@/kit/pages'
import { LOGGED_TAPE_EVENTS } from '@/kit/tape'
import { useHere } from '@/composables/useHere'

/** Of use only to those who look for a fault. */
export const logTape =
  (what: string) =>
  (...said: unknown[]) =>
    console.info(what, ...said)

/** The part of a delegate that no page makes use of. */
export const onlyLogged = Object.fromEntries(LOGGED_TAPE_EVENTS.map(event => [event, logTape(event)])) as Record<
  (typeof LOGGED_TAPE_EVENTS)[number],
  ReturnType<typeof logTape>
>

/** The phone's tape manager. The first page that needs it sets it up. */
export function useTapeManager() {
  const { TapeDeviceManager } = device().tape
  if (!TapeDeviceManager.isInit()) {
    TapeDeviceManager.setBleStateCallback(logTape('tape state'))
    TapeDeviceManager.init(logTape('tape init'))
  }
  return TapeDeviceManager
}

const LONGEST_FAREWELL = 3000

/** Asks, then parts the person from his tape, whether or not the tape still answers. */
export function useUnbinding() {
  const manager = useTapeManager()
  const here = useHere()
  const later = useLater()

  const letGo = (address: string) =>
    new Promise<void>(resolve => {
      // One that is lost, or whose battery is empty, never lets go.
      setTimeout(resolve, LONGEST_FAREWELL)
      manager.removeDevice(address, () => resolve())
    })

  async function unbind({ id, bluetooth_address }: Tape) {
    alert.loading()
    try {
      await letGo(bluetooth_address)
      await removal(unbindTape(id), async () => (await getTape())?.id === id)
    } catch (error) {
      // It is still his.
      manager.addDevice(bluetooth_address, logTape('tape added'))
      throw error
    } finally {
      alert.closeLoading()
    }
    await here()
    alert.message('解绑成功！', 1500)
    later(1500, () => replacePage('/subPackages/body-round/search'))
  }

  return (tape: Tape) => alert.confirm('是否解绑设备？', () => unbind(tape))
}
