import { device, type Permission } from '@/kit/device'
import { showModal } from '@/kit/feedback'
import { openPage } from '@/kit/pages'
import { globalData } from '@/store/globalData'

/** What the permissions that pages name stand for. */
export const PERMISSIONS = {
  WRITE_EXTERNAL_STORAGE: 'choosePictures',
  CAMERA: 'takePictures',
  ACCESS_COARSE_LOCATION: 'findDevices',
  RECORD_AUDIO: 'recordSound',
  CALL_PHONE: 'call',
} satisfies Record<string, Permission>

export type PermissionId = keyof typeof PERMISSIONS

export const goAppSetting = () => device().openSettings()

/** The system no longer asks: only its settings can still grant the permission. */
export async function offerAppSetting() {
  const agreed = await showModal({
    title: '温馨提示',
    content: '还没有该权限，立即去设置开启？',
    cancelText: '取消',
    confirmText: '去设置',
    cancelColor: '#666',
    confirmColor: '#000',
  })
  if (agreed) goAppSetting()
}

// iOS asks by itself when the app first uses the others.
const KNOWN_ON_IOS: PermissionId[] = ['WRITE_EXTERNAL_STORAGE', 'CAMERA']

let isOpening = false

/** Runs `granted` once the permission may be used, and nothing when the user refuses. */
export async function requestPermissions(id: PermissionId, granted: () => void) {
  const state = device().permission(PERMISSIONS[id])
  if (globalData.curPlatform === 'ios') {
    if (state === 'refused' && KNOWN_ON_IOS.includes(id)) await offerAppSetting()
    else granted()
  } else if (state === 'granted') {
    if ((await device().requestPermission(PERMISSIONS[id])) === 'granted') granted()
  } else if (!isOpening) {
    // The page that says what the permission is for asks the system; a second tap must not open it twice.
    isOpening = true
    await openPage(`/subPackages/app-setting/app-auth-popup?permissionID=${id}`, { changeAuth: granted })
      .catch(error => console.error('权限说明没有打开：', error))
      .finally(() => (isOpening = false))
  }
}

/** Whether notices are allowed; when they are not, the way to the settings is offered. */
export function setting() {
  if (device().noticesAllowed()) return true
  const question = {
    title: '通知权限开启提醒',
    content: '您还没有开启通知权限，无法接受到消息通知，是否前往设置？',
    confirmText: '去设置',
  }
  void showModal(question).then(agreed => agreed && device().openSettings())
  return false
}
