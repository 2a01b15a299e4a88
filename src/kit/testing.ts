import { createRenderer, type Component } from 'vue'
import { vi } from 'vitest'
import { Page, pageKey, pageStack } from './pages'

type Texts = Record<string, string | undefined>

const storeMethods = {
  getItem(this: Texts, key: string) {
    return this[key] ?? null
  },
  setItem(this: Texts, key: string, text: string) {
    this[key] = text
  },
  removeItem(this: Texts, key: string) {
    delete this[key]
  },
}

/** Gives the phone a store, whose keys are its properties as in a browser. */
export function stubStorage(texts: Texts = {}) {
  const store: Texts = Object.assign(Object.create(storeMethods), texts)
  vi.stubGlobal('localStorage', store)
  return store
}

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
