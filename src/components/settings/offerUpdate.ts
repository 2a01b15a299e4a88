import { getNewVersion } from '@/api/app'
import { device } from '@/kit/device'
import { openPage, topPage } from '@/kit/pages'
import { updatePage } from '@/rules/appUpdate'
import { useStore } from '@/store'
import { globalData } from '@/store/globalData'

/** Opens the update page where the server has a newer version, and says whether it has one. */
export async function offerUpdate({ cid, isLoading }: { cid?: string; isLoading?: boolean } = {}) {
  const { versionCode: version } = device().appVersion()
  const type = globalData.curPlatform === 'android' ? 2 : 1
  const { is_update, update_info } = (await getNewVersion({ version, type, cid }, isLoading)) ?? {}
  if (!is_update || !update_info) return false
  // The app asks by itself soon after its start, and the user may have asked before.
  if (topPage()?.route !== 'app-update') await openPage(updatePage(update_info, useStore().themeInfo.button_color))
  return true
}
