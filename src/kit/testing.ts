import { createRenderer, type Component } from 'vue'
import { Page, pageKey, pageStack } from './pages'

/** Puts a component on a page that is in front, without a screen. */
export function inFront(component: Component, key?: number) {
  const nothing = () => ({})
  const { createApp } = createRenderer<object, object>({
    createElement: nothing,
    createText: nothing,
    createComment: nothing,
    insert: nothing,
    remove: nothing,
    setText: nothing,
    setElementText: nothing,
    patchProp: nothing,
    parentNode: nothing,
    nextSibling: () => null,
  })
  const page = new Page('/order/list', { window: {}, load: async () => component }, key)
  pageStack.push(page)
  createApp(component).provide(pageKey, page).mount({})
  page.show()
  return page
}
