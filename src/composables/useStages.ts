import { onBeforeUnmount, ref } from 'vue'

const TICK = 1500
const HOLD = 2
const DONE = 3
/** The number runs to each new value in this time. */
const COUNT_UP = 500

/**
 * Shows that something is being worked on whose end nobody knows: three stages come by themselves, the last one only with
 * the answer. Whoever begins again goes on from the stage that was reached.
 */
export function useStages() {
  const part = (from: number, width: number) => Math.floor(from + width * Math.random())
  const percentages = ref([0, 0, 0, 100])
  const percentagesIndex = ref(-1)
  /** The value that is shown, on its way to that of the stage. */
  const shown = ref(0)
  let isAnswered = false
  let timer: ReturnType<typeof setInterval> | undefined
  let frame = 0

  function countTo(value: number) {
    cancelAnimationFrame(frame)
    const [from, began] = [shown.value, performance.now()]
    const step = (now: number) => {
      const share = Math.min(1, (now - began) / COUNT_UP)
      shown.value = Math.round(from + (value - from) * share)
      if (share < 1) frame = requestAnimationFrame(step)
    }
    frame = requestAnimationFrame(step)
  }

  function stop() {
    clearInterval(timer)
    timer = undefined
  }

  function tick() {
    if (percentagesIndex.value === HOLD && !isAnswered) return stop()
    percentagesIndex.value++
    countTo(percentages.value[percentagesIndex.value]!)
    if (percentagesIndex.value >= DONE) stop()
  }

  function run() {
    stop()
    if (percentagesIndex.value < DONE) timer = setInterval(tick, TICK)
  }

  function begin() {
    isAnswered = false
    percentages.value = [part(0, 20), part(20, 30), part(50, 30), 100]
    run()
  }

  function answered() {
    isAnswered = true
    if (!timer) run()
  }

  onBeforeUnmount(() => {
    stop()
    cancelAnimationFrame(frame)
  })

  return { percentagesIndex, shown, begin, answered, stop }
}
