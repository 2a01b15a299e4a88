import { topPage } from './pages'
import { pause } from './pause'

const LOOKS_EVERY = 100
// A picture that never comes holds nothing back for good.
const LONGEST_WAIT = 5000

/** Within the phone: on a wide window the next pictures of a row lie beside it. */
function isSeen(part: Element, phone: DOMRect) {
  const { top, left, right, bottom, width } = part.getBoundingClientRect()
  return width > 0 && bottom > phone.top && right > phone.left && top < phone.bottom && left < phone.right
}

/** Whether a place that one sees is still held for something. */
function isHeld() {
  const page = topPage()?.scroller
  if (!page?.childElementCount) return true
  const phone = page.getBoundingClientRect()
  return [...page.querySelectorAll('.skeleton-block, [aria-label="加载中"]')].some(place => isSeen(place, phone))
}

function hasPicturesOnTheWay() {
  const page = topPage()!.scroller!
  const phone = page.getBoundingClientRect()
  return [...page.querySelectorAll('img')].some(picture => !picture.complete && isSeen(picture, phone))
}

/** Whether the page in front has its data, and the pictures that one sees on it. */
export const pageStands = () => !isHeld() && !hasPicturesOnTheWay()

let shown: Promise<void> | undefined

/**
 * Resolves once the run's first page stands with the pictures that one sees on it. What isn't drawn at first waits for
 * this: on a slow line it would take their place.
 */
export function firstPictures() {
  const started = Date.now()
  shown ??= new Promise(resolve => {
    const look = () => {
      if (!pageStands() && Date.now() - started < LONGEST_WAIT) setTimeout(look, LOOKS_EVERY)
      else resolve()
    }
    setTimeout(look, LOOKS_EVERY)
  })
  return shown
}

/** Resolves once the page in front has its data, however long they take, or is left. */
export async function firstData() {
  const page = topPage()
  while (topPage() === page && isHeld()) await pause(LOOKS_EVERY)
}
