/*
 * Asks for one permission per row on a stubbed device and checks that the request ends either with
 * `granted` or with the settings, not with both.
 */
import { expect, test, vi } from 'vitest'
import { connectDevice, type Device, type PermissionState, type Platform } from '@/kit/device'
import { modals } from '@/kit/feedback'
import { globalData } from '@/store/globalData'
import { requestPermissions, type PermissionId } from './jurisdiction'

test.each<[Platform, PermissionId, PermissionState, 'granted' | 'settings offered']>([
  ['android', 'CAMERA', 'granted', 'granted'],
  // Not decided yet: the system asks when the picker opens.
  ['ios', 'WRITE_EXTERNAL_STORAGE', 'ask', 'granted'],
  ['ios', 'CAMERA', 'refused', 'settings offered'],
  ['ios', 'RECORD_AUDIO', 'refused', 'granted'],
])('on %s, %s that is "%s" ends with: %s', async (platform, id, state, outcome) => {
  globalData.curPlatform = platform
  const openSettings = vi.fn()
  connectDevice({
    permission: () => state,
    requestPermission: async () => state,
    openSettings,
  } as Partial<Device> as Device)
  const granted = vi.fn()
  const asked = requestPermissions(id, granted)
  // Only the row with the refused camera has opened a dialog; elsewhere `modals` is empty. The
  // answer has to come before the `await` below, because `requestPermissions` itself waits for it
  // there.
  modals[0]?.answer(true)
  await asked
  expect(granted).toHaveBeenCalledTimes(outcome === 'granted' ? 1 : 0)
  expect(openSettings).toHaveBeenCalledTimes(outcome === 'granted' ? 0 : 1)
})
