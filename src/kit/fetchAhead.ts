import { pageStands } from './firstPictures'
import { filesLoading } from './pages'
import { pause } from './pause'

const LOOKS_EVERY = 100
// What never comes holds nothing back for good.
const LONGEST_WAIT = 5000

let expected = 0

/** Marks what comes up by itself, such as a notice: nothing is fetched ahead before it is there. */
export function comesFirst<Thing>(thing: Promise<Thing>) {
  expected++
  const end = () => void expected--
  thing.then(end, end)
  return thing
}

async function lineIsFree() {
  const started = Date.now()
  do await pause(LOOKS_EVERY)
  while ((filesLoading.value || expected || !pageStands()) && Date.now() - started < LONGEST_WAIT)
}

let last: Promise<unknown> = Promise.resolve()

/**
 * Fetches files that nobody has asked for yet, one page's after the other, and none while somebody waits for a page: on
 * a slow line they would take its place. What doesn't come now comes when it is needed.
 */
export function fetchAhead(load: () => Promise<unknown>) {
  last = last
    .then(lineIsFree)
    .then(load)
    .catch(() => undefined)
}
