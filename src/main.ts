import { createApp } from 'vue'
import App from './App.vue'
import { tools } from './common/tools'
import { browserDevice } from './kit/browserDevice'
import { connectDevice } from './kit/device'
import { onForeground } from './kit/foreground'
import { startPages } from './kit/pages'
import { launch, show } from './launch'
import { mixin } from './mixin'
import { ENTRY_PAGE, findPage } from './pages'
import { pinia } from './store'
import { connectServices } from './store/services'
import './styles.css'

async function start() {
  connectServices(tools)
  connectDevice(window.phoneDevice ?? browserDevice)
  // The first calls to the server are on their way while the first page's file arrives.
  launch()
  const query = await startPages({ find: findPage, entry: ENTRY_PAGE })
  show(query)
  onForeground(() => show(query))
  createApp(App).use(pinia).use(mixin).mount('#app')
}

// Swiping, picking and pulling want a finger; on a laptop the mouse plays it.
if (!('ontouchstart' in window)) void import('@vant/touch-emulator')

void start()
