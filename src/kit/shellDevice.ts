import { browserDevice } from './browserDevice'
import type { Device } from './device'
import { setStyleVariables } from './theme'

/** The phone that a shell hands over, whole: what it leaves out is done as in a browser. */
export function shellDevice(shell: Partial<Device>): Device {
  const phone = new Proxy(browserDevice, {
    get(browser, name: keyof Device) {
      const member = shell[name] ?? browser[name]
      return typeof member === 'function' ? member.bind(shell) : member
    },
  })
  // Not every web view knows what the phone's bars cover.
  const { statusBarHeight, safeAreaInsets } = phone.systemInfo()
  setStyleVariables({
    '--status-bar': `max(env(safe-area-inset-top, 0px), ${statusBarHeight}px)`,
    '--safe-bottom': `max(env(safe-area-inset-bottom, 0px), ${safeAreaInsets.bottom}px)`,
  })
  return phone
}
