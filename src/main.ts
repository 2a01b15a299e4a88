import { createApp } from 'vue'
import App from './App.vue'
import { tools } from './common/tools'
import { browserDevice } from './kit/browserDevice'
import { connectDevice } from './kit/device'
import { startPages } from './kit/pages'
import { mixin } from './mixin'
import { ENTRY_PAGE, findPage } from './pages'
import { pinia } from './store'
import { connectServices } from './store/services'
import './styles.css'

async function start() {
  connectServices(tools)
  connectDevice(browserDevice)
  await startPages({ find: findPage, entry: ENTRY_PAGE })
  createApp(App).use(pinia).use(mixin).mount('#app')
}

void start()
