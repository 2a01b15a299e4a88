import { ref, shallowRef, watch, type Ref, type WatchSource } from 'vue'
import { isForUsers, NOTHING } from '@/common/call'
import { events, useEvent } from '@/common/events'
import { withoutLoginPage } from '@/common/retryQueue'
import { networkType } from '@/kit/network'
import { onShow, usePage } from '@/kit/pages'
import { useStore } from '@/store'
import { turns } from './turns'

export interface LoadOptions {
  /** A choice of day, tab or filter: after a change the data are loaded anew and the earlier ones don't stay. */
  follows?: WatchSource | WatchSource[]
  /** The server answers each person in his own way, a guest too: a login or its end is such a change as well. */
  personal?: boolean
  /** Every return to the page brings the data up to date, and so does the end of a change that was on its way then. */
  everyShow?: boolean
}

interface Options<Data> extends LoadOptions {
  /** Takes over the first data, into a form for instance. Later ones leave alone what the user has typed by then. */
  fill?: (data: Data) => void
}

/**
 * What a page shows from the server. It is fetched at once; where it didn't come, again when the user returns to the
 * page or to the network, and where it is only for users, after a login. While there is nothing to show, a failure
 * stands in `error`, for the page's frame to say so. `outdated` data belong to an earlier choice.
 */
export function useLoad<Data>(load: () => Promise<Data | undefined>, { fill, ...options }: Options<Data> = {}) {
  const data = ref() as Ref<Data | undefined>
  const error = shallowRef<unknown>()
  const loading = ref(false)
  const outdated = ref(false)
  const nextTurn = turns()
  let trouble: unknown
  let isFilled = false

  async function reload() {
    const isLatest = nextTurn()
    loading.value = true
    error.value = trouble = undefined
    try {
      const answer = await load()
      if (!isLatest()) return
      // An answer that holds nothing is a failure for who waits; where nothing is an answer, it is `null`.
      if (answer === undefined) throw NOTHING
      if (!isFilled) fill?.(answer)
      isFilled = true
      data.value = answer
    } catch (reason) {
      const found = troubleOf(reason)
      if (!isLatest()) return
      trouble = found
      if (outdated.value || isForUsers(trouble)) data.value = undefined
      if (data.value === undefined) error.value = trouble
    }
    outdated.value = loading.value = false
  }

  keepLoaded(reload, { loading: () => loading.value, trouble: () => trouble }, options, () => {
    outdated.value = data.value !== undefined
    isFilled = false
  })
  return { data, error, loading, outdated, reload }
}

/**
 * What only somebody has who is logged in; a guest has nothing. Until the server has said who is there it counts as not
 * loaded, and so comes with his login.
 */
export const ofPerson =
  <Data>(load: () => Promise<Data>) =>
  async () => {
    const { is_user } = useStore().status
    if (is_user) return load()
    return is_user === undefined ? undefined : null
  }

/** Refusals are the server's records. An error in the app's own code belongs in the log: what it needs isn't there. */
export function troubleOf(reason: unknown) {
  if (reason instanceof Error) console.error(reason)
  return reason instanceof TypeError ? NOTHING : (reason ?? {})
}

/** Loads at once and whenever it is due again. `trouble` is why the last load failed, if it did. */
export function keepLoaded(
  load: () => unknown,
  { loading, trouble }: { loading: () => boolean; trouble: () => unknown },
  { follows, personal, everyShow }: LoadOptions,
  outdate: () => void,
) {
  load()
  // A guest who comes back from the login page would be led there for ever, also by a load that is still to be refused.
  const mayTryAgain = () => !isForUsers(trouble()) && (useStore().login > 0 || !loading())
  const loadAgain = () => {
    if (!mayTryAgain()) return
    if (useStore().login) load()
    else withoutLoginPage(load)
  }
  let wasShown = false
  onShow(() => {
    if (wasShown && (everyShow || trouble())) loadAgain()
    wasShown = true
    if (!everyShow) return
    // Who leaves a form before its answer has come would miss here what he has saved.
    const shownAt = performance.now()
    return events.on('changeEnded', (begun: number) => begun < shownAt && loadAgain())
  })
  const page = usePage()
  useEvent('retry', (retried: unknown) => retried === page && trouble() && loadAgain())
  watch(networkType, type => {
    if (type !== 'none' && trouble() && mayTryAgain()) load()
  })
  const change = () => {
    outdate()
    load()
  }
  watch([() => useStore().login, () => useStore().status.is_user], ([login], [earlier, before]) => {
    // What was asked before the app knew who is logged in has waited for that.
    const wasKnown = before !== undefined
    if (personal && wasKnown && login !== earlier) change()
    else if (login && ((loading() && wasKnown) || trouble())) load()
  })
  if (follows) watch(follows, change)
}
