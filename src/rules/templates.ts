import type { HeaderData, ModuleData, RefreshedModule, TemplateModule } from '@/api/templates'
import { tidyAnswer } from './answers'

const REFRESHED = ['goods_group', 'raster_slide', 'multiline']

/** What the page draws around its modules; of each kind the first counts. */
const PARTS = ['header', 'footer', 'hover_button']

const ids = (module: TemplateModule) => (module.data.content as { id?: unknown }[]).map(item => item.id)

/** Their content is one record; that of all others is a list. */
const SINGLE = ['header', 'search', 'blanks', 'message_swiper']

type Json = Record<string, any>

/** What the page editor left out is empty, so that nobody who draws the module has to ask for it. */
function completed(data: Json = {}, moduleName: string): ModuleData {
  const { content = SINGLE.includes(moduleName) ? {} : [], options = {}, style = {} } = data
  const items = Array.isArray(content) && !REFRESHED.includes(moduleName)
  return { ...data, options, style, content: items ? content.map(completedItem) : content }
}

const completedItem = (item: Json) => ({
  ...item,
  img: item.img ?? { url: '' },
  icon: item.icon ?? { url: '' },
  activeIcon: item.activeIcon ?? item.icon ?? { url: '' },
  link: item.link ?? {},
})

/** An empty item is as good as a missing one. */
const withoutNulls = (_key: string, value: unknown) =>
  Array.isArray(value) ? value.filter(item => item !== null) : value

/** Takes a template apart into the page's own parts and the modules that are drawn in order. */
export function takeApart(content: string) {
  const written = JSON.parse(content, withoutNulls)
  const parsed: unknown = tidyAnswer(written)
  if (!Array.isArray(parsed)) throw new Error('模板内容不是列表')
  const modules = (parsed as TemplateModule[]).map((module, position) => ({
    ...module,
    key: module.key ?? `module-${position}`,
    // It goes back to the server as it came.
    dataType: written[position].dataType,
    data: completed(module.data, module.moduleName),
    list: module.list?.map(button => ({ ...button, data: completed(button.data, module.moduleName) })),
  }))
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

/** Templates name goods and articles by their ids alone; what they are comes later. */
export const isBare = (record: object) => Object.keys(record).every(field => field === 'id')

/** Without the records of which nothing but the id is known. */
export const withoutBareRecords = (list: TemplateModule[]) =>
  list.map(module =>
    REFRESHED.includes(module.moduleName)
      ? {
          ...module,
          data: { ...module.data, content: module.data.content.filter((record: object) => !isBare(record)) },
        }
      : module,
  )

/** The title bar fades in over the first 200 design units of scrolling; values above 1 are opaque too. */
export const headerOpacity = (header: TemplateModule<HeaderData> | undefined, scrollTop: number, fadeLength: number) =>
  header?.data.options.showType === 1 ? 1 : scrollTop / fadeLength
