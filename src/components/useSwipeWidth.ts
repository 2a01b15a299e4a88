import { watch, type ShallowRef } from 'vue'
import type { SwipeInstance } from 'vant/es/swipe'

/** A carousel measures itself when the phone is turned. Under another page or tab it can't, so it does on its return. */
export function useSwipeWidth(swipe: Readonly<ShallowRef<SwipeInstance | null>>) {
  watch(swipe, (instance, _, onCleanup) => {
    if (!instance) return
    let width = 0
    const observer = new ResizeObserver(([entry]) => {
      const found = entry!.contentRect.width
      if (!found || found === width) return
      if (width) instance.resize()
      width = found
    })
    observer.observe(instance.$el as Element)
    onCleanup(() => observer.disconnect())
  })
}
