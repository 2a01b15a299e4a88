import { computed, onBeforeUnmount, ref } from 'vue'
import { onShow } from '@/kit/pages'
import { useDraft } from '@/composables/useDraft'

/** Counts down by the clock, since a phone stops the ticks of what it doesn't show. */
export function useExamClock(timeIsUp: () => void) {
  const allowed = ref(0)
  const used = ref(0)
  const began = useDraft('began', 0)
  let ticker: ReturnType<typeof setInterval> | undefined

  const stop = () => {
    clearInterval(ticker)
    ticker = undefined
  }

  function look() {
    if (!ticker) return
    // Who comes back late hasn't answered for longer than there was time.
    used.value = Math.min(Math.round((Date.now() - began.value) / 1000), Math.max(1, allowed.value))
    if (used.value < Math.max(1, allowed.value)) return
    stop()
    timeIsUp()
  }

  /** Where it has begun before a restart, it runs on. */
  function start(seconds: number) {
    allowed.value = seconds
    began.value ||= Date.now()
    ticker = setInterval(look, 1000)
    look()
  }

  onShow(look)
  onBeforeUnmount(stop)
  return { used, lefttime: computed(() => Math.max(0, allowed.value - used.value)), start, stop }
}
