import { onBeforeUnmount } from 'vue'
import { Channel } from '@/kit/pages'

/** What any screen may tell all others, by the event's name. */
export const events = new Channel()

/** Hears an event for as long as the calling component lives, also while its page is covered. */
export function useEvent(name: string, listener: (payload?: any) => void) {
  onBeforeUnmount(events.on(name, listener))
}
