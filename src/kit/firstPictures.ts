import { topPage } from './pages'

const LOOKS_EVERY = 100
// A picture that never comes holds nothing back for good.
const LONGEST_WAIT = 5000

function isSeen(part: Element) {
  const { top, left, right, bottom, width } = part.getBoundingClientRect()
  return width > 0 && bottom > 0 && right > 0 && top < innerHeight && left < innerWidth
}

/** Whether a place that one sees is still held for something, or its picture is on the way. */
function isWaiting() {
  const page = topPage()?.scroller
  if (!page?.childElementCount) return true
  const pictures = [...page.querySelectorAll('img')].filter(({ complete }) => !complete)
  return [...page.querySelectorAll('.skeleton-block'), ...pictures].some(isSeen)
}

let shown: Promise<void> | undefined

/**
 * Resolves once the run's first page stands with the pictures that one sees on it. What isn't drawn at first waits for
 * this: on a slow line it would take their place.
 */
export function firstPictures() {
  const started = Date.now()
  shown ??= new Promise(resolve => {
    const look = () => {
      if (isWaiting() && Date.now() - started < LONGEST_WAIT) setTimeout(look, LOOKS_EVERY)
      else resolve()
    }
    setTimeout(look, LOOKS_EVERY)
  })
  return shown
}
