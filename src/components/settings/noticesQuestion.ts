import { defineComponent } from 'vue'
import { setting } from '@/common/jurisdiction'
import { useOverlays } from '@/composables/overlays'

/** Asks whoever gets no notices whether he wants them, after all else that lies over the page. */
export default defineComponent(() => {
  useOverlays()('permission', lay => lay(async () => setting()))
  return () => null
})
