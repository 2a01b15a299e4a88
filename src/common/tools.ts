import { $config } from '@/config'
import { networkType } from '@/kit/network'
import { date } from '@/rules/time'
import { alert } from './alert'
import { cache } from './cache'
import { url } from './jumps'
import { setUserAuthInfo } from './loginStatus'
import { setRequestQueue } from './parkedCalls'
import { deleteObj, isEmpty, trim } from './records'
import { ajax, checkRequest, refreshToken, token, uploadFile } from './request'

/**
 * The app's services in one record; scripts import each by itself. The names are fixed and stay, whether something here
 * reads them or not.
 */
export const tools = {
  api: $config.api,
  ossApi: $config.ossApi,
  ajax,
  uploadFile,
  checkRequest,
  refreshToken,
  setRequestQueue,
  token,
  getNetworkType: async () => networkType.value,
  setUserAuthInfo,
  cache,
  url,
  time: { date },
  string: { trim },
  isEmpty,
  deleteObj,
  alert,
}
