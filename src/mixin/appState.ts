/*
 * Gathers store state, pay-method tables and fixed config values into one object whose getters
 * call `useStore()` at the moment of reading. `index.ts` copies its property descriptors onto
 * Vue's global properties, so each read runs the getter again instead of keeping the value from
 * install time.
 */
import { session } from '@/common/session'
import { $config } from '@/config'
import { goodsType2txt } from '@/rules/goods'
import { useStore } from '@/store'
import { allPayMethods, newAllPayMethods } from './payMethods'

/** What templates read of the whole app. Scripts ask the store itself. */
export const appState = {
  get themeInfo() {
    return useStore().themeInfo
  },
  get renovationData() {
    return useStore().renovationData
  },
  get cartGoodsNum() {
    return useStore().cartGoodsNum
  },
  get curUserStatus() {
    return useStore().curUserStatus
  },
  get tipsDot() {
    return useStore().tipsDot
  },
  get isRefresh() {
    return useStore().isRefresh
  },
  get authUserInfo() {
    return useStore().authUserInfo
  },
  // `??` passes on only null and undefined, so a 0 from the store stands and `session` isn't
  // asked.
  get currentLoginStatus() {
    return useStore().status.is_user ?? session.status.is_user ?? false
  },
  /** A copy for whoever asks: pay pages write into theirs. */
  get allPayMethods() {
    return allPayMethods()
  },
  get newAllPayMethods() {
    return newAllPayMethods()
  },
  imgApi: $config.iconApi,
  ossApi: $config.ossApi,
  defaultShopLogo: `${$config.iconApi}static/images/common/shop_def_logo.png`,
  defaultHeadimg: $config.defaultHeadimg,
  goodsType2txt,
}
