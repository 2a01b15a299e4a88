import { createApp, watch } from 'vue'
import App from './App.vue'
import { endPagesOfOthers, knownUserId } from './common/loginStatus'
import { keptMeasurements } from './common/keptMeasurements'
import { tools } from './common/tools'
import { browserDevice } from './kit/browserDevice'
import { connectDevice } from './kit/device'
import { hideToast, showModal } from './kit/feedback'
import { comesFirst } from './kit/fetchAhead'
import { firstData, firstPictures } from './kit/firstPictures'
import { onForeground } from './kit/foreground'
import { networkType } from './kit/network'
import { loadPageTable, startPages, topPage } from './kit/pages'
import { shellDevice } from './kit/shellDevice'
import { ENTRY_PAGE, entryPage } from './entryPage'
import { launch, show } from './launch'
import { mixin } from './mixin'
import { openPanel, startSimulator } from './simulator'
import { findGalleryPage } from './simulator/gallery'
import { pinia, useStore } from './store'
import { connectServices } from './store/services'
import './styles.css'

async function loadTable() {
  const { findPage } = await import('./pages')
  return (route: string) => findPage(route) ?? (__WITH_SIMULATOR__ ? findGalleryPage(route) : undefined)
}

/** Weigh-ins that didn't reach the server go there as soon as their person is logged in. */
function sendWhatWasKept() {
  if (networkType.value === 'none' || !useStore().login || !keptMeasurements().length) return
  import('@/components/scale/measurements').then(
    ({ sendLeftMeasurements }) => sendLeftMeasurements(),
    () => undefined,
  )
}

async function start() {
  connectServices(tools)
  const standIn = () => (__WITH_SIMULATOR__ ? startSimulator() : browserDevice)
  connectDevice(window.phoneDevice ? shellDevice(window.phoneDevice) : standIn())
  // The first calls to the server are on their way while the first page's file arrives.
  launch()
  const app = createApp(App).use(pinia).use(mixin)
  const query = await startPages({
    entry: { route: ENTRY_PAGE, source: entryPage },
    loadTable,
    user: knownUserId,
  }).catch(error => {
    console.error('启动失败：', error)
  })
  // The server may have said who is logged in before they were there.
  endPagesOfOthers(useStore().status)
  if (query) show(query)
  app.mount('#app')
  const hasPanel = __WITH_SIMULATOR__ && !window.phoneDevice
  if (!query) {
    if (hasPanel) void openPanel()
    hideToast()
    await showModal({ title: '没有打开', content: '请检查网络后再试', showCancel: false, confirmText: '重试' })
    return location.reload()
  }
  onForeground(() => {
    show(query)
    sendWhatWasKept()
  })
  watch([networkType, () => useStore().login], sendWhatWasKept, { immediate: true })
  await firstPictures()
  // What is asked from then on wants today's answer.
  void firstData().then(() => delete window.aheadAnswers)
  // What doesn't come now comes when its page opens.
  await comesFirst(loadPageTable()).catch(() => undefined)
  if (hasPanel) void openPanel()
  if (topPage()?.route === ENTRY_PAGE)
    await import('./pages').then(pages => pages.fetchScreens()).catch(() => undefined)
}

// Swiping, picking and pulling want a finger; on a laptop the mouse plays it.
if (!('ontouchstart' in window)) void import('@vant/touch-emulator')

// Without it Safari doesn't show what is being tapped.
document.body.addEventListener('touchstart', () => {}, { passive: true })

void start()
