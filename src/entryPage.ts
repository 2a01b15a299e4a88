import type { PageSource } from './kit/pages'
import EntryPage from './screens/pages/index/index.vue'

export const ENTRY_PAGE = 'pages/index/index'

/** It comes with the app itself: nearly every start needs it, and it would only be waited for. */
export const entryPage: PageSource = {
  window: { title: 'Molvi减脂首页', customBar: true, quitOnBack: true },
  load: async () => EntryPage,
}
