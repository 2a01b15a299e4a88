import { defineAsyncComponent, defineComponent, h, shallowRef, watch, type Component } from 'vue'
import { networkType } from '@/kit/network'
import PartFailure from './PartFailure.vue'

/**
 * A large part of a page, such as a tab, with a file of its own. Where the file doesn't come, its place says so and
 * offers another try. Until then the skeleton holds it, if there is one.
 */
export function latePart<Part extends Component>(load: () => Promise<{ default: Part }>, skeleton?: Component) {
  const tryAgain = shallowRef<() => void>()

  function retry() {
    const again = tryAgain.value
    tryAgain.value = undefined
    again?.()
  }

  const Waiting = defineComponent(() => {
    watch(networkType, type => type !== 'none' && retry())
    return () =>
      tryAgain.value ? h(PartFailure, { error: undefined, onRetry: retry }) : skeleton ? h(skeleton) : undefined
  })

  return defineAsyncComponent({
    loader: async () => (await load()).default,
    loadingComponent: Waiting,
    delay: 0,
    onError(error, again) {
      console.error(error)
      tryAgain.value = again
    },
  })
}
