/*
 * Puts the two gates before a weigh-in through a table of cases and checks what the user is asked
 * and where a yes leads him. The Bluetooth gate takes its platform from globalData and its states
 * from a fake device; its dialogs land in the shared modals list, where the test answers them. The
 * profile gate is judged by its result, the pages it opens and its dialogs.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { HealthData } from '@/api/scale'
import { connectDevice, type BluetoothState, type Device, type PermissionState, type Platform } from '@/kit/device'
import { modals } from '@/kit/feedback'
import { openPage } from '@/kit/pages'
import { globalData } from '@/store/globalData'
import { ensureBluetooth, ensureProfile } from './weighIn'

vi.mock('@/kit/pages', async original => ({ ...(await original<object>()), openPage: vi.fn() }))

beforeEach(() => {
  // The list is shared by all cases: a dialog left over would be modals[0] and get the answer
  // meant for the new one.
  modals.length = 0
  vi.mocked(openPage).mockClear()
})

type Way = 'passes' | 'bluetooth settings' | 'app settings' | 'stays'

test.each<[Platform, BluetoothState, PermissionState, question: string | undefined, Way]>([
  ['android', 'on', 'granted', undefined, 'passes'],
  ['android', 'off', 'granted', '当前蓝牙不可用，请确保蓝牙已开启', 'stays'],
  ['ios', 'on', 'granted', undefined, 'passes'],
  ['ios', 'off', 'granted', '蓝牙未开启', 'bluetooth settings'],
  ['ios', 'refused', 'granted', '程序运行需获取蓝牙权限', 'app settings'],
  ['ios', 'on', 'refused', '该功能需要开启定位权限', 'app settings'],
])('on %s with Bluetooth "%s" and the place "%s": %s, %s', async (platform, bluetooth, location, question, way) => {
  globalData.curPlatform = platform
  const opened = vi.fn()
  connectDevice({
    bluetooth: () => bluetooth,
    permission: () => location,
    requestPermission: async () => location,
    openBluetoothSettings: () => opened('bluetooth settings'),
    openSettings: () => opened('app settings'),
  } as Partial<Device> as Device)
  const passes = ensureBluetooth(() => bluetooth !== 'on')
  // Waits because on Android the dialog comes after the permission's promise. Where no question is
  // expected, the missing first dialog matches undefined at once.
  await vi.waitFor(() => expect(modals[0]?.options.content).toBe(question))
  modals[0]?.answer(true)
  expect(await passes).toBe(way === 'passes')
  expect(opened.mock.calls.flat()).toEqual(way.endsWith('settings') ? [way] : [])
})

const complete: Partial<HealthData> = { initial_weight: 60, birthday: '1998-05-03', height: 165, age: 28 }

// Each row spoils a complete profile. An empty age passes, while an empty height is checked as 0
// and questioned.
test.each<[Partial<HealthData>, 'passes' | 'profile' | 'question']>([
  [{}, 'passes'],
  [{ height: 90, age: 99 }, 'passes'],
  [{ age: '' }, 'passes'],
  [{ birthday: '' }, 'profile'],
  [{ initial_weight: '' }, 'profile'],
  [{ height: 221 }, 'question'],
  [{ height: '' }, 'question'],
  [{ age: 5 }, 'question'],
])('a profile with %j: %s', (more, way) => {
  expect(ensureProfile({ ...complete, ...more })).toBe(way === 'passes')
  expect(vi.mocked(openPage).mock.calls).toEqual(way === 'profile' ? [['/health/improve-info']] : [])
  expect(modals).toHaveLength(way === 'question' ? 1 : 0)
})
