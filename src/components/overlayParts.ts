import { defineAsyncComponent, type Component } from 'vue'
import { firstPictures } from '@/kit/firstPictures'

/** What lies over a page comes after what one sees on it first. */
const overlayPart = <Part extends Component>(load: () => Promise<{ default: Part }>) =>
  defineAsyncComponent<Part>(() => firstPictures().then(load))

export const ChatTips = overlayPart(() => import('./messages/ChatTips.vue'))
export const PagePopup = overlayPart(() => import('./PagePopup.vue'))
export const GoodsAdvert = overlayPart(() => import('./goods/GoodsAdvert.vue'))
export const ElevenEventPopup = overlayPart(() => import('./events/ElevenEventPopup.vue'))
