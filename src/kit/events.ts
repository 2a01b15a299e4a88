import { onScopeDispose } from 'vue'
import { Channel } from './pages'

/** Carries events that concern the whole app, such as "cacheChanged". */
const events = new Channel()

export const emitEvent = (event: string, payload?: unknown) => events.emit(event, payload)

/** Listens for as long as the calling component lives. */
export function onEvent(event: string, listener: (payload?: any) => void) {
  onScopeDispose(events.on(event, listener))
}
