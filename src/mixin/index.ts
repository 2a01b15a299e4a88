import type { App } from 'vue'
import { showToast, type Toast } from '@/kit/feedback'
import { url } from '@/common/jumps'
import { $isResolve, $onLaunched, $onLaunched2 } from '@/common/launched'
import { session } from '@/common/session'
import { webSocket } from '@/common/socket'
import { tools } from '@/common/tools'
import { $config } from '@/config'
import { appState } from './appState'
import * as filters from './filters'
import * as methods from './methods'
import { color2rgba, decimalNum, fisrtImg, formatScene, isObjectChanged, ossImg } from './values'

const services = {
  $config,
  $ajax: tools.ajax,
  tools,
  session,
  socketIo: new webSocket(),
  $util: { Tips: ({ title, icon }: Toast) => showToast({ title, icon }) },
  $onLaunched,
  $isResolve,
  $onLaunched2,
}

const { toUrl, reLaunch, switchTab, back, toReplace } = url
const jumps = { toUrl, reLaunch, switchTab, back, toReplace }

const helpers = { color2rgba, decimalNum, fisrtImg, formatScene, isObjectChanged, ossImg }

type Members = typeof services & typeof appState & typeof filters & typeof helpers & typeof jumps & typeof methods

/**
 * What every template has at hand; a component's own member of the same name wins. Scripts import by name. The names in
 * this folder are fixed, misspelt ones too, and stay whether something here reads them or not.
 */
export const mixin = {
  install({ config: { globalProperties } }: App) {
    Object.assign(globalProperties, services, filters, helpers, jumps, methods)
    // As getters, so that templates follow them.
    Object.defineProperties(globalProperties, Object.getOwnPropertyDescriptors(appState))
  },
}

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProperties extends Members {}
}
