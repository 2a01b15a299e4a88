import { createApp } from 'vue'
import App from './App.vue'
import { startPages } from './kit/pages'
import { ENTRY_PAGE, findPage } from './pages'
import './styles.css'

await startPages({ find: findPage, entry: ENTRY_PAGE })
createApp(App).mount('#app')
