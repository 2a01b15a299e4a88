import type { App } from 'vue'
import { session } from '@/common/session'
import { tools } from '@/common/tools'
import { $config } from '@/config'
import * as filters from './filters'
import * as methods from './methods'

const services = {
  $config,
  $ajax: tools.ajax,
  tools,
  session,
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
