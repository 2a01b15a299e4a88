import { defineAsyncComponent, type Component } from 'vue'
import { comesFirst } from '@/kit/fetchAhead'
import { firstPictures } from '@/kit/firstPictures'

const TRIES = 4
const AGAIN_AFTER = 3000

let latest: Promise<unknown> | undefined

/**
 * What lies over a page comes after what one sees on it first, and in the order in which the page names it, whichever
 * file is there first: so each gets its turn.
 */
const overlayPart = <Part extends Component>(load: () => Promise<{ default: Part }>) =>
  defineAsyncComponent<Part>({
    loader() {
      const file = comesFirst(firstPictures().then(load))
      const inTurn = Promise.allSettled([file, latest]).then(() => file)
      latest = inTurn
      return inTurn
    },
    onError(error, again, fail, tries) {
      console.error(error)
      if (tries < TRIES) setTimeout(again, AGAIN_AFTER)
      else fail()
    },
  })

export const ChatTips = overlayPart(() => import('./messages/ChatTips.vue'))
export const PagePopup = overlayPart(() => import('./PagePopup.vue'))
export const ElevenEventPopup = overlayPart(() => import('./events/ElevenEventPopup.vue'))
export const GoodsAdvert = overlayPart(() => import('./goods/GoodsAdvert.vue'))
export const NoticesQuestion = overlayPart(() => import('./settings/noticesQuestion'))
