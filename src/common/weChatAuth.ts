import { device, type Permission } from '@/kit/device'

// The permissions that the messaging platform knows, by its names, over those of the phone.

const PERMISSIONS: Record<string, Permission> = {
  writePhotosAlbum: 'choosePictures',
  camera: 'takePictures',
  record: 'recordSound',
  userLocation: 'findDevices',
}

/** Granted, refused, or absent when the user was never asked. */
type Settings = { authSetting: Record<string, boolean> }

async function getSetting(): Promise<Settings> {
  const known = Object.entries(PERMISSIONS).flatMap(([name, id]) => {
    const state = device().permission(id)
    return state === 'ask' ? [] : [[`scope.${name}`, state === 'granted'] as const]
  })
  return { authSetting: Object.fromEntries(known) }
}

/** What may be done with one of the permissions; without a name with all of them. */
export const weChatAuth = (name?: string) => ({
  getSetting,
  async getAPermission() {
    const { authSetting } = await getSetting()
    return name ? authSetting[`scope.${name}`] : authSetting
  },
  /** Rejects when the user refuses. */
  async getAuthorize(scope: string) {
    const state = await device().requestPermission(PERMISSIONS[scope.replace('scope.', '')] ?? '')
    if (state !== 'granted') throw new Error('authorize:fail auth deny')
  },
  /** Resolves with what holds once the user is back. */
  openSetting() {
    device().openSettings()
    return new Promise<Settings>(resolve => {
      const back = () => {
        if (document.hidden) return
        document.removeEventListener('visibilitychange', back)
        resolve(getSetting())
      }
      document.addEventListener('visibilitychange', back)
    })
  },
})
