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
import * as unused from './unused'
import * as values from './values'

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

const helpers = { ...filters, ...values, ...jumps, ...methods, ...unused }

/**
 * What every page and component has at hand by name; its own member of the same name wins. The names in this folder are
 * fixed, misspelt ones too, and stay whether something here reads them or not. No type says that they are there, on
 * purpose: the app's own templates import what they use, like scripts.
 */
export const mixin = {
  install({ config: { globalProperties } }: App) {
    Object.assign(globalProperties, services, helpers)
    // As getters, so that templates follow them.
    Object.defineProperties(globalProperties, Object.getOwnPropertyDescriptors(appState))
  },
}
