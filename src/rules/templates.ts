import type { HeaderData, RefreshedModule, TemplateModule } from '@/api/templates'

const REFRESHED = ['goods_group', 'raster_slide', 'multiline']

/** What the page draws around its modules; of each kind the first counts. */
const PARTS = ['header', 'footer', 'hover_button']

const ids = (module: TemplateModule) => ((module.data.content ?? []) as { id?: unknown }[]).map(item => item.id)

/** Takes a template apart into the page's own parts and the modules that are drawn in order. */
export function takeApart(content: string) {
  const modules = JSON.parse(content) as TemplateModule[]
  if (!Array.isArray(modules)) throw new Error('模板内容不是列表')
  const first = (name: string) => modules.find(module => module.moduleName === name)
  return {
    header: first('header') as TemplateModule<HeaderData> | undefined,
    footer: first('footer'),
    buttons: first('hover_button')?.list ?? [],
    list: modules.filter(module => !PARTS.includes(module.moduleName)),
  }
}

/** What to ask the server, so that goods and articles are those of today. */
export const refreshRequest = (list: TemplateModule[]) =>
  list
    .filter(module => REFRESHED.includes(module.moduleName))
    .map(module => ({ uuid: module.key, type: module.dataType, ids: ids(module).join(',') }))

/** Puts the server's records in the template's order; an id that the server no longer knows drops out. */
export function withFreshContent(list: TemplateModule[], answer: RefreshedModule[]) {
  const fresh = new Map(answer.map(entry => [entry.uuid, entry.list]))
  return list.map(module => {
    const records = REFRESHED.includes(module.moduleName) && fresh.get(module.key)
    if (!records) return module
    const content = ids(module).flatMap(id => records.find(record => record.id === id) ?? [])
    return { ...module, data: { ...module.data, content } }
  })
}

/** The title bar fades in over the first 200 design units of scrolling; values above 1 are opaque too. */
export const headerOpacity = (header: TemplateModule<HeaderData> | undefined, scrollTop: number, fadeLength: number) =>
  header?.data.options.showType === 1 ? 1 : scrollTop / fadeLength
