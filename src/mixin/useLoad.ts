import { ref, shallowRef, watch, type Ref, type WatchSource } from 'vue'
import { networkType } from '@/kit/network'
import { onShow } from '@/kit/pages'
import { turns } from './latestOnly'

export interface LoadOptions {
  /** A choice of day, tab or filter: after a change the data are loaded anew and the earlier ones don't stay. */
  follows?: WatchSource | WatchSource[]
  /** Every return to the page brings the data up to date. */
  everyShow?: boolean
}

/**
 * What a page shows from the server. It is fetched at once; where it didn't come, again when the user returns to the
 * page (from the login page, for instance) or to the network. While there is nothing to show, a failure stands in
 * `error`, for the page's frame to offer another try.
 */
export function useLoad<Data>(load: () => Promise<Data>, options: LoadOptions = {}) {
  const data = ref() as Ref<Data | undefined>
  const error = shallowRef<unknown>()
  const loading = ref(false)
  const nextTurn = turns()
  let isOutdated = false

  async function reload() {
    const isLatest = nextTurn()
    loading.value = true
    error.value = undefined
    try {
      const answer = await load()
      if (!isLatest()) return
      data.value = answer
      isOutdated = false
    } catch (reason) {
      logFault(reason)
      if (!isLatest()) return
      if (isOutdated) data.value = undefined
      if (data.value === undefined) error.value = reason
    }
    loading.value = false
  }

  const isOpen = () => loading.value || Boolean(error.value)
  keepLoaded(reload, isOpen, options, () => (isOutdated = true))
  return { data, error, loading, reload }
}

/** Refusals are the server's records; an error in the app's own code belongs in the log. */
export function logFault(reason: unknown) {
  if (reason instanceof Error) console.error(reason)
}

/** Loads at once and whenever it is due again. `isOpen` tells that the last load has failed or has not ended. */
export function keepLoaded(
  load: () => unknown,
  isOpen: () => boolean,
  { follows, everyShow }: LoadOptions,
  outdate: () => void,
) {
  load()
  let wasShown = false
  onShow(() => {
    if (wasShown && (everyShow || isOpen())) load()
    wasShown = true
  })
  watch(networkType, type => {
    if (type !== 'none' && isOpen()) load()
  })
  if (follows) {
    watch(follows, () => {
      outdate()
      load()
    })
  }
}
