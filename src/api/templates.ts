import { call } from '@/common/call'

/** A link as the page editor writes it; `type` decides how the target is read. */
export interface TemplateLink {
  /** "back", "custom", "outer", 99 for a tab of the entry page, anything else a route. */
  type?: string | number
  path?: string
  form?: { key?: string; value: string | number }[]
  isLogin?: boolean
  isReplace?: boolean
  /** Bottom-bar entries only: the tab's name and title. */
  navIndex?: string
  navTitle?: string
}

export interface TemplatePicture {
  url: string
}

/** Lengths are pixels of the editor's canvas, 375 wide; colours come with an opacity of their own. */
export interface ModuleStyle {
  px?: number
  py?: number
  bgColor?: string
  opacity?: number
  ptRadius?: number
  pbRadius?: number
  contentColor?: string
  contentOpacity?: number
  contentPx?: number
  contentPy?: number
  /** Corner radii of the module's pictures, at the top and at the bottom. */
  imgTR?: number
  imgBR?: number
  [field: string]: any
}

export interface ModuleData<Content = any, Options = Record<string, any>> {
  content: Content
  options: Options
  style: ModuleStyle
  other?: Record<string, any>
}

export interface TemplateModule<Data extends ModuleData = ModuleData> {
  /** Unique within the template. */
  key: string
  moduleName: string
  /** Sent back unchanged when the module's content is refreshed. */
  dataType?: unknown
  data: Data
  /** The floating buttons only. */
  list?: { key: string; data: ModuleData }[]
}

export interface HeaderData extends ModuleData {
  content: { title?: string; bgImg?: TemplatePicture; shareContent?: string; shareCover?: TemplatePicture[] }
  options: { type?: number; showType?: number; pageBgImg?: TemplatePicture }
  search?: {
    isShowPrefixIcon?: boolean
    prefixIcon?: TemplatePicture
    prefixLink?: TemplateLink
    placeholder?: string
    borderRadius?: number
    bgColor?: string
    opacity?: number
    color?: string
    textAlign?: 'left' | 'center' | 'right'
  }
}

export interface FooterItem {
  key: string
  text: string
  icon: TemplatePicture
  activeIcon: TemplatePicture
  color?: string
  activeColor?: string
  link: TemplateLink
}

export interface RefreshedModule {
  uuid: string
  list: { id: number }[]
}

export const HOME_TEMPLATE = 6

export const getTemplate = (id: number | string, query?: { template_type: 2 }) =>
  call<{ data?: { content?: string } }>('GET', `/api/shop/template/show/${id}`, query).then(answer => answer.data)

/** What a module shows, by the ids of its goods or articles. */
export interface ModuleIndex {
  uuid: string
  type: unknown
  /** With commas. */
  ids: string
}

export const refreshTemplate = (template_index: ModuleIndex[]) =>
  call<{ list: RefreshedModule[] }>('POST', '/api/query/template/index/info', { template_index }).then(
    ({ list = [] }) => list,
  )

export interface MonthlyNotice {
  content: string
  path?: string
}

export const getMonthlyNotices = () =>
  call<{ list?: MonthlyNotice[] }>('GET', '/api/month/fixed/popup', undefined, { quiet: true }).then(
    answer => answer.list ?? [],
  )
