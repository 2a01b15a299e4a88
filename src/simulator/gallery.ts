/*
 * Builds a route and title from each Vue file in the gallery folder, and finds a page again by
 * that route.
 */
import type { Component } from 'vue'
import type { PageSource } from '@/kit/pages'

const files = import.meta.glob<{ default: Component }>('./gallery/*.vue')

const TITLES: Record<string, string> = {
  Lists: '分页列表',
  LongList: '一千行',
  Phone: '页面与手机',
  Outside: '手机之外',
  Widgets: '小组件',
  Days: '日期',
  Pieces: '价格、数值与清单',
  Charts: '图表',
  Posters: '海报',
  Orders: '订单里的商品',
  Choices: '选规格',
  Forms: '按钮与表单',
  Inputs: '输入与选择',
}

/** Pages where shared components can be tried by hand; the app itself has none of them. */
export const galleryPages = Object.keys(files).map(file => {
  // './gallery/Lists.vue' gives 'Lists'; a name that TITLES lacks becomes the title itself.
  const name = file.replace(/^.*\/|\.vue$/g, '')
  return { route: `gallery/${name}`, title: TITLES[name] ?? name }
})

export function findGalleryPage(route: string): PageSource | undefined {
  const page = galleryPages.find(one => one.route === route)
  const file = files[`./${route}.vue`]
  // An unknown route gives undefined; the component is imported only once load runs.
  return page && file && { window: { title: page.title }, load: () => file().then(module => module.default) }
}
