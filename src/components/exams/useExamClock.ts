import { computed, onBeforeUnmount, ref } from 'vue'
import { onShow } from '@/kit/pages'

/** Counts down by the clock, since a phone stops the ticks of what it doesn't show. */
export function useExamClock(timeIsUp: () => void) {
  const allowed = ref(0)
  const used = ref(0)
  let began = 0
  let ticker: ReturnType<typeof setInterval> | undefined

  const stop = () => {
    clearInterval(ticker)
    ticker = undefined
  }

  function look() {
    if (!ticker) return
    // Who comes back late hasn't answered for longer than there was time.
    used.value = Math.min(Math.round((Date.now() - began) / 1000), Math.max(1, allowed.value))
    if (used.value < Math.max(1, allowed.value)) return
    stop()
    timeIsUp()
  }

  function start(seconds: number) {
    allowed.value = seconds
    began = Date.now()
    ticker = setInterval(look, 1000)
  }

  onShow(look)
  onBeforeUnmount(stop)
  return { used, lefttime: computed(() => Math.max(0, allowed.value - used.value)), start, stop }
}
