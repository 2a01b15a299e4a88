import type { App } from 'vue'
import { showToast, type Toast } from '@/kit/feedback'
import { $isResolve, $onLaunched } from '@/common/launched'
import { tokenRenewed } from '@/common/request'
import { session } from '@/common/session'
import { webSocket } from '@/common/socket'
import { tools } from '@/common/tools'
import { $config } from '@/config'
import * as filters from './filters'
import * as methods from './methods'

const services = {
  $config,
  $ajax: tools.ajax,
  tools,
  session,
  socketIo: new webSocket(),
  $util: { Tips: ({ title, icon }: Toast) => showToast({ title, icon }) },
  $onLaunched,
  $isResolve,
  $onLaunched2: tokenRenewed,
}

type Members = typeof services & typeof filters & typeof methods

/** What every template has at hand; a component's own member of the same name wins. Scripts import by name. */
export const mixin = {
  install(app: App) {
    Object.assign(app.config.globalProperties, services, filters, methods)
  },
}

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProperties extends Members {}
}
