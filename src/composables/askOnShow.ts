import { withoutLoginPage } from '@/common/retryQueue'
import { onShow } from '@/kit/pages'
import { useStore } from '@/store'

/** Asks the server at each show of a page. A guest is led to the login page by the first one alone: he may decline. */
export function askOnShow(ask: () => unknown) {
  let wasShown = false
  onShow(() => {
    if (wasShown && !useStore().login) withoutLoginPage(ask)
    else void ask()
    wasShown = true
  })
}
