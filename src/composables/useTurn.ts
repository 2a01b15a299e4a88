import { onShow } from '@/kit/pages'

const FIRST_PAUSE = 5000
const LONGEST_PAUSE = 60_000

/**
 * Asks the server what is next once a time has come. The server may not be there yet, or not answer: it is asked again,
 * ever more seldom, until another time is waited for.
 */
export function useTurn(until: () => number | undefined, ask: () => unknown) {
  let passed: number | undefined
  let pause = FIRST_PAUSE
  let timer: ReturnType<typeof setTimeout> | undefined
  let isShown = false

  function look() {
    clearTimeout(timer)
    if (!isShown || passed === undefined || passed !== until()) return
    ask()
    timer = setTimeout(look, pause)
    pause = Math.min(2 * pause, LONGEST_PAUSE)
  }

  onShow(() => {
    isShown = true
    look()
    return () => {
      isShown = false
      clearTimeout(timer)
    }
  })

  return () => {
    if (passed === until()) return
    passed = until()
    pause = FIRST_PAUSE
    look()
  }
}
