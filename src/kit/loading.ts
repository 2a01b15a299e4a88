import { computed, shallowReactive } from 'vue'
import { topPage, type Page } from './pages'

interface Wait {
  title: string
  /** Who waits; nobody while the app starts. */
  page?: Page
}

const waits = shallowReactive<Wait[]>([])

/** The phone's one loading indicator. It keeps taps and keys off the page that waits, and off no other. */
export const loading = computed(() => {
  const here = waits.filter(({ page }) => !page || page === topPage())
  return here.length ? { title: here.find(({ title }) => title)?.title ?? '' } : undefined
})

/** Shows it until the function that this gives back is called, however many others need it too. */
export function showLoading(title = '') {
  const wait = { title, page: topPage() }
  waits.push(wait)
  return () => {
    const place = waits.indexOf(wait)
    if (place >= 0) waits.splice(place, 1)
  }
}
